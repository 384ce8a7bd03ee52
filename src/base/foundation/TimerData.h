#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Object.h"
#include "engine/text/DateTime.h"

ENUM(EnumTimerStatus, STOPPED, STARTED, PAUSED, EXPIRED, NeedServerTime)

/// The saved part of a countdown.
struct TimerRecord {
    std::string ID;
    DateTime ActivationTime;                 // of the current run, or the next charge
    double RemainingTime = 0, Duration = 0;  // seconds
    EnumTimerStatus Status = EnumTimerStatus::STOPPED;
    bool RemoteSyncFlag = false;  // other code has set the remaining time
    bool TempFlag = false;        // never saved
    bool IsStrict = false;        // only starts and ends by the server's clock
    bool IsStarted = true;
    bool dirty = true;  // changed since the service last checked
    bool paused = false;
    // A recharging timer gains one charge at the end of each run, up to its maximum.
    bool rechargeEnabled = false;
    int rechargeMax = 0, rechargeCount = 0;

    static void Describe(Fields<TimerRecord>& fields);
};

/// A named countdown: for an offer, a worker's bar, or lives that come back.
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

    // These return the seconds that were taken off.
    double SpeedUp(double fraction);
    double SpeedUpPercent(double fraction);
    double SpeedUpValue(double seconds);
    double SpeedUpAdv(int type, double value);  // type 2: a fraction, otherwise seconds

    /// If the run isn't over at that time, sets the remaining time and returns false.
    bool IsComplete(DateTime now);
    bool IsActive() const { return !paused && RemainingTime > 0 && (!rechargeEnabled || !IsFull()); }
    bool IsCompleted() const { return RemainingTime <= 0; }
    /// While paused the remaining time isn't updated, but the time still passes.
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    bool IsPaused() const { return paused; }

    void SetRechargeData(bool enabled, int max, int count);
    bool IsFull() const { return rechargeCount >= rechargeMax; }
    int GetRechargeCnt() const { return rechargeCount; }
    int GetRechargeMax() const { return rechargeMax; }
    void ResetChargeCnt() { rechargeCount = 0; }
    bool ConsumeRechargeCnt(int count);

    /// The elapsed seconds of the current run. If the clock was set back, continues from the remaining time,
    /// or from the beginning.
    double Elapsed(DateTime now);
    /// Calculates the remaining time, and charges gained since, from the device's clock.
    void SyncTime();

    bool awaitsServer = false;  // a refresh is waiting until the clock can be trusted
};
