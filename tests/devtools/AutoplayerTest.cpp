#include "devtools/Autoplayer.h"

#include "tests/objects/merge/Merging.h"

TEST_F(Merging, ThePlayerGathersFiveOfAKindBeforeTheyMerge) {
    Play({"#######", "#######", "#######", "#######"});
    level->Data.LevelCompletionPrefabNeeded = "Flower";
    for (auto [x, y] : {std::pair{0, 0}, {1, 0}, {6, 0}, {0, 3}, {6, 3}}) Put("Seed", x, y);
    Autoplayer::Play(60);
    Wait(10);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_EQ(Count("Sprout"), 2) << "three of a kind would have given one";
    EXPECT_EQ(Autoplayer::State(), "playing");
    ExpectConsistent();
}

TEST_F(Merging, ThePlayerNeverMergesWhatWinsTheLevel) {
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
