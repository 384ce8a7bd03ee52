#include "events/live/ZoEventManager.h"

#include <algorithm>

#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Resources.h"
#include "engine/platform/App.h"
#include "engine/script/Console.h"
#include "events/screens/EventRewardPopups.h"
#include "foundation/ITimerService.h"
#include "foundation/MainThreadDispatcher.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "save/records/PlayerRecord.h"
#include "save/store/IPersistencyService.h"
#include "server/client/ApiManager.h"
#include "server/client/CLEventShopApi.h"

namespace {
constexpr double WAIT_AND_FETCH_INTERVAL = 1800;  // seconds
constexpr int k_steamLevel = 3;

bool IsEventOver(const ZoLiveEventResponse& record) {
    return ZoServices::Now() > record.EndDateTimestamp;
}
/// Not while developers test another event.
bool HasInitalEvent() {
    const GlobalDefine& build = GlobalDefine::Get();
    return build.enabled && build.initalEventEnabeld && !GameDebugHelper::S().skipInitialEvent &&
           !ZoEventManager::HasDebugEvent();
}
void EndWithError() {
    ZoEventManager::S().GameEventFetchStatus = EventFetchStatus::Error;
}
}  // namespace

// ---- When ----

bool ZoEventManager::IsEventLoadedWithError() {
    EventFetchStatus status = S().GameEventFetchStatus;
    return status == EventFetchStatus::Error || status == EventFetchStatus::BundleFailed;
}

bool ZoEventManager::ShouldTryFetchNewEvent() {
    EventFetchStatus status = S().GameEventFetchStatus;
    bool hasEvent = S().eventDefinition && S().eventDefinition->GetEventState() != EventState::Finished;
    return !hasEvent || (status != EventFetchStatus::Success && status != EventFetchStatus::InProgress);
}

std::optional<bool> ZoEventManager::IsStillRunning(const std::string& levelId) {
    if (S().GameEventFetchStatus == EventFetchStatus::InProgress) return {};
    Ref<ZoEventDefinition> event = GetCurrentEvent(levelId);
    return event && IsUserPlayedTheEvent(levelId, event->GetID()) &&
           event->GetEventState() == EventState::Live;
}

void ZoEventManager::OnSceneLoaded() {
    if (ZoServices::IsReady() && ShouldTryFetchNewEvent()) LoadEvent();
}

Task<> ZoEventManager::WaitAndFetchEventData() {
    if (Time::GameTime() < S()._lastWaitAndFetchTime + WAIT_AND_FETCH_INTERVAL) co_return;
    S()._lastWaitAndFetchTime = Time::GameTime();
    co_await Delay(1);
    OnSceneLoaded();
}

void ZoEventManager::Register() {
    LoadScript::Read(LoadScriptID::Events, &ZoEventManager::OnSceneLoaded);
    LoadScript::Restore(LoadScriptID::Events, &ZoEventManager::GiveMissedRewards);
    SceneScript::At(SceneMoment::CampBegun, &ZoEventManager::OnSceneLoaded);
    SceneScript::At(SceneMoment::MapBegun, &ZoEventManager::OnSceneLoaded);
    SceneScript::At(SceneMoment::StaysOpen, &ZoEventManager::OnSceneLoaded);
    App::Paused().Add(+[](bool isPaused) {
        if (!isPaused && (Game::InWorld() || Game::InLevelOrHome())) WaitAndFetchEventData().Forget();
    });
    Game::S().reloadActions.Add(&ZoEventManager::ClearCurrentEvent);
    LoadScript::Read(LoadScriptID::Events,
                     [] { GameActionHandler::S().OnAction.Add(&ZoEventManager::OnGameAction); });
    // event open LEVEL, event points COUNT, event over, event upsell, event double: for tests and developers.
    Console::AddCommand("event", [](const std::vector<std::string>& words) {
        if (words.at(0) == "open")
            OnEventButtonClick(words.at(1));
        else if (words[0] == "points")
            RecieveEventCurrency(std::stoi(words.at(1)), {});
        else if (words[0] == "over")
            EndNow();
        else if (words[0] == "upsell" || words[0] == "double")
            PopupManager::Show(Make<EventRewardPopupDefinition>(
                words[0] == "upsell" ? EventRewardPopupDefinition::Type::UPSELL
                                     : EventRewardPopupDefinition::Type::DOUBLE_REWARD,
                *GetEventSaveDataForCurrentEvent()));
        else
            throw std::invalid_argument("event " + words[0]);
    });
    Console::AddValue("event progress", [] { return std::to_string(GetCurrentEventCurrency()); });
    GameEventDragonPowerChanged::Listen(+[](int, int) {  // raised by a merge that isn't finished yet
        if (!S().initalEventStarted) MainThreadDispatcher::Enqueue(&StartInitalEventOncePossible);
    });
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.eventsData, S().userEventData);
        copy(saved.initalEventHasStart, S().initalEventStarted);
        copy(saved.initalEventTimeStart.m_timestamp, S().initalEventStartTime);
    });
}

