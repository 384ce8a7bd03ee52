#pragma once
#include "engine/core/Static.h"

/// What the player has done with money and gems over all time.
struct InnerMetrics {
    int GemsSpent = 0, GemsPurchased = 0, NumPurchasesMade = 0;

    static InnerMetrics& S() { return Static<InnerMetrics>(); }
};
