#include <random>
#include <tuple>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "engine/platform/App.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "foundation/TimerService.h"
#include "level/CampRepairs.h"
#include "level/Component_LevelMeter.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "localserver/LocalServer.h"
#include "login/ChannelHelper.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "rewards/RewardActions.h"
#include "rewards/ServerRewardMgr.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/SaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/OwnedMonstersRecord.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RewardData.h"
#include "server/client/UserInfo.h"
#include "sound/MusicManager.h"
#include "tests/game/board/SmallBoard.h"
#include "tests/game/level/LevelLife.h"
#include "text/LanguageManager.h"
#include "ui/Component_NGUI_GoalProgressPopup.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/LevelExit.h"
#include "ui/ToggleDisabledToast.h"
#include "ui/VictoryScreen.h"

namespace {
constexpr const char* k_dragon = "Dragon_Rock_3_Root";
}  // namespace

TEST_F(LevelLife, HoneyHoldsWhatLiesOnIt) {
    Play();
    Go("Level_Islet_1");
    int held = 0, loose = 0;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
        if (thing->Definition->PrefabName != "Mushroom_1" || thing->Dead()) continue;
        bool isHeld = thing->Footprint().Anchor()->IsSticky;
        EXPECT_EQ(thing->IsInADraggableState(), !isHeld);
        ++(isHeld ? held : loose);
    }
    EXPECT_GT(held, 0);
    EXPECT_GT(loose, 0);
}

TEST_F(LevelLife, AVisitIsResumedUntilItEnds) {
    Play();
    Go("Level_1");
    Put("Chest_5");
    for (int i = 0; i < 120; ++i) RunFrame(false);
    float time = Current().PlayerTime;
    EXPECT_NEAR(time, 2, 0.1);
    Current().UpdatePointsCount(30);
    // The game is minimised, also while leaving: it counts as one exit.
    Await(Game::SaveCurrentSceneAndPlayerData(false));
    Game::LoadLevel("Level_Home");
    Await(Game::SaveCurrentSceneAndPlayerData(false));
    RunUntilIn("Level_Home");
    EXPECT_EQ(Stats("Level_1").m_timesExitedWithoutEnd, 1);
    Go("Level_1");
    EXPECT_EQ(Count("Chest_5"), 1);
    EXPECT_EQ(Current().Points, 30);
    EXPECT_NEAR(Current().PlayerTime, time, 0.2);

    Current().SetState(LevelStateID::Resetting);
    RunUntilIn("Level_Home");
    EXPECT_EQ(Saved("Level_1"), "");
    EXPECT_EQ(Stats("Level_1").m_timesExitedWithoutEnd, 0);
    NecessaryLevelData::Of("Level_1").Stats.m_timesExitedWithoutEnd = 5;  // from a visit that was discarded
    Go("Level_1");
    EXPECT_EQ(Current().Data.Stats().m_timesExitedWithoutEnd, 0);
    EXPECT_EQ(Count("Chest_5"), 0);

    Game::Defeated();
    Game::LevelCompleted();  // too late
    RunUntilIn("Level_Home");
    SaveData_LevelStats stats = Stats("Level_1");
    EXPECT_EQ(stats.m_timesLost, 1);
    EXPECT_EQ(stats.m_timesWon, 0);
    EXPECT_EQ(stats.m_timesExitedWithoutEnd, 0);
}

TEST_F(LevelLife, PlayersWithoutACampAreToldHowToGetThere) {
    Play();
    Localization::Initialize();
    Go("Level_1");
    Game::S().m_mostRecentHomeID.clear();
    for (bool isOnMap : {false, true}) {
        if (isOnMap) ConsoleCommands::UnlockLevel("Level_Start_4", 1);
        LevelExit::ShowLevelOptions();
        RunFrame(false);
        Ref<Node> camp = FindComponent<Component_NGUI_ModalLevelOptions>()->GetNode()->Find("Ways/Camp");
        EXPECT_FALSE(camp->GetComponent<UiButton>()->IsUsable());
        EXPECT_EQ(camp->GetComponent<ToggleDisabledToast>()->ToastString,
                  Localization::Get(isOnMap ? "Misc/Level_NoCamp" : "Script/Dialog_CampButtonFail_Body"));
        PopupManager::HideCurrent();
    }
}

