#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"

class ConsoleCommands;
class DrawnObject;

/// The developer panel's switches that the game itself reads. A player's game keeps these values.
struct SROptions {
    // Read only while `GameDebugHelper::isDebugMode` is on.
    bool OnApplicationPauseBug = false;           // levels are saved the moment they have loaded
    bool OnApplicationPauseBugReProduct = false;  // a level may be saved while it still loads
    bool SaveDataPlayerError = false;             // a record without a user fails to load
    bool FirebaseAutoLogout = false;              // signed out right before the game begins
    bool DoNotLoadAutoSave = false;
    bool Event_ChineseLong = false, Event_Steam = false;  // features of event levels
    bool FakeStore = false;                               // payments end as the developer says
    bool DelayBillingInitialization = false;
    float DelayBillingTime = 0;
    bool UseDefaultAds = true;
    bool EventDelay = false;           // events begin two hours from now
    bool LoadAdditionalEvent = false;  // another event comes beside one under test
    bool TEST_ADMOD_FAIL = false;      // films fail to play
    bool SimulateSyncIgnore = false;   // a save is never reported as done
    bool TestSQLiteException_IO_NO_SPACE = false;
    bool DelayDirtyTime = false;
    bool NetworkLag = false;  // answers come late; see `SetNetworkLag`
    float NetWorkLagTime = 5;

    // Read always.
    bool DelayShowPurchase = false;
    bool IsBillingTestMode = false;
    float BillingPrice = 0.01f;
    bool ServerTimedBundleTimeout = false;
    bool DevelopedMode = false;  // shows toasts for developers
    bool TestLevelEventError3 = false;
    bool UseOldSaveLevel = false;
    bool ShowLocalID = false;      // of goals, where their panel names them
    bool ManualWakeSleep = false;  // dragons are sent to bed and woken by hand
    bool AskAfterWins = false;     // what the player thinks, and whether to remind him of the game
    bool LootBoxInfo = false;      // what can be drawn for gems tells its chances
    bool VictoryChests = true;     // wins bring chests
    bool Challenges = true;        // some places have a challenge
    bool ChallengeStages = true;   // which is won three times, not once
    bool TestSyncBug = false;      // leaves the side copies of deleted databases

    /// From then on the transport holds answers back by the present `NetWorkLagTime`; in developer mode a
    /// change of that counts at once.
    void SetNetworkLag(bool on);

    // ---- In the game: devtools/SROptions_Objects.cpp ----

    /// Brings the scene's `ConsoleCommands`, unless they are there.
    static void InitConsole();
    static ConsoleCommands& Commands();

    /// What the info bar shows, on request with all living ones of its kind. Nothing, and the developer is
    /// told so, when it shows nothing.
    static List<Ref<DrawnObject>> GetSelectedObjects(bool withItsKind = false);
    /// For options that need one; none, and a second word to the developer, without it.
    static Ref<DrawnObject> GetSelectedObject();
    /// Those on the board that pass the test; the dead and those of keyholes on request.
    static List<Ref<DrawnObject>> GM_GetAllObjects(bool (*test)(const DrawnObject&), bool withDead = false);

    /// Once the panel can be opened, it can win levels, too.
    static void AddSuperRoot();

    // ---- Kept between runs ----
    static bool IsReadConfFilesFromPersistentDataPath();
    static void SetReadConfFilesFromPersistentDataPath(bool on);
    /// What the services log: most of it at the start.
    static bool IsServicesLogOn();
    static void SetServicesLog(bool on);
    /// Whether every call of the server is to fail. False until the server's client has asked.
    static bool UseUnreachableServer();
    static bool InitServerTest();  // asks for the first time
    /// Does nothing, and answers so, before that.
    static bool SetUnreachableServer(bool on);
    static constexpr const char *k_addsEventSuffix = "DEBUG_AddSuffix2TestEvent",
                                *k_eventSuffix = "DEBUG_SuffixTestEvent";
    /// Behind the ids of events under test; empty unless it is switched on.
    static std::string TestEventSuffix();

    static SROptions& S() { return Static<SROptions>(); }

private:
    bool m_serverInited = false, m_hasSuperRoot = false;
};

/// What the native side says of a developer's device; all off for players.
struct GameDebugHelper {
    bool isDebugMode = false;
    bool TestStuck = false;          // given; nothing in the game reads it
    bool TestInvalidDBFile = false;  // Play finds a damaged database
    bool isEventDevelopMode = false;
    bool IsInReview = false;
    bool skipInitialEvent = false;
    std::string Debug_Server_Url;

    static GameDebugHelper& S() { return Static<GameDebugHelper>(); }
};
