#include "services/ZoAnalyticsHelper.h"

#include "core/services/ServiceLocator.h"
#include "services/IAnalyticsService.h"

void ZoAnalyticsHelper::SendLoadEvent(const std::string& type, int step) {
    ServiceLocator::Instance().GetService<IAnalyticsService>().TrackEvent(
        "load", {{"type", type}, {"step", std::to_string(step)}});
}

void ZoAnalyticsHelper::SendSaveEvent(const std::string& type) {
    // Saving must go on while nobody listens.
    if (auto* analytics = ServiceLocator::Instance().TryGetService<IAnalyticsService>())
        analytics->TrackEvent("save", {{"type", type}});
}

void ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID, EnumEconSpendType, const std::string&,
                                           Ptr<MatchObjectDefinition>, int64_t, int, const std::string&,
                                           const std::string&) {}
