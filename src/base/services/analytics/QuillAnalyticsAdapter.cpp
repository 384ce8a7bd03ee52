#include "services/analytics/QuillAnalyticsAdapter.h"

#include "account/IUserService.h"
#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/app/ZoApp.h"
#include "core/services/ServiceLocator.h"
#include "engine/platform/Device.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"

void QuillAnalyticsAdapter::SetService(IAnalyticsService* service) {
    Event<const AnalyticsImplementationEvent&>::Listener listener{
        this, &QuillAnalyticsAdapter::OnImplementationEvent};
    if (service)
        service->implementationEventDelegate().Add(listener);
    else if (GetService())
        GetService()->implementationEventDelegate().Remove(listener);
    AbstractAnalyticsAdapter::SetService(service);
}

bool QuillAnalyticsAdapter::ReadConfig() {
    GAConfig& config = m_config;
    config.ApplicationVersion = Build::Version();
    config.productionEndpoint = GameServer::AddressOf(Deployment::Get().eventCollector);
    config.sandboxEndpoint = GameServer::AddressOf(Deployment::Get().eventSandbox);
    if (auto* user = ServiceLocator::Instance().TryGetService<IUserService>()) {
        config.IDFA = user->GetIDFA();
        config.UserUniqueId = user->GetUserID();
    }
    ZoEnvironment environment = GetService()->Environment();
    bool isTried = environment == ZoEnvironment::DEVELOPMENT || environment == ZoEnvironment::TEST;
    config.Mode = isTried ? GAMode::DEBUG : GAMode::PROD;
    if (!Context::HasContext("AnalyticsService")) {
        Logger().Critical(
            "The context 'AnalyticsService' is not defined. Analytics Service will not be initialized.");
        return false;
    }
    using enum ConfigOptions;
    Map<std::string, std::string> extras;
    if (!SetConfigFromContext(config.ApplicationId, "ApplicationId", Required) ||
        !SetConfigFromContext(config.ApplicationVersion, "ApplicationVersion", None) ||
        !SetConfigFromContext(config.IDFA, "IDFA", None) ||
        !SetConfigFromContext(config.UserUniqueId, "UserUniqueId", None) ||
        !SetConfigFromContext(extras, "PayloadExtras", None) ||
        !SetConfigFromContext(config.bufferType, "BufferType", None))
        return false;
    for (const auto& [key, text] : extras) config.AddToPayload(key, {this, [text = text] { return text; }});
    return true;
}

void QuillAnalyticsAdapter::Start() {
    m_isReady = ReadConfig() && GA::IsValidConfig(m_config);
    if (m_isReady) GA::Init(m_config);
}

void QuillAnalyticsAdapter::DestroyAnalyticsData() {
    Logger().Debug("------------------------------- delete 002");
    GA::DestroyAnalyticsData();
}

// ---- The advert that brought the player ----

void QuillAnalyticsAdapter::OnImplementationEvent(const AnalyticsImplementationEvent& event) {
    if (auto* attribution = dynamic_cast<const AttributionIdEvent*>(&event))
        TellAttribution(attribution->adId).Forget();
}

/// Once per installation.
Task<> QuillAnalyticsAdapter::TellAttribution(std::string adId) {
    if (m_isTellingAttribution || GetService()->GetDB().GetBool(ATTRIBUTION_SENT_DB_KEY))
        co_return Logger().Debug("The attribution was sent before.");
    m_isTellingAttribution = true;
    if (co_await GA::TrackAttribution(adId) && GetService())
        GetService()->GetDB().SetBool(ATTRIBUTION_SENT_DB_KEY, true);
    m_isTellingAttribution = false;
}
