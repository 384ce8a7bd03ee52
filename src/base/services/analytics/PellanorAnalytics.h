#pragma once
#include "engine/text/Numbers.h"
#include "services/analytics/AbstractAnalyticsAdapter.h"
#include "services/analytics/SDKAnalytics.h"

/// Tells the game's maker about purchases and whose account it is, and nothing else.
class PellanorAnalytics : public AbstractAnalyticsAdapter {
public:
    std::string GetImplementationId() const override { return "Pellanor"; }
    void Awake() override {
        m_analytics->Init(601002, "QUICK").Forget();
        m_isReady = true;  // reports made before the registration wait for it
    }
    void TrackRevenue(int, const Values& values) override {
        m_analytics
            ->Pay(values.At("pl_order_id"), values.At("pl_in_game_id"),
                  Parse<int>(values.At("pl_revenue_cent")), values.At("pl_currency"))
            .Forget();
    }
    void SetUserId(const std::string& userId) override { m_analytics->SetUserId(userId).Forget(); }

private:
    Shared<SDKAnalytics> m_analytics = Make<SDKAnalytics>();
};
