#include "services/PingService.h"

#include "account/IUserService.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Waits.h"
#include "engine/text/DateTime.h"
#include "save/store/IPersistencyService.h"
#include "services/IAnalyticsService.h"

void PingService::Start() {
    ServiceLocator& services = ServiceLocator::Instance();
    auto& store = services.GetDependency<IPersistencyService>();
    DateTime now = DateTime::Now(), installed = now;
    if (services.GetDependency<IUserService>().IsFirstInstall() &&
        FablecrestAppConfig::MINUTE_TRACKING_ENABLED())
        store.SetLong(INSTALL_TIMESTAMP, now.Ticks());
    else
        installed = DateTime(store.GetLong(INSTALL_TIMESTAMP));
    if (now.SecondsSince(installed) < SERVICE_LIFETIME / SECOND) SetInterval(MINUTE);
}

void PingService::SetInterval(double milliseconds) {
    Ping(milliseconds / SECOND, ++m_round).Forget();
}

Task<> PingService::Ping(double seconds, int round) {
    while (true) {
        co_await DelayUnscaled(seconds);
        if (round != m_round || !FablecrestAppConfig::MINUTE_TRACKING_ENABLED()) co_return;
        ServiceLocator::Instance().GetDependency<IAnalyticsService>().TrackEvent(
            EVENT_TYPE_VALUE, {{EVENT_TYPE_KEY, EVENT_TYPE_VALUE}});
    }
}
