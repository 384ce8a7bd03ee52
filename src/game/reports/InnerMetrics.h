#pragma once
#include "engine/core/Static.h"
#include "save/records/ProgressRecords.h"

/// The player's lifetime use of money and gems, when they started to play, and which milestones have been
/// reported. Saved as it is.
struct InnerMetrics {
    static SaveData_InnerMetrics& S() { return Static<SaveData_InnerMetrics>(); }
    /// For a new player, starts now.
    static void Init(const std::optional<SaveData_InnerMetrics>& saved) {
        S() = saved ? *saved : SaveData_InnerMetrics();
    }
};
