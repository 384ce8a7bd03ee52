#include "loot/LootOrb.h"
#include "loot/WindLoot.h"
#include "save/records/ObjectRecords.h"
#include "tests/game/objects/merge/Merging.h"

struct Wind : Merging {
    /// Two things per wave, one second apart, and 10 s between two waves.
    WindLoot Of(const char* loot) {
        WindLoot wind(loot, {1, 1}, {1, 1}, {2, 2}, {10, 10});
        wind.InitForNewLevel();
        return wind;
    }
    void Blow(WindLoot& wind, float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            RunFrame();
            wind.Update();
        }
    }
};

TEST_F(Wind, ThingsComeInWavesAndDriftAway) {
    Play({"####"});
    WindLoot wind = Of("Spark");
    Blow(wind, 5);
    ASSERT_EQ(Count("Spark"), 2);
    Ref<DrawnObject> spark = DrawnObject::GetAllDrawnObjects()[0];
    float x = spark->X();
    Blow(wind, 1);
    EXPECT_NEAR(spark->X() - x, 1, 0.05f);
    spark->SetRootPosition({board->WorldBounds().min.x - 20, 0});
    EXPECT_EQ(spark->GetSaveDataObject().m_position.x, board->WorldBounds().min.x);
    spark->SetRootPosition({board->WorldBounds().max.x * 2, 0});
    Blow(wind, 0.1f);
    EXPECT_FALSE(spark);
    for (const Ref<DrawnObject>& left : DrawnObject::GetAllDrawnObjects()) left->DestroyDrawnObject();
    Blow(wind, 4);
    EXPECT_EQ(Count("Spark"), 0);
    Blow(wind, 3.5f);
    EXPECT_EQ(Count("Spark"), 2) << "the next wave";
}

TEST_F(Wind, ObjectsThatNeedACellComeInABubble) {
    Play({"####"});
    WindLoot wind = Of("Seed");
    Blow(wind, 1.1f);
    EXPECT_EQ(Count("Seed"), 0);
    ASSERT_EQ(Count("Loot_Orb_1_Root"), 1);
    EXPECT_EQ(BoardFaults(), "");
}

TEST_F(Wind, BringsNothingToTheCampWhileBubblesAreHidden) {
    Play({"####"});
    level->Data.IsAHomeArea = true;
    DrawnObject::S().m_hideOrbs = true;
    WindLoot wind = Of("Seed");
    Blow(wind, 1.1f);
    EXPECT_EQ(Count("Loot_Orb_1_Root"), 0);
}