// ---- From where ----

void ZoEventManager::LoadEvent() {
    if (S().GameEventFetchStatus == EventFetchStatus::InProgress) return;
    S().GameEventFetchStatus = EventFetchStatus::InProgress;
    if (!GlobalDefine::Get().enabled) return;
    if (HasInitalEvent()) {
        if (!S().initalEventStarted) return StartInitalEventOncePossible();
        // If the clock was ahead when it began, this must not block the calendar until then.
        int64_t age = ZoServices::Now() - S().initalEventStartTime;
        if (age >= 0 && age < GlobalDefine::Get().initalEventDuration) return LoadInitialEvent();
    }
    FetchFromServer().Forget();
}

/// Nothing else is fetched until the camp is strong enough for it.
void ZoEventManager::StartInitalEventOncePossible() {
    if (S().initalEventStarted || S().GameEventFetchStatus != EventFetchStatus::InProgress ||
        !HasInitalEvent())
        return;
    auto record = GetInitialEvent();
    if (!record || !record->CustomParameters) return LogError("[Error]initialEvent 为空");
    if (DrawnObject::GetCampDragonPower(false) >= record->CustomParameters->dragonPowerThreshold)
        StartInitalEvent();
}

void ZoEventManager::StartInitalEvent() {
    S().initalEventStarted = true;
    S().initalEventStartTime = ZoServices::Now();
    LoadInitialEvent();
}

std::optional<ZoLiveEventResponse> ZoEventManager::GetInitialEvent() {
    return Resources::LoadSettings<ZoLiveEventResponse>("events/InitalEvent");
}
void ZoEventManager::LoadInitialEvent() {
    auto record = GetInitialEvent();
    if (!record) return EndWithError();
    record->TeaserStartDateTimestamp = record->StartDateTimestamp = S().initalEventStartTime;
    record->EndDateTimestamp = S().initalEventStartTime + GlobalDefine::Get().initalEventDuration;
    OnEventSuccess({*record}, false);
}

Task<> ZoEventManager::FetchFromServer() {
    auto [answer, error] = co_await ApiManager::GetApi<CLEventShopApi>().CLEventListConfig();
    Records records;
    if (answer) {
        for (const std::string& text : answer->list()) {
            auto record = ZoLiveEventResponse::Parse(text);
            if (!record || !record->init()) {
                LogError("an event's record can't be read: " + text);
                co_return EndWithError();
            }
            records.push_back(std::move(*record));
        }
    } else {
        records = ReadLocalCopy();
        LogWarning(records.empty() ? "!!未获取到活动信息" : "通过本地缓存获到活动信息");
    }
    if (HasDebugEvent()) {
        Records tested = co_await FetchDebugEvents();
        std::ranges::move(tested, std::back_inserter(records));
    }
    LogWarning("获得活动Size:" + std::to_string(records.size()));
    OnEventSuccess(std::move(records), !answer);
}

