#include <algorithm>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapData.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/text/DateTime.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "events/errands/DailyQuestManager.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "foundation/TimerService.h"
#include "level/AlarmClocks.h"
#include "level/BringHomeMenu.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "level/challenge/ChallengeLevelData.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "loot/Currencies.h"
#include "loot/LootAdsDefinition.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/VictoryChestManager.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "popups/PopupManager.h"
#include "tests/game/level/LevelLife.h"
#include "text/LanguageManager.h"
#include "ui/LevelExit.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"

namespace {
int Gems() {
    return Currencies::GetCurrencyAmount(CurrencyID::Premium);
}
}  // namespace

TEST_F(LevelLife, GiftsTakenHomeArePaidForOnceAndDeliveredOnce) {
    Play();
    Go("Level_1");
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 20);
    NecessaryLevelData::Of("Level_Grasslands_3").Stats.m_timesWon = 1;  // gifts come after that level
    Current().Data.PremiumLoot = "Chest_5";
    Current().Data.PremiumLootChance = 1;
    Current().Data.FreeCoin1 = "Magic_Coin_4_Root";
    Current().Data.MaxFreeLoot = 2;
    MatchObjectDefinition::Find("Chest_5")->TakeHomeCost = 7;
    DailyQuestManager::S().quest.hasActiveQuest = true;
    DailyQuestManager::S().quest.requestedItemId = "Chest_5";
    ASSERT_TRUE(Component_NGUI_BringHomeMenu::TryShow());

    Ref<Component_NGUI_BringHomeMenuItem> chest;
    Ref<Node> menu = Component_NGUI_BringHomeMenu::Instance()->GetNode();
    for (const auto& item : menu->GetComponentsInChildren<Component_NGUI_BringHomeMenuItem>()) {
        const std::string& kind = item->Offer().kind->PrefabName;
        if (kind == "Chest_5") chest = item;
        EXPECT_EQ(item->GetNode()->Find("Wanted")->IsActiveSelf(), kind == "Chest_5")
            << kind << ", while Zozi asks for Chest_5";
    }
    ASSERT_TRUE(chest);
    auto chestsOnTheWay = [&] {  // includes free gifts
        auto saved = Read<SaveData_BringHome>("_BringHome");
        return std::ranges::count(saved->m_prefabs, "Chest_5") +
               std::ranges::count(saved->m_drawnObjectsData, "Chest_5", &SaveData_DrawnObject::m_prefabName);
    };
    for (int gems : {13, 20, 13}) {
        chest->Event_Pressed();
        EXPECT_EQ(Gems(), gems);
        Flush();
        EXPECT_EQ(chestsOnTheWay(), gems == 13);
    }

    // The game is killed during the choice.
    PlayAgain();
    RunUntilIn("Level_Home");
    EXPECT_EQ(Stats("Level_1").m_timesWon, 1);
    EXPECT_EQ(Gems(), 13);
    EXPECT_EQ(CountInBubbles("Chest_5"), 1);
}

TEST_F(LevelLife, GiftTicketsHaveRoomForTheirTextInEveryLanguage) {
    Play();
    Go("Level_1");
    Localization::Initialize();
    std::map<std::string, int> gifts;  // how many of each kind a ticket may promise
    for (const auto& kind : MatchObjectDefinition::S().owned)
        if (kind->CanTakeHome) gifts[kind->PrefabName] = 1;
    ConfigMgr::Instance()->GetLevels().LoadAll([&](const std::string&, const LevelData& level) {
        for (auto kind : {level.FreeRewardEgg(), level.RareRewardEggDefinition(), level.PremiumReward(),
                          level.EliteReward_Nest(), level.ExaltedReward_Nest()})
            if (kind) gifts.try_emplace(kind->PrefabName, 1);
        for (auto kind :
             {level.FreeCoin1Definition(), level.FreeReward_Chance1(), level.FreeReward_Chance2()})
            if (kind) gifts[kind->PrefabName] = 2;
    });
    ASSERT_GT(gifts.size(), 100);

    Ref<Node> menu = Component_NGUI_BringHomeMenu::Instance()->GetNode();
    Ref<Node> ticket = FindTemplate("NGUI_BringHomeMenu_Scroll_Item")->Create(menu);
    for (const auto& language : LanguageManager::LocalizedLanguageNameToCode) {
        Localization::SetLanguageCode(language.code);
        LogCapture log;
        for (const auto& [name, count] : gifts) {
            ticket->GetComponent<Component_NGUI_BringHomeMenuItem>()->SetInfo(
                {.kind = MatchObjectDefinition::Find(name), .isFree = true, .count = count}, false);
            for (const char* words : {"Rarity", "Name", "About"})
                ticket->Find(words)->GetComponent<UiLabel>()->Layout();
        }
        EXPECT_FALSE(log.Has("there is no room in")) << language.name << log.Text();
    }
}

