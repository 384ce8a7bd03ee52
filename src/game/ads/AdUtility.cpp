#include "ads/AdUtility.h"

#include "core/services/ServiceLocator.h"
#include "services/IAnalyticsService.h"

namespace {
struct State {
    AdUtility::Values extra;
};
}  // namespace

void AdUtility::SetExtraAnalyticParameters(Values parameters) {
    Static<State>().extra = std::move(parameters);
}

void AdUtility::TrackAdEvent(const std::string& type, const std::string& adUnitID,
                             const std::string& networkType, const Values& networkData) {
    auto* analytics = ServiceLocator::Instance().TryGetService<IAnalyticsService>();
    if (!analytics) return;
    Values values{{"type", type}, {"ad_unit_id", adUnitID}, {"network_type", networkType}};
    if (const std::string* unit = networkData.Find("adUnitID")) values.Set("mp_adUnitID", *unit);
    for (const auto& [key, value] : Static<State>().extra) values.Set(key, value);
    analytics->TrackEvent("ad_request", values);
}
