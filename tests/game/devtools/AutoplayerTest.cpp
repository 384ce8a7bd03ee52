#include "devtools/Autoplayer.h"

#include <gmock/gmock.h>

#include "level/Level.h"
#include "level/LevelGoals.h"
#include "tests/game/objects/merge/Merging.h"

TEST_F(Merging, TheAutoplayerGathersFiveOfAKindBeforeMerging) {
    Play({"#######", "#######", "#######", "#######"});
    level->Data.LevelCompletionPrefabNeeded = "Flower";
    for (auto [x, y] : {std::pair{0, 0}, {1, 0}, {6, 0}, {0, 3}, {6, 3}}) Put("Seed", x, y);
    Autoplayer::Play(60);
    Wait(10);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_EQ(Count("Sprout"), 2) << "merging only three would have given one";
    EXPECT_EQ(Autoplayer::State(), "playing");
    ExpectConsistent();
}

TEST_F(Merging, TheAutoplayerNeverMergesObjectsThatWinTheLevel) {
    Play({"#####", "#####"});
    level->Data.LevelCompletionPrefabNeeded = "Sprout";
    level->Data.LevelCompletionPrefabCount = 9;
    for (int x : {0, 1, 3}) Put("Sprout", x, 0);
    Autoplayer::Play(5);
    Wait(4);
    EXPECT_EQ(Count("Sprout"), 3);
    Wait(2);
    EXPECT_EQ(Autoplayer::State(), "late");
}

TEST_F(Merging, TheAutoplayerMakesACombinationIfAGoalAsksForOne) {
    Play({"########", "########", "########", "########"});
    level->Data.LevelCompletionPrefabNeeded = "Spark";
    LevelGoals& goals = level->Data.Goals();
    goals.Add({.LevelID = level->ID,
               .GoalID = "combo",
               .ObjectiveType = GameActionTypeID::MatchCombo,
               .ObjectTargetCategory = CategoryID::ANY,
               .Count = 1});
    goals.TryUpdateActiveGoalSetIfChainsExist();
    for (auto [x, y] : {std::pair{0, 0}, {1, 0}, {3, 0}}) Put("Seed", x, y);
    for (auto [x, y] : {std::pair{7, 0}, {7, 3}}) Put("Sprout", x, y);
    Autoplayer::Play(60, Autoplayer::Manner::Stars);
    Wait(12);
    EXPECT_THAT(actions, testing::HasSubstr("MatchCombo1"));
    EXPECT_EQ(Count("Flower"), 1);
    ExpectConsistent();
}

TEST_F(Merging, ACarelessAutoplayerGathersAndDragsOnlyOnce) {
    Play({"########", "########", "########", "########"});
    level->Data.LevelCompletionPrefabNeeded = "Flower";
    for (auto [x, y] : {std::pair{0, 0}, {7, 0}, {0, 3}, {7, 3}}) Put("Seed", x, y);
    Autoplayer::Play(60, Autoplayer::Manner::Careless);
    Wait(6);
    EXPECT_EQ(Count("Sprout"), 1);
    EXPECT_EQ(Count("Seed"), 1) << "one was left over";
    ExpectConsistent();
}