TEST_F(LevelLife, GiftsCanStillBeChosenAfterAnInterruption) {
    constexpr const char* k_level = "Level_Grasslands_4";
    Play();
    Go(k_level);
    Game::LevelCompleted();
    Await(ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous));

    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    NecessaryLevelData::Of("Level_Grasslands_3").Stats.m_timesWon = 1;  // gifts come after that level
    SkipVictoryScreen();
    for (int i = 0; i < 3000 && Current().m_completedState != LevelCompleteStateID::BringHomeMenu; ++i)
        RunFrame(false);
    Component_NGUI_BringHomeMenu::Instance()->DoneWithBringHomeMenuClicked();
    for (int i = 0; i < 600 && !Game::InWorld(); ++i) RunFrame(false);
    EXPECT_EQ(Stats(k_level).m_timesWon, 1);

    // The game is killed again, before the map has shown what is open now.
    PlayAgain();
    EXPECT_EQ(Game::S().m_levelIDJustCompletedForFirstTime, k_level);
}

TEST_F(LevelLife, VictoryStepsWithNothingToDoTakeNoTime) {
    Play();
    Go("Level_1");
    std::vector<Ref<Cell>> dead;
    for (const Ref<Cell>& cell : Board::Instance()->DeadCells) dead.push_back(cell);
    for (const Ref<Cell>& cell : dead) cell->DeathComponent()->InstantHeal(1);
    RunFrame(false);
    Game::LevelCompleted();
    int frames = 0;
    for (; Current().m_completedState != LevelCompleteStateID::PauseBeforeLevelStatsScreen && frames < 600;
         ++frames)
        RunFrame(false);
    EXPECT_NEAR(float(frames) / 60, 2.5f, 0.1f);
}

TEST_F(LevelLife, WinningAsBeforeShowsTheStarsAndKeepsTheBestTime) {
    Play();
    Go("Level_1");
    Current().Data.Stats().m_timesWon = 1;
    Current().Data.Stats().m_bestTime = 1000;
    Current().WinAsBefore();
    // The game is killed before the win is counted.
    Await(ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous));
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    const LevelGoals& goals = Current().Data.Goals();
    EXPECT_EQ(goals.GetNumStarGoalsComplete(), goals.MaxStars());
    SkipVictoryScreen();
    for (int i = 0; i < 3000 && !Game::InWorld(); ++i) RunFrame(false);
    EXPECT_EQ(Stats("Level_1").m_timesWon, 2);
    EXPECT_NEAR(Stats("Level_1").m_bestTime, 1000, 1);
}

TEST_F(LevelLife, NoStarIsEarnedOnceTheLandHealsByItself) {
    Play();
    Go("Level_Grasslands_3");
    auto runTo = [](LevelCompleteStateID state) {
        for (int frame = 0; Current().m_completedState != state && frame < 3000; ++frame) RunFrame(false);
        return Current().Data.Goals().GetNumStarGoalsComplete();
    };
    Game::LevelCompleted();
    EXPECT_EQ(runTo(LevelCompleteStateID::LevelWinBanner), 0);
    Put("Chest_3");  // a goal asks for it
    RunFrame(false);
    Await(ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous));
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    NecessaryLevelData::Of("Level_Grasslands_3").Stats.m_timesWon = 1;  // gifts come after that level
    SkipVictoryScreen();
    EXPECT_EQ(runTo(LevelCompleteStateID::BringHomeMenu), 0);
}

