#pragma once
#include "services/analytics/AbstractAnalyticsAdapter.h"
#include "services/analytics/GAnalytics.h"

/// Tells the collector of events all that is reported. Only developers' devices have it.
class QuillAnalyticsAdapter : public AbstractAnalyticsAdapter {
public:
    std::string GetImplementationId() const override { return "QuillAnalytics"; }
    void Start() override;
    void TrackEvent(const std::string& event, const Values& values) override {
        m_analytics->TrackEvent(event, values);
    }
    void TrackRevenue(int amount, const Values& values) override {
        m_analytics->TrackRevenue(amount, values);
    }
    Json CreateServerRevenueEvent(int amount, const Values& values) override {
        return m_analytics->CreateServerRevenueEvent(amount, values);
    }
    void AddConfigFromContext(const std::string& key, Callback<std::string()> data) override {
        m_analytics->config.PayloadAdditions.Set(key, data);
    }
    void RemoveConfigFromContext(const std::string& key) override {
        m_analytics->config.PayloadAdditions.Remove(key);
    }
    bool HasPendingEvents() const override { return m_analytics && m_analytics->HasPendingEvents(); }
    void DestroyAnalyticsData() override {
        Logger().Debug("------------------------------- delete 002");
        m_analytics->DestroyAnalyticsData();
    }

private:
    bool ReadConfig(GAConfig& config) const;

    Shared<GAnalytics> m_analytics;
};
