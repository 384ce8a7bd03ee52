#pragma once
#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "engine/text/DateTime.h"
#include "foundation/TimerData.h"

/// The wall clock as corrected by the server, and the countdowns that outlive the process.
struct ITimerService {
    using Listener =
        Callback<void(std::string id, double duration, double remaining, EnumTimerStatus status)>;

    virtual ~ITimerService() = default;

    /// The device's time, corrected by how far the server's clock is ahead. Constant within a frame.
    virtual DateTime UtcNow() = 0;
    virtual int64_t UtcNowStamp() = 0;  // in unix seconds
    /// "2024-01-31_08:15:00", by the device's own clock.
    virtual const std::string& GetLocalTimeString() = 0;
    /// Asks the server for the time, repeatedly until it answers.
    virtual void UpdateRemoteTime() = 0;
    /// Whether the clock can't be trusted: it was never compared, or the app has been away since.
    virtual bool IsRemoteTimeDirty() const = 0;
    virtual int RemoteTimeRetries() const = 0;  // failed attempts since the clock was last requested
    virtual void MarkRemoteTimeDirty() = 0;
    virtual void MarkRemoteTimeClear() = 0;
    virtual Task<> UntilConnectServerTime() = 0;
    virtual double RemoteLocalTimeDelta() const = 0;  // how many seconds the server's clock is ahead
    /// When the clocks were last compared: unix seconds by the server's, and the device's time.
    virtual int64_t RemoteLastUpdatedTime() const = 0;
    virtual DateTime RemoteLastUpdatedLocalTime() const = 0;

    /// Ignored if it has no id, or if the id is taken.
    virtual void AddTimer(Shared<TimerData> timer, bool start) = 0;
    virtual Shared<TimerData> GetTimer(const std::string& id) = 0;
    /// The timer with that id, created and started if there is none yet. If it has run out, the
    /// listener is called at once.
    virtual Shared<TimerData> GetTimerDataByTimerId(const std::string& id, double duration,
                                                    const Listener& listener = {}, int rechargeMax = 0,
                                                    int rechargeCount = 0) = 0;
    virtual void StartTimer(const std::string& id) = 0;
    virtual void StopTimer(const std::string& id) = 0;  // and removes it
    virtual void RemoveTimer(const std::string& id) = 0;
    virtual List<std::string> GetTimerIDList() const = 0;

    /// Called once per second with the timer's state. Only a timer's first listener is told that it has run
    /// out. False if the timer isn't running.
    virtual bool AddListener(const std::string& id, const Listener& listener) = 0;
    virtual void RemoveListener(const std::string& id) = 0;
    virtual void RemoveAllListeners() = 0;
    virtual bool HasListener(const std::string& id) const = 0;

    /// All timers except temporary ones, in the form of the player's record.
    virtual const std::string& GetTimerData() = 0;
    virtual void SetTimerData(const std::string& text) = 0;
    /// Replaces all timers with the saved ones.
    virtual void Reload() = 0;
    /// If too many timers have accumulated, removes those of offers that no longer exist.
    virtual void OnHomeLoadComplete(const List<uint64_t>& offersInUse) = 0;
};