/// Those that come out of caves don't count, as another goal may ask to close the caves.
TEST_F(LevelLife, NoLevelAsksForMoreZomblinsThanItHas) {
    Play();
    int levels = 0;
    ConfigMgr::Instance()->GetLevels().LoadAll([&](const std::string& id, const LevelData& level) {
        for (const Shared<Goal>& goal : level.Goals().ActiveStarGoals) {
            if (goal->GoalType() != GameActionTypeID::KillZomblins) continue;
            MapData map(ExcelTextDatabase::GetGameConf(Level::GetLevelResourceName(id)));
            int zomblins = 0;
            for (int y = 0; y < map.Height(); ++y)
                for (int x = 0; x < map.Width(); ++x)
                    if (auto tile = map.Tile(MapTileLayerID::Entities, x, y))
                        zomblins += tile->PrefabName().starts_with("Zomblin_") &&
                                    tile->PrefabName() != "Zomblin_Cave";
            EXPECT_LE(goal->TimesToComplete, zomblins) << id;
            ++levels;
        }
    });
    EXPECT_GT(levels, 3);
}

TEST_F(LevelLife, CoinsLeftOnTheBoardGoToTheWinner) {
    Play();
    Go("Level_1");
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 10);
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 20);
    Put("Magic_Coin_2_Root");
    Put("Premium_2_Root");
    RunFrame(false);
    Current().Data.Goals().GetGoal("MergeFive")->SatisfyOnce();  // its reward is on the way
    Game::LevelCompleted();
    for (int frame = 0;
         Current().m_completedState != LevelCompleteStateID::PauseBeforeLevelStatsScreen && frame < 3000;
         ++frame)
        RunFrame(false);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 18);
    EXPECT_EQ(Gems(), 24);
}

TEST_F(LevelLife, WinningALevelListedByAnObjectGivesItsRewardOnce) {
    constexpr const char* k_prize = "Chest_5";
    std::string doorKind;
    auto nameReward = [&] {  // tables are read again at each start
        auto loot = std::make_shared<LootAdsDefinition>();
        *loot = {.GroupProb = 1'000'000, .ItemID = {k_prize}, .ItemCnt = {2}, .m_Type = 2};
        LootAdsDefinition::S().Definitions.Set("Prize", loot);
        Ptr<MatchObjectDefinition> door = MatchObjectDefinition::Find(doorKind);
        door->TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
        door->TapBehavior->Event_CustomTapFunctionAlways = {CallName("CustomCall_ShowEventLevelListPanel")};
        door->ExtraLootID = LootGroupName("Prize");
    };
    Play();
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    const SaveData_DrawnObject door = Read<SaveData_Level>("Level_Home")->m_drawnObjectsData.at(0);
    Game::S().m_levelOriginGUID = door.m_guid;
    doorKind = door.m_prefabName;
    Go("Level_1");
    Game::S().m_levelOriginGUID = 0;
    Game::LevelCompleted();
    Await(ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous));

    // The game is killed right after the win, and again as soon as the camp has opened.
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    nameReward();
    SkipVictoryScreen();
    RunUntilIn("Level_Home");
    EXPECT_EQ(CountInBubbles(k_prize), 2);
    Flush();
    PlayAgain();
    nameReward();
    RunUntilIn("Level_Home");
    EXPECT_EQ(CountInBubbles(k_prize), 2);
    Go("Level_1");
    Go("Level_Home");
    EXPECT_EQ(CountInBubbles(k_prize), 2);
}

