#include "core/services/ZoServices.h"

#include "account/IUserService.h"
#include "core/services/ServiceLocator.h"
#include "foundation/ITimerService.h"
#include "platform/PushNotificationService.h"
#include "save/store/IPersistencyService.h"
#include "services/GameBackendService.h"
#include "services/GameStatsService.h"
#include "services/IAdvertising.h"
#include "services/IAnalyticsService.h"
#include "services/IPingService.h"
#include "services/policy/GDPRClientService.h"

IPersistencyService& ZoServices::GetDB() {
    return ServiceLocator::Instance().GetService<IPersistencyService>();
}
IUserService& ZoServices::GetUserService() {
    return ServiceLocator::Instance().GetService<IUserService>();
}
IAnalyticsService& ZoServices::GetAnalytics() {
    return ServiceLocator::Instance().GetService<IAnalyticsService>();
}
IGDPRClientService& ZoServices::GetGDPRService() {
    return ServiceLocator::Instance().GetService<IGDPRClientService>();
}
IAdvertising& ZoServices::GetAds() {
    return ServiceLocator::Instance().GetService<IAdvertising>();
}
IGameBackendService& ZoServices::GetGameBackendService() {
    return ServiceLocator::Instance().GetService<IGameBackendService>();
}
IPushNotification& ZoServices::GetPushNotification() {
    return ServiceLocator::Instance().GetService<IPushNotification>();
}
IGameStatsService& ZoServices::GetGameStatsService() {
    return ServiceLocator::Instance().GetService<IGameStatsService>();
}
IPingService& ZoServices::GetPingService() {
    return ServiceLocator::Instance().GetService<IPingService>();
}
ITimerService& ZoServices::GetTimerService() {
    return ServiceLocator::Instance().GetService<ITimerService>();
}

int64_t ZoServices::Now() {
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    return clock ? clock->UtcNowStamp() : DateTime::UtcNow().ToUnixSeconds();
}
