#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/DailyPass.h"
#include "commerce/offers/BundleService.h"
#include "commerce/offers/GiftPacks.h"
#include "commerce/offers/Modal_TimedBundle.h"
#include "commerce/offers/OfferChests.h"
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "commerce/premium/PremiumLand.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "core/app/Context.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Time.h"
#include "features/magicpool/Component_NGUI_MagicPool.h"
#include "foundation/TimerService.h"
#include "level/Goal.h"
#include "localserver/LocalServer.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "save/engine/SaveLoad.h"
#include "save/records/ShopRecords.h"
#include "save/store/PersistencyService.h"
#include "server/client/GameServer.h"
#include "services/GameBackendService.h"
#include "services/GameStatsService.h"
#include "shop/ShopSaveManager.h"
#include "tests/base/services/analytics/Collecting.h"
#include "tests/game/level/LevelLife.h"

namespace {
struct Offers : LevelLife {
    void SetUp() override {
        LevelLife::SetUp();
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<IGameStatsService>(Make<GameStatsService>()));
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        services.BootService(ServiceLocator::Of<IBundleService>(Make<BundleService>()));
        GameSettings::S().TutorialOn = false;  // a tip would block the board
        Play();
    }
    static ITimerService& Clock() { return ZoServices::GetTimerService(); }

    /// The server's bundles: "Id product ends thing".
    static void Announce(const std::string& bundles) {
        GameServer::Inside()->EndFaults();
        GameServer::Inside()->AddFault(
            {.route = "/mvc/version/QueryTimedBundle", .status = 200, .body = "[" + bundles + "]"});
    }
    static std::string Bundle(const std::string& id, const std::string& product, int starts, int ends,
                              const std::string& thing = "Chest_3") {
        return R"({"Id": ")" + id + R"(", "IapId": ")" + product + R"(", "RewardItems": [{"PrefabName": ")" +
               thing + R"(", "Amount": 2}], "StartTime": )" + std::to_string(Clock().UtcNowStamp() + starts) +
               R"(, "EndTime": )" + std::to_string(Clock().UtcNowStamp() + ends) + "}";
    }
    static std::string Shown() {
        std::string ids;
        for (const auto& bundle : ServerTimedBundleMgr::Bundles()) ids += bundle->Id + " ";
        return ids;
    }
    static SaveData_Shop GiftsAsSaved() {
        SaveData_Shop saved;
        GiftPackMgr::SavePart(saved);
        return saved;
    }
};
}  // namespace

TEST_F(Offers, TheServersBundlesAreShownWhileTheyAreAvailable) {
    ZoServices::GetDB().SetBool("serverTimedBundle_bought", true);
    Announce(Bundle("now", "timelimit_offer_1", -9, 90) + "," + Bundle("later", "timelimit_offer_1", 50, 90) +
             "," + Bundle("over", "timelimit_offer_2", -9, -1) + "," +
             Bundle("bought", "timelimit_offer_1", -9, 90) + "," +
             Bundle("unsold", "timelimit_offer_99", -9, 90) + "," +
             Bundle("unknown", "timelimit_offer_1", -9, 90, "Chest_99"));
    Await(ServerTimedBundleMgr::RequestData());
    EXPECT_EQ(Shown(), "now later ");
    // A bundle that has ended in the meantime is still delivered, and an unknown thing is still owed.
    EXPECT_TRUE(Await(ServerTimedBundleMgr::PurchaseAsync("timelimit_offer_2")));
    RunFrame();
    EXPECT_EQ(CountInBubbles("Chest_3"), 2);
    Announce(Bundle("unknown", "timelimit_offer_1", -9, 90, "Chest_99"));
    Await(ServerTimedBundleMgr::RequestData());
    EXPECT_FALSE(Await(ServerTimedBundleMgr::PurchaseAsync("timelimit_offer_1")));
    // A payment for the last one, which the server no longer knows, doesn't use up the next one.
    Announce(Bundle("next", "timelimit_offer_1", 50, 90));
    Await(ServerTimedBundleMgr::RequestData());
    EXPECT_TRUE(Await(ServerTimedBundleMgr::PurchaseAsync("timelimit_offer_1")));
    EXPECT_EQ(Shown(), "next ");
    GameServer::Inside()->AddFault({.route = "/mvc/version/QueryTimedBundle", .status = 500});
    Await(ServerTimedBundleMgr::RequestData());
    EXPECT_EQ(Shown(), "");
}

