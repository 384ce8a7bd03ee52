#pragma once
#include <optional>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Ptr.h"

/// Settings of energy, which players know as chalices, that take the place of the tables' numbers.
struct ChaliceTestData {
    std::optional<int> chaliceCap, startingChaliceCount, chaliceRefreshDurationSeconds;
    Map<std::string, int> chaliceCostByLevelId;

    static void Describe(Fields<ChaliceTestData>& fields);
};

/// Answers each setting with the stored value or, without one, the usual. Read once a process.
struct ChaliceTestManager {
    /// None without such settings, and, logged, for those that can't be read.
    static Ptr<const ChaliceTestData> GetChaliceData();
    static int GetChaliceCap();
    static int GetChaliceStartingCount();
    static int GetChaliceRefreshDurationInSeconds(int defaultDuration);
    static int GetChaliceCostForLevel(const std::string& levelId, int defaultCost);
};
