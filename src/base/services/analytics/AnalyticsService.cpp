#include "services/analytics/AnalyticsService.h"

#include <algorithm>

#include "core/app/Context.h"
#include "core/app/ZoApp.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Format.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_context = "AnalyticsService";
LogWriter Logger() {
    return ZoLogger::GetLogWriter("AnalyticsService");
}
}  // namespace

AnalyticsService::AnalyticsService(std::vector<Shared<AbstractAnalyticsAdapter>> implementations)
    : m_implementations(std::move(implementations)), m_environment(ZoEnvironment::PRODUCTION) {
    for (const auto& adapter : m_implementations) adapter->SetService(this);
}

void AnalyticsService::Awake() {
    if (!Context::HasContext(k_context))
        return Logger().Critical(
            "The context 'AnalyticsService' is not defined. Analytics Service will not be initialized.");
    m_environment =
        ZoEnvironment(Context::GetData(k_context, "Environment").AsInt(int(ZoEnvironment::PRODUCTION)));
    for (const auto& adapter : m_implementations) adapter->Awake();
}

void AnalyticsService::Start() {
    if (!ServiceLocator::Instance().HasService<IPersistencyService>())
        return Logger().Critical(
            "IPersistencyService is required for AnalyticsService. Please Boot this service first.");
    for (const auto& adapter : m_implementations) {
        adapter->Start();
        if (!adapter->IsReady())
            return Logger().Critical(Format("'{0}' AnalyticsAdapter is not ready. Please check the Config.",
                                            adapter->GetImplementationId()));
    }
    m_isReady = true;
}

void AnalyticsService::Destroy() {
    for (const auto& adapter : m_implementations) adapter->Destroy();
}

bool AnalyticsService::CheckReady() const {
    if (!m_isReady)
        Logger().Critical(
            "You cannot use this service, because it is not ready. Please make sure that is properly "
            "booted.");
    return m_isReady;
}

void AnalyticsService::TrackEvent(const std::string& event, const Values& values) {
    if (!CheckReady()) return;
    for (const auto& adapter : m_implementations) adapter->TrackEvent(event, values);
}
void AnalyticsService::TrackRevenue(int amount, const Values& values) {
    if (!CheckReady()) return;
    for (const auto& adapter : m_implementations) adapter->TrackRevenue(amount, values);
}
void AnalyticsService::SetUserId(const std::string& userId) {
    if (!CheckReady()) return;
    for (const auto& adapter : m_implementations) adapter->SetUserId(userId);
}
void AnalyticsService::PublishEvent(const AnalyticsImplementationEvent& event) {
    if (CheckReady()) m_events(event);
}

void AnalyticsService::MissionEvent(const std::string& id, bool isStart) {
    for (const auto& adapter : m_implementations) adapter->MissionEvent(id, isStart);
}
void AnalyticsService::MissionFail(const std::string& id, const std::string& reason) {
    for (const auto& adapter : m_implementations) adapter->MissionFail(id, reason);
}
void AnalyticsService::AddConfigFromContext(const std::string& key, const Callback<std::string()>& data) {
    for (const auto& adapter : m_implementations) adapter->AddConfigFromContext(key, data);
}
void AnalyticsService::RemoveConfigFromContext(const std::string& key) {
    for (const auto& adapter : m_implementations) adapter->RemoveConfigFromContext(key);
}
bool AnalyticsService::HasPendingEvents() const {
    return std::ranges::any_of(m_implementations,
                               [](const auto& adapter) { return adapter->HasPendingEvents(); });
}
void AnalyticsService::DestroyAnalyticsData() {
    for (const auto& adapter : m_implementations) {
        Logger().Debug("------------------------------- delete 001");
        adapter->DestroyAnalyticsData();
    }
}

Json AnalyticsService::CreateServerRevenueEvent(const std::string& implementationId, int amount,
                                                const Values& values) {
    if (implementationId.empty()) return {};
    for (const auto& adapter : m_implementations)
        if (adapter->GetImplementationId() == implementationId)
            return adapter->CreateServerRevenueEvent(amount, values);
    return {};
}

IPersistencyService& AnalyticsService::GetDB() {
    return ServiceLocator::Instance().GetDependency<IPersistencyService>();
}