TEST_F(Offers, DevelopersCanDeliverOnlyAvailableBundles) {
    Announce(Bundle("now", "timelimit_offer_1", -9, 90));
    Await(ServerTimedBundleMgr::RequestData());
    const std::pair<const char*, int> cases[] = {{"timelimit_offer_2", 0}, {"timelimit_offer_1", 2}};
    for (auto [product, chests] : cases) {
        ServerTimedBundleMgr::OnPurchase(product);
        RunFrame();
        EXPECT_EQ(CountInBubbles("Chest_3"), chests);
    }
    EXPECT_EQ(Shown(), "");
}

TEST_F(Offers, ABundlesButtonDisappearsWhenItsTimeIsUp) {
    Announce(Bundle("soon over", "timelimit_offer_1", -9, 4));
    Await(ServerTimedBundleMgr::RequestData());
    for (bool isThere : {true, false}) {
        for (int i = 0; i < 150; ++i) RunFrame();
        EXPECT_EQ(bool(FindNode("soon over")), isThere);
    }
}

TEST_F(Offers, TheWeekendBundleHasItsOwnPicture) {
    frameclock::SetUtcStart(DateTime(2024, 6, 8).Ticks());  // a Saturday
    Await(ServerTimedBundleMgr::RequestData());
    auto picture = [] {
        Ref<Node> button = FindNode("Weekend_2024-06-07");
        return button && button->Find("Web")->IsActiveSelf();
    };
    EXPECT_TRUE(RunUntil(picture));
}

TEST_F(Offers, ThanksForAMonthPassAreFollowedByTodaysGems) {
    PremiumCurrencyPackDefinition product;
    product.SubscriptionDays = 30;
    auto open = [] {
        for (int i = 0; i < 30; ++i) RunFrame();
        auto shown = PopupManager::GetCurrentTransition();
        return shown && shown->IsShowing() ? PopupManager::GetCurrentDefinition()->PrefabName : "";
    };
    struct {
        bool isForAMonth, hasPass;
        const char* next;
    } cases[] = {{false, true, ""}, {true, false, ""}, {true, true, "ModalCollectDailyGems"}};
    for (const auto& [isForAMonth, hasPass, next] : cases) {
        DailyPass::Instance().reset();
        if (hasPass) DailyPass::Instance().emplace(product);
        DailyPass::ShowGemsAwardedPopup(50, isForAMonth);
        EXPECT_EQ(open(), "ModalDialogGeneric1Button");
        PopupManager::HideCurrent();
        EXPECT_EQ(open(), next);
    }
}

TEST_F(Offers, APaidGiftWaitsForTheCamp) {
    Go("Level_1");
    GiftPackMgr::OnPurchaseComplete("ItemLimit_Parcel_1");
    GiftPackMgr::OnPurchaseComplete("ItemLimit_Parcel_1");
    GiftPackMgr::OnPurchaseComplete("ItemLimit_Forgotten");
    SaveData_Shop saved = GiftsAsSaved();
    GiftPackMgr::LoadPart({});
    GiftPackMgr::LoadPart(saved);
    Go("Level_Home");
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_EQ(CountInBubbles("Chest_2"), 2);
    EXPECT_EQ(GiftsAsSaved().m_waitDeliverGifts, std::vector<std::string>{"ItemLimit_Forgotten"})
        << "goods that can't be delivered aren't lost";
    for (int i = 0; i < 180; ++i) RunFrame();
    const auto& bubbles = *DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::LootOrbs);
    ASSERT_EQ(bubbles.Count(), 2);
    EXPECT_GT((bubbles[0]->Position2D() - bubbles[1]->Position2D()).Length(), 1)
        << "they don't cover each other";
}

