#pragma once
#include "engine/platform/Attribution.h"
#include "services/analytics/AbstractAnalyticsAdapter.h"

/// Tells the network that brought the player about purchases, and nothing else.
class AttributionAdapter : public AbstractAnalyticsAdapter {
public:
    std::string GetImplementationId() const override { return "Attribution"; }
    void Awake() override { m_isReady = true; }
    void TrackRevenue(int, const Values& values) override {
        Attribution::Send("purchase", {{"content_id", values.At("pl_content_id")},
                                       {"currency", values.At("pl_currency")},
                                       {"revenue", values.At("pl_revenue")},
                                       {"order_id", values.At("pl_order_id")},
                                       {"receipt_id", values.At("pl_receipt_id")},
                                       {"quantity", "1"}});
    }
};