TEST_F(LevelLife, ASummonedDragonComesHomeEmptyHandedHoweverTheLevelEnds) {
    static const std::string islet = "Level_Islet_2";
    struct {
        const char* what;
        void (*end)();
    } ends[] = {{"the player begins it anew",
                 [] {
                     Current().SetState(LevelStateID::Resetting);
                     for (int i = 0; i < 60 && CountSaved(islet, "Chest_5") == 0; ++i) RunFrame();
                     EXPECT_EQ(CountSaved(islet, "Chest_5"), 1) << "the dragon left it there";
                 }},
                {"the server resets it while it is played",
                 [] {
                     ConsoleCommands::ResetLevel(islet);
                     Game::Request_LoadHome(false);
                 }},
                {"it is thrown away later", [] {
                     Go("Level_Home");
                     ZoSaveLoad::ClearLevelData(islet).Forget();
                 }}};
    Play();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Put(k_dragon);
    RunFrame();
    for (const auto& each : ends) {
        SCOPED_TRACE(each.what);
        Go(islet);
        Ref<DrawnObject> whistle = Put("Whistle_2");
        whistle->CreatedByMatch = true;
        ASSERT_TRUE(CustomCalls::Run("Created_DragonPortal_Random", whistle));
        RunFrame();
        ASSERT_EQ(Monster::S().Monsters.Count(), 1);
        Monster::S().Monsters[0]->CarryAndDrop(Put("Chest_5"));
        RunFrame();
        each.end();
        RunUntilIn("Level_Home");
        RunFrame();
        EXPECT_EQ(Monster::S().Monsters.Count(), 1);
        EXPECT_GT(MusicManager::Instance()->AudioPlayer()->Baseline(), 0);
        Flush();
        auto owned = Read<SaveData_OwnedMonsters>("_ownedMonsters");
        ASSERT_EQ(owned->OwnedMonsters.Count(), 1);
        const SaveData_Monster& dragon = *(*owned->OwnedMonsters.begin()).value.m_monsterData;
        EXPECT_TRUE(dragon.IsAtHome());
        EXPECT_FALSE(dragon.m_carryObject);
        EXPECT_EQ(Count("Chest_5"), 0);
    }
}

TEST_F(LevelLife, TheSignOverADoorFollowsItsLevelAndTheLanguage) {
    static const std::string hill = "Level_Outskirts_5";
    Play();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Localization::Initialize();
    Ref<Component_LevelMeter> door = Put("Folded_Door")->m_LevelMeterComponent;
    RunFrame();
    door->currentStatus = ItemLevelStaus::NORMAL;
    door->Click();
    auto expect = [](const std::string& term) {
        auto sign = FindComponent<Component_LevelMeterUI>();
        ASSERT_TRUE(sign);
        EXPECT_EQ(sign->StatueLabel->Text(), Localization::Get(term));
    };
    Go(hill);
    Go("Level_Home");
    expect("Script/HomeStageLabel_3");  // started
    Localization::SetLanguageCode("de");
    LanguageManager::RefreshTexts();
    expect("Script/HomeStageLabel_3");
    ZoSaveLoad::ClearLevelData(hill).Forget();
    expect("Script/HomeStageLabel_2");
}

TEST_F(LevelLife, OnlyThePlayersActionsShowProgressOfAGoal) {
    Play();
    auto countsShown = [] {
        for (int frame = 0; frame < 2 * 60; ++frame) RunFrame();
        return std::ranges::count_if(InLevel_UIEventHandler::Instance()->GoalProgressPopups.Items(),
                                     [](const auto& popup) { return popup->GetNode()->IsActiveInTree(); });
    };
    EXPECT_EQ(countsShown(), 0);  // although the camp has already healed land
    Current().Data.Goals().GetGoal("B_1")->SatisfyOnce();
    EXPECT_EQ(countsShown(), 1);
}

TEST_F(LevelLife, TheDailyChestIsSavedTogetherWithItsWait) {
    Play();
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    const int before = CountSaved("Level_Home", "Chest_1");
    auto tapPlinth = [] {
        ASSERT_EQ(Count("DailyChest_Plinth"), 1);
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object->PrefabName == "DailyChest_Plinth") return object->Tapped();
    };
    tapPlinth();
    auto claimedOnDisk = [] { return Read<SaveData_PlayerData>("_playerData")->totalDailyChestsReceived; };
    int claimed = 0;
    for (int frame = 0; frame < 600 && claimed == 0; ++frame) {
        RunFrame(false);
        claimed = claimedOnDisk();
        int chests = CountSaved("Level_Home", "Chest_1");
        // Both are from the same moment, unless the write ended between these lines.
        if (claimed == claimedOnDisk()) ASSERT_EQ(chests, before + claimed);
    }
    EXPECT_EQ(claimed, 1);

    PlayAgain();
    RunUntilIn("Level_Home");
    tapPlinth();
    RunFrame();
    EXPECT_EQ(Count("Chest_1"), before + 1);
}

