// Entering events, and their offer.
#include <algorithm>

#include "commerce/event/ZoTimedEventOfferManager.h"
#include "core/app/SROptions.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/files/Preferences.h"
#include "engine/text/Format.h"
#include "events/live/ZoEventManager.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/LevelData.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "server/client/ApiManager.h"
#include "server/client/CLEventShopApi.h"
#include "text/ScriptLocalization.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"

namespace Texts = ScriptLocalization::Script;

namespace {
void ShowKept(const char* prefabName) {
    auto popup = ModalDialogDefinition::Create(prefabName);
    popup->CloseWithExternalTap = false;
    PopupManager::Show(popup);
}
void TellCleared(const std::string& level, const char* why) {
    LoggerManager::Logger().Debug("清空[" + level + "]关卡数据" + why, LoggerManager::NetWorkEventID);
}
}  // namespace

// ---- Entering ----

void ZoEventManager::OnEventButtonClick(const std::string& levelName) {
    Ref<ZoEventDefinition> event = GetCurrentEvent(levelName);
    if (!event) return;
    S().ClickedEventDefinition = Shared<ZoEventDefinition>(event.Get());
    if (ZoServices::GetTimerService().IsRemoteTimeDirty())
        return PopupManager::Show(NoteOf(*event, Texts::Event_Offline_Popup_Desc()));
    if (!CanPlay(*event)) return PopupManager::Show(NoteOf(*event, Texts::EventStage_Update()));
    ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "click");
    switch (event->GetEventState()) {
        case EventState::Countdown:
            ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "pre_event");
            return ShowKept("ModalEventEntry");
        case EventState::Live:
            GameSettings::S().TriggeredEventEntryPopup = true;
            NotePromoShown(*event);
            return ShowLiveEventEntryPopup();
        case EventState::Finished:
            ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "over");
            return PopupManager::Show(NoteOf(*event, Texts::Event_Event_Over_Popup_Desc()));
        case EventState::Pending: return;
    }
}

void ZoEventManager::ShowLiveEventEntryPopup() {
    ShowKept("ModalDialog_LiveEvent");
}
Shared<ModalGeneric1ButtonDefinition> ZoEventManager::NoteOf(const ZoEventDefinition& event,
                                                             std::string text) {
    return ModalGeneric1ButtonDefinition::Create(Format(Texts::Event_Title(), event.EventName()),
                                                 std::move(text));
}

bool ZoEventManager::CanPlay(const ZoEventDefinition& event) {
    return ConfigMgr::Instance()->GetLevels().Get(event.GetEventName()) &&
           isLevelEventInvalid(event.GetMinGameCode());
}

Task<> ZoEventManager::EnterEvent(Shared<ZoEventDefinition> event) {
    // Its dialog may have been open until the event ended, and its level no longer has an event.
    if (event->GetEventState() == EventState::Finished)
        co_return PopupManager::Show(NoteOf(*event, Texts::Event_Event_Over_Popup_Desc()));
    ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "confirm_okay");
    const std::string levelId = event->GetLevelId();
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level) co_return LogError("an event has no level: " + levelId);
    const std::string lastEvent = level->Stats().m_eventID;
    if (level->IsEventLevel() && lastEvent != event->GetID()) {  // a camp never starts over
        LogWarning("[EVENT]重置地图数据 " + lastEvent + " -> " + event->GetID());
        if (!co_await ZoSaveLoad::ClearLevelData(levelId)) co_return;  // otherwise the old board returns
        GoalManager::ResetLevelGoals(*level);
        co_await ZoSaveLoad::ClearLevelFeatureData(levelId, "ChineseLong");
        ZoServices::GetTimerService().StopTimer(levelId + "_ChineseLong");
        TellCleared(levelId, " [活动正常替换]");
        level->ResetEventData(event->GetID());
        ZoTimedEventOfferManager::ClearDB(event->GetEventName());  // each run has its own offer
    }
    WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(levelId, {});
}

// ---- Its offer ----

Ref<ZoEventDefinition> ZoEventManager::GetEventByEventOffer() {
    Ref<ZoEventDefinition> live;
    for (const Shared<ZoEventDefinition>& event : S().events) {
        if (event->GetEventState() != EventState::Live) continue;
        if (IsSteamEvent(*event)) return event.Get();
        if (!live) live = event.Get();
    }
    return live;
}
void ZoEventManager::PrepareBuyEventOffer() {
    if (S().eventDefinition) S()._eventOfferPurchaseKey = S().eventDefinition->GetLevelId();
}
Ref<ZoEventDefinition> ZoEventManager::GetCurrentEventByEventOffer() {
    return GetCurrentEvent(S()._eventOfferPurchaseKey);
}

