#pragma once
#include "assets/CRMImageDownloader.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "events/live/ZoEventDefinition.h"
#include "save/records/EventRecords.h"

class DrawnObject;
class MatchObjectDefinition;
class ModalDialogDefinition;
class ModalGeneric1ButtonDefinition;
struct SaveData_PlayerData;

ENUM(EventFetchStatus, NotInitialized, InProgress, Success, Error, BundleFailed)

/// The live events: one for each event level. They come from the game's server, or from the last list that it
/// gave; new players first get an event of their own (ZoEventManager.cpp). What the player does in an event's
/// level earns points, and these its rewards (ZoEventManager_Points.cpp).
struct ZoEventManager {
    static constexpr const char* CACHED_EVENT_KEY = "localEventCacheKey_multiple";
    static constexpr const char* k_initialEvent = "Level_Event_Novice";
    static constexpr const char* k_finalRewardShown = "FINAL_EVENT_REWARD_SHOWN";

    struct Statics {
        Shared<ZoEventDefinition> eventDefinition;  // the present one
        std::vector<Shared<ZoEventDefinition>> events;
        Observable<EventFetchStatus> GameEventFetchStatus = EventFetchStatus::NotInitialized;
        bool initalEventStarted = false;
        int64_t initalEventStartTime = 0;  // Unix seconds

        std::vector<SaveData_Event> userEventData;         // of each event that the player ever heard of
        Shared<ZoEventDefinition> ClickedEventDefinition;  // the one that popups are about
        std::string _eventOfferPurchaseKey;         // the level of the event whose offer is being bought
        std::optional<bool> RewardPopupAutoShown;   // once it is known
        List<Ref<DrawnObject>> _requiresHighlight;  // bubbles with rewards for points

        bool didRetry = false;             // a list had an event that is over
        double _lastWaitAndFetchTime = 0;  // after a pause
        Shared<CRMImageDownloader> imageDownloader;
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

    // ---- Points and rewards (ZoEventManager_Points.cpp) ----
    /// Adds points to the present event, and hands over the rewards that they reach: on the board of a camp,
    /// else the next time that the player is there. Answers these.
    static List<std::string> RecieveEventCurrency(int value, Vector2 place);
    /// The last rewards that games before this one told of, and didn't give.
    static void GiveMissedRewards();
    static int GetCurrentEventCurrency();
    /// What an action with such a thing is worth.
    static int GetActionRewardValue(GameActionTypeID action, const MatchObjectDefinition& kind);
    /// The same for combos, by how long they are.
    static int GetActionRewardValue(GameActionTypeID action, int actionStep);
    static bool IsPlayerInEventLevelAndEventIsPlayable(std::string_view levelId);
    /// Whether the player is in the level of the present event, and can play it.
    static bool IsEventPlayed();
    static bool AreEventsUnlockedForPlayer(const ZoEventDefinition& event);
    static bool CanSeeEventPopup();
    /// How the present event stands, on its bar.
    static void RefreshEventUI();
    static void HighlightReceivedRewards();
    /// Once, when all chains of goals are done. False when there is nothing to hand over.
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
    /// The first that the player has begun and that isn't over. None without one.
    static Ptr<SaveData_Event> GetEventUnderWay();
    static bool AreAnyEventsUnderway() { return bool(GetEventUnderWay()); }
    static bool IsUserPlayedTheEvent(const std::string& levelId, const std::string& eventId);
    /// Whether this build may play it, whatever the name says.
    static bool isLevelEventInvalid(int minGameCode);
    static bool CanPlay(const ZoEventDefinition& event);

    // Each answers for one event, once: it then counts as shown, or as decided.
    static bool ShouldShowEventTeaser();
    static bool ShouldShowEventPromo();
    static Ptr<SaveData_Event> ShouldShowUpSellPopup();
    static Ptr<SaveData_Event> ShouldShowEventDoublePopup();
    /// Nothing more is offered for it.
    static void NoteDecided(const SaveData_Event& event);
    /// Tells the player of an event that he can play now. None when he knows of them all.
    static Shared<ModalDialogDefinition> DueAnnouncement();
    /// Tells him of one that is still to come.
    static Shared<ModalDialogDefinition> DueTeaser();

    // ---- Into an event (ZoEventManager_Entry.cpp) ----
    static void OnEventButtonClick(const std::string& levelName);
    static void ShowLiveEventEntryPopup();
    /// A dialog under the event's name.
    static Shared<ModalGeneric1ButtonDefinition> NoteOf(const ZoEventDefinition& event, std::string text);
    /// A new event begins on a new map.
    static Task<> EnterEvent(Shared<ZoEventDefinition> event);

    /// A steam event comes first; none when nothing is live.
    static Ref<ZoEventDefinition> GetEventByEventOffer();
    static void PrepareBuyEventOffer();
    static Ref<ZoEventDefinition> GetCurrentEventByEventOffer();

    /// Boards of events that are over. True when the saves are on disk without them.
    static Task<bool> RemoveUnusedEventMapData();

    // For developers.
    static Task<> ClearEventData(std::string eventName);
    static Task<> ClearUserEventData();
    static void EndNow();
    struct DebugEvent {
        std::string name;
        int64_t teaser = 0, start = 0, end = 0;  // Unix seconds
    };
    /// Comes with each list from the server, in a developer's game.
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
    /// He has seen what it is about, and isn't told again.
    static void NotePromoShown(const ZoEventDefinition& event);
};
