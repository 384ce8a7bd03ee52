#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/App.h"
#include "events/live/ZoEventManager.h"
#include "level/AlarmClocks.h"
#include "level/Level.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/PlayerRecord.h"
#include "save/records/SettingsRecord.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "shop/ShopSaveManager.h"
#include "tests/base/save/PlayedGame.h"
#include "worldmap/tips/TomeTip.h"

namespace {
constexpr const char* k_damaged = R"({"0":5,)";

struct DataLoad : PlayedGame {};
}  // namespace

TEST_F(DataLoad, SavedDataComesBackAndUnusedFieldsAreKept) {
    SaveData_PlayerData player;
    player.m_wasSavedInLevel = true;
    player.m_savedInLevelID = "Level_1";  // it was never saved itself
    player.m_guidCounter = 7000;
    player.m_CrackAllBubble = true;
    player._orb_settings = 0xff & ~8;
    player.m_totalDragonActions = 12;
    Write("_playerData", player);
    SaveData_Settings settings;
    settings.m_tapConfirmOn = false;
    settings.m_CommonSettings = ModalSettingsCommonEnum::LockModeTutorialSeen;
    settings.m_preferBarId = 2;
    Write("_Settings", settings);
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    const GameSettings& now = GameSettings::S();
    EXPECT_TRUE(now.CrackAll && now.SortOrbConfirm && now.LockModeTutorialSeen);
    EXPECT_FALSE(now.ShowOrbInfo || now.TapConfirmSettingOn || now.CameraFreeViewTutorialSeen);
    EXPECT_EQ(now.PreferBarId, 0);

    GameSettings::S().CrackAll = false;
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    auto saved = ZoSaveLoad::Load<SaveData_PlayerData>("_playerData").value();
    EXPECT_GT(saved.m_guidCounter, 7000u);
    EXPECT_FALSE(saved.m_CrackAllBubble);
    EXPECT_EQ(saved.m_totalDragonActions, 12);
    EXPECT_EQ(saved.m_savedInLevelID, "Level_Home");
    for (const char* file : ZoSaveLoad::essentialFiles) EXPECT_NE(Saved(file), "") << file;
}

TEST_F(DataLoad, OneTimeEventsAreRememberedAfterARestart) {
    constexpr const char* k_tip = "Start_Gate";
    struct {
        const char* what;
        void (*happen)();
        bool (*hasHappened)();
    } cases[] = {
        {"a tip", [] { TomeTip::S().TipsShownBefore.Add(k_tip); },
         [] { return TomeTip::Find(k_tip)->EverViewed; }},
        {"a tune is learned", [] { GameSettings::S().OwnedMusic.Add("Stepping_Stones"); },
         [] { return GameSettings::S().OwnedMusic.Contains("Stepping_Stones"); }},
        {"stars bring an alarm clock", [] { ZoAlarmClockManager::S().spawnedStarGoals.insert(10); },
         [] { return ZoAlarmClockManager::S().spawnedStarGoals.contains(10); }},
        {"dragons sleep shorter", [] { ZoAlarmClockManager::OnPurchaseAlarm("alarm_bonus_1"); },
         [] { return ZoAlarmClockManager::GetSleepReduction() == 15; }},
        {"time for nothing", [] { ZoChallengeLevelController::S().hasReceivedFreeTimeBoost = true; },
         [] { return ZoChallengeLevelController::S().hasReceivedFreeTimeBoost; }},
        {"the starter pack", [] { ShopSaveManager::S().DidPurchaseStarterPack = true; },
         [] { return ShopSaveManager::S().DidPurchaseStarterPack; }},
        {"a first purchase that counts double", [] { ShopSaveManager::S().HardCoinIDsPurchased = {"a"}; },
         [] { return ShopSaveManager::S().HardCoinIDsPurchased.size() == 1; }},
        {"something limited", [] { ShopSaveManager::CountLimitedPurchase("a"); },
         [] { return ShopSaveManager::LimitedPurchases("a") == 1; }},
        {"the first event begins", [] { ZoEventManager::S().initalEventStarted = true; },
         [] { return ZoEventManager::S().initalEventStarted; }}};
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    for (const auto& each : cases) {
        EXPECT_FALSE(each.hasHappened()) << each.what;
        each.happen();
    }
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    ASSERT_GE(PlayAgain(), GameStateID::WorldMap);
    for (const auto& each : cases) EXPECT_TRUE(each.hasHappened()) << each.what;
}

TEST_F(DataLoad, NoGuidIsReusedAfterTheGameWasKilled) {
    std::set<uint64_t> used;
    for (int hours : {0, 1, -1, -1}) {  // the clock goes on, is set back, and stands still
        SCOPED_TRACE(hours);
        frameclock::SetFixedStep(1 / 60.0, DateTime(2026, 5, 1, 12 + hours).Ticks());
        ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
        for (int i = 0; i < 5; ++i) {
            Ref<DrawnObject> flower = DrawnObject::CreateInFreeCell("Flower_1", {});
            RunFrame();
            EXPECT_TRUE(used.insert(flower->Guid()).second);
        }
        ResetEngine();
        StartStore();
    }
}

