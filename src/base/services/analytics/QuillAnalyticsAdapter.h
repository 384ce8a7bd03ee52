#pragma once
#include "services/analytics/AbstractAnalyticsAdapter.h"
#include "services/analytics/GA.h"

/// Sends all reports to the collector of events. Only developers' devices have it.
class QuillAnalyticsAdapter : public AbstractAnalyticsAdapter {
public:
    static constexpr const char *IMPLEMENTATION_ID = "QuillAnalytics",
                                *ATTRIBUTION_SENT_DB_KEY = "AttributionSent";

    std::string GetImplementationId() const override { return IMPLEMENTATION_ID; }
    void SetService(IAnalyticsService* service) override;
    void Start() override;
    void Destroy() override { SetService(nullptr); }
    void TrackEvent(const std::string& event, const Values& values) override {
        GA::TrackEvent(event, values);
    }
    void TrackRevenue(int amount, const Values& values) override { GA::TrackRevenue(amount, values); }
    Json CreateServerRevenueEvent(int amount, const Values& values) override {
        return GA::CreateServerRevenueEvent(amount, values);
    }
    void AddConfigFromContext(const std::string& key, Callback<std::string()> data) override {
        Config().AddToPayload(key, data);
    }
    void RemoveConfigFromContext(const std::string& key) override { Config().PayloadAdditions.Remove(key); }
    bool HasPendingEvents() const override { return GA::HasPendingEvents(); }
    void DestroyAnalyticsData() override;

private:
    /// The configuration of the running collection, or of the one to be started.
    GAConfig& Config() { return GA::Config() ? *GA::Config() : m_config; }
    bool ReadConfig();
    void OnImplementationEvent(const AnalyticsImplementationEvent& event);
    Task<> TellAttribution(std::string adId);

    GAConfig m_config;
    bool m_isTellingAttribution = false;
};
