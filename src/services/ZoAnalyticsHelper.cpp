#include "services/ZoAnalyticsHelper.h"

#include "core/services/ServiceLocator.h"
#include "services/IAnalyticsService.h"

namespace {
/// The game goes on while nobody listens.
void Track(const char* event, Map<std::string, std::string> values) {
    if (auto* analytics = ServiceLocator::Instance().TryGetService<IAnalyticsService>())
        analytics->TrackEvent(event, std::move(values));
}
}  // namespace

void ZoAnalyticsHelper::SendLoadEvent(const std::string& type, int step) {
    Track("load", {{"type", type}, {"step", std::to_string(step)}});
}
void ZoAnalyticsHelper::SendSaveEvent(const std::string& type) {
    Track("save", {{"type", type}});
}
