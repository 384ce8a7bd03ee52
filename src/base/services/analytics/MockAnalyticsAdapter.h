#pragma once
#include "services/analytics/AbstractAnalyticsAdapter.h"

/// Logs what a collector would get.
/// Given; nothing in the game uses it.
class MockAnalyticsAdapter : public AbstractAnalyticsAdapter {
public:
    std::string GetImplementationId() const override { return "Mock"; }
    void Start() override {
        m_isReady = true;
        Log("Mock Analytics starting.");
    }
    void Destroy() override { Log("Mock Analytics destroying."); }
    void TrackRevenue(int amount, const Values&) override {
        Log("Tracking Revenue: " + std::to_string(amount));
    }
    void TrackEvent(const std::string& event, const Values&) override { Log("Tracking Event: " + event); }
    Json CreateServerRevenueEvent(int amount, const Values&) override {
        Log("Creating Server Revenue Event: " + std::to_string(amount));
        return {};
    }
    void AddConfigFromContext(const std::string& key, Callback<std::string()>) override {
        Log("Adding config from context: " + key);
    }
    void RemoveConfigFromContext(const std::string& key) override {
        Log("Removing config from context: " + key);
    }
    void DestroyAnalyticsData() override { Log("Destroy Analytics Data called..."); }

private:
    void Log(const std::string& text) const {
        Logger().Log(LogWriter::Level::Custom, text, ZoLogger::DEFAULT_MOCK_LOG_COLOR);
    }
};