TEST_F(Offers, GoodsThatArriveWhileLeavingTheCampWaitForTheNextVisit) {
    Game::Request_LoadWorldMap();
    for (int i = 0; i < 60 && Game::S().GameState == GameStateID::InLevel; ++i) RunFrame();
    ASSERT_TRUE(Game::InHomeCampArea()) << "it is saved, but hasn't closed yet";
    ProductDeliverManager::DropBonusItemsFromPack({{"Chest_3", BundleItemType::IN_GAME_ITEM, 1}},
                                                  CreateReason::BonusShop);
    RunUntilIn("Level_Home");
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_EQ(CountInBubbles("Chest_3") + Count("Chest_3"), 1);
}

TEST_F(Offers, ABoughtParcelDisappearsAndTheOtherStays) {
    Ref<DrawnObject> bought = Put("Gift_Parcel"), other = Put("Gift_Parcel");
    for (int i = 0; i < 5; ++i) RunFrame();
    ASSERT_NE(bought->giftItemId, other->giftItemId);
    GiftPackMgr::BuyGiftPack(*GiftPackMgr::GetGiftInfo(bought->giftItemId));
    PopupManager::RemoveFromQueue("BuyConfirm");  // the player has agreed
    GiftPackMgr::OnPurchaseComplete("ItemLimit_Parcel_1");
    for (int i = 0; i < 90; ++i) RunFrame();
    EXPECT_FALSE(bought);
    EXPECT_TRUE(other);
    EXPECT_EQ(CountInBubbles("Chest_2"), 1);

    // The game was killed before it had saved which one the player wanted.
    GiftPackMgr::OnPurchaseComplete("ItemLimit_Parcel_1");
    for (int i = 0; i < 90; ++i) RunFrame();
    EXPECT_FALSE(other);
    EXPECT_EQ(CountInBubbles("Chest_2"), 2);
}

TEST_F(Offers, EverythingPromisedInABundleExists) {
    std::vector<std::string> ids{"starter_pack_goldchest_bundle", "starter_pack_bundle",
                                 "starter_pack_expired_bundle"};
    for (int i = 1; i <= 9; ++i) ids.push_back("timedbundlechest_" + std::to_string(i));
    for (const std::string& id : ids)
        for (const BundleItem& item : ZoServices::GetBundleService().GetBundle(id)->BundleItems)
            EXPECT_TRUE(MatchObjectDefinition::Find(item.BundleItemID)) << id << ": " << item.BundleItemID;
}

TEST_F(Offers, TheStarterChestComesOnceEvenOnAnotherDevice) {
    constexpr const char* k_chest = "Starter_Chest";
    List<Ref<Component_FogArea>> areas;
    for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas) areas.Add(area);
    for (const Ref<Component_FogArea>& area : areas) {
        if (area && area->FogGoal()) area->FogGoal()->ForceComplete();
        if (area) area->TryUnfog();
    }
    for (int expected : {1, 0}) {
        RunFrame();
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object->Definition->PrefabName == k_chest) object->DestroyDrawnObject();
        ZoServices::GetDB().DeleteAll();  // the other device doesn't have it
        Go("Level_1");
        Go("Level_Home");
        EXPECT_EQ(Count(k_chest), expected);
    }
}

TEST_F(Offers, ATappedLandIsOfferedAndReported) {
    auto collector = Make<Collector>();
    Boot({collector});
    Ref<Component_FogArea> land;
    for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas)
        if (area && area->PremiumID() == 2) land = area;
    ASSERT_TRUE(land);
    auto reportsAfter = [&](auto act) {
        collector->calls.clear();
        act();
        for (int i = 0; i < 60; ++i) RunFrame();
        EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "PremiumLandPanel");
        PopupManager::HideCurrent();
        return collector->calls;
    };
    EXPECT_EQ(reportsAfter([&] { land->Tapped(); }), "") << "the camp is too weak for it";
    land->FogGoal()->ForceComplete();
    land->GoalComplete();
    EXPECT_THAT(Report(*collector), testing::StartsWith("store_type=premium_land_2 type=achieve "));
    EXPECT_EQ(reportsAfter([&] { land->Tapped(); }), "store_funnel store_funnel ");
    EXPECT_EQ(reportsAfter([] { Component_NGUI_PremiumLand::ShowForPremiumLandId(2, true); }), "")
        << "a developer has opened it";
}