TEST_F(LevelLife, AWinCountsOnce) {
    Play();
    Go("Level_1");
    Current().UpdatePointsCount(70);
    Put(k_dragon).As<Monster>()->m_homeLevelID = "Level_Home";
    Game::LevelCompleted();
    Await(ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous));
    EXPECT_TRUE(Read<SaveData_Level>("Level_1")->m_levelComplete);
    // The game is killed before the win is counted, and again right after that.
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    SkipVictoryScreen();
    for (int frame = 0; frame < 3000 && Saved("Level_1") != ""; ++frame) RunFrame(false);
    EXPECT_EQ(Stats("Level_1").m_timesWon, 1);
    PlayAgain();
    RunUntilIn("Level_Home");
    EXPECT_EQ(Stats("Level_1").m_timesWon, 1);
    EXPECT_EQ(Count(k_dragon), 1) << "the dragon has come home";
    EXPECT_GT(Stats("Level_1").m_highScore, 70) << "land that the victory heals counts, too";
    EXPECT_EQ(LevelDataManager::GetNumLevelsWon(), 1);
}

TEST_F(LevelLife, AWinCountsOnceEvenIfMinimisedWhileLeaving) {
    Play();
    Go("Level_1");
    SkipVictoryScreen();
    Current().Data.ProgressReward1 = "Chest_5";
    Current().Data.Stats().m_timesWonSinceLastReward = 100;
    Current().Data.Stats().m_maxStarsAchieved = 2;
    Game::LevelCompleted();
    for (int frame = 0; frame < 3000 && !Game::S().DeleteCurrentLevel; ++frame) RunFrame(false);
    ASSERT_TRUE(Game::S().DeleteCurrentLevel);
    App::Paused()(true);
    EXPECT_EQ(Stats("Level_1").m_timesWon, 1) << "it has been written when the call returns";
    EXPECT_EQ(Stats("Level_1").m_maxStarsAchieved, 2) << "a victory without stars doesn't reduce them";
    EXPECT_EQ(Read<SaveData_BringHome>("_BringHome")->Count(), 1);
    App::Paused()(false);
    RunUntilIn("Level_Home");
    EXPECT_EQ(CountInBubbles("Chest_5"), 1);
    Go("Level_1");
    EXPECT_EQ(Current().m_state, LevelStateID::Playing) << "the level starts again";
    EXPECT_EQ(Current().Data.GetProgressToProgressReward(), 0)
        << "the wins for the next reward start again, too";
}

TEST_F(LevelLife, LandThatHealsWhileMinimisedStillGivesAllOfItsLife) {
    Play();
    Board& board = *Board::Instance();
    int dead = board.DeadCells.Count();
    board.DeadCells.First()->DeathComponent()->HitByLifeParticle(1000, 1, 0);
    App::Paused()(true);
    EXPECT_EQ(board.DeadCells.Count(), dead - 1);
    EXPECT_GT(CountSaved("Level_Home", "Life_Particle_5_Root"), 0) << "it is written together with the board";
}

TEST_F(LevelLife, ALevelRestartsWhenItsMapHasChangedButACampDoesNot) {
    Play();
    Go("Level_1");
    Put("Chest_5");
    Go("Level_Home");
    Put("Chest_5");
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    for (const char* id : {"Level_1", "Level_Home"}) {
        auto save = *Read<SaveData_Level>(id);
        save.m_mapVersion = 0;
        Write(id, save);
    }
    PlayAgain();
    RunUntilIn("Level_Home");
    EXPECT_EQ(Count("Chest_5"), 1) << "the camp is kept";
    Go("Level_1");
    EXPECT_EQ(Count("Chest_5"), 0);
}

// ---- What is saved together ----

TEST_F(LevelLife, ObjectsLeavingTheBoardAreSavedTogetherWithIt) {
    Play();
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    int before = CountSaved("Level_Home", "Flower_1");
    ASSERT_GT(before, 0);
    // Like a tap that pays into the wallet: a save of the player alone would have it on both sides.
    DrawnObject::Here()
        .DrawnObjectLists[MatchObjectDefinition::Find("Flower_1")]
        .First()
        ->DestroyDrawnObject();
    for (int i = 0; i < 120; ++i) RunFrame(false);
    GameSettings::S().CrackAll = true;
    ZoSaveLoad::SavePlayerData();
    Flush();
    EXPECT_TRUE(Read<SaveData_PlayerData>("_playerData")->m_CrackAllBubble);
    EXPECT_EQ(CountSaved("Level_Home", "Flower_1"), before - 1);
}

