#include "foundation/TimerService.h"

#include <algorithm>
#include <cmath>

#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "data/FCConsts.h"
#include "engine/core/Event.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/net/Http.h"
#include "engine/text/Numbers.h"
#include "foundation/TimeStamp.h"
#include "foundation/logging/LoggerManager.h"
#include "save/store/IPersistencyService.h"
#include "save/store/ZoPersistance.h"
#include "server/client/GameServer.h"

namespace {
constexpr const char* k_oldKey = FCConsts::PERSISTENCY_KEY__TIMER_MANAGER_DATA;  // used by older versions
constexpr std::string_view k_offerPrefix = "ProgressionDupe_Case_";
constexpr size_t k_offerNumberAt = 24;  // follows the case, such as "1x1"
constexpr int k_tooManyTimers = 100;
constexpr int k_retryTimes[] = {1, 1, 2, 3, 5, 10, 15, 30};  // seconds between attempts
constexpr double k_tickIsEarly = 0.01;                       // maximum in seconds

struct TimeResponse {
    int64_t responseTimestamp = 0;
    static void Describe(Fields<TimeResponse>& fields) { fields.Add<&TimeResponse::responseTimestamp>(); }
};

IPersistencyService* Store() {
    return ServiceLocator::Instance().TryGetService<IPersistencyService>();
}
}  // namespace

// The clock

DateTime TimerService::UtcNow() {
    if (m_utcFrame != Time::FrameNumber()) {
        m_utcFrame = Time::FrameNumber();
        m_utcNow = DateTime::UtcNow().AddSeconds(m_remoteDelta);
    }
    return m_utcNow;
}

const std::string& TimerService::GetLocalTimeString() {
    if (m_localFrame != Time::FrameNumber()) {
        m_localFrame = Time::FrameNumber();
        m_localTime = DateTime::Now().Text("yyyy-MM-dd_HH:mm:ss");
    }
    return m_localTime;
}

void TimerService::MarkRemoteTimeDirty() {
    m_isRemoteTimeDirty = true;
    m_tries = 0;
    ++m_distrusted;
}

Task<> TimerService::UntilConnectServerTime() {
    co_await Until({this, [this] { return !m_isRemoteTimeDirty; }});
}

void TimerService::UpdateRemoteTime() {
    m_tries = 0;
    if (m_isFetching) return;  // the current request is enough
    m_fetch.Cancel();
    m_fetch = CancelSource();
    FetchRemoteTime(m_fetch.GetToken()).Forget();
}

Task<> TimerService::FetchRemoteTime(CancelToken token) {
    for (;;) {
        m_isFetching = true;
        int distrusted = m_distrusted;
        int64_t seconds = co_await AskTimeService();
        if (!seconds) {
            TaskSource<int64_t> first;
            TellAnswer(AskFallback(), first).Forget();
            TellAnswer(AskTimeService(), first).Forget();
            GiveUp(first).Forget();
            seconds = co_await first.GetTask();
        }
        // An answer from before a pause is outdated.
        if (seconds && distrusted != m_distrusted) continue;
        m_isFetching = false;
        if (seconds) {
            SetRemoteTime(seconds);
            co_return;
        }
        m_isRemoteTimeDirty = true;
        int wait = k_retryTimes[m_tries];
        m_tries = std::min(m_tries + 1, int(std::size(k_retryTimes)) - 1);
        if (co_await OrCancelled(DelayUnscaled(wait, token))) co_return;
    }
}

Task<int64_t> TimerService::AskTimeService() {
    if (GameDebugHelper::S().isDebugMode && SROptions::S().DelayDirtyTime) {
        LogInfo("延迟处理DirtyTime 10s");
        co_await DelayUnscaled(10);
    }
    HttpAnswer answer =
        co_await SendHttp({.url = GameServer::AddressOf(Deployment::Get().timeService), .timeout = 30});
    auto time = answer.status == 200 ? FromJsonText<TimeResponse>(answer.body) : std::nullopt;
    co_return time ? time->responseTimestamp : 0;
}

