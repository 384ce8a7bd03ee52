#pragma once
#include "engine/core/CallbackList.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

ENUM(EVENT_ID, CREATE_ROLE, ENTER_GAME, BUY_ITEM, LOGIN_STATUS_CHANGED, SWITCH_ACCOUNT, SESSION_TIMEOUT,
     ADS_PERSONALIZATION, CHANNEL_ACCOUNT_SWITCH, SHOW_LOGIN_LOADING_PANEL, HIDE_LOGIN_LOADING_PANEL,
     HTTP_REQUEST_SUCCESS = 200, HTTP_REQUEST_TIMEOUT, LOGIN_UPDATE_BUSY_TEXT)

/// Login, session and request notices by number. Each number has two independent lists of listeners: those
/// without a value and those that receive a text.
class GameEventMgr {
public:
    static GameEventMgr& Instance() { return Static<GameEventMgr>(); }

    void AddEventListener(EVENT_ID eventID, const Callback<void()>& action) {
        m_normal.GetOrAdd(eventID).Add(action);
    }
    void RemoveEventListener(EVENT_ID eventID, const Callback<void()>& action) {
        m_normal.GetOrAdd(eventID).Remove(action);
    }
    void DispatchEvent(EVENT_ID eventID) { m_normal.GetOrAdd(eventID)(); }
    void AddEventListenerString(EVENT_ID eventID, const Callback<void(std::string)>& action) {
        m_text.GetOrAdd(eventID).Add(action);
    }
    void RemoveEventListenerString(EVENT_ID eventID, const Callback<void(std::string)>& action) {
        m_text.GetOrAdd(eventID).Remove(action);
    }
    void DispatchEventString(EVENT_ID eventID, std::string value) { m_text.GetOrAdd(eventID)(value); }

private:
    Map<EVENT_ID, CallbackList<>> m_normal;
    Map<EVENT_ID, CallbackList<std::string>> m_text;
};