ZoEventManager::Records ZoEventManager::ReadLocalCopy() {
    IPersistencyService& store = ZoServices::GetDB();
    std::string text = store.GetString(CACHED_EVENT_KEY);
    if (text.empty()) return {};
    Records records = FromJsonText<Records>(text).value_or(Records());
    // Without the true time, it is unknown which are over.
    if (ZoServices::GetTimerService().IsRemoteTimeDirty() || !std::ranges::all_of(records, IsEventOver))
        return records;
    store.SetString(CACHED_EVENT_KEY, "", true);
    return {};
}

// ---- What came ----

void ZoEventManager::OnEventSuccess(Records records, bool isCached) {
    bool retries = std::ranges::any_of(records, IsEventOver) && !S().didRetry;
    S().didRetry = retries;
    if (retries) {
        LogWarning("活动获取失败，重试！");
        EndWithError();
        return LoadEvent();
    }
    if (records.empty()) return EndWithError();
    S().events.clear();
    S().imageDownloader = Make<CRMImageDownloader>(ZoServices::GetDB());
    try {
        for (const ZoLiveEventResponse& record : records) AddEvent(record);
    } catch (const Error& error) {
        LogError(std::string("Failed to parse event data from server: ") + error.what());
        return EndWithError();
    }
    if (Game::InAnEventArea()) OnEnterEvent(Game::S().CurrentLevel->ID);
    if (!isCached && records[0].ID != k_initialEvent)
        ZoServices::GetDB().SetString(CACHED_EVENT_KEY, ToJson(records).Text(), true);
    S().GameEventFetchStatus = EventFetchStatus::Success;
}

/// A level has one event: a developer's test event wins, otherwise the last one.
void ZoEventManager::AddEvent(ZoLiveEventResponse record) {
    auto event = Make<ZoEventDefinition>(std::move(record));
    if (Ref<ZoEventDefinition> other = GetCurrentEvent(event->GetLevelId())) {
        if (other->IsDebugEvent())
            return LogError("活动重复:" + event->GetID() + ", " + other->GetID() + " 跳过");
        LogError("活动重复,移除非debug活动" + other->GetID());
        std::erase_if(S().events, [&](const auto& each) { return each.Get() == other.Get(); });
    }
    S().events.push_back(event);
    S().eventDefinition = event;
    LogWarning("活动加载成功");
    SaveEventData(*event);
    FetchPictures(event);
}

void ZoEventManager::FetchPictures(const Shared<ZoEventDefinition>& event) {
    auto fetch = [&](const char* name, Shared<Texture> ZoEventDefinition::*picture) {
        std::string path = event->GetExternalResourcePath(name);
        if (path.empty()) return;
        ZoEventDefinition* target = event.Get();
        S().imageDownloader->GetImage(path,
                                      {target, [=](Shared<Texture> texture) { target->*picture = texture; }});
    };
    fetch("teaser", &ZoEventDefinition::teaserTexture);
    fetch("icon", &ZoEventDefinition::iconTexture);
}

// ---- Which ----

Ref<ZoEventDefinition> ZoEventManager::GetCurrentEvent(std::string_view levelId) {
    auto event = std::ranges::find_if(S().events, [=](const auto& e) { return e->GetLevelId() == levelId; });
    return event == S().events.end() ? nullptr : event->Get();
}

void ZoEventManager::OnEnterEvent(const std::string& levelId) {
    S().eventDefinition = {};
    for (const Shared<ZoEventDefinition>& event : S().events)
        if (event->GetLevelId() == levelId) S().eventDefinition = event;
}

void ZoEventManager::ClearCurrentEvent() {
    S().eventDefinition = {};
    S().events.clear();
    S().GameEventFetchStatus = EventFetchStatus::NotInitialized;
}

bool ZoEventManager::IsSteamEvent(const ZoEventDefinition& event) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(event.GetLevelId());
    return level && level->SteamType == k_steamLevel;
}
