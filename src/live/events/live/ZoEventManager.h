#pragma once
#include "assets/CRMImageDownloader.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "events/live/ZoEventDefinition.h"
#include "level/PlayedEvents.h"
#include "save/records/EventRecords.h"

class DrawnObject;
class MatchObjectDefinition;
class ModalDialogDefinition;
class ModalGeneric1ButtonDefinition;
struct SaveData_PlayerData;

ENUM(EventFetchStatus, NotInitialized, InProgress, Success, Error, BundleFailed)

/// The live events, one for each event level. They come from the game's server, or from its last known list;
/// new players first get an event of their own (ZoEventManager.cpp). Playing in an event's level earns
/// points, and these earn its rewards (ZoEventManager_Points.cpp). What the game itself needs to know of them
/// is in `PlayedEvents`.
struct ZoEventManager : PlayedEvents {
    static constexpr const char* CACHED_EVENT_KEY = "localEventCacheKey_multiple";
    static constexpr const char* k_initialEvent = "Level_Event_Novice";
    static constexpr const char* k_finalRewardShown = "FINAL_EVENT_REWARD_SHOWN";

    struct Statics {
        Shared<ZoEventDefinition> eventDefinition;  // the current one
        std::vector<Shared<ZoEventDefinition>> events;
        Observable<EventFetchStatus> GameEventFetchStatus = EventFetchStatus::NotInitialized;
        bool initalEventStarted = false;
        int64_t initalEventStartTime = 0;  // Unix seconds

        std::vector<SaveData_Event> userEventData;         // for every event the player ever heard of
        Shared<ZoEventDefinition> ClickedEventDefinition;  // the event that popups are about
        std::string _eventOfferPurchaseKey;                // level of the event whose offer is being bought
        std::optional<bool> RewardPopupAutoShown;          // unknown until asked
        List<Ref<DrawnObject>> _requiresHighlight;         // bubbles with rewards for points

        bool didRetry = false;             // a list contained an event that is over
        double _lastWaitAndFetchTime = 0;  // time of the last fetch after a pause
        Shared<CRMImageDownloader> imageDownloader;
    };
    static Statics& S() { return Static<Statics>(); }

    /// Does nothing if one is in progress.
    static void LoadEvent();
    static bool ShouldTryFetchNewEvent();
    /// The camp or the world map has loaded: fetches events if there is no current one, or it is over.
    static void OnSceneLoaded();
    static bool IsEventLoaded() { return S().GameEventFetchStatus == EventFetchStatus::Success; }
    static bool IsEventLoadedWithError();
    /// When the app returns to the foreground: at most twice an hour.
    static Task<> WaitAndFetchEventData();
    static void ClearCurrentEvent();
    /// Makes the level's event the current one.
    static void OnEnterEvent(const std::string& levelId);
    /// None if the level has no event.
    static Ref<ZoEventDefinition> GetCurrentEvent(std::string_view levelId);
    /// Whether the event that the player last played in that level is still running. None while events are
    /// being fetched.
    static std::optional<bool> IsStillRunning(const std::string& levelId);
    /// Starts the event for new players.
    static void StartInitalEvent();
    static bool IsSteamEvent(const ZoEventDefinition& event);

    static void Register();

    // ---- Points and rewards (ZoEventManager_Points.cpp) ----
    /// Adds points to the current event, and gives the rewards that they reach: in a camp onto its board,
    /// otherwise the next time that the player is there. Returns the rewards.
    static List<std::string> RecieveEventCurrency(int value, Vector2 place);
    /// Final rewards that earlier versions announced but never gave.
    static void GiveMissedRewards();
    static int GetCurrentEventCurrency();
    /// The points for an action with such a thing.
    static int GetActionRewardValue(GameActionTypeID action, const MatchObjectDefinition& kind);
    /// The same for combos, by length.
    static int GetActionRewardValue(GameActionTypeID action, int actionStep);
    static bool IsPlayerInEventLevelAndEventIsPlayable(std::string_view levelId);
    /// Whether the player is in the current event's level, and can play it.
    static bool IsEventPlayed();
    static bool AreEventsUnlockedForPlayer(const ZoEventDefinition& event);
    /// Updates the current event's bar.
    static void RefreshEventUI();
    static void HighlightReceivedRewards();
    /// For when all chains of goals are done. Works once; false if there is nothing to give.
    static bool TryGiveEndMissionReward();
    static bool RewardPopupAutoShown();
    static void SetRewardPopupAutoShown();

