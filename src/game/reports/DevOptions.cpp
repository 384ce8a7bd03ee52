#include "commerce/BillingData.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "engine/platform/DeveloperPanel.h"
#include "reports/Register.h"
#include "reports/ZoAnalyticsHelper.h"

namespace {
/// As if a pack had been bought without any receipt.
void TrySendAnalyticsPay() {
    BillingData payment;
    payment.CURRENCY = "CNY";
    payment.REVENUE = 3000;
    ZoAnalyticsHelper::SendRevenueEvent(PremiumCurrencyPackDefinition::Find("premium_land"), payment);
}
}  // namespace

void AddReportOptions() {
    DeveloperPanel::Add("分析", {{"TrySendAnalyticsPay", "分析_支付", &TrySendAnalyticsPay}});
}