TEST_F(Offers, ADeeperMagicPoolCostsMoneyAtSomeLevels) {
    MagicPoolMgr& pool = MagicPoolMgr::Instance();
    auto shown = [] {
        for (int i = 0; i < 60; ++i) RunFrame();
        return PopupManager::GetCurrentDefinition()->PrefabName;
    };
    for (auto [level, question] :
         {std::pair(1, "ModalDialogGeneric2ButtonWithoutColor"), {2, "BuyConfirm"}}) {
        PopupManager::Show(Make<MagicPool_ModalDef>());
        ASSERT_EQ(shown(), "ModalDialog_MagicPool");
        pool.SetLv(level);
        PopupManager::GetCurrentTransition()->GetComponent<Component_NGUI_MagicPool>()->OnBuy();
        EXPECT_EQ(shown(), question);
        PopupManager::HideCurrent();
        EXPECT_EQ(shown(), "ModalDialog_MagicPool") << "it comes back";
        PopupManager::HideCurrent();
        for (int i = 0; i < 60; ++i) RunFrame();
    }
}

TEST_F(Offers, ATimedChestDropsAtItsNumberOfStars) {
    using C = FCConsts;
    struct Case {
        bool forMoney;
        int state, stars, chests;
    };
    for (Case each : {Case{false, 0, 10, 0},
                      {true, 1, 10, 0},
                      {false, 1, 11, 0},
                      {false, 2, 10, 1},
                      {false, 1, 10, 1},  // again, after the game was closed too early
                      {false, 1, 25, 2},
                      {false, 1, 40, 3}}) {
        Context::PutData(C::SETTINGS__CONTEXT_KEY, C::AB_TEST_KEY__TIMED_BUNDLES_ENABLED, each.forMoney,
                         true);
        Context::PutData(C::SETTINGS__CONTEXT_KEY, C::AB_TEST_KEY__PREMIUM_TIMED_BUNDLE_CHESTS_STATE,
                         each.state, true);
        ZoServices::GetGameStatsService().Update("hometotalstar", each.stars);
        RunFrame();
        EXPECT_EQ(Count("TimedBundleChest_1") + Count("TimedBundleChest_2") + Count("TimedBundleChest_3"),
                  each.chests)
            << each.stars;
    }
    EXPECT_NEAR(Clock().GetTimer("timedbundlechest_1")->RemainingTime, 1200, 2);
    OfferChests::Bought("timedbundlechest_1");
    EXPECT_FALSE(Clock().GetTimer("timedbundlechest_1"));
    EXPECT_TRUE(ShopSaveManager::HasPurchasedTimedBundleChest("timedbundlechest_1"));
    EXPECT_FALSE(ShopSaveManager::HasPurchasedTimedBundleChest("timedbundlechest_3"));
}

TEST_F(Offers, ABundleCanComeWhileTheGameRuns) {
    auto& bundles = dynamic_cast<BundleService&>(ZoServices::GetBundleService());
    auto first = [&](const char* id) {
        IBundleService::Bundle bundle = bundles.GetBundle(id);
        return bundle ? bundle->BundleItems.at(0).BundleItemID : "none";
    };
    bundles.AddTimedBundle("Toys", 60, 7, {{"Toy_1", 1}}, BundlePurchaseType::GEM, 10);
    EXPECT_EQ(first("TOYS"), "Toy_1");
    bundles.AddManuallyTriggeredBundle("Toys", 60, {{"Toy_2", 1}}, BundlePurchaseType::GEM);
    EXPECT_EQ(first("toys"), "Toy_2");
    bundles.SetBundleStatus("Remotetimedbundle_Test", BundleStatus::PURCHASED);
    EXPECT_EQ(bundles.GetBundleStatus("remotetimedbundle_test"), BundleStatus::ACTIVE)
        << "until the data is refreshed";
    bundles.RefreshBundleData();
    EXPECT_EQ(bundles.GetBundleStatus("remotetimedbundle_test"), BundleStatus::PURCHASED);
    EXPECT_EQ(first("toys"), "none");
    EXPECT_EQ(bundles.GetBundleStatus("toys"), BundleStatus::EXPIRED);
}

