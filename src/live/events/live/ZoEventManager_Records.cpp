// What the player knows about live events, and which of their popups is due.
#include <algorithm>

#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "events/live/ZoEventManager.h"
#include "foundation/ITimerService.h"
#include "popups/ModalGenericDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace {
constexpr int k_tiersForOffers = 4;

bool IsClockTrusted() {
    return !ZoServices::GetTimerService().IsRemoteTimeDirty();
}
/// Events that are over, but for which `isDecided` isn't set yet.
template <class Offers>
Ptr<SaveData_Event> FindOffer(bool SaveData_Event::*isDecided, Offers offers) {
    if (!IsClockTrusted()) return nullptr;
    for (SaveData_Event& event : ZoEventManager::S().userEventData) {
        if (event.*isDecided || !event.IsEventOver()) continue;
        if (offers(event)) return &event;
        event.*isDecided = true;
        ZoSaveLoad::SavePlayerData();
    }
    return nullptr;
}
}  // namespace

// ---- The records ----

Ptr<SaveData_Event> ZoEventManager::GetEventSaveDataByID(std::string_view id) {
    auto event = std::ranges::find(S().userEventData, id, &SaveData_Event::m_eventId);
    return id.empty() || event == S().userEventData.end() ? nullptr : &*event;
}
Ptr<SaveData_Event> ZoEventManager::GetEventSaveDataForCurrentEvent() {
    return S().eventDefinition ? GetEventSaveData(*S().eventDefinition) : nullptr;
}

/// New events get a record; if an event was rescheduled, its record keeps points and flags.
void ZoEventManager::SaveEventData(const ZoEventDefinition& event) {
    Ptr<SaveData_Event> saved = GetEventSaveData(event);
    if (saved && saved->m_timeOfEventEnd == event.Record().EndDateTimestamp) return;
    if (!saved) saved = &S().userEventData.emplace_back(SaveData_Event{.m_eventId = event.GetID()});
    saved->m_eventName = event.GetEventName();
    saved->m_timeOfEventEnd = event.Record().EndDateTimestamp;
    saved->m_eventAtlasName = event.zoEventCustomData().eventAtlasName;
    saved->m_eventIconName = event.GetExternalResourcePath("icon");
    saved->m_rewardIds.clear();
    saved->m_rewardProgressThresholds.clear();
    for (const ZoEventRewardTier& tier : event.RewardTiers()) {
        saved->m_rewardIds.push_back(tier.rewardId);
        saved->m_rewardProgressThresholds.push_back(tier.scoreThreshold);
    }
    ZoSaveLoad::SavePlayerData();
}

bool ZoEventManager::HasEventBeenStarted(const ZoEventDefinition& event) {
    Ptr<SaveData_Event> saved = GetEventSaveData(event);
    return saved && saved->m_hasUserStartedEvent;
}
void ZoEventManager::AddLevelToStartedList(const ZoEventDefinition& event) {
    if (Ptr<SaveData_Event> saved = GetEventSaveData(event)) saved->m_hasUserStartedEvent = true;
    ZoSaveLoad::SavePlayerData();
}

Ptr<SaveData_Event> ZoEventManager::GetEventUnderWay() {
    for (SaveData_Event& event : S().userEventData)
        if (event.m_hasUserStartedEvent && !event.IsEventOver()) return &event;
    return nullptr;
}

bool ZoEventManager::isLevelEventInvalid(int minGameCode) {
    return GlobalDefine::Get().hardVersionCode >= minGameCode;
}

// ---- Popups that are due ----

bool ZoEventManager::DoesCurrentAndActiveEventExist(ZoEventDefinition& event) {
    return CanSeeEventPopup() && IsClockTrusted() && event.GetEventState() != EventState::Finished;
}

bool ZoEventManager::ShouldShowEventTeaser() {
    if (!IsEventLoaded()) return false;
    for (const Shared<ZoEventDefinition>& event : S().events) {
        Ptr<SaveData_Event> saved = GetEventSaveData(*event);
        if (!DoesCurrentAndActiveEventExist(*event) || event->GetEventState() != EventState::Countdown ||
            !saved || saved->m_hasTeaserBeenShown)
            continue;
        if (!event->teaserTexture) {
            LogWarning("预告texture没有加载完毕");
            continue;
        }
        saved->m_hasTeaserBeenShown = true;
        ZoSaveLoad::SavePlayerData();
        ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "pre_event");
        S().ClickedEventDefinition = event;
        return true;
    }
    return false;
}

void ZoEventManager::NotePromoShown(const ZoEventDefinition& event) {
    Ptr<SaveData_Event> saved = GetEventSaveData(event);
    if (!saved || std::exchange(saved->m_hasEventStartedBeenShown, true)) return;
    ZoSaveLoad::SavePlayerData();
}

bool ZoEventManager::ShouldShowEventPromo() {
    if (!IsEventLoaded()) return false;
    for (const Shared<ZoEventDefinition>& event : S().events) {
        Ptr<SaveData_Event> saved = GetEventSaveData(*event);
        if (!DoesCurrentAndActiveEventExist(*event) || !CanPlay(*event) ||
            !AreEventsUnlockedForPlayer(*event) || event->GetEventState() != EventState::Live ||
            (saved && (saved->m_hasUserStartedEvent || saved->m_hasEventStartedBeenShown)))
            continue;
        NotePromoShown(*event);
        S().ClickedEventDefinition = event;
        return true;
    }
    return false;
}

Shared<ModalDialogDefinition> ZoEventManager::DueAnnouncement() {
    if (Game::InAnEventArea() || !ShouldShowEventPromo()) return {};
    GameSettings::S().TriggeredEventEntryPopup = true;
    auto popup = ModalDialogDefinition::Create("ModalDialog_LiveEvent");
    popup->CloseWithExternalTap = false;
    return popup;
}

Shared<ModalDialogDefinition> ZoEventManager::DueTeaser() {
    if (Game::InAnEventArea() || !ShouldShowEventTeaser()) return {};
    auto popup = ModalDialogDefinition::Create("ModalEventEntry");
    popup->CloseWithExternalTap = false;
    return popup;
}

Ptr<SaveData_Event> ZoEventManager::ShouldShowUpSellPopup() {
    return FindOffer(&SaveData_Event::m_hasUserSeenEventUpSellPopup, [](const SaveData_Event& event) {
        int reached = event.TiersReached();
        if (reached >= k_tiersForOffers && reached < int(event.m_rewardProgressThresholds.size()))
            return true;
        LogWarning("奖励不足或者已全部获得 不弹出优惠界面");
        return false;
    });
}

void ZoEventManager::NoteDecided(const SaveData_Event& event) {
    if (event.m_eventId == k_initialEvent) WorldMap_UIEventHandler::S().needShowRate = true;
}
Ptr<SaveData_Event> ZoEventManager::ShouldShowEventDoublePopup() {
    return FindOffer(&SaveData_Event::m_hasUserSeenDoubleOffer, [](const SaveData_Event& event) {
        if (event.TiersReached() >= k_tiersForOffers) return true;
        NoteDecided(event);
        return false;
    });
}
