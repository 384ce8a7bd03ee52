#include "ads/ZoPlayer.h"

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "engine/core/Errors.h"
#include "engine/text/DateTime.h"

namespace {
void Count(int& count, int64_t& since) {
    if (count == 0) since = DateTime::UtcNow().ToFileTime();
    ++count;
}
}  // namespace

void ZoPlayer::IncrementRvChaliceCount() {
    ResetRvChaliceCount();
    Count(rvChaliceWatchCount, rvChaliceWatchTime);
}
void ZoPlayer::ResetRvChaliceCount() {
    if (IsTimerExpired(rvChaliceWatchTime, FablecrestAppConfig::RV_CHALICE_COOLDOWN()))
        rvChaliceWatchCount = 0;
}
void ZoPlayer::IncrementRvDragonSleepCount() {
    ResetRvDragonSleepCount();
    Count(rvDragonSleepWatchCount, rvDragonSleepWatchTime);
}
void ZoPlayer::ResetRvDragonSleepCount() {
    if (IsTimerExpired(rvDragonSleepWatchTime, FablecrestAppConfig::RV_DRAGON_SLEEP_COOLDOWN()))
        rvDragonSleepWatchCount = 0;
}

bool ZoPlayer::IsTimerExpired(int64_t fileTime, int minutes) {
    try {
        DateTime begun = DateTime::FromFileTime(fileTime), now = DateTime::UtcNow();
        return now >= begun.AddSeconds(60.0 * minutes) || now < begun;  // or the clock was set back
    } catch (const Error& error) {
        ReportFault(error.what());
        return true;
    }
}