    // ---- What the player knows of events (ZoEventManager_Records.cpp) ----
    static Ptr<SaveData_Event> GetEventSaveDataByID(std::string_view id);
    static Ptr<SaveData_Event> GetEventSaveData(const ZoEventDefinition& event) {
        return GetEventSaveDataByID(event.GetID());
    }
    static Ptr<SaveData_Event> GetEventSaveDataForCurrentEvent();
    static bool HasEventBeenStarted(const ZoEventDefinition& event);
    static void AddLevelToStartedList(const ZoEventDefinition& event);
    /// The first event that the player has begun and that isn't over, if any.
    static Ptr<SaveData_Event> GetEventUnderWay();
    static bool AreAnyEventsUnderway() { return bool(GetEventUnderWay()); }
    /// Despite its name: whether this build may play it.
    static bool isLevelEventInvalid(int minGameCode);
    static bool CanPlay(const ZoEventDefinition& event);

    // The first two report an event only once, the others until the player has decided.
    static bool ShouldShowEventTeaser();
    static bool ShouldShowEventPromo();
    static Ptr<SaveData_Event> ShouldShowUpSellPopup();
    static Ptr<SaveData_Event> ShouldShowEventDoublePopup();
    /// After the new players' event, notes that the game could now ask for a rating.
    static void NoteDecided(const SaveData_Event& event);
    /// Announces an event that the player can play now. None if all have been announced.
    static Shared<ModalDialogDefinition> DueAnnouncement();
    /// Announces an event that hasn't begun yet.
    static Shared<ModalDialogDefinition> DueTeaser();

    // ---- Entering an event (ZoEventManager_Entry.cpp) ----
    static void OnEventButtonClick(const std::string& levelName);
    static void ShowLiveEventEntryPopup();
    /// A dialog titled with the event's name.
    static Shared<ModalGeneric1ButtonDefinition> NoteOf(const ZoEventDefinition& event, std::string text);
    /// A new event starts on a fresh map.
    static Task<> EnterEvent(Shared<ZoEventDefinition> event);

    /// Prefers a steam event; none if nothing is live.
    static Ref<ZoEventDefinition> GetEventByEventOffer();
    static void PrepareBuyEventOffer();
    static Ref<ZoEventDefinition> GetCurrentEventByEventOffer();

    // For developers.
    static Task<> ClearEventData(std::string eventName);
    static Task<> ClearUserEventData();
    static void EndNow();
    struct DebugEvent {
        std::string name;
        int64_t teaser = 0, start = 0, end = 0;  // Unix seconds
    };
    /// Added to each list from the server in a developer's game.
    static void SetDebugEvent(const DebugEvent& event);
    static bool HasDebugEvent();
    static void DeleteDebugEvent();
    static void EndDebugEvent();

private:
    using Records = std::vector<ZoLiveEventResponse>;
    static Task<> FetchFromServer();
    static Task<Records> FetchDebugEvents();
    static std::optional<ZoLiveEventResponse> GetInitialEvent();
    static void LoadInitialEvent();
    static void StartInitalEventOncePossible();
    static Records ReadLocalCopy();
    static void OnEventSuccess(Records records, bool isCached);
    static void AddEvent(ZoLiveEventResponse record);
    static void FetchPictures(const Shared<ZoEventDefinition>& event);

    static void OnGameAction(GameActionTypeID action, Ref<DrawnObject> target, int count);
    static void SaveEventData(const ZoEventDefinition& event);
    static bool DoesCurrentAndActiveEventExist(ZoEventDefinition& event);
    /// The player has seen what it is about, and isn't told again.
    static void NotePromoShown(const ZoEventDefinition& event);
};