TEST_F(LevelLife, AlarmClocksOfEarlyStarsAreSkippedWithoutRoom) {
    using Clocks = ZoAlarmClockManager;
    Play();
    int stars = 0;
    for (const auto& [id, goal] : Current().Data.Goals().AllGoalsIDMap)
        if (!goal->IsFogGoal() && stars < 22 && ++stars) goal->ForceComplete();
    ASSERT_GE(Current().Data.Goals().GoalsCompleteInAllChains(), 10);
    Clocks::S().purchasedAlarmIds = {"alarm_bonus_1"};
    for (int i = 0; i < 2; ++i) Put(Clocks::k_bonus);
    RunFrame(false);
    Clocks::OnEnterHome();
    EXPECT_TRUE(Clocks::S().spawnedStarGoals.contains(10));
    EXPECT_EQ(Count(Clocks::k_bonus) + CountInBubbles(Clocks::k_bonus), 2);
}

TEST_F(LevelLife, AnAlarmClockRunsWhileThePlayerIsAway) {
    Play();
    Ref<DrawnObject> clock = Put(ZoAlarmClockManager::k_bonus);
    RunFrame(false);
    int all = clock->GetComponent<Component_AlarmBonus>()->alarmClock->timeout;
    for (int away : {all / 2, all}) {
        Go("Level_1");
        frameclock::SetUtcStart(DateTime::UtcNow().Ticks() + away * DateTime::k_ticksPerSecond);
        Go("Level_Home");
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (auto bonus = object->GetComponent<Component_AlarmBonus>())
                EXPECT_LE(bonus->GetTimeRemaining(), all - away);
    }
    RunFrame(false);
    EXPECT_EQ(Count(ZoAlarmClockManager::k_bonus), 0);
}

TEST_F(LevelLife, AChallengesClockRunsOnlyDuringPlay) {
    constexpr const char* k_level = "Level_Grasslands_5_Challenge1";
    Play();
    GameSettings::S().TutorialOn = false;
    TomeTip::S().TipsShownBefore.Add("Tip_Challenge_Levels_Shop");  // it would appear anyway
    Go(k_level);
    auto clock = [] { return ZoChallengeLevelController::Instance(); };
    auto wait = [](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame(false);
    };
    float all = clock()->TimeLeft();
    EXPECT_GT(all, 60);
    wait(2);
    EXPECT_EQ(clock()->TimeLeft(), all) << "the player is still reading the instructions";
    Current().Data.MusicTrackIndex2PlayTime = int(all) - 3;
    PopupManager::HideCurrent();
    wait(2);
    EXPECT_EQ(clock()->TimeLeft(), all) << "during the countdown";
    wait(3);
    EXPECT_EQ(Current().MusicStep, 0);
    wait(3);
    EXPECT_EQ(Current().MusicStep, 1);
    float left = clock()->TimeLeft();
    EXPECT_NEAR(left, all - 5, 1);

    Go("Level_Home");
    Go(k_level);
    EXPECT_NEAR(clock()->TimeLeft(), left, 0.2);
    PopupManager::HideCurrent();
    GameSettings::S().NoPurchaseModeOn = true;  // the player still reads what is missing, and gets the gift
    for (int i = 0; i < (int(left) + 7) * 60 && clock()->TimeLeft() > 0; ++i) RunFrame(false);
    EXPECT_EQ(clock()->TimeLeft(), 0);
    clock()->OpenBuyTime();  // as if about to leave
    wait(2);
    auto asked = [] { return PopupManager::GetCurrentDefinition()->PrefabName; };
    EXPECT_EQ(asked(), "ModalChallengeTimeUp") << "offers more time";
    PopupManager::GetCurrentDefinition()->Confirm();
    PopupManager::HideCurrent();
    wait(1);
    float more = clock()->GetTimeAwarded();
    EXPECT_NEAR(clock()->TimeLeft(), more, 1.5);
    EXPECT_FALSE(PopupManager::GetCurrentTransition()) << "the question comes only once";
    wait(int(more) + 4);
    for (bool isSure : {false, true}) {
        EXPECT_EQ(asked(), "ModalChallengeTimeUp") << "offers even more time";
        PopupManager::HideCurrent();
        wait(1);
        EXPECT_EQ(asked(), "ModalDialogGeneric2Button") << "asks whether to give up";
        if (isSure) PopupManager::GetCurrentDefinition()->Cancel();
        PopupManager::HideCurrent();
        if (!isSure) wait(1);
    }
    RunUntilIn("Level_Home");
    Go(k_level);
    EXPECT_EQ(clock()->TimeLeft(), all) << "at the next attempt";

    PopupManager::HideCurrent();
    GameSettings::S().NoPurchaseModeOn = false;
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 55);
    clock()->OpenBuyTime();
    wait(1);
    PopupManager::GetCurrentDefinition()->Confirm();
    PopupManager::HideCurrent();
    wait(1);
    EXPECT_EQ(Gems(), 5);
    ZoChallengeLevelController::S().hasReceivedFreeTimeBoost = false;

    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    for (auto [bought, cost] : {std::pair(0, 50), {1, 100}, {2, 200}, {9, 200}}) {
        EXPECT_EQ(clock()->GetTimeBoostCost(), 0) << "the first is free";
        ZoChallengeLevelController::S().hasReceivedFreeTimeBoost = true;
        clock()->LoadPart({.m_numTimePurchases = bought});
        EXPECT_EQ(clock()->GetTimeBoostCost(), cost);
        float seconds = clock()->GetTimeAwarded();
        MagicPoolMgr::Instance().SetData({.active_feature = std::atoi(MagicPoolMgr::k_challengeDiscount)});
        EXPECT_EQ(clock()->GetTimeBoostCost(), cost / 2);
        EXPECT_EQ(clock()->GetTimeAwarded(), 2 * seconds);
        MagicPoolMgr::Instance().StopAction();
        ZoChallengeLevelController::S().hasReceivedFreeTimeBoost = false;
    }
}

