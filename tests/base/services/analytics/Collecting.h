#pragma once
#include <gtest/gtest.h>

#include "core/services/ServiceLocator.h"
#include "save/store/PersistencyService.h"
#include "services/analytics/AnalyticsService.h"

/// Keeps what the game reports.
struct Collector : AbstractAnalyticsAdapter {
    explicit Collector(std::string id = "test", bool getsReady = true)
        : id(std::move(id)), getsReady(getsReady) {}
    std::string GetImplementationId() const override { return id; }
    void Start() override {
        calls += "start ";
        m_isReady = getsReady;
    }
    void TrackEvent(const std::string& event, const Values& given) override {
        calls += event + " ";
        values = given;
    }
    void TrackRevenue(int amount, const Values& given) override {
        calls += std::to_string(amount) + " ";
        values = given;
    }
    void MissionEvent(const std::string& mission, bool) override { calls += mission + " "; }
    Json CreateServerRevenueEvent(int amount, const Values&) override { return amount; }
    using AbstractAnalyticsAdapter::SetConfigFromContext;

    std::string id, calls;
    bool getsReady;
    Values values;
};

/// "key=value" of the last report, in its order.
inline std::string Report(const Collector& collector, std::string_view without = "") {
    std::string text;
    for (const auto& [key, value] : collector.values)
        if (without.empty() || without.find(key) == without.npos) text += key + "=" + value + " ";
    return text;
}

inline Shared<AnalyticsService> Boot(std::vector<Shared<AbstractAnalyticsAdapter>> adapters) {
    auto service = Make<AnalyticsService>(std::move(adapters));
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IAnalyticsService>(service));
    return service;
}
inline void BootStore() {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
}

/// Listens to what features report.
struct GameEvents : testing::Test {
    GameEvents() {
        BootStore();
        Boot({collector});
    }
    Shared<Collector> collector = Make<Collector>();
    static constexpr std::string_view k_common =
        "家园龙力 家园星星总数 关卡获得的星星数量 时间戳 帧率 精力 金叶 宝石 食材 宝石上限 食材上限";
};
