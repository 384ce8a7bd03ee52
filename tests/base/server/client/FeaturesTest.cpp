#include "ads/ServerTicketMgr.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Map.h"
#include "engine/core/Time.h"
#include "engine/text/DateTime.h"
#include "foundation/TimerService.h"
#include "loot/Currencies.h"
#include "server/client/EventChargerOrder.h"
#include "server/client/QuickEggOrder.h"
#include "server/client/ServerSaves.h"
#include "server/client/ShopOrder.h"
#include "server/client/ShopRecords.h"
#include "server/messages/eshop.pb.h"
#include "server/messages/magic.pb.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
struct Features : SignedIn {
    QuickEggOrder OrderOf(const char* id, int count, int feature = 0) {
        return {.OrderId = id, .EggCnt = count, .Stamp = 1'700'000'000, .FeatureId = uint16_t(feature)};
    }
    /// How often a toast was shown.
    static int Toasts(const LogCapture& log) {
        std::string text = log.Text(), toast = "toastmagr";
        int count = 0;
        for (size_t at = 0; (at = text.find(toast, at)) != text.npos; at += toast.size()) ++count;
        return count;
    }
};
}  // namespace

TEST_F(Features, SavesAreUploadedAndDownloadedBySlot) {
    EXPECT_TRUE(Wait(client.CheckAutoSave()).ok);
    EXPECT_EQ(Wait(client.FetchSavedata()).answer->Count(), 0);
    EXPECT_EQ(Wait(client.DownloadSavedata(7, "")).error, "E0");

    ASSERT_TRUE(Wait(client.UploadSavedata(std::string("\0new", 4), {4'294'967'297, 2}, {0, 3})));
    UploadCheckResult check = Wait(client.CheckAutoSave());
    EXPECT_FALSE(check.ok);
    EXPECT_GT(check.time, 1'700'000'000);
    std::string path = *Wait(client.UploadSaveDataTransform(std::string(3 << 20, 'x'), {1}, {0})).answer;
    List<AutoSaveDataList_DTO> slots = *Wait(client.FetchSavedata()).answer, saves;
    for (const AutoSaveDataList_DTO& slot : slots)
        if (slot.id >= 6) saves.Add(slot);  // the others are empty, or have older copies
    ASSERT_EQ(saves.Count(), 2);
    int automatic = saves[0].id == 7 ? 0 : 1;
    EXPECT_EQ(saves[automatic].gamedata, (List<int>{1, 2}));
    EXPECT_EQ(saves[automatic].gamedata_cap, (List<int>{0, 3}));
    EXPECT_EQ(saves[1 - automatic].id, 6);
    SaveData_DTO moved = *Wait(client.DownloadSavedata(6, path)).answer;
    EXPECT_EQ(moved.data.size(), size_t(3 << 20));
    EXPECT_EQ(moved.fullPath, path);
    EXPECT_EQ(Wait(client.DownloadSavedata(7, "")).answer->data, std::string("\0new", 4));
    EXPECT_TRUE(Wait(client.SubmitDownloadTransform()));
    EXPECT_TRUE(Wait(client.DeleteServerSaveData()));
    Wait(client.Login3rd(Credentials("me"), "Halyard"));
    EXPECT_EQ(Wait(client.FetchSavedata()).answer->Count(), 0);

    Answer("/obj", 200, "<html>");
    EXPECT_FALSE(Wait(client.UploadSavedata("save", {}, {})));
    EXPECT_TRUE(Wait(client.FetchSavedata()).error);
    EXPECT_TRUE(Wait(client.CheckAutoSave()).ok);
    Answer("/", 500, "");
    EXPECT_FALSE(Wait(client.UploadSavedata("save", {}, {}, 6)));
    EXPECT_FALSE(Wait(client.SubmitAutoDownload()));
    EXPECT_FALSE(Wait(client.DeleteServerSaveData()));
    EXPECT_EQ(Wait(client.CheckAutoSave()).time, 0);
}

TEST_F(Features, TheMagicPoolPaysForFeatures) {
    EXPECT_EQ(Wait(client.ChargeMagicPoolBySilver()).ErrorCode, "M1");
    server.GiveAssets("me", "SLIVER", 20);
    int before = Wait(client.QueryMagicPool())->Result->current_energy;
    MPQueryResult bought = Wait(client.BuyMPByAds());
    EXPECT_GT(bought.Result->current_energy, before);
    EXPECT_EQ(bought.Silver, me.Currencys.Sliver + 20);
    EXPECT_EQ(Wait(client.UpgradeMagicPoolByGold()).Result->max_energy_level, 2);

    EXPECT_EQ(Wait(client.UseFeature(4)).ErrorCode, "M1");
    MagicPoolAction started = Wait(client.StartFeature(4, 1));
    EXPECT_EQ(started.ErrorCode, "");
    EXPECT_EQ(started.Result->active_feature, 4);
    EXPECT_EQ(started.Result->remain, 1800);
    MagicPoolAction used = Wait(client.UseFeature(4));
    ASSERT_NE(used.Ticket, "");
    EXPECT_EQ(Wait(client.UseFeature(4, used.Ticket)).Ticket, used.Ticket);
    EXPECT_TRUE(Wait(client.ConsumeUseFeatureTicket(used.Ticket)));
    EXPECT_NE(Wait(client.UseFeature(4)).Ticket, used.Ticket);

    EXPECT_NEAR(Wait(client.BuyQuickEgg(OrderOf("a", 5, 4))).Result->remain, 1500, 2);
    EXPECT_NEAR(Wait(client.RefundAddMachineOrder(OrderOf("a", 5, 4))).Result->remain, 1800, 2);
    EXPECT_EQ(Wait(client.BuyQuickEgg(OrderOf("b", 90, 4))).ErrorCode, "M0");
    EXPECT_NEAR(Wait(client.AddOrb2Machine(OrderOf("c", 10, 4))).Result->remain, 1200, 2);
    MagicPoolAction settled = Wait(client.QueryUnCompleteEggOrder({"c"}, {}, {}, {}, 1'700'000'000));
    EXPECT_NEAR(settled.Result->remain, 1800, 2);
    EXPECT_EQ(settled.Currencies->Sliver, bought.Silver);
    EXPECT_TRUE(Wait(client.StopFeature()));
    EXPECT_EQ(Wait(client.QueryMagicPool())->Result->active_feature, -1);
}

TEST_F(Features, MagicEndsByTheServersClock) {
    auto clock = Make<TimerService>();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(clock));
    const int64_t serversTime = DateTime::UtcNow().ToUnixSeconds() + 3600;  // the device is behind
    Answer("/time", 200, R"({"responseTimestamp": )" + std::to_string(serversTime) + "}");
    clock->UpdateRemoteTime();
    RunUntil([&] { return clock->UtcNowStamp() >= serversTime; });
    pb::DBMagicPool pool;
    pool.set_expiration(serversTime + 600);
    EXPECT_NEAR(MagicPool::Of(pool).remain, 600, 5);
}

TEST_F(Features, TheOrbMachineAndTheStorageChargeTheirBalances) {
    LogCapture log;
    EXPECT_EQ(Wait(client.UnlockCell(1, {})), std::pair(-1, std::optional<ServerBalances>()));
    EXPECT_EQ(Toasts(log), 1);
    server.GiveAssets("me", "STEAMS", 2000);
    server.GiveAssets("me", "ESTORE", 50);
    server.GiveAssets("me", "MACHIN", 100);
    EXPECT_EQ(Wait(client.UnlockStorage())->Steam, me.Currencys.Steam + 1400);
    auto [size, balances] = Wait(client.UnlockCell(me.EggStorage.Size + 2, {}));
    EXPECT_EQ(size, me.EggStorage.Size + 2);
    EXPECT_EQ(balances->EggStorage, me.Currencys.EggStorage + 48);
    EXPECT_TRUE(Wait(client.UnlockOrbMachine()));

    double start = Time::FrameClock();
    int steam = Wait(client.MakeOrbSingle(OrderOf("make", 30), 0.2f, false))->Steam;
    EXPECT_NEAR(Time::FrameClock() - start, 0.2, 0.05);
    EXPECT_EQ(Wait(client.RefundMakeOrbOrder(OrderOf("make", 30)))->Steam, steam + 30);
    EXPECT_TRUE(Wait(client.MergeOrbs(OrderOf("merge", 60), 0)));
    EXPECT_EQ(Toasts(log), 1);
    EXPECT_FALSE(Wait(client.MakeOrbSingle(OrderOf("dear", 99999), 0, true)));
    EXPECT_EQ(Toasts(log), 1);
    EXPECT_FALSE(Wait(client.MakeOrbSingle(OrderOf("dear", 99999), 0, false)));
    EXPECT_EQ(Toasts(log), 2);

    int orbs = Wait(client.CLCostMachine("orb_sort_1")).answer->Orbs;
    EXPECT_EQ(Wait(client.CLRecoveryFlow({"orb_sort_1"}, 1'700'000'000)).answer->Orbs, orbs + 10);
}

TEST_F(Features, PurchasesAndEventsReturnTheNewBalances) {
    std::string receipt = R"({"orderId":"o1","productId":"Gold_6"})";
    PurchaseResult paid = *Wait(client.Purchase("fake", receipt, "store.gold6")).answer;
    EXPECT_EQ(paid.currencys.Copper, me.Currencys.Copper + 100);
    EXPECT_TRUE(Wait(client.PurchaseDeliver(paid.orderId)));
    EXPECT_EQ(Wait(client.Purchase("fake", receipt, "store.gold6")).error->ErrorCode, "E03");
    ReceiveMonthCard bonus = Wait(client.BuyBonusShop("silver"));
    EXPECT_TRUE(bonus.Success);
    EXPECT_EQ(bonus.Currencies->Sliver, me.Currencys.Sliver + 7);
    LogCapture log;
    EXPECT_FALSE(Wait(client.BuyBonusShop("nothing")).Success);
    EXPECT_EQ(Toasts(log), 0);
    EXPECT_FALSE(log.Has("orderId"));
    Wait(client.Purchase("fake", R"({"orderId":"o2","productId":"MoonCard_A"})", "store.card"));
    EXPECT_EQ(Wait(client.CmdReceiveMonthCard()).Received, (List<std::string>{"MoonCard_A"}));
    EXPECT_EQ(Wait(client.GetUserInfo()).answer->MonthCardList[0].collected.Count(), 1);
    EXPECT_EQ(Wait(client.ConfirmLandBonus({{"premium_land", true}})), 20);

    EXPECT_EQ(Wait(client.AddEventCurrency(90, "isle", "spring", 5, "EC_1")).answer->Amount, 90);
    EXPECT_EQ(Wait(client.AddEventCurrency(90, "isle", "spring", 5, "EC_1")).error->ErrorCode, "E1");
    ShopOrder order{.OrderId = "s1", .ProductId = "E1", .EventID = "spring", .Stamp = 5};
    ShopPurchaseResult bought = *Wait(client.PurchaseEventShopItem(order)).answer;
    EXPECT_EQ(bought.OrderInfo.OrderStatus, 1);
    EXPECT_EQ(bought.EventCurrency->Amount, 60);
    EXPECT_EQ(bought.EventCurrency->CurrencyCaps, 10000);
    EXPECT_EQ(Wait(client.RevertEventShopOrder())->At("s1").ProductId, "E1");
    EXPECT_TRUE(Wait(client.CompleteEventShopOrder("s1", true)));
    EXPECT_EQ(Wait(client.RevertEventShopOrder())->Count(), 0);

    EventChargerOrder charge{
        .OrderId = "Charger_1", .LevelName = "isle", .EventID = "spring", .Route = 3, .Stamp = 5};
    auto charged = *Wait(client.EventChargerBuy(charge)).answer;
    EXPECT_EQ(charged.EventCurrencyData.Amount, 10);
    EXPECT_EQ(charged.Currency.Steam, me.Currencys.Steam + 700);
    charge.OrderId = "Charger_2";
    auto refused = *Wait(client.EventChargerBuy(charge)).error;
    EXPECT_EQ(refused.ErrorCode, "E2");
    EXPECT_EQ(refused.Currency, charged.Currency);
    EXPECT_EQ(Wait(client.QueryEventCurrencyFromServer("isle", "spring", 5)).answer->Total, 90);
}

TEST_F(Features, AnAnswerWithMissingPartsIsAFailure) {
    Answer("/api", 200, "");
    EXPECT_FALSE(Wait(client.QueryMagicPool()));
    EXPECT_NE(Wait(client.ChargeMagicPoolBySilver()).ErrorCode, "");
    EXPECT_NE(Wait(client.StartFeature(4, 1)).ErrorCode, "");
    EXPECT_NE(Wait(client.BuyQuickEgg({})).ErrorCode, "");
    EXPECT_NE(Wait(client.QueryUnCompleteEggOrder({}, {}, {}, {}, 0)).ErrorCode, "");
    EXPECT_EQ(Wait(client.UnlockCell(1, {})).first, -1);
    EXPECT_TRUE(Wait(client.Purchase("fake", "{}", "x")).error);
    EXPECT_TRUE(Wait(client.PurchaseEventShopItem({})).error);
    EXPECT_TRUE(Wait(client.QueryEventCurrencyFromServer("isle", "spring", 5)).error);
    EXPECT_TRUE(Wait(client.EventChargerBuy({})).error);
    EXPECT_FALSE(Wait(client.UnlockStorage()));
    EXPECT_FALSE(Wait(client.UnlockOrbMachine()));
    EXPECT_FALSE(Wait(client.MakeOrbSingle({}, 0, true)));
    EXPECT_FALSE(Wait(client.MergeOrbs({}, 0)));
    EXPECT_FALSE(Wait(client.RefundMakeOrbOrder({})));
    EXPECT_TRUE(Wait(client.CLCostMachine("orb_sort_1")).error);
    EXPECT_TRUE(Wait(client.CLRecoveryFlow({}, 0)).error);
    pb::CLUseFeature withoutTicket;
    withoutTicket.mutable_info();
    Answer("/api", 200, withoutTicket.SerializeAsString());
    EXPECT_NE(Wait(client.UseFeature(4)).ErrorCode, "");
}

TEST_F(Features, ATicketPaysForOneVideo) {
    auto first = Make<ServerTicketMgr>(), second = Make<ServerTicketMgr>();
    EXPECT_EQ(Wait(first->BuyAds()), "");
    server.GiveAssets("me", "COPPER", 9);
    std::string bought = Wait(first->BuyAds());
    ASSERT_TRUE(bought.starts_with("ads_"));
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Copper), me.Currencys.Copper + 8);
    std::string other = Wait(second->BuyAds());  // the server still lists the first one
    EXPECT_NE(other, bought);

    // The report is lost: the next video uses the ticket, and nothing is bought.
    server.AddFault({.route = "/api/pb.CLDelTicket", .drop = true});
    EXPECT_FALSE(Wait(first->ConsumeTicket(bought)));
    server.EndFaults();
    first = Make<ServerTicketMgr>();
    EXPECT_EQ(Wait(first->BuyAds()), bought);
    EXPECT_TRUE(Wait(first->ConsumeTicket(bought)));
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Copper), me.Currencys.Copper + 7);

    // A list that was already under way when the ticket was spent.
    first = Make<ServerTicketMgr>();
    first->GroupTicketsByType({"ads_1", bought, "ads_2", "ads", "ads_2_3", "map_4"});
    EXPECT_EQ(first->QueryTickets("ads"), "ads_2");
    EXPECT_EQ(first->QueryTickets("ads"), "ads_1");
    EXPECT_EQ(first->QueryTickets("ads"), "");
    EXPECT_EQ(first->QueryTickets("map"), "map_4");
}
