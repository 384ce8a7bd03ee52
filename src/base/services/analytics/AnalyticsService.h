#pragma once
#include <vector>

#include "core/services/AbstractService.h"
#include "services/analytics/AbstractAnalyticsAdapter.h"

/// Hands every report to its adapters, in their order. If one of them fails, the rest don't get it.
class AnalyticsService : public AbstractService, public IAnalyticsService {
public:
    explicit AnalyticsService(std::vector<Shared<AbstractAnalyticsAdapter>> implementations = {});
    void Awake() override;
    /// An adapter that isn't ready keeps the service from ever becoming ready.
    void Start() override;
    void Destroy() override;

    void TrackEvent(const std::string& event, const Values& values) override;
    void TrackRevenue(int amount, const Values& values) override;
    void MissionEvent(const std::string& id, bool isStart) override;
    void MissionFail(const std::string& id, const std::string& reason) override;
    void SetUserId(const std::string& userId) override;
    bool HasPendingEvents() const override;
    void DestroyAnalyticsData() override;
    void AddConfigFromContext(const std::string& key, const Callback<std::string()>& data);
    void RemoveConfigFromContext(const std::string& key);

    Json CreateServerRevenueEvent(const std::string& implementationId, int amount,
                                  const Values& values) override;
    Event<const AnalyticsImplementationEvent&>& implementationEventDelegate() override { return m_events; }
    void PublishEvent(const AnalyticsImplementationEvent& event) override;
    ZoEnvironment Environment() const override { return m_environment; }
    IPersistencyService& GetDB() override;

private:
    bool CheckReady() const;

    std::vector<Shared<AbstractAnalyticsAdapter>> m_implementations;
    Event<const AnalyticsImplementationEvent&> m_events;
    ZoEnvironment m_environment;
    bool m_isReady = false;
};
