#pragma once
#include "core/events/GameEventMgr.h"

class PremiumCurrencyPackDefinition;

/// Events of login, session, play and purchases, by name.
class ChannelHelper {
public:
    using Listener = Callback<void()>;

    static ChannelHelper& Instance() { return Static<ChannelHelper>(); }

    /// The player's record is loaded, or the player is new.
    void EnterGame(bool isFirst) {
        if (isFirst) Raise(EVENT_ID::CREATE_ROLE);
        Raise(EVENT_ID::ENTER_GAME);
    }

    /// Ignores other packs until `BuyComplete`.
    void BuyProduct(const PremiumCurrencyPackDefinition& pack) {
        if (Buying) return;
        Buying = &pack;
        Raise(EVENT_ID::BUY_ITEM);
    }
    void BuyComplete() { Buying = nullptr; }

    void RegisterLoginStatusChanged(const Listener& listener) {
        GameEventMgr::Instance().AddEventListener(EVENT_ID::LOGIN_STATUS_CHANGED, listener);
    }
    void UnRegisterLoginStatusChanged(const Listener& listener) {
        GameEventMgr::Instance().RemoveEventListener(EVENT_ID::LOGIN_STATUS_CHANGED, listener);
    }
    void RegisterSessionTimeOut(const Listener& listener) {
        GameEventMgr::Instance().AddEventListener(EVENT_ID::SESSION_TIMEOUT, listener);
    }
    void UnRegisterSessionTimeOut(const Listener& listener) {
        GameEventMgr::Instance().RemoveEventListener(EVENT_ID::SESSION_TIMEOUT, listener);
    }
    void RegisterSwitchAccount(const Listener& listener) {
        GameEventMgr::Instance().AddEventListener(EVENT_ID::SWITCH_ACCOUNT, listener);
    }
    void TriggerAdsPersonalization() { Raise(EVENT_ID::ADS_PERSONALIZATION); }
    void TriggerSessionTimeout() { Raise(EVENT_ID::SESSION_TIMEOUT); }

    /// The camp's: the current value while the player is there, otherwise as last saved.
    int GetCurrentDragonPowers() const;

private:
    static void Raise(EVENT_ID event) { GameEventMgr::Instance().DispatchEvent(event); }
    const PremiumCurrencyPackDefinition* Buying = nullptr;
};
