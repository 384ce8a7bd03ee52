#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"

class ConsoleCommands;
class DrawnObject;

/// The developer panel's switches that the game itself reads. In a player's game they keep these values.
struct SROptions {
    // Read only while `GameDebugHelper::isDebugMode` is on.
    bool OnApplicationPauseBug = false;           // levels are saved as soon as they have loaded
    bool OnApplicationPauseBugReProduct = false;  // a level may be saved while it is still loading
    bool SaveDataPlayerError = false;             // a record without a user fails to load
    bool FirebaseAutoLogout = false;              // signed out right before the game begins
    bool DoNotLoadAutoSave = false;
    bool Event_ChineseLong = false, Event_Steam = false;  // features of event levels
    bool FakeStore = false;                               // payments end as the developer chooses
    bool DelayBillingInitialization = false;
    float DelayBillingTime = 0;
    bool UseDefaultAds = true;
    bool EventDelay = false;           // events begin two hours from now
    bool LoadAdditionalEvent = false;  // loads another event beside the one under test
    bool TEST_ADMOD_FAIL = false;      // films fail to play
    bool SimulateSyncIgnore = false;   // a save is never reported as done
    bool TestSQLiteException_IO_NO_SPACE = false;
    bool DelayDirtyTime = false;
    bool NetworkLag = false;  // answers arrive late; see `SetNetworkLag`
    float NetWorkLagTime = 5;

    // Always read.
    bool DelayShowPurchase = false;
    bool IsBillingTestMode = false;
    float BillingPrice = 0.01f;
    bool ServerTimedBundleTimeout = false;
    bool DevelopedMode = false;  // shows toasts for developers
    bool TestLevelEventError3 = false;
    bool UseOldSaveLevel = false;
    bool ShowLocalID = false;      // of goals, shown in their panel
    bool ManualWakeSleep = false;  // dragons are sent to bed and woken by hand
    bool AskAfterWins = false;     // for a rating, and whether to send reminders
    bool LootBoxInfo = false;      // shows the odds of what can be drawn for gems
    bool VictoryChests = true;     // wins bring chests
    bool Challenges = true;        // some places have a challenge
    bool ChallengeStages = true;   // challenges have three stages, not one
    bool TestSyncBug = false;      // keeps the side copies of deleted databases

    /// Makes the transport delay answers by the current `NetWorkLagTime`; in developer mode, changing
    /// that takes effect at once.
    void SetNetworkLag(bool on);

    // ---- In the game: devtools/SROptions_Objects.cpp ----

    /// Creates the scene's `ConsoleCommands` if they don't exist yet.
    static void InitConsole();
    static ConsoleCommands& Commands();

    /// The object in the info bar, on request with all living ones of its kind. If there is none, the list is
    /// empty and the developer is told.
    static List<Ref<DrawnObject>> GetSelectedObjects(bool withItsKind = false);
    /// For options that need one. Without a selection, gives none and tells the developer so again.
    static Ref<DrawnObject> GetSelectedObject();
    /// The objects on the board that pass the test; on request also dead ones and those of keyholes.
    static List<Ref<DrawnObject>> GM_GetAllObjects(bool (*test)(const DrawnObject&), bool withDead = false);

    /// Adds an option to win levels to the developer panel.
    static void AddSuperRoot();

    // ---- Kept between runs ----
    static bool IsReadConfFilesFromPersistentDataPath();
    static void SetReadConfFilesFromPersistentDataPath(bool on);
    /// Whether the services write logs, most of them at startup.
    static bool IsServicesLogOn();
    static void SetServicesLog(bool on);
    /// Whether every call to the server is to fail. False until the server's client has asked.
    static bool UseUnreachableServer();
    static bool InitServerTest();  // the client's first question
    /// Before that it does nothing and returns false.
    static bool SetUnreachableServer(bool on);
    static constexpr const char *k_addsEventSuffix = "DEBUG_AddSuffix2TestEvent",
                                *k_eventSuffix = "DEBUG_SuffixTestEvent";
    /// Appended to the ids of events under test; empty unless switched on.
    static std::string TestEventSuffix();

    static SROptions& S() { return Static<SROptions>(); }

private:
    bool m_serverInited = false, m_hasSuperRoot = false;
};

/// What the native side reports about a developer's device; all off for players.
struct GameDebugHelper {
    bool isDebugMode = false;
    bool TestStuck = false;          // given; nothing in the game reads it
    bool TestInvalidDBFile = false;  // pressing Play finds a damaged database
    bool isEventDevelopMode = false;
    bool IsInReview = false;
    bool skipInitialEvent = false;
    std::string Debug_Server_Url;

    static GameDebugHelper& S() { return Static<GameDebugHelper>(); }
};
