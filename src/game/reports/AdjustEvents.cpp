#include "reports/AdjustEvents.h"

#include "core/services/ServiceLocator.h"
#include "reports/InnerMetrics.h"
#include "services/IAnalyticsService.h"

namespace {
using Metrics = SaveData_InnerMetrics;
using Sent = bool Metrics::*;

void TellOnce(const char* event, Sent sent) {
    auto* analytics = ServiceLocator::Instance().TryGetService<IAnalyticsService>();
    if (!analytics || InnerMetrics::S().*sent) return;
    analytics->TrackEvent(event);
    InnerMetrics::S().*sent = true;
}

double DaysSinceFirstStart() {
    return double(TimeStamp::GetElapsedSecondsSince(TimeStamp(InnerMetrics::S().TimeStamp_FirstSession))) /
           TimeStamp::k_SECONDS_IN_DAY;
}

struct LevelMilestone {
    const char *levelId, *event;
    Sent sent;
};
constexpr LevelMilestone k_levels[] = {
    {"Level_Start_1", "event_level_1_complete", &Metrics::eventSentLevel1Complete},
    {"Level_Grasslands_1", "event_level_5_complete", &Metrics::eventSentLevel5Complete},
    {"Level_Grasslands_6", "event_level_10_complete", &Metrics::eventSentLevel10Complete},
    {"Level_Outskirts_6", "event_level_20_complete", &Metrics::eventSentLevel20Complete},
    {"Level_Grove_7", "event_level_30_complete", &Metrics::eventSentLevel30Complete},
    {"Level_Grove_7_Challenge1", "event_level_30_complete", &Metrics::eventSentLevel30Complete},
    {"Level_Isles_2", "event_level_100_complete", &Metrics::eventSentLevel100Complete},
    {"Level_Isles_2_Challenge1", "event_level_100_complete", &Metrics::eventSentLevel100Complete},
};
}  // namespace

void AdjustEvents::OnLaunch() {
    double days = DaysSinceFirstStart();
    if (days >= 7 && days < 8) TellOnce("event_day_7", &Metrics::eventSentDay7);
    if (days >= 30 && days < 31) TellOnce("event_day_30", &Metrics::eventSentDay30);
}

void AdjustEvents::OnPurchase() {
    if (InnerMetrics::S().NumPurchasesMade == 1)
        TellOnce("event_first_purchase", &Metrics::eventSentFirstPurchase);
}

void AdjustEvents::OnLevelComplete(const std::string& levelId) {
    for (const LevelMilestone& each : k_levels)
        if (levelId == each.levelId) TellOnce(each.event, each.sent);
}

void AdjustEvents::OnHomeUnlock() {
    TellOnce("event_home_unlocked", &Metrics::eventSentHomeUnlocked);
}

void AdjustEvents::OnChestOpenedWithGem() {
    int opened = ++InnerMetrics::S().chestOpenWithGem;
    if (DaysSinceFirstStart() > 3) return;
    if (opened >= 5) TellOnce("event_chest_open5plus", &Metrics::eventSent5PlusChestsOpenedWithGem);
    if (opened >= 7) TellOnce("event_chest_open7plus", &Metrics::eventSent7PlusChestsOpenedWithGem);
}
