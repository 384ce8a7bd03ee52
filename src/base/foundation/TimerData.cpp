#include "foundation/TimerData.h"

#include <algorithm>
#include <cmath>

void TimerRecord::Describe(Fields<TimerRecord>& fields) {
    fields.Add("_paused", &TimerRecord::paused)
        .Add("_rechargeEnabled", &TimerRecord::rechargeEnabled)
        .Add("_rechargeMaxCnt", &TimerRecord::rechargeMax)
        .Add("_rechargeCnt", &TimerRecord::rechargeCount)
        .Add<&TimerRecord::ID>()
        .Add<&TimerRecord::ActivationTime>()
        .Add<&TimerRecord::RemainingTime>()
        .Add<&TimerRecord::Duration>()
        .Add<&TimerRecord::Status>()
        .Add<&TimerRecord::RemoteSyncFlag>()
        .Add<&TimerRecord::TempFlag>()
        .Add<&TimerRecord::IsStrict>()
        .Add<&TimerRecord::IsStarted>()
        .Add<&TimerRecord::dirty>();
}

TimerData::TimerData(const std::string& id, DateTime activationTime, double duration, bool remoteSync,
                     bool temporary, bool strict) {
    ID = id;
    ActivationTime = activationTime;
    SetDuration(duration);
    RemoteSyncFlag = remoteSync;
    TempFlag = temporary;
    IsStrict = strict;
    IsStarted = !strict;
}

void TimerData::SetActivationTime(DateTime time) {
    ActivationTime = time;
    dirty = true;
}

void TimerData::Start(DateTime activationTime) {
    SetActivationTime(activationTime);
    IsStarted = true;
    RemainingTime = Duration;
    Status = EnumTimerStatus::STARTED;
}

void TimerData::Reset(double seconds) {
    SetActivationTime(DateTime::UtcNow());
    Duration = seconds < 1 ? 0 : seconds;
    if (Status == EnumTimerStatus::STARTED) return;
    Status = EnumTimerStatus::STOPPED;
    IsStarted = !IsStrict;
}

double TimerData::SpeedUp(double fraction) {
    double seconds = std::ceil(RemainingTime * fraction);
    SetRemainingTime(RemainingTime - seconds);
    SetDuration(Duration - seconds);
    dirty = true;
    return seconds;
}

double TimerData::SpeedUpPercent(double fraction) {
    return SpeedUpValue(std::ceil(Duration * fraction));
}

double TimerData::SpeedUpValue(double seconds) {
    if (RemainingTime <= seconds) seconds = std::ceil(RemainingTime);
    SetRemainingTime(RemainingTime - seconds);
    SetDuration(Duration - seconds);
    dirty = true;
    return seconds;
}

double TimerData::SpeedUpAdv(int type, double value) {
    return type == 2 ? SpeedUpPercent(value) : SpeedUpValue(std::trunc(value));
}

bool TimerData::IsComplete(DateTime now) {
    double left = Duration - Elapsed(now);
    if (left <= 0) return true;
    RemainingTime = left;
    Status = EnumTimerStatus::STARTED;
    return false;
}

void TimerData::SetRechargeData(bool enabled, int max, int count) {
    rechargeEnabled = enabled;
    rechargeMax = max;
    rechargeCount = count;
}

bool TimerData::ConsumeRechargeCnt(int count) {
    if (rechargeCount < count) return false;
    rechargeCount -= count;
    SetActivationTime(DateTime::UtcNow().AddSeconds(RemainingTime - Duration));
    return true;
}

double TimerData::Elapsed(DateTime now) {
    double elapsed = now.SecondsSince(ActivationTime);
    if (elapsed >= 0) return elapsed;
    elapsed = RemainingTime > 0 ? std::max(Duration - RemainingTime, 0.0) : 0;
    SetActivationTime(now.AddSeconds(-elapsed));
    return elapsed;
}

void TimerData::SyncTime() {
    if (paused) return;
    DateTime now = DateTime::UtcNow();
    double elapsed = Elapsed(now);
    if (!rechargeEnabled) {
        SetRemainingTime(Duration - elapsed);
        return;
    }
    // A run without length has ended.
    double runs = Duration > 0 ? std::trunc(elapsed / Duration) : rechargeMax;
    if (runs < rechargeMax - rechargeCount) {
        rechargeCount += int(runs);
        SetRemainingTime(Duration - std::fmod(elapsed, Duration));
        SetActivationTime(ActivationTime.AddSeconds(Duration * runs));
    } else {
        rechargeCount = rechargeMax;
        RemainingTime = Duration;
        SetActivationTime(now);
    }
}