TEST_F(DataLoad, ContinuesWithoutAnUnreadableTable) {
    static bool isDamaged = true, isReadOn = false;
    LoadScript::Read(LoadScriptID::Shouts, [] {
        if (isDamaged) throw FormatError("no table");
    });
    LoadScript::Read(LoadScriptID::Shouts, [] { isReadOn = true; });
    LogCapture log;
    EXPECT_EQ(PlayInCamp(), GameStateID::InLevel);
    EXPECT_TRUE(log.Has("load_Shouts_error"));
    EXPECT_FALSE(isReadOn) << "the rest of the loading depends on it";
    isDamaged = false;  // these readers stay until the process ends
}

TEST_F(DataLoad, AnUnreadableRecordIsLeftAsItIs) {
    Write("_Settings", k_damaged);
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    EXPECT_EQ(Saved("_Settings"), k_damaged);
    EXPECT_NE(Saved("_playerData"), "");
}

TEST_F(DataLoad, PlayEndsIfThePlayersRecordIsUnreadable) {
    Write("_playerData", k_damaged);
    ASSERT_EQ(Play(), GameStateID::Error);
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
    ZoSaveLoad::SaveEssentials();
    FlushSync();
    EXPECT_EQ(Saved("_playerData"), k_damaged);
}

TEST_F(DataLoad, AnInvalidTimeDoesNotPreventPlaying) {
    SaveData_PlayerData player;
    player.timeOfLastDailyChest = -1;
    player.victoryChestsInventory = {{"Chest_1", INT64_MAX, true}};
    Write("_playerData", player);
    EXPECT_EQ(Play(), GameStateID::WorldMap);
}

TEST_F(DataLoad, PlayEndsAfterAFailedRestore) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    ZoSyncManager::Instance()->SetDamaged("_playerData");
    Game::ReloadFromSave();
    Game::Request_LoadWorldMap();  // by work that was still under way
    for (int frame = 0; frame < 100; ++frame) RunFrame();
    EXPECT_EQ(Game::S().GameState, GameStateID::Error);
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
}

TEST_F(DataLoad, UnreadableSavesAreReportedInTheLoader) {
    struct Unreadable : ZoSyncManagerSQLite {
        Task<bool> LoadGameState() override { throw FormatError("no saves"); }
    };
    struct Case {
        bool hasSave, failsInRepair;
        const char* report;
    };
    for (Case each : {Case{false, false, "loadEmptySaveFileError"},
                      {true, false, "LoadGameState_exception"},
                      {true, true, "load12error"}}) {
        ResetEngine();
        ZoSyncManager::SetEnabled(true);
        ZoSyncManager::CreateInstance(Make<Unreadable>());
        if (each.hasSave) Write("_Settings", SaveData_Settings());
        ZoSyncManagerSQLite::S().inRepired = each.failsInRepair;
        ZoSyncManagerSQLite::S().readBackup = []() -> std::optional<ZoSyncManagerSQLite::Backup> {
            throw FormatError("no backup");
        };
        LogCapture log;
        ASSERT_EQ(Play(), GameStateID::Error);
        EXPECT_TRUE(log.Has(each.report)) << each.report << log.Text();
        EXPECT_EQ(Scenes::Active(), "Scene__GameLoader");
        EXPECT_TRUE(FindNode("FatalFailure"));
    }
}

TEST_F(DataLoad, ProgressIsSavedEveryMinuteAndWhenMinimised) {
    frameclock::SetFixedStep(0.1);
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"anna"}); };
    auto saved = [] { return std::stoll(RowsOf(DatabasePath())["__timeStamp"]); };
    auto play = [](int seconds) {
        for (int i = 0; i < seconds * 10; ++i) RunFrame();
    };
    play(62);
    EXPECT_TRUE(RowsOf(DatabasePath()).contains("Level_Home"));
    int64_t first = saved(), backup = LocalBinaryDBMgr::GetInstance().GetBinWriteTime("anna");
    EXPECT_GT(backup, 0);
    play(60);
    EXPECT_NEAR(saved() - first, 60, 2);
    int64_t second = saved();
    play(20);
    EXPECT_EQ(saved(), second);
    App::Paused()(true);
    EXPECT_GT(saved(), second + 10);
    play(300);
    EXPECT_GE(LocalBinaryDBMgr::GetInstance().GetBinWriteTime("anna"), backup + 300);
}

TEST_F(DataLoad, PlayEndsIfNothingHasBeenSavedForTooLong) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Level::S().autoSaveInterval = 1e9f;
    frameclock::SetFixedStep(0.1);
    auto runFor = [](int seconds) {
        for (int frame = 0; frame < seconds * 10; ++frame) RunFrame(false);
    };
    runFor(200);
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    runFor(200);
    EXPECT_EQ(Game::S().GameState, GameStateID::InLevel);
    runFor(110);
    EXPECT_EQ(Game::S().GameState, GameStateID::Error);
}
