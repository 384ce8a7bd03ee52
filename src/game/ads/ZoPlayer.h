#pragma once
#include <cstdint>

#include "engine/core/Static.h"

/// How many films the player has watched for a chalice, and for dragons to wake. Each count begins anew some
/// time after its first film.
struct ZoPlayer {
    int rvChaliceWatchCount = 0, rvDragonSleepWatchCount = 0;
    int64_t rvChaliceWatchTime = 0, rvDragonSleepWatchTime = 0;  // of the first film, as a file time

    static ZoPlayer& S() { return Static<ZoPlayer>(); }

    void IncrementRvChaliceCount();
    void ResetRvChaliceCount();  // if its time is over
    void ForceResetChaliceCount() { rvChaliceWatchCount = 0; }
    void IncrementRvDragonSleepCount();
    void ResetRvDragonSleepCount();
    /// Also true for what is no time.
    static bool IsTimerExpired(int64_t fileTime, int minutes);
};