// ---- For developers ----

Task<> ZoEventManager::ClearEventData(std::string eventName) {
    if (ZoSaveLoad::HasGameData(eventName)) {
        co_await ZoSaveLoad::ClearLevelData(eventName);
        LogError("清空[" + eventName + "]关卡数据");
        ZoTimedEventOfferManager::ClearDB(eventName);
    }
    auto& events = S().userEventData;
    auto last = std::ranges::find(events.rbegin(), events.rend(), eventName, &SaveData_Event::m_eventName);
    if (last != events.rend()) events.erase(std::next(last).base());
}

Task<> ZoEventManager::ClearUserEventData() {
    for (const SaveData_Event& event : std::vector(S().userEventData)) {
        ZoTimedEventOfferManager::ClearDB(event.m_eventName);
        if (!ZoSaveLoad::HasGameData(event.m_eventName)) continue;
        co_await ZoSaveLoad::ClearLevelData(event.m_eventName);
        LogError("清空[" + event.m_eventName + "]关卡数据");
        TellCleared(event.m_eventName, " [debug]");
    }
    S().userEventData.clear();
    S().initalEventStarted = false;
    S().initalEventStartTime = 0;
}

void ZoEventManager::EndNow() {
    for (SaveData_Event& event : S().userEventData) event.m_timeOfEventEnd = ZoServices::Now() - 1;
}

namespace {
constexpr const char *k_debugName = "DebugEventName", *k_debugTeaser = "DebugEventTeaserTime",
                     *k_debugStart = "DebugEventStartTime", *k_debugEnd = "DebugEventEndTime";
constexpr const char *k_moon = "Level_Event_Moon", *k_toys = "Level_Event_Toys";

int64_t DebugTime(const char* key) {
    return std::strtoll(Preferences::GetText(key, "0").c_str(), nullptr, 10);
}
void SetDebugTime(const char* key, int64_t stamp) {
    Preferences::SetText(key, std::to_string(stamp));
}
}  // namespace

void ZoEventManager::SetDebugEvent(const DebugEvent& event) {
    Preferences::SetText(k_debugName, event.name);
    SetDebugTime(k_debugTeaser, event.teaser);
    SetDebugTime(k_debugStart, event.start);
    SetDebugTime(k_debugEnd, event.end);
    Preferences::Save();
}
bool ZoEventManager::HasDebugEvent() {
    return GameDebugHelper::S().isDebugMode && !Preferences::GetText(k_debugName).empty();
}
void ZoEventManager::DeleteDebugEvent() {
    for (const char* key : {k_debugName, k_debugTeaser, k_debugStart, k_debugEnd}) Preferences::Delete(key);
    Preferences::Save();
}
void ZoEventManager::EndDebugEvent() {
    if (Preferences::GetText(k_debugName).empty()) return;
    SetDebugTime(k_debugEnd, ZoServices::Now());
    Preferences::Save();
}

Task<ZoEventManager::Records> ZoEventManager::FetchDebugEvents() {
    Records records;
    if (DebugTime(k_debugEnd) <= ZoServices::Now()) {
        DeleteDebugEvent();
        co_return records;
    }
    const std::string tested = Preferences::GetText(k_debugName);
    std::vector<std::string> names{tested};
    if (SROptions::S().LoadAdditionalEvent) names.push_back(tested == k_moon ? k_toys : k_moon);
    for (const std::string& name : names) {
        pb::CLQueryEventByName request;
        request.set_name(name);
        auto answer = co_await ApiManager::GetApi<CLEventShopApi>().CLQueryEventByName(request);
        auto record = ZoLiveEventResponse::Parse(answer.data());
        if (!record || !record->init()) {
            LogError("there is no event " + name);
            ToastMgr::Toast("获取" + name + "信息失败");
            continue;
        }
        if (name == tested) record->ID += SROptions::TestEventSuffix();
        record->TeaserStartDateTimestamp = DebugTime(k_debugTeaser);
        record->StartDateTimestamp = DebugTime(k_debugStart);
        record->EndDateTimestamp = DebugTime(k_debugEnd);
        record->IsDebugEvent = true;
        records.push_back(std::move(*record));
    }
    co_return records;
}