namespace {
constexpr const char* k_coin = "Magic_Coin_1_Root";

int CoinsIn(const std::vector<SaveData_DrawnObject>& objects) {
    int coins = 0;
    for (const SaveData_DrawnObject& object : objects)
        coins += (object.m_prefabName == k_coin) + CoinsIn(object.m_customLootData.m_instanceLoot) +
                 int(std::ranges::count(object.m_customLootData.m_lootPrefabNames, std::string(k_coin)));
    return coins;
}
/// What the player would have if the game were killed now.
int CoinsOnDisk() {
    auto waiting = PlayedGame::Read<SaveData_BringHome>("_BringHome").value_or(SaveData_BringHome());
    int coins = PlayedGame::Read<SaveData_PlayerData>("_playerData")->m_emblems +
                int(std::ranges::count(waiting.m_prefabs, std::string(k_coin)));
    for (const char* level : {"Level_Home", "Level_1"})
        if (auto save = PlayedGame::Read<SaveData_Level>(level)) coins += CoinsIn(save->m_drawnObjectsData);
    return coins;
}
}  // namespace

TEST_F(LevelLife, NoWriteDuplicatesOrLosesACoin) {
    Play();
    for (int i = 0; i < 15; ++i) Put(k_coin);
    for (int i = 0; i < 5; ++i) SaveLoad::AddPrefabToSavedBringHomeRewards(k_coin);
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    const int all = CoinsOnDisk();
    std::mt19937 random(7);
    std::string stamp;
    int writes = 0, taken = Currencies::GetCurrencyAmount(CurrencyID::Emblems);
    for (int frame = 0; frame < 3000; ++frame) {
        int action = int(random() % 150);
        if (Game::S().IsChangingScenes) action = action % 5 == 3 ? 3 : -1;
        if (action == 0) Game::LoadLevel(Current().IsHomeLevel() ? "Level_1" : "Level_Home");
        if (action == 1) ZoSaveLoad::SavePlayerData();
        if (action == 2) ZoSaveLoad::AutoSaveLevel();
        if (action == 3) Game::SaveCurrentSceneAndPlayerData(false).Forget();
        if (action >= 4 && action < 10)
            for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
                if (object->Definition->PrefabName == k_coin || object->HasCategory(CategoryID::LootOrbs)) {
                    object->Tapped();
                    break;
                }
        RunFrame(false);
        std::string present = Saved("__timeStampLong");
        if (std::exchange(stamp, present) == present) continue;
        ++writes;
        ASSERT_EQ(CoinsOnDisk(), all) << "in frame " << frame;
    }
    EXPECT_GT(writes, 50);
    EXPECT_GT(Currencies::GetCurrencyAmount(CurrencyID::Emblems), taken + 10);
}

TEST_F(LevelLife, RewardsWaitUntilTheyAreOnTheBoardAndSaved) {
    using Type = BringHomeType;
    Play();
    Go("Level_1");
    SaveLoad::AddItemToSavedBringHomeRewards("Chest_5", Type::Level, CreateReason::Default);
    SaveLoad::AddItemToSavedBringHomeRewards("Chest_4", Type::EventFinalReward, CreateReason::Default);
    SaveLoad::AddPrefabToSavedBringHomeRewards("Chest_3");
    SaveLoad::AddItemRewardToEventLevel({{"Chest_2", 3}}, "Moon");
    for (bool isKilled : {true, false}) {
        if (isKilled) {
            ZoSaveLoad::SavePlayerData();
            Flush();
            PlayAgain();
        }
        Go("Level_Home");
        EXPECT_EQ(CountInBubbles("Chest_5"), 1);
        EXPECT_EQ(CountInBubbles("Chest_4"), 1);
        EXPECT_EQ(CountInBubbles("Chest_3"), 1);
        EXPECT_EQ(CountInBubbles("Chest_2"), 0);
        if (isKilled) continue;
        // The same things again, before the first save of the camp.
        SaveLoad::AddPrefabToSavedBringHomeRewards("Chest_3");
        Await(Game::SaveCurrentSceneAndPlayerData(true));
    }
    SaveData_BringHome waiting = SaveLoad::LoadBringHomeData();
    EXPECT_EQ(waiting.Count(), 1);
    ASSERT_EQ(waiting.EventCount(), 1);
    EXPECT_EQ(waiting.m_drawnObjectsEvent[0].m_drawnObjectsData.size(), 3u);
    PlayAgain();
    RunUntilIn("Level_Home");
    EXPECT_EQ(CountInBubbles("Chest_5"), 1);
    EXPECT_EQ(CountInBubbles("Chest_3"), 2);
}

