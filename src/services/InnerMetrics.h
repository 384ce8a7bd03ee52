#pragma once
#include <optional>

#include "engine/core/Static.h"
#include "save/records/TimeRecords.h"

/// What the player has done with money and gems over all time.
struct InnerMetrics {
    int GemsSpent = 0, GemsPurchased = 0, NumPurchasesMade = 0;
    std::optional<SaveData_TimeStamp> MostRecentSpend;

    static InnerMetrics& S() { return Static<InnerMetrics>(); }
};
