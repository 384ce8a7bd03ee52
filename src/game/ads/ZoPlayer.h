#pragma once
#include <cstdint>

#include "engine/core/Static.h"

/// How many films the player has watched for chalices, and to wake dragons. Each count restarts some
/// time after its first film.
struct ZoPlayer {
    int rvChaliceWatchCount = 0, rvDragonSleepWatchCount = 0;
    int64_t rvChaliceWatchTime = 0, rvDragonSleepWatchTime = 0;  // of the first film, as a file time

    static ZoPlayer& S() { return Static<ZoPlayer>(); }

    void IncrementRvChaliceCount();
    void ResetRvChaliceCount();  // if its time is up
    void ForceResetChaliceCount() { rvChaliceWatchCount = 0; }
    void IncrementRvDragonSleepCount();
    void ResetRvDragonSleepCount();
    /// Also true for invalid times.
    static bool IsTimerExpired(int64_t fileTime, int minutes);
};