Task<int64_t> TimerService::AskFallback() {
    HttpAnswer answer =
        co_await SendHttp({.url = GameServer::AddressOf(Deployment::Get().timeFallback), .timeout = 30});
    auto header = answer.status == 200 ? answer.Header("date") : std::nullopt;
    auto date = header ? DateTime::Parse(*header, "ddd, dd MMM yyyy HH:mm:ss 'GMT'", DateTime::Kind::Utc)
                       : std::nullopt;
    co_return date ? date->ToUnixSeconds() : 0;
}

Task<> TimerService::TellAnswer(Task<int64_t> asked, TaskSource<int64_t> first) {
    if (int64_t seconds = co_await asked) first.Set(seconds);
}

Task<> TimerService::GiveUp(TaskSource<int64_t> first) {
    co_await Delay(20);
    first.Set(0);
}

void TimerService::SetRemoteTime(int64_t unixSeconds) {
    LoggerManager::GetLogger<TimerService>().Debug("获取网络时间:" + ToText(unixSeconds));
    m_tries = 0;
    m_remoteUpdated = unixSeconds;
    m_remoteUpdatedLocal = DateTime::UtcNow();
    m_remoteDelta = double(unixSeconds - int64_t(TimeStamp().Seconds()));
    m_isRemoteTimeDirty = false;
    m_utcFrame = -1;  // waiting code continues in this frame, and needs the new time
    GameEventRemoteTimeUpdate::Fire();
}

// Timers

void TimerService::AddTimer(Shared<TimerData> timer, bool start) {
    if (!timer || timer->ID.empty() || m_timers.Contains(timer->ID)) return;
    m_timers.Add(timer->ID, timer);
    if (start) StartTimer(timer->ID);
    m_isChanged = true;
}

void TimerService::StartTimer(const std::string& id) {
    Shared<TimerData> timer = m_timers.Get(id);
    if (timer && timer->Status == EnumTimerStatus::STOPPED) Begin(timer).Forget();
}

Task<> TimerService::Begin(Shared<TimerData> timer) {
    if (timer->IsStrict) {
        timer->Status = EnumTimerStatus::NeedServerTime;
        co_await UntilConnectServerTime();
        timer->Start(UtcNow());
    } else {
        timer->SetActivationTime(DateTime::UtcNow());
        timer->Status = EnumTimerStatus::STARTED;
        timer->SyncTime();
    }
    m_isChanged = true;
}

void TimerService::Sync(TimerData& timer) {
    // The device's clock is behind, so only the server knows.
    if (timer.IsStrict && m_isRemoteTimeDirty && UtcNow() < timer.ActivationTime) return;
    if (timer.IsStrict)
        timer.SetRemainingTime(std::trunc(timer.Duration) - timer.Elapsed(UtcNow()));
    else
        timer.SyncTime();
}

Shared<TimerData> TimerService::GetTimer(const std::string& id) {
    Shared<TimerData> timer = m_timers.Get(id);
    if (timer && !timer->awaitsServer) Refresh(timer).Forget();
    return timer;
}

Task<> TimerService::Refresh(Shared<TimerData> timer) {
    if (!timer->IsStrict) {
        if (timer->RemoteSyncFlag) co_return;
        Sync(*timer);
        if (timer->RemainingTime <= 0 && timer->Status != EnumTimerStatus::EXPIRED) {
            LogInfo("timer expired");
            timer->Status = EnumTimerStatus::EXPIRED;
        }
        co_return;
    }
    if (timer->Status == EnumTimerStatus::NeedServerTime) {
        timer->awaitsServer = true;
        co_await UntilConnectServerTime();
        timer->awaitsServer = false;
        if (!timer->IsStarted) {
            timer->Start(UtcNow());
            m_isChanged = true;
            co_return;
        }
        timer->Status = EnumTimerStatus::STARTED;
    }
    Sync(*timer);
}

