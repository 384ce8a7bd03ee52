#include "services/analytics/LoadTimeWatch.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"

namespace KAVO::Analytic {
LoadTimeWatch& LoadTimeWatch::Instance() {
    return Static<LoadTimeWatch>();
}

void LoadTimeWatch::StartWatch(const std::string& key) {
    if (m_watches.Contains(key)) LogError("重复的加载时间统计key: " + key);
    Watch& watch = m_watches.GetOrAdd(key);
    if (!std::exchange(watch.isRunning, true)) watch.since = Time::Reading();
}

void LoadTimeWatch::StopWatch(const std::string& key, bool remove) {
    Watch* watch = m_watches.Find(key);
    if (!watch) return LogError("未找到加载时间统计key: " + key);
    if (std::exchange(watch->isRunning, false))
        watch->milliseconds += (Time::Reading() - watch->since) * 1000;
    LogWarning(Format("统计加载时间：{0} : {1} ms", key, watch->milliseconds));
    if (remove) m_watches.Remove(key);
}
}  // namespace KAVO::Analytic
