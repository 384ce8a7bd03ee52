#include "services/analytics/GA.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace {
struct State {
    Shared<GAnalytics> analytics;
};
const Shared<GAnalytics>& Analytics() {
    return Static<State>().analytics;
}
/// The same, for callers that need it now.
GAnalytics* Started() {
    if (!Analytics())
        LogWarning("SDK has not been initialized. Initialize it first with QuillAnalytics.Init().");
    return Analytics().Get();
}
}  // namespace

void GA::Init(GAConfig config) {
    if (Analytics()) return LogWarning("Already initialized, no action taken.");
    if (!IsValidConfig(config)) return LogWarning("Invalid configuration provided.");
    Static<State>().analytics = Make<GAnalytics>(std::move(config));
}

bool GA::IsValidConfig(const GAConfig& config) {
    const char* fault =
        config.ApplicationId.empty()  ? "Config does not provide an application identifier."
        : config.UserUniqueId.empty() ? "Config does not provide a unique user identifier."
        : config.ApplicationVersion.empty()
            ? "Config does not provide an Application Version, events will not be logged without a version."
            : nullptr;
    if (fault) LogWarning(fault);
    return !fault;
}

GAConfig* GA::Config() {
    return Analytics() ? &Analytics()->config : nullptr;
}

void GA::TrackEvent(const std::string& name, const Values& parameters) {
    if (auto* analytics = Started()) analytics->TrackEvent(name, parameters);
}
void GA::TrackRevenue(int amount, const Values& parameters) {
    if (auto* analytics = Started()) analytics->TrackRevenue(amount, parameters);
}
Json GA::CreateServerRevenueEvent(int amount, const Values& parameters) {
    auto* analytics = Started();
    return analytics ? analytics->CreateServerRevenueEvent(amount, parameters) : Json();
}

Task<bool> GA::TrackAttribution(std::string attributionId, std::string idfa) {
    auto* analytics = Started();
    if (!analytics) co_return false;
    if (idfa.empty()) idfa = analytics->config.IDFA;
    if (idfa.empty()) {
        LogWarning("You need to provide IDFA either via parameter or in Config for Attribution.");
        co_return false;
    }
    co_return co_await analytics->TrackAttribution(attributionId, idfa);
}

bool GA::HasPendingEvents() {
    return Analytics() && Analytics()->HasPendingEvents();
}
void GA::DestroyAnalyticsData() {
    if (Analytics()) Analytics()->DestroyAnalyticsData();
}