TEST_F(LevelLife, PlayersMayFinishTheirMoveBeforeAChallengeOffersMoreTime) {
    constexpr int k_row = 2;
    Play();
    GameSettings::S().TutorialOn = false;
    TomeTip::S().TipsShownBefore.Add("Tip_Challenge_Levels_Shop");
    Go("Level_Grasslands_5_Challenge1");
    auto wait = [](float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame();
    };
    wait(1);
    PopupManager::HideCurrent();
    wait(4);  // during the countdown
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        object->DestroyDrawnObject(DeathReasonID::Debug);
    auto flower = MatchObjectDefinition::Find("Flower_1")->CreateInMetaCell(MetaCell(2, k_row, 1, 1));
    auto goTo = [&](int x, bool isDown) {
        Vector3 place = Board::Instance()->GetCell(x, k_row)->Center();
        inject::Mouse(Camera::Main()->WorldToScreen(place), isDown);
        wait(0.1f);
    };
    auto isAsked = [] { return bool(PopupManager::GetCurrentTransition()); };
    for (auto [from, to, holdsOn] : {std::tuple(2, 5, false), {5, 2, true}}) {
        ZoChallengeLevelController::Instance()->LoadPart({.m_timeRemaining = 0.1f});
        goTo(from, true);
        goTo(4, true);
        wait(2);
        EXPECT_FALSE(isAsked());
        if (holdsOn) wait(3);
        EXPECT_EQ(isAsked(), holdsOn) << "play doesn't go on for as long as they hold something";
        goTo(to, false);
        wait(1);
        EXPECT_TRUE(isAsked());
        EXPECT_EQ(Board::Instance()->GetCell(holdsOn ? 4 : to, k_row)->m_occupant, flower);
        PopupManager::GetCurrentDefinition()->Confirm();
        PopupManager::HideCurrent();
        wait(1);
    }

    flower->DestroyDrawnObject(DeathReasonID::Debug);
    for (auto [kind, x] :
         {std::pair("Bush_3", 2), {"Bush_3", 3}, {"Bush_2", 5}, {"Bush_2", 6}, {"Bush_2", 7}, {"Bush_4", 8}})
        MatchObjectDefinition::Find(kind)->CreateInMetaCell(MetaCell(x, k_row, 1, 1));
    ZoChallengeLevelController::Instance()->LoadPart({.m_timeRemaining = 0.1f});
    goTo(7, true);
    goTo(4, true);
    auto isMerging = [](const auto& object) { return object->State() == MatchStateID::Matching; };
    ASSERT_TRUE(
        RunUntil([&] { return std::ranges::any_of(DrawnObject::GetAllDrawnObjects().Items(), isMerging); }));
    LevelExit::Request();  // which stops the chain
    wait(6);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalChallengeExit");
    PopupManager::HideCurrent();
    wait(3);
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(Current().m_state, LevelStateID::Complete)
        << "what they held for too long may still win, even by a chain of merges";
}

