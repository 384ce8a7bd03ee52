#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Cancel.h"
#include "engine/core/Map.h"
#include "foundation/ITimerService.h"

class TimerService : public AbstractService, public ITimerService {
public:
    void Destroy() override { m_ticks.Cancel(); }

    DateTime UtcNow() override;
    int64_t UtcNowStamp() override { return UtcNow().ToUnixSeconds(); }
    const std::string& GetLocalTimeString() override;
    void UpdateRemoteTime() override;
    bool IsRemoteTimeDirty() const override { return m_isRemoteTimeDirty; }
    int RemoteTimeRetries() const override { return m_tries; }
    void MarkRemoteTimeDirty() override;
    void MarkRemoteTimeClear() override { m_isRemoteTimeDirty = false; }
    Task<> UntilConnectServerTime() override;

    void AddTimer(Shared<TimerData> timer, bool start) override;
    Shared<TimerData> GetTimer(const std::string& id) override;
    Shared<TimerData> GetTimerDataByTimerId(const std::string& id, double duration, const Listener& listener,
                                            int rechargeMax, int rechargeCount) override;
    void StartTimer(const std::string& id) override;
    void StopTimer(const std::string& id) override;
    void RemoveTimer(const std::string& id) override;
    List<std::string> GetTimerIDList() const override;

    bool AddListener(const std::string& id, const Listener& listener) override;
    void RemoveListener(const std::string& id) override;
    void RemoveAllListeners() override { m_listeners.clear(); }
    bool HasListener(const std::string& id) const override;

    const std::string& GetTimerData() override;
    void SetTimerData(const std::string& text) override { m_saved = text; }
    void Reload() override;
    void OnHomeLoadComplete(const List<uint64_t>& offersInUse) override;

    double RemoteLocalTimeDelta() const override { return m_remoteDelta; }
    int64_t RemoteLastUpdatedTime() const override { return m_remoteUpdated; }
    DateTime RemoteLastUpdatedLocalTime() const override { return m_remoteUpdatedLocal; }

    /// While on, `GetTimerData` returns its previous value.
    void SetSkipMode(bool on) { m_skipSave = on; }
    // Whether the timers have changed since they were last converted to text.
    bool IsDirty() const { return m_isChanged; }
    void SetDirty() { m_isChanged = true; }
    void ResetDirty() { m_isChanged = false; }

private:
    struct Heard {
        std::string id;
        Listener callback;
    };

    Task<> FetchRemoteTime(CancelToken token);
    Task<int64_t> AskTimeService();
    Task<int64_t> AskFallback();
    static Task<> TellAnswer(Task<int64_t> asked, TaskSource<int64_t> first);
    static Task<> GiveUp(TaskSource<int64_t> first);
    void SetRemoteTime(int64_t unixSeconds);

    Task<> Begin(Shared<TimerData> timer);
    Task<> Refresh(Shared<TimerData> timer);
    /// Updates the remaining time, from the timer's own clock.
    void Sync(TimerData& timer);
    Task<> Complete(Shared<TimerData> timer);
    /// Listeners from previous scenes, whose owners are gone, would block the current ones.
    void DropStaleListeners();
    void Read();
    /// Timers that use the device's clock continue from where they were if it is set back.
    void FollowClock();
    Task<> TickEachSecond(CancelToken token);
    void Tick();

    Map<std::string, Shared<TimerData>> m_timers;
    std::vector<Heard> m_listeners;
    CancelSource m_ticks;
    bool m_isTicking = false;
    DateTime m_lastSeen;  // by the device's clock

    bool m_isRemoteTimeDirty = true;
    double m_remoteDelta = 0;     // how many seconds the server's clock is ahead
    int64_t m_remoteUpdated = 0;  // the last comparison, by the server's clock and by the device's
    DateTime m_remoteUpdatedLocal;
    CancelSource m_fetch;
    bool m_isFetching = false;
    int m_tries = 0;
    int m_distrusted = 0;  // how often the clock has become untrusted

    std::string m_saved;  // the timers as text
    bool m_isChanged = false, m_skipSave = false;

    int m_utcFrame = -1, m_localFrame = -1;
    DateTime m_utcNow;
    std::string m_localTime;
};