TEST_F(LevelLife, RewardsOfTheServerDontHideEachOther) {
    Play();
    for (const char* name : {"Chest_5", "Chest_4"}) DeliverItems({{name, 1}});
    RunFrame();
    std::vector<Vector2> places;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->m_customLootBundle) places.push_back(object->m_offGridSwoopTarget);
    ASSERT_EQ(places.size(), 2u);
    EXPECT_FALSE(places[0] == places[1]);
}

TEST_F(LevelLife, ARewardOfTheServerIsSavedTogetherWithItsMark) {
    Play();
    Fen_Server& client = Fen_Server::GetInstance();
    ASSERT_TRUE(Await(client.Login3rd(R"({"plat":"local","token":"a","openid":"me"})", "Halyard")).answer);
    GameServer::Inside()->GiveReward("me", "a", "Hello", "Item", R"([{"id":"Chest_5","num":1}])");
    ServerRewardMgr& rewards = ServerRewardMgr::Ins();
    rewards.RequestReward();
    for (int frame = 0; frame < 100 && !rewards.HasRewards(); ++frame) RunFrame();
    rewards.GetNextReward();
    PopupManager::RemoveFromQueue("ModalDialogGeneric1Button");  // the player has read its message
    auto isMarked = [] {
        auto orders = ZoSaveLoad::GetSaveDataBinFromBase64(Saved("ServerOrders"));
        return orders && orders->find("Server_Reward_a") != orders->npos;
    };
    for (int frame = 0; frame < 100 && !isMarked(); ++frame) RunFrame();
    ASSERT_TRUE(isMarked());
    EXPECT_NE(Saved("Level_Home").find("Chest_5"), std::string::npos);
}

TEST_F(LevelLife, EachFileOfACampIsReadByBothCodecs) {
    Play();
    Put(k_dragon);
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    std::vector<std::string> files(ZoSaveLoad::essentialFiles.begin(), ZoSaveLoad::essentialFiles.end());
    files.insert(files.end(), {"Level_Home", "Level_Home_stats", "_homeStats"});
    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        std::string text = Saved(file);
        ASSERT_NE(text, "");
        const SaveFileKind& kind = SaveFileKind::Of(file);
        EXPECT_EQ(kind.toTree(kind.toBytes(*ZoSyncObject::ReadFromJson(text))).WriteToJson(), text);
    }
    EXPECT_GT(Read<SaveData_HomeStats>("_homeStats")->m_healedLand, 10);
    EXPECT_EQ(Read<SaveData_HomeStats>("_homeStats")->m_bestDragon1, k_dragon);
}

TEST_F(LevelLife, TheCampsDragonPowerIsKnownInOtherLevels) {
    const ChannelHelper& channel = ChannelHelper::Instance();
    Play();
    Put(k_dragon);
    RunFrame();
    int power = channel.GetCurrentDragonPowers();
    EXPECT_GT(power, 0);
    Go("Level_1");
    EXPECT_EQ(channel.GetCurrentDragonPowers(), power);
}

TEST_F(LevelLife, DeletingAllSavesStartsTheGameFromScratch) {
    Play();
    Put("Chest_5");
    Currencies::Credit(CurrencyID::Emblems, 50);
    GameSettings::S().CrackAll = true;
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    Put("Chest_5");
    ZoSaveLoad::AutoSaveLevel();
    SaveLoad::DELETE_ALL_SAVES_CONFIRMED();
    RunFrame();
    RunUntilIn("Level_Home");
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    EXPECT_EQ(CountSaved("Level_Home", "Chest_5"), 0);
    EXPECT_EQ(Read<SaveData_PlayerData>("_playerData")->m_emblems, 95);
    EXPECT_FALSE(GameSettings::S().CrackAll);
}