TEST_F(Offers, ABundleBoughtWithGemsGivesItsContentsOnce) {
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 200);
    Modal_TimedBundle::Show(ZoServices::GetBundleService().GetBundle("remotetimedbundle_test"));
    for (int i = 0; i < 30; ++i) RunFrame();
    auto dialog = PopupManager::GetCurrentTransition()->GetComponent<Modal_TimedBundle>();
    dialog->OnPurchase();
    dialog->OnPurchase();
    for (int i = 0; i < 30; ++i) RunFrame();
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 50);
    EXPECT_EQ(CountInBubbles("Fallen_Star_4"), 1);
}

TEST_F(Offers, TheBabyDragonsAreOfferedToStrongCampsForAWhile) {
    const char* const id = FCConsts::BUNDLE__BABY_DRAGON_PACK_2;
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IGameBackendService>(Make<GameBackendService>()));
    frameclock::SetUtcStart(DateTime(2018, 9, 25).Ticks());
    auto isShown = [] {
        for (int i = 0; i < 130; ++i) RunFrame();
        return bool(FindNode("BabyDragons"));
    };
    auto pack = PremiumCurrencyPackDefinition::AddNewDefinitionFromInstance("timelimit_offer_1", id);
    auto& bundles = dynamic_cast<BundleService&>(ZoServices::GetBundleService());
    const std::pair<const char*, std::function<void()>> conditions[] = {
        {"there are none",
         [&] {
             bundles.AddManuallyTriggeredBundle(id, 20, {{"Dragon_Grass_1_Root", 1}},
                                                BundlePurchaseType::IAP);
         }},
        {"nobody is chosen",
         [] { ZoServices::GetDB().SetBool(FCConsts::BABY_DRAGON_PACK_TWO_TOGGLE, true); }},
        {"the store hasn't named the price", [&] { pack->updatedWithRemote = true; }},
        {"his dragons are too weak", [] { DrawnObject::Here().TotalDragonPower = 13; }}};
    pack->updatedWithRemote = false;
    DrawnObject::Here().TotalDragonPower = 12;
    for (const auto& [reason, meet] : conditions) {
        EXPECT_FALSE(isShown()) << reason;
        meet();
    }
    EXPECT_TRUE(isShown());
    ZoServices::GetDB().SetBool(FCConsts::BABY_DRAGON_PACK_TWO_TOGGLE, false);
    EXPECT_TRUE(isShown()) << "it has already started";
    Clock().GetTimer(id)->SpeedUpValue(20);
    EXPECT_FALSE(isShown());
    ZoServices::GetDB().SetBool(FCConsts::BABY_DRAGON_PACK_TWO_TOGGLE, true);
    EXPECT_FALSE(isShown()) << "it is offered only once";
}

TEST_F(Offers, PaidBabyDragonsWaitForTheirBundleAndForTheCamp) {
    auto pack = PremiumCurrencyPackDefinition::AddNewDefinitionFromInstance(
        "timelimit_offer_1", FCConsts::BUNDLE__BABY_DRAGON_PACK_2);
    auto deliver = [&] { return Await(ProductDeliverManager::DeliverProduct({.RECEIPT_ID = "1"}, pack)); };
    auto waiting = [] {
        return std::ranges::count(SaveLoad::LoadBringHomeData().m_drawnObjectsData, "Dragon_Grass_1_Root",
                                  &SaveData_DrawnObject::m_prefabName);
    };
    Go("Level_1");
    EXPECT_FALSE(deliver());
    ZoServices::GetBundleService().AddBundle(
        {pack->CindleID, {{"Dragon_Grass_1_Root"}, {"Dragon_Grass_1_Root"}}, BundlePurchaseType::IAP});
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(deliver());
        EXPECT_EQ(waiting(), 2);
    }
    EXPECT_TRUE(ShopSaveManager::HasPurchasedTimedBundleChest(pack->CindleID));
}
