#include <gtest/gtest.h>

#include "board/fog/DeadLevel.h"
#include "core/game/TableValues.h"
#include "engine/files/Places.h"
#include "level/LevelData.h"
#include "level/NecessaryLevelData.h"
#include "server/client/QuickEggOrder.h"

TEST(LevelData, RewardsTakeTurnsAndNeedMoreWinsEachRound) {
    Places::SetPackage("build/package");
    TableValues::Load();
    LevelData level;
    level.LevelID = "Level_T";
    level.ProgressReward1 = "First";
    level.ProgressReward2 = "Second";
    const TableValues& values = TableValues::Get();
    struct Case {
        int collected, number, wins;
        std::string reward;
    };
    for (const Case& each :
         {Case{0, 1, values.WinsToReward1, "First"},
          {-7, 1, values.WinsToReward1, "First"},  // a damaged save
          {4, 2, values.WinsToReward2 + values.WinRequirementIncrement, "Second"},
          {8, 3, values.WinsToReward3 + 2 * values.WinRequirementIncrement, values.LevelProgressReward3}}) {
        level.Stats().m_numProgressRewardsCollected = each.collected;
        EXPECT_EQ(level.GetCurrentProgressRewardNumber(), each.number);
        EXPECT_EQ(level.GetTotalWinsNeededForThisProgressReward(), each.wins);
        EXPECT_EQ(level.GetProgressRewardPrefabName(), each.reward);
    }
    level.IsAHomeArea = true;
    EXPECT_FALSE(level.HasProgressRewards());
}

TEST(LevelData, CampsHaveNoTimesToBeat) {
    LevelData level;
    level.GoodMins = 2;
    level.GreatMins = 1;
    level.GreatSecs = 30;
    level.EpicSecs = 45;
    for (bool isCamp : {false, true}) {
        level.IsAHomeArea = isCamp;
        auto times = std::tuple(level.TimeTarget_Good(), level.TimeTarget_Great(), level.TimeTarget_Epic());
        EXPECT_EQ(times, isCamp ? std::tuple(0.f, 0.f, 0.f) : std::tuple(120.f, 90.f, 45.f));
    }
}

TEST(LevelData, APlaceOnTheMapRevivesWithTheStarsEarned) {
    for (int level = 1; level <= 4; ++level) DeadLevel::Add({.Level = level, .HP = level});
    struct Case {
        int maxStars, won, stars, deadLevel;
    };
    for (Case each :
         {Case{3, 0, 0, 4}, {3, 1, 1, 2}, {3, 5, 3, 0}, {3, 5, 9, 0}, {0, 0, 0, 4}, {0, 1, 0, 0}}) {
        NecessaryLevelData level;
        level.MaxStars = each.maxStars;
        level.Stats.m_timesWon = each.won;
        level.Stats.m_maxStarsAchieved = each.stars;
        EXPECT_EQ(level.GetMapLocationDeadLevel(), each.deadLevel);
    }
}

TEST(LevelData, OrdersOfEventCurrencyAreKeptWithTheStatistics) {
    LevelData level;
    level.LevelID = "Event_T";
    level.AddCurrencyOrder("a", 5);  // not an event level
    EXPECT_EQ(level.Stats().m_eventCurrencyOrders, "");
    level.EventType = EventTypeID::Type1_ResourceCollection;
    level.AddCurrencyOrder("a", 5);
    level.AddCurrencyOrder("a", 9);  // known already
    level.AddCurrencyOrder("b", 200);
    level.CompleteCurrencyOrder("b");
    ASSERT_EQ(level.GetEventCurrencyOrders().Count(), 1);
    EXPECT_EQ(level.GetEventCurrencyOrders()[0].EggCnt, 5);
    EXPECT_EQ(level.Stats().m_eventCurrencyOrders, "gaFhlqFhpU1QX1FFBQAAAA==");
    level.CompleteCurrencyOrder("a");
    EXPECT_EQ(level.Stats().m_eventCurrencyOrders, "");
    level.Stats().m_eventCurrencyOrders = "damaged!";
    level.AddCurrencyOrder("c", 1);
    EXPECT_EQ(level.GetEventCurrencyOrders().Count(), 1);
}
