// Reports about products sold for money.
#include "commerce/BillingData.h"
#include "commerce/PaidProduct.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Event.h"
#include "engine/core/MainThread.h"
#include "reports/AnalyticsReport.h"
#include "reports/ZoAnalyticsHelper.h"

using Helper = ZoAnalyticsHelper;
using Report = AnalyticsReport;

namespace {
IAnalyticsService* Analytics() {
    return ServiceLocator::Instance().TryGetService<IAnalyticsService>();
}

/// Adds the product as other reports add an object.
Report& AddPack(Report& report, Ptr<const PremiumCurrencyPackDefinition> pack) {
    std::string name = pack ? pack->DebugAnalyticsStoreItemName : "";
    std::erase(name, ' ');
    return report.Add({{"item", name},
                       {"item_level", pack ? 0 : -1},
                       {"item_fid", pack ? "PremiumCurrencyPack" : ""},
                       {"item_iid", -1}});
}

int ToCents(Decimal price) {
    return int((price * 100).Rounded());
}

Report ReportOf(Helper::ProductPack pack, const PaidProduct& product) {
    Report report("revenue", {{"transactionID", product.transactionID},
                              {"isoCurrencyCode", product.isoCurrencyCode},
                              {"productId", product.id},
                              {"productStoreId", product.storeSpecificId},
                              {"productType", EnumText(product.type)},
                              {"receipt", product.receipt->purchaseData},
                              {"signature", product.receipt->signature}});
    return AddPack(report, pack);
}
}  // namespace

void Helper::SendStoreFunnelIAPEvent(Text storeType, Text eventType, ProductPack pack, Text screen,
                                     const std::optional<std::string>& transactionId) {
    Report report("store_funnel", {{"store_type", storeType}, {"type", eventType}, {"screen", screen}});
    if (transactionId) report.Add({{"transaction_id", *transactionId}});
    AddPack(report.Common(), pack).Send();
}

void Helper::SendRevenueEvent(ProductPack pack, const BillingData& billing) {
    if (!pack) return;
    Report report("revenue", {{"pl_in_game_id", pack->CindleID},
                              {"pl_content_id", billing.CONTENT_ID},
                              {"pl_order_id", billing.ORDER_ID},
                              {"pl_currency", billing.CURRENCY},
                              {"pl_receipt_id", billing.RECEIPT_ID},
                              {"pl_revenue", billing.REVENUE.Text()},
                              {"pl_revenue_cent", ToCents(billing.REVENUE)}});
    // Whatever goes wrong here, the player must get the purchase.
    mainthread::RunOrPost([values = report.Values()] {
        try {
            if (auto* analytics = Analytics()) analytics->TrackRevenue(0, values);
        } catch (...) {
            ReportCaughtError("the revenue report");
        }
    });
}

void Helper::SendRevenueEvent(ProductPack pack, const PaidProduct& product) {
    if (auto* analytics = Analytics(); analytics && pack && product.receipt)
        analytics->TrackRevenue(ToCents(product.localizedPrice), ReportOf(pack, product).Values());
}

std::optional<std::string> Helper::CreateServerRevenueEvent(ProductPack pack, const PaidProduct& product) {
    auto* analytics = Analytics();
    if (!analytics || !pack || !product.receipt) return {};
    return analytics
        ->CreateServerRevenueEvent("QuillAnalytics", ToCents(product.localizedPrice),
                                   ReportOf(pack, product).Values())
        .Text();
}
