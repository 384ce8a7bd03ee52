#pragma once
#include "assets/CRMImageDownloader.h"
#include "events/live/ZoEventDefinition.h"

ENUM(EventFetchStatus, NotInitialized, InProgress, Success, Error, BundleFailed)

/// The live events: one for each event level. They come from the game's server, or from the last list that it
/// gave; new players first get an event of their own.
struct ZoEventManager {
    static constexpr const char* CACHED_EVENT_KEY = "localEventCacheKey_multiple";
    static constexpr const char* k_initialEvent = "Level_Event_Novice";

    struct Statics {
        Shared<ZoEventDefinition> eventDefinition;  // the present one
        std::vector<Shared<ZoEventDefinition>> events;
        Observable<EventFetchStatus> GameEventFetchStatus = EventFetchStatus::NotInitialized;
        bool initalEventStarted = false;
        int64_t initalEventStartTime = 0;  // Unix seconds

        bool didRetry = false;  // a list had an event that is over
        double lastCheck = 0;   // after a pause
        Shared<CRMImageDownloader> pictures;
    };
    static Statics& S() { return Static<Statics>(); }

    /// Does nothing while one is under way.
    static void LoadEvent();
    static bool ShouldTryFetchNewEvent();
    /// The camp or the world map is there: asks for events when there is none, or none any more.
    static void OnSceneLoaded();
    static bool IsEventLoaded() { return S().GameEventFetchStatus == EventFetchStatus::Success; }
    static bool IsEventLoadedWithError();
    /// Once the app is back: at most twice an hour.
    static Task<> WaitAndFetchEventData();
    static void ClearCurrentEvent();
    /// Makes the level's event the present one.
    static void OnEnterEvent(const std::string& levelId);
    /// None when the level has no event.
    static Ref<ZoEventDefinition> GetCurrentEvent(std::string_view levelId);
    /// Begins the event for new players.
    static void StartInitalEvent();
    static bool IsSteamEvent(const ZoEventDefinition& event);

    static void Register();

private:
    using Records = std::vector<ZoLiveEventResponse>;
    static Task<> FetchFromServer();
    static void LoadInitialEvent();
    static Records ReadLocalCopy();
    static void OnEventSuccess(Records records, bool isCached);
    static void AddEvent(ZoLiveEventResponse record);
    static void FetchPictures(const Shared<ZoEventDefinition>& event);
};
