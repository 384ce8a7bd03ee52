#pragma once
#include <vector>

#include "core/services/AbstractService.h"
#include "services/IAnalyticsService.h"

/// Hands each event to all adapters, in their order.
class AnalyticsService : public AbstractService, public IAnalyticsService {
public:
    class Adapter : public Object {
    public:
        virtual void TrackEvent(const std::string& event, const Values& values) = 0;
        virtual void DestroyAnalyticsData() {}
    };
    explicit AnalyticsService(std::vector<Shared<Adapter>> adapters) : m_adapters(std::move(adapters)) {}

    void TrackEvent(const std::string& event, const Values& values) override {
        for (const Shared<Adapter>& adapter : m_adapters) adapter->TrackEvent(event, values);
    }
    void DestroyAnalyticsData() override {
        for (const Shared<Adapter>& adapter : m_adapters) adapter->DestroyAnalyticsData();
    }

private:
    std::vector<Shared<Adapter>> m_adapters;
};