Shared<TimerData> TimerService::GetTimerDataByTimerId(const std::string& id, double duration,
                                                      const Listener& listener, int rechargeMax,
                                                      int rechargeCount) {
    Shared<TimerData> timer = GetTimer(id);
    if (timer) {
        if (timer->Status == EnumTimerStatus::EXPIRED)
            listener(id, timer->Duration, 0, EnumTimerStatus::EXPIRED);
        if (timer->Status != EnumTimerStatus::STARTED || HasListener(id)) return timer;
    } else {
        timer = Make<TimerData>(id, DateTime::UtcNow(), duration);
        timer->SetRechargeData(rechargeMax > 0, rechargeMax, rechargeCount);
        AddTimer(timer, true);
    }
    AddListener(id, listener);
    return timer;
}

void TimerService::StopTimer(const std::string& id) {
    RemoveListener(id);
    RemoveTimer(id);
}

void TimerService::RemoveTimer(const std::string& id) {
    if (m_timers.Remove(id)) m_isChanged = true;
}

List<std::string> TimerService::GetTimerIDList() const {
    List<std::string> ids;
    for (const auto& entry : m_timers) ids.Add(entry.key);
    return ids;
}

// Listeners

bool TimerService::AddListener(const std::string& id, const Listener& listener) {
    Shared<TimerData> timer = m_timers.Get(id);
    if (!listener || !timer || timer->Status != EnumTimerStatus::STARTED) return false;
    DropStaleListeners();
    m_listeners.push_back({id, listener});
    if (!timer->IsStrict) timer->SyncTime();
    if (!m_isTicking) {
        m_ticks = CancelSource();
        TickEachSecond(m_ticks.GetToken()).Forget();
    }
    return true;
}

void TimerService::RemoveListener(const std::string& id) {
    std::erase_if(m_listeners, [&](const Heard& each) { return each.id == id; });
}

void TimerService::DropStaleListeners() {
    std::erase_if(m_listeners, [](const Heard& each) { return each.callback.IsStale(); });
}

bool TimerService::HasListener(const std::string& id) const {
    return std::any_of(m_listeners.begin(), m_listeners.end(),
                       [&](const Heard& each) { return each.id == id && !each.callback.IsStale(); });
}

Task<> TimerService::TickEachSecond(CancelToken token) {
    m_isTicking = true;
    for (double passed = 0; !m_listeners.empty(); passed += Time::UnscaledDelta()) {
        if (passed > 1) {  // after a long frame, one tick per frame until all are done
            Tick();
            passed -= 1;
            if (m_listeners.empty()) break;
        }
        if (co_await OrCancelled(NextFrame(token))) break;
    }
    m_isTicking = false;
}

void TimerService::Tick() {
    FollowClock();
    DropStaleListeners();
    std::vector<Heard> heard = m_listeners;  // a listener may add or remove others
    List<std::string> ticked;
    for (const Heard& each : heard) {
        Shared<TimerData> timer = m_timers.Get(each.id);
        if (!timer) {
            RemoveListener(each.id);
            continue;
        }
        if (ticked.Contains(each.id)) continue;
        ticked.Add(each.id);
        if (std::exchange(timer->dirty, false)) m_isChanged = true;
        if (timer->Status == EnumTimerStatus::NeedServerTime) continue;
        if (timer->IsActive()) {
            Sync(*timer);                 // from the clock: the game may have been paused since the last tick
            if (!timer->rechargeEnabled)  // a started second counts as a full one
                timer->SetRemainingTime(std::ceil(timer->RemainingTime - k_tickIsEarly));
        }
        if (timer->RemainingTime <= 0 && !timer->rechargeEnabled) Complete(timer).Forget();
    }
    heard = m_listeners;
    for (const Heard& each : heard) {
        Shared<TimerData> timer = m_timers.Get(each.id);
        if (!timer || !HasListener(each.id)) continue;
        try {
            each.callback(each.id, timer->Duration, timer->RemainingTime, timer->Status);
        } catch (...) {  // the other timers continue
            ReportCaughtError("a listener of the timer service");
        }
    }
}

