#pragma once
#include "engine/core/Static.h"
#include "save/records/ProgressRecords.h"

/// What the player has done with money and gems over all time, since when he plays, and which milestones were
/// told of him. Saved as it is.
struct InnerMetrics {
    static SaveData_InnerMetrics& S() { return Static<SaveData_InnerMetrics>(); }
    /// A new player begins now.
    static void Init(const std::optional<SaveData_InnerMetrics>& saved) {
        S() = saved ? *saved : SaveData_InnerMetrics();
    }
};
