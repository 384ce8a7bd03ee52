#include <gtest/gtest.h>

#include "loot/DailyChests.h"

using Manager = ZoDailyChestsManager;

namespace {
void LetHoursPass(double hours) {
    DateTime& last = Manager::S()._timeOfLastDailyChest;
    last = last.AddSeconds(-hours * 3600);
}
}  // namespace

TEST(DailyChests, EachWaitGivesTheNextChestOfTheCycle) {
    Manager::S().Definitions = {{1, ObjectName("Chest_1")}, {2, ObjectName("Chest_2")}};
    for (const char* chest : {"Chest_1", "Chest_2", "Chest_1"}) {
        EXPECT_EQ(Manager::TryClaimChest(), chest);
        EXPECT_EQ(Manager::TryClaimChest(), "");
        LetHoursPass(22.99);
        EXPECT_EQ(Manager::TryClaimChest(), "");
        LetHoursPass(70);  // a missed day doesn't lose a step
    }
}

TEST(DailyChests, WithoutADefinedChestTheWaitDoesNotRestart) {
    EXPECT_EQ(Manager::TryClaimChest(), "");
    EXPECT_TRUE(Manager::IsDailyChestUnlocked());
}