TEST_F(LevelLife, AClosedChallengeResumesForFreeUntilItsTimeIsUp) {
    constexpr const char* k_level = "Level_Grasslands_5_Challenge1";
    Play();
    Go(k_level);
    float left = ZoChallengeLevelController::Instance()->TimeLeft();
    for (float seconds : {left / 2, 0.f}) {
        ZoChallengeLevelController::Instance()->LoadPart({.m_timeRemaining = seconds});
        Game::S().IsShuttingDown = true;
        Await(Game::SaveCurrentSceneAndPlayerData(false));
        EXPECT_EQ(PlayAgain(), seconds > 0 ? GameStateID::InLevel : GameStateID::WorldMap);
        EXPECT_EQ(Stats(k_level).m_timesExitedWithoutEnd, 0);
    }
}

TEST_F(LevelLife, AChallengesClockWaitsForItsOpeningTip) {
    Play();
    Go("Level_Grasslands_5_Challenge1");
    Current().Data.LevelStartTipID = TipName("Tip_LandFull");
    TomeTip::Find("Tip_LandFull")->OnlyOnce = false;
    auto wait = [](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame(false);
    };
    auto clock = ZoChallengeLevelController::Instance();
    float all = clock->TimeLeft();
    PopupManager::HideCurrent();
    wait(5);
    ASSERT_TRUE(TomeTip::AnyTutorialShowing());
    EXPECT_EQ(clock->TimeLeft(), all);
    NGUI_TomeTipDialog::Instance()->Tapped();
    wait(5);
    EXPECT_FALSE(TomeTip::AnyTutorialShowing()) << "it is shown only once";
    EXPECT_NEAR(clock->TimeLeft(), all - 2, 0.5);
}

TEST_F(LevelLife, ATipStopsAChallengesClockEvenIfThePlayerPlaysOn) {
    Play();
    GameSettings::S().TutorialOn = false;
    Go("Level_Grasslands_5_Challenge1");
    PopupManager::HideCurrent();
    for (int i = 0; i < 5 * 60; ++i) RunFrame(false);
    UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap);
    ASSERT_TRUE(TomeTip::ShowGameTip(GameTipTypeID::Tip_Challenge_Levels_Shop));
    for (int i = 0; i < 5; ++i) RunFrame();
    float left = ZoChallengeLevelController::Instance()->TimeLeft();
    for (auto [place, isOnBoard] : {std::pair(Vector2(400, 55), false), {Vector2(640, 245), true}}) {
        for (bool isDown : {true, false}) {
            inject::Mouse(place, isDown);
            RunFrame();
        }
        EXPECT_EQ(Current().ShouldSimulateLevel(), isOnBoard);
    }
    for (int i = 0; i < 2 * 60; ++i) RunFrame(false);
    EXPECT_TRUE(TomeTip::AnyTutorialShowing());
    EXPECT_EQ(ZoChallengeLevelController::Instance()->TimeLeft(), left);
}

