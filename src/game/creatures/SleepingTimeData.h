#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Enum.h"

ENUM(WorkCapacityVariant, VeryLow, Low, Mid, High)
ENUM(SleepingTimeVariant, Low, Mid, High)

/// Strength and sleep of dragons by number of stars: a row of the table "DataSleepingTime". Homes and breeds
/// have their own values.
struct SleepingTimeData {
    int StarThreshold = 0;  // this row is for fewer stars than this
    int VeryLowActionCount = 0, LowActionCount = 0, MidActionCount = 0, HighActionCount = 0;
    int LowSleepingTime = 0, MidSleepingTime = 0, HighSleepingTime = 0;
    int VeryLowGemSkipCost = 0, LowGemSkipCost = 0, MidGemSkipCost = 0, HighGemSkipCost = 0;

    struct Mastery {
        int masteryLevel = 0, pointsInTier = 0;
        int progressInTier = 0;  // given; nothing in the game reads it
    };

    static void LoadData();
    static const SleepingTimeData& GetDataAtLevel(int starCount);
    static int GetSleepingTimeAtStarCount(int starCount, SleepingTimeVariant variant);
    static int GetBaseWorkCapacityAtStarCount(int starCount, WorkCapacityVariant variant);
    static int GetBaseWorkCapacityAtMasteryLevel(int masteryLevel, WorkCapacityVariant variant);
    static int GetGemSkipCost(int starCount, WorkCapacityVariant variant);
    static int GetMasteryLevel(int starCount) {
        return GetMasteryLevelDataFromStarCount(starCount).masteryLevel;
    }
    static Mastery GetMasteryLevelDataFromStarCount(int starCount);
    static void Describe(Fields<SleepingTimeData>& fields);
};
