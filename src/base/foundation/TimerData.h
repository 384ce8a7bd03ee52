#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Object.h"
#include "engine/text/DateTime.h"

ENUM(EnumTimerStatus, STOPPED, STARTED, PAUSED, EXPIRED, NeedServerTime)

/// What is saved of a countdown.
struct TimerRecord {
    std::string ID;
    DateTime ActivationTime;                 // of the current run, or of the charge that is coming
    double RemainingTime = 0, Duration = 0;  // seconds
    EnumTimerStatus Status = EnumTimerStatus::STOPPED;
    bool RemoteSyncFlag = false;  // others set the time left
    bool TempFlag = false;        // never saved
    bool IsStrict = false;        // starts and ends by the server's clock only
    bool IsStarted = true;
    bool dirty = true;  // changed since the service last looked
    bool paused = false;
    // A timer that recharges gains one charge at the end of each run, up to its most.
    bool rechargeEnabled = false;
    int rechargeMax = 0, rechargeCount = 0;

    static void Describe(Fields<TimerRecord>& fields);
};

/// A countdown by name: an offer, a worker's bar, a life that grows back.
class TimerData : public Object, public TimerRecord {
public:
    TimerData() = default;
    explicit TimerData(const TimerRecord& record) : TimerRecord(record) {}
    TimerData(const std::string& id, DateTime activationTime, double duration, bool remoteSync = false,
              bool temporary = false, bool strict = false);

    void SetActivationTime(DateTime time);
    void SetRemainingTime(double seconds) { RemainingTime = seconds > 0 ? seconds : 0; }
    void SetDuration(double seconds) { Duration = seconds > 0 ? seconds : 0; }
    void Start(DateTime activationTime);
    void Reset(double seconds);
    double TimeSinceUnlockStarted() const { return DateTime::UtcNow().SecondsSince(ActivationTime); }
    double GetRemainingTimePercentage() const {
        return Duration > 0 ? TimeSinceUnlockStarted() / Duration : 1;
    }

    // Each answers the seconds that were taken off.
    double SpeedUp(double fraction);
    double SpeedUpPercent(double fraction);
    double SpeedUpValue(double seconds);
    double SpeedUpAdv(int type, double value);  // type 2: a fraction, else seconds

    /// False, with the time left set, when the run is not over at that time.
    bool IsComplete(DateTime now);
    bool IsActive() const { return !paused && RemainingTime > 0 && (!rechargeEnabled || !IsFull()); }
    bool IsCompleted() const { return RemainingTime <= 0; }
    /// While paused nothing ticks; the time counts as elapsed afterwards.
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    bool IsPaused() const { return paused; }

    void SetRechargeData(bool enabled, int max, int count);
    bool IsFull() const { return rechargeCount >= rechargeMax; }
    int GetRechargeCnt() const { return rechargeCount; }
    int GetRechargeMax() const { return rechargeMax; }
    void ResetChargeCnt() { rechargeCount = 0; }
    bool ConsumeRechargeCnt(int count);

    /// Seconds of the present run. Should the clock have been set back, it goes on from what was left, or
    /// from the beginning.
    double Elapsed(DateTime now);
    /// Works out the time left, and charges gained meanwhile, from the device's clock.
    void SyncTime();

    bool awaitsServer = false;  // a refresh is under way that goes on once the clock is trusted
};
