#include "commerce/BillingData.h"
#include "commerce/PaidProduct.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "tests/base/services/analytics/Collecting.h"

TEST_F(GameEvents, ReportRevenueToTheCent) {
    struct Case {
        const char *price, *cents;
    };
    PremiumCurrencyPackDefinition pack{.CindleID = "gems_1", .DebugAnalyticsStoreItemName = ""};
    for (Case each : {Case{"4.99", "499"}, Case{"4.990", "499"}, Case{"0.995", "100"}, Case{"0.985", "98"}}) {
        BillingData payment{.CONTENT_ID = "content",
                            .CURRENCY = "CNY",
                            .REVENUE = *Decimal::Parse(each.price),
                            .ORDER_ID = "order",
                            .RECEIPT_ID = "receipt"};
        ZoAnalyticsHelper::SendRevenueEvent(&pack, payment);
        EXPECT_EQ(Report(*collector),
                  std::string("pl_in_game_id=gems_1 pl_content_id=content pl_order_id=order "
                              "pl_currency=CNY pl_receipt_id=receipt pl_revenue=") +
                      each.price + " pl_revenue_cent=" + each.cents + " ");
    }
    EXPECT_EQ(collector->calls, "start 0 0 0 0 ");
}

TEST_F(GameEvents, IncludeTheStoresDataOfAPurchase) {
    PremiumCurrencyPackDefinition pack{.CindleID = "gems_1", .DebugAnalyticsStoreItemName = "A Few Gems"};
    PaidProduct product{.id = "gems_1",
                        .storeSpecificId = "store.gems1",
                        .transactionID = "T1",
                        .isoCurrencyCode = "EUR",
                        .localizedPrice = *Decimal::Parse("4.99")};
    auto quill = Make<Collector>("QuillAnalytics");
    Boot({collector, quill});
    collector->calls.clear();
    ZoAnalyticsHelper::SendRevenueEvent(&pack, product);
    EXPECT_EQ(collector->calls, "") << "it wasn't paid for";
    EXPECT_EQ(ZoAnalyticsHelper::CreateServerRevenueEvent(&pack, product), std::nullopt);
    product.receipt = {"paid", "signed"};
    ZoAnalyticsHelper::SendRevenueEvent(&pack, product);
    EXPECT_EQ(collector->calls, "499 ");
    EXPECT_EQ(Report(*collector),
              "transactionID=T1 isoCurrencyCode=EUR productId=gems_1 productStoreId=store.gems1 "
              "productType=Consumable receipt=paid signature=signed item=AFewGems item_level=0 "
              "item_fid=PremiumCurrencyPack item_iid=-1 ");
    EXPECT_EQ(ZoAnalyticsHelper::CreateServerRevenueEvent(&pack, product), "499");
    EXPECT_EQ(ZoAnalyticsHelper::CreateServerRevenueEvent(nullptr, product), std::nullopt);
}