TEST_F(LevelLife, AChallengeCountsDownOnceItsFirstTipIsRead) {
    Play();
    Go("Level_Grasslands_5_Challenge1");
    auto number =
        ZoChallengeLevelController::Instance()->GetNode()->Find("Countdown")->GetComponent<UiLabel>();
    std::string seen;
    auto watch = [&](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            RunFrame(false);
            std::string now = number->GetNode()->IsActiveInTree() ? number->Text() + " " : "";
            if (!seen.ends_with(now)) seen += now;
        }
    };
    PopupManager::HideCurrent();
    watch(5);
    ASSERT_TRUE(TomeTip::AnyTutorialShowing());
    EXPECT_EQ(seen, "");
    NGUI_TomeTipDialog::Instance()->Tapped();
    watch(4);
    EXPECT_EQ(seen, "3! 2! 1! ");
}

TEST_F(LevelLife, AWonChallengesRewardCanBeDoubledForGems) {
    Play();
    Go("Level_Grasslands_5_Challenge1");
    for (int i = 0; i < 60; ++i) RunFrame(false);
    PopupManager::HideCurrent();  // the instructions
    auto stage = ChallengeLevelData::Next(Current().Data);
    Currencies::SetCurrencyAmount(CurrencyID::Premium, stage->RewardDupeCostGems + 5);
    Game::LevelCompleted();
    auto offer = [] { return PopupManager::GetCurrentDefinition().As<ModalConfirmPurchaseDefinition>(); };
    int shown = 0;
    for (int frame = 0; shown < 40 && frame < 3000; ++frame) {
        inject::Mouse({640, 68}, frame % 15 == 0);  // keeps clicking on "Continue", and doesn't stop at once
        RunFrame(false);
        if (offer()) ++shown;
    }
    ASSERT_TRUE(offer());
    offer()->Confirm();
    PopupManager::HideCurrent();
    RunUntilIn("Level_Home");
    EXPECT_EQ(Gems(), 5);
    EXPECT_EQ(CountInBubbles(stage->Reward->PrefabName), 2);
}

TEST(ChallengeLevelData, EachVariantHasItsTimeLimit) {
    using enum ChallengeLevelV2VariantID;
    using Stage = ChallengeLevelDifficultyID;
    struct Case {
        ChallengeLevelV2VariantID variant;
        Stage stage;
        float stored, limit;
    };
    for (Case each : {Case{Variant1_Easier, Stage::Level1, 100, 125},
                      {Variant1_Easier, Stage::Level3, 10, 12},  // halves are rounded to even seconds
                      {Variant2_Normal, Stage::Level1, 100, 100},
                      {Variant3_Harder, Stage::Level2, 100, 85},
                      {Variant4_EasierFirstPartOnly, Stage::Level2, 100, 100},
                      {Variant5_V1TimesPlus2Levels, Stage::Level1, 100, 33}}) {
        ChallengeLevelData data{.Difficulty = each.stage, .m_timeLimit = each.stored, .m_v1TimeLimit = 33};
        EXPECT_EQ(data.TimeLimit(each.variant), each.limit) << EnumText(each.variant);
    }
}

TEST(AlarmClocks, ComeWithStarsButNeverTooMany) {
    using Clocks = ZoAlarmClockManager;
    using Goals = std::vector<int>;
    EXPECT_EQ(Clocks::GoalsToAward(9, 0), Goals());
    EXPECT_EQ(Clocks::GoalsToAward(130, 0), Goals({10, 15, 22}));
    EXPECT_EQ(Clocks::GoalsToAward(130, 2), Goals({10}));
    Clocks::S().spawnedStarGoals = {10, 15, 22, 40, 55, 70};
    EXPECT_EQ(Clocks::GoalsToAward(130, 0), Goals({125}));
    Clocks::S().purchasedAlarmIds = {"alarm_bonus_1"};
    EXPECT_EQ(Clocks::GoalsToAward(145, 1), Goals({125}));
    EXPECT_EQ(Clocks::GoalsToAward(145, 2), Goals());
}
