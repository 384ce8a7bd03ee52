#pragma once
#include "services/analytics/GAnalytics.h"

/// The one collection of events that runs. What can't be done now is refused, with a line in the log.
struct GA {
    using Values = GAnalytics::Values;

    static void Init(GAConfig config);
    /// Logs what is missing.
    static bool IsValidConfig(const GAConfig& config);
    /// That of the collection that runs; none before.
    static GAConfig* Config();

    static void TrackEvent(const std::string& name, const Values& parameters);
    static void TrackRevenue(int amount, const Values& parameters);
    static Json CreateServerRevenueEvent(int amount, const Values& parameters);
    /// With the device's id for advertisements, or the configuration's. Tells whether it has arrived.
    static Task<bool> TrackAttribution(std::string attributionId, std::string idfa = {});
    static bool HasPendingEvents();
    static void DestroyAnalyticsData();
};
