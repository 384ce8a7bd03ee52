#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/limit/LimitShopMgr.h"
#include "core/services/ServiceLocator.h"
#include "foundation/TimerService.h"
#include "server/messages/eshop.pb.h"
#include "shop/ShopSaveManager.h"
#include "tests/base/server/client/SignedIn.h"

/// The limited shop opens and closes by the server's clock, and sells each product once per group.
TEST_F(SignedIn, TheLimitedShopSellsEachProductOncePerGroup) {
    auto clock = Make<TimerService>();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(clock));
    int64_t now = clock->UtcNowStamp();
    auto announce = [&](const std::string& id, int64_t start, int64_t finish) {
        pb::CLQueryLimitShop group;
        group.set_data(R"({"ShopId": ")" + id + R"(", "StartStamp": )" + std::to_string(now + start) +
                       R"(, "FinishStamp": )" + std::to_string(now + finish) + R"(, "ShopData": ["SL_A"]})");
        Answer("/mvc/pb.CLQueryLimitShop", 200, group.SerializeAsString());
    };
    auto playUntil = [&](int64_t second) {
        while (clock->UtcNowStamp() < now + second) RunFrame();
    };
    Answer("/mvc/pb.CLQueryLimitShop", 200, "");
    LimitShopMgr& shop = LimitShopMgr::Instance();
    playUntil(2);
    EXPECT_TRUE(shop.DidPurchasedServerPack("SL_A"));  // there is no shop
    GoldShopDefinition forCopper;
    forCopper.CindleID = "SL_A";
    forCopper.GoldShopTag = ShopTag::YouZhi;
    EXPECT_FALSE(forCopper.CanShowInShop());
    auto bought = shop.PurchaseServerComplete("SL_A");

    announce("one", 6, 12);
    playUntil(5);
    EXPECT_FALSE(shop.HasShop("SL_A"));
    EXPECT_TRUE(bought.IsDone());
    playUntil(8);
    EXPECT_TRUE(shop.HasShop("SL_A"));
    EXPECT_FALSE(shop.HasShop("SL_B"));
    EXPECT_TRUE(forCopper.CanShowInShop());
    EXPECT_TRUE(shop.DidPurchasedServerPack("SL_A"));
    EXPECT_NEAR(double(shop.CoolDown.Get()), 4, 1);

    announce("two", 12, 90);
    playUntil(15);
    EXPECT_TRUE(shop.HasShop("SL_A"));
    EXPECT_FALSE(shop.DidPurchasedServerPack("SL_A"));
}