TEST_F(LevelLife, ACorruptCampIsDeletedButACopyIsKept) {
    Play();
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    std::string camp = Saved("Level_Home");
    ZoSaveLoad::ForceDeleteCorruptedFile("Level_Home");
    EXPECT_EQ(Saved("Level_Home"), "");
    EXPECT_NE(Saved("_playerData"), "");
    EXPECT_EQ(RowsOf(DatabasePath() + ".corrupted")["Level_Home"], camp);
    EXPECT_TRUE(ZoSyncManager::IsFileProtected("Level_Home"));
}

// ---- Old saves, and numbers ----

using OldCamp = SmallBoard;
TEST_F(OldCamp, MovesUpToMakeRoomForThePremiumLand) {
    std::vector<std::string> rows(27, "##");
    rows[26] = "#A";
    rows[25] = "B#";
    MapData map(MapOf(rows));
    SaveData_Level save;
    save.m_drawnObjectsData.resize(1);
    save.m_drawnObjectsData[0].m_position = {Board::MapGridToWorld(1.5f, 4.5f), 7};
    SaveData_Board& board = save.m_boardData.emplace();
    board.m_cellsData = {{.m_xIndex = 1, .m_yIndex = 4}};
    board.m_fogMapData.m_fogGroupIDMap = Grid<FogGroupID>(2, 25);
    board.m_fogMapData.m_fogGroupIDMap.Set(1, 24, *ParseEnum<FogGroupID>("C"));
    for (int run = 0; run < 2; ++run) {  // the second time, nothing is left to do
        CampRepairs::Run(save, map);
        const Grid<FogGroupID>& fog = board.m_fogMapData.m_fogGroupIDMap;
        EXPECT_EQ(fog.Height(), 27);
        EXPECT_EQ(EnumText(fog.Get(1, 0)), "A");
        EXPECT_EQ(EnumText(fog.Get(0, 1)), "B");
        EXPECT_EQ(EnumText(fog.Get(1, 26)), "C");
        EXPECT_EQ(board.m_cellsData[0].m_yIndex, 6);
        EXPECT_EQ(save.m_drawnObjectsData[0].m_position, Vector3(Board::MapGridToWorld(1.5f, 6.5f), 7));
    }
}

TEST_F(LevelLife, PricesAreRestoredBeforeTheyCountAsRestored) {
    Play();
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    auto camp = *Read<SaveData_Level>("Level_Home");
    auto land =
        std::ranges::find_if(camp.m_goals, [](const SaveData_Goal& goal) { return goal.m_Resource > 0; });
    ASSERT_NE(land, camp.m_goals.end());
    const SaveData_Goal sound = *land;
    land->m_skipCost = land->m_Resource = land->m_Score = 0;
    Write("Level_Home", camp);

    ResetEngine();
    StartStore();
    auto store = Make<PersistencyService>();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<IPersistencyService>(store));
    const IPersistencyService& marks = *store;
    Game::S().InLoginMode = false;
    Scenes::Load("Scene__GameLoader");
    for (int frame = 0; frame < 300 && !marks.GetBool("FEN_SAVE_GOAL_4_FIXED3"); ++frame) RunFrame();
    ASSERT_TRUE(marks.GetBool("FEN_SAVE_GOAL_4_FIXED3"));
    SaveData_Goal restored = Read<SaveData_Level>("Level_Home")->m_goals[size_t(land - camp.m_goals.begin())];
    EXPECT_EQ(std::tie(restored.m_skipCost, restored.m_Resource, restored.m_Score),
              std::tie(sound.m_skipCost, sound.m_Resource, sound.m_Score));
}

TEST(LevelDataManager, StarsAllowMoreGifts) {
    NecessaryLevelData& challenge = NecessaryLevelData::Of("C");
    challenge.IsChallenge = true;
    challenge.Stats.m_timesWon = 5;
    challenge.Stats.m_maxStarsAchieved = 2;
    NecessaryLevelData::Of("L").Stats.m_timesWon = 5;
    LevelDataManager::ReTallyNumStarsEarned();
    EXPECT_EQ(LevelDataManager::TotalStarsEarned(), 5);
    for (auto [stars, allowed] : std::map<int, int>{{0, 2}, {1, 3}, {24, 3}, {25, 4}, {299, 9}, {300, 10}}) {
        LevelDataManager::S().TotalLevelStarsEarned = stars;
        EXPECT_EQ(LevelDataManager::GetNumPickAndChooseRewardsAllowed(), allowed);
    }
    LevelDataManager::SetHighestLevelId("12");
    LevelDataManager::SetHighestLevelId("5");
    LevelDataManager::SetHighestLevelId("many");
    EXPECT_EQ(LevelDataManager::S().HighestLevelID, 12);
}
