#include "core/services/ServiceLocator.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "foundation/TimerService.h"
#include "localserver/LocalServer.h"
#include "loot/Currencies.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/UserInfo.h"
#include "tests/base/save/PlayedGame.h"

namespace {
constexpr int k_price = 50;

struct ServerOrders : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Await(Server().Login3rd(R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
        ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    }
    static Fen_Server& Server() { return Fen_Server::GetInstance(); }
    static int Gems() { return Currencies::GetCurrencyAmount(CurrencyID::Premium); }
    static std::string OrderCell(int status) {
        QuickEggOrder order = ServerOrderMgr::Create(QuickEggOrder::k_unlockByGold, "cell", k_price);
        order.OrderStatus = status;
        ServerOrderMgr::S().QuickEggOrders.Set(order.OrderId, order);
        return order.OrderId;
    }
};
}  // namespace

/// Each of them may have been paid for before the answer got lost, or not.
TEST_F(ServerOrders, ACellIsPaidForOnlyIfTheServerOpenedIt) {
    GameServer::Inside()->GiveAssets("me", "STEAMS", 600);
    GameServer::Inside()->GiveAssets("me", "ESTORE", 100);
    Await(Server().UnlockStorage());
    constexpr int k_open = 0, k_charged = 1;
    List<std::string> orders;
    for (bool isHeard : {true, false})
        for (int status : {k_open, k_charged}) {
            orders.Add(OrderCell(status));
            if (isHeard)
                Await(Server().UnlockCell(22 + status, ServerOrderMgr::S().QuickEggOrders.At(orders.Last())));
        }
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 1000);
    auto settle = [&](std::initializer_list<int> which) {
        List<std::string> ids;
        for (int i : which) ids.Add(orders[i]);
        Await(ServerOrderMgr::QueryUnlockOrders(ids, 0));
        return Gems();
    };
    GameServer::Inside()->AddFault({.route = "/api/pb.CLUnlockOrders", .lose = true});
    EXPECT_EQ(settle({0, 3}), 1000) << "the result is unknown";
    Task<> asking = ServerOrderMgr::QueryUnlockOrders({orders[0]}, 0);
    for (int frame = 0; frame < 90; ++frame) RunFrame();
    GameServer::Inside()->EndFaults();
    Await(asking);
    EXPECT_EQ(Gems(), 1000 - k_price);
    EXPECT_EQ(settle({0, 1, 2}), 1000 - k_price) << "paid for and opened, or neither";
    EXPECT_EQ(settle({3}), 1000) << "paid for, but never opened";
    EXPECT_EQ(settle({0, 1, 2, 3}), 1000);
}

TEST_F(ServerOrders, OpeningACellSettlesItsOrder) {
    GameServer::Inside()->GiveAssets("me", "STEAMS", 600);
    GameServer::Inside()->GiveAssets("me", "ESTORE", 100);
    Await(Server().UnlockStorage());
    constexpr int k_charged = 1, k_settled = 4, k_tooMany = 1000;
    for (int cells : {k_tooMany, 21}) {
        std::string id = OrderCell(k_charged);
        const QuickEggOrder& order = ServerOrderMgr::S().QuickEggOrders.At(id);
        Await(EggStorageMgr::GetInstance().ConfirmUnlock(cells, order));
        EXPECT_EQ(order.OrderStatus, cells == k_tooMany ? k_charged : k_settled);
    }
}

TEST_F(ServerOrders, EggsThatWereSavedStayPaidFor) {
    auto& pool = MagicPoolMgr::Instance();
    Await(pool.WatchAds());
    Await(pool.StartActionByServer(MagicPoolMgr::k_quickEgg, 1));
    QuickEggOrder order =
        ServerOrderMgr::Create(QuickEggOrder::k_quickEgg, "eggs", 10, std::atoi(MagicPoolMgr::k_quickEgg));
    Await(Server().BuyQuickEgg(order));
    GameServer::Inside()->AddFault({.route = "/api/pb.CLCompleteEggOrder", .drop = true});
    EXPECT_FALSE(Await(ServerOrderMgr::CompleteOrders(order.OrderId)));
    GameServer::Inside()->EndFaults();
    EXPECT_TRUE(Await(ServerOrderMgr::CompleteOrders(order.OrderId)));
    Await(Server().QueryUnCompleteEggOrder({order.OrderId}, {}, {}, {}, 0));
    Await(pool.Query());
    EXPECT_NEAR(double(pool.GetActiveRemindTime()), 1800 - 600, 10);
}
