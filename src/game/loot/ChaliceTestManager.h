#pragma once
#include <optional>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"

/// Settings of energy, called chalices in the game, that override the numbers in the tables.
struct ChaliceTestData {
    std::optional<int> chaliceCap, startingChaliceCount, chaliceRefreshDurationSeconds;
    Map<std::string, int> chaliceCostByLevelId;

    static void Describe(Fields<ChaliceTestData>& fields);
};

/// Returns each setting's stored value or, if there is none, the usual one. Read once per process.
struct ChaliceTestManager {
    /// None without such settings, or (logged) if they can't be read.
    static Ptr<const ChaliceTestData> GetChaliceData();
    static int GetChaliceCap();
    static int GetChaliceStartingCount();
    static int GetChaliceRefreshDurationInSeconds(int defaultDuration);
    static int GetChaliceCostForLevel(const std::string& levelId, int defaultCost);
};
