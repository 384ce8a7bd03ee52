#include "services/analytics/QuillAnalyticsAdapter.h"

#include "account/IUserService.h"
#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/services/ServiceLocator.h"
#include "engine/platform/Device.h"
#include "server/client/GameServer.h"

bool QuillAnalyticsAdapter::ReadConfig(GAConfig& config) const {
    config.ApplicationVersion = Build::Version();
    config.AnalyticsEndpoint = GameServer::AddressOf(Deployment::Get().eventCollector);
    if (auto* user = ServiceLocator::Instance().TryGetService<IUserService>())
        config.UserUniqueId = user->GetUserID();
    if (!Context::HasContext("AnalyticsService")) {
        Logger().Critical(
            "The context 'AnalyticsService' is not defined. Analytics Service will not be initialized.");
        return false;
    }
    using enum ConfigOptions;
    return SetConfigFromContext(config.ApplicationId, "ApplicationId", Required) &&
           SetConfigFromContext(config.ApplicationVersion, "ApplicationVersion", None) &&
           SetConfigFromContext(config.UserUniqueId, "UserUniqueId", None) &&
           SetConfigFromContext(config.bufferType, "BufferType", None);
}

void QuillAnalyticsAdapter::Start() {
    GAConfig config;
    m_isReady = ReadConfig(config) && config.IsValid();
    if (m_isReady) m_analytics = Make<GAnalytics>(std::move(config));
}