Task<> TimerService::Complete(Shared<TimerData> timer) {
    if (timer->IsStrict) {
        timer->Status = EnumTimerStatus::NeedServerTime;
        co_await UntilConnectServerTime();
        if (!timer->IsComplete(UtcNow())) co_return;
    }
    timer->RemainingTime = 0;
    timer->Status = EnumTimerStatus::EXPIRED;
    m_isChanged = true;
    DropStaleListeners();
    auto first = std::find_if(m_listeners.begin(), m_listeners.end(),
                              [&](const Heard& each) { return each.id == timer->ID; });
    if (first == m_listeners.end()) co_return;
    try {
        Listener(first->callback)(timer->ID, timer->Duration, 0, EnumTimerStatus::EXPIRED);
    } catch (...) {
        LogError("执行定时回调完成错误:" + CurrentErrorText());
    }
    RemoveListener(timer->ID);
}

// Saving

void TimerService::FollowClock() {
    const DateTime now = DateTime::UtcNow(), before = std::exchange(m_lastSeen, now);
    if (now >= before) return;
    for (const auto& [id, timer] : m_timers)
        if (!timer->IsStrict && timer->ActivationTime > now)  // otherwise it has noticed by itself
            timer->SetActivationTime(
                now.AddSeconds(-std::max(before.SecondsSince(timer->ActivationTime), 0.0)));
}

const std::string& TimerService::GetTimerData() {
    if (m_skipSave) return m_saved;
    FollowClock();
    for (const auto& [id, timer] : m_timers)  // ticks only handle timers with listeners
        if (std::exchange(timer->dirty, false)) m_isChanged = true;
    if (!std::exchange(m_isChanged, false)) return m_saved;
    std::vector<TimerRecord> records;
    for (const auto& [id, timer] : m_timers)
        if (!timer->TempFlag) records.push_back(*timer);
    m_saved = m_timers.IsEmpty() ? "" : ZoJson::Serialize(records);
    return m_saved;
}

void TimerService::Reload() {
    RemoveAllListeners();
    m_timers.Clear();
    Read();
    LogInfo("Reload TimeService");
}

void TimerService::Read() {
    if (IPersistencyService* store = Store(); store && store->HasKey(k_oldKey)) {
        m_saved = store->GetString(k_oldKey);
        store->Remove(k_oldKey);
    }
    if (m_saved.empty()) return;
    DateTime now = DateTime::UtcNow();
    for (const TimerRecord& record : ZoJson::Deserialize<std::vector<TimerRecord>>(m_saved)) {
        if (record.ID.empty() || m_timers.Contains(record.ID)) continue;
        auto timer = Make<TimerData>(record);
        // Earlier versions could end a recharging timer.
        if (timer->rechargeEnabled && timer->Status == EnumTimerStatus::EXPIRED)
            timer->Status = EnumTimerStatus::STARTED;
        if (!timer->IsStrict) timer->Elapsed(now);  // the device's clock may have been set back
        m_timers.Add(record.ID, timer);
    }
}

void TimerService::OnHomeLoadComplete(const List<uint64_t>& offersInUse) {
    double begun = Time::Reading();
    if (m_timers.Count() >= k_tooManyTimers)
        for (const std::string& id : GetTimerIDList()) {
            if (!id.starts_with(k_offerPrefix) || id.size() <= k_offerNumberAt) continue;
            auto number = TryParse<uint64_t>(std::string_view(id).substr(k_offerNumberAt));
            if (number && !offersInUse.Contains(*number)) m_timers.Remove(id);
        }
    AnalyticsUtils::Debug2ServerTimeStamp("修复TimerService" + ToText(float(Time::Reading() - begun)));
    if (IPersistencyService* store = Store()) store->SetBool("NeedFixProgressTimer", false, true);
}
