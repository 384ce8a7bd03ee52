#pragma once
#include "services/analytics/GAnalytics.h"

/// The one running collection of events. Calls that aren't possible yet are refused, with a line in the log.
struct GA {
    using Values = GAnalytics::Values;

    static void Init(GAConfig config);
    /// Logs what is missing.
    static bool IsValidConfig(const GAConfig& config);
    /// The configuration of the running collection; none before it starts.
    static GAConfig* Config();

    static void TrackEvent(const std::string& name, const Values& parameters);
    static void TrackRevenue(int amount, const Values& parameters);
    static Json CreateServerRevenueEvent(int amount, const Values& parameters);
    /// Uses the given advertising id, or the configuration's. Returns whether the report has arrived.
    static Task<bool> TrackAttribution(std::string attributionId, std::string idfa = {});
    static bool HasPendingEvents();
    static void DestroyAnalyticsData();
};
