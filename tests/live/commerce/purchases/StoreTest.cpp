#include <gmock/gmock.h>

#include "commerce/Billing.h"
#include "commerce/BillingData.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/Register.h"
#include "commerce/gold/GoldShop.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/gold/MonthCardMgr.h"
#include "commerce/limit/LimitShopMgr.h"
#include "commerce/offers/BundleService.h"
#include "commerce/premium/NoPurchaseMode.h"
#include "commerce/purchases/BillingProviderOversea.h"
#include "commerce/purchases/FakeProvider.h"
#include "core/app/SROptions.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "foundation/TimerService.h"
#include "localserver/LocalServer.h"
#include "login/ChannelHelper.h"
#include "loot/Currencies.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/Track.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/EventRecords.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/UserInfo.h"
#include "services/GameStatsService.h"
#include "services/analytics/AnalyticsService.h"
#include "shop/ShopSaveManager.h"
#include "tests/RunUntil.h"
#include "tests/base/save/PlayedGame.h"

using Pack = PremiumCurrencyPackDefinition;

namespace {
constexpr const char* k_purse = "Gold_6_A";           // 5 gems every 20 hours
constexpr const char* k_copper = "SL_ZQCopper_128C";  // once a week

/// Records what the game reports.
struct Revenue : AbstractAnalyticsAdapter {
    std::string GetImplementationId() const override { return "test"; }
    void Start() override { m_isReady = true; }
    void TrackRevenue(int, const Values&) override { ++told; }
    void TrackEvent(const std::string& event, const Values& values) override {
        if (event == "ui") lastTap = values.Get("screen") + " " + values.Get("type");
    }
    int told = 0;
    std::string lastTap;

    static Shared<Revenue> Listen() {
        auto revenue = Make<Revenue>();
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<IAnalyticsService>(
            Make<AnalyticsService>(std::vector<Shared<AbstractAnalyticsAdapter>>{revenue})));
        return revenue;
    }
};

/// The real game on the world map, with a player that the server knows.
struct Store : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        Enter();
    }
    void Enter() {
        frameclock::SetFixedStep(1 / 60.0);
        Localization::Initialize();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Await(Fen_Server::GetInstance().Login3rd(R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
        ASSERT_EQ(Play(), GameStateID::WorldMap);
        ShopSaveManager::S().HardCoinIDsPurchased.push_back(k_purse);  // the first one gives twice as much
        RunFrames(60);
    }
    /// Starts the game again, on a device that was changed in the meantime.
    void Return(void (*change)() = [] {}) {
        while (background::UnderWay()) RunFrame();
        ResetEngine();
        StartStore();
        change();
        Enter();
    }

    static void RunFrames(int count) {
        while (count-- > 0) RunFrame();
    }
    static void Buy(const std::string& id) {
        Billing::TryMakePurchase(id);
        for (int frame = 0; frame < 2000 && (frame < 10 || !Billing::Ready()); ++frame) {
            if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
            RunFrame();
        }
        RunFrames(10);
    }
    /// The header of the notice.
    static std::string Told() {
        return PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->HeaderText;
    }
    static int Gems() { return Currencies::GetCurrencyAmount(CurrencyID::Premium); }
    static bool IsPaymentOpen() { return Preferences::GetText("SdkOwnedPurchases", "[]") != "[]"; }
    static int TimesBought(const char* id) { return int(ShopSaveManager::GetShopPurchaseCnt(id)); }
    /// What the player reads.
    static bool Restore() {
        bool isRestored = false;
        Billing::RestorePurchases({&Billing::Instance(), [&](bool success) { isRestored = success; }});
        RunFrames(60);
        return isRestored;
    }
};
}  // namespace

TEST_F(Store, GivesThePurseAgainOnlyAfterItsCooldown) {
    EXPECT_EQ(Pack::Find(k_purse)->LocalizedCost, "Free");
    int gems = Gems();
    Buy(k_purse);
    EXPECT_EQ(Gems(), gems + 5);
    EXPECT_FALSE(IsPaymentOpen());
    EXPECT_TRUE(ShopSaveManager::S().DeliveredReceipt.empty());
    Return();
    Buy(k_purse);
    EXPECT_EQ(Gems(), gems + 5);
    ShopSaveManager::S().IapBuyTime.At(k_purse) -= Pack::Find(k_purse)->CoolDown;
    Buy(k_purse);
    EXPECT_EQ(Gems(), gems + 10);
}

/// Purchases are recorded by the server's clock. The device may be a day behind.
TEST_F(Store, ThePursesCooldownFollowsTheServersClock) {
    constexpr int64_t k_day = 86400;
    auto& clock = *ServiceLocator::Instance().TryGetService<ITimerService>();
    int64_t device = DateTime::UtcNow().ToUnixSeconds();
    GameServer::Inside()->AddFault(
        {.route = "/time",
         .status = 200,
         .body = R"({"responseTimestamp": )" + std::to_string(device + k_day) + "}"});
    clock.UpdateRemoteTime();
    for (int frame = 0; frame < 300 && clock.UtcNowStamp() < device + k_day; ++frame) RunFrame();
    Buy(k_purse);
    auto loadAgain = [] {
        SaveData_Shop saved;
        ShopSaveManager::SavePart(saved);
        ShopSaveManager::LoadPart(saved);
        return ShopSaveManager::S().IapBuyTime.Get(k_purse);
    };
    uint64_t bought = ShopSaveManager::S().IapBuyTime.Get(k_purse);
    EXPECT_NEAR(double(bought), double(device + k_day), 60);
    EXPECT_EQ(loadAgain(), bought);
    ShopSaveManager::S().IapBuyTime.At(k_purse) += 9 * k_day;  // on a device whose clock was ahead
    EXPECT_NEAR(double(loadAgain()), double(bought), 60);
}

/// Not every server includes them each time.
TEST_F(Store, AnAnswerWithoutBalancesChangesNoBalance) {
    const std::pair<CurrencyID, int> purse[] = {
        {CurrencyID::Sliver, 500}, {CurrencyID::Copper, 60}, {CurrencyID::Steam, 7}};
    for (auto [currency, amount] : purse) Currencies::SetCurrencyAmount(currency, amount);
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    for (const char* route : {"/api/pb.CLMonthCardCollectAll", "/api/pb.CLBonusBuy"})
        GameServer::Inside()->AddFault({.route = route, .status = 200});
    Await(MonthCardMgr::Ins().Collect());
    Ptr<GoldShopDefinition> goods = GoldShopDefinition::Definitions().First();
    goods->TryMakePurchase();
    RunFrames(60);
    PopupManager::GetCurrentDefinition()->Confirm();
    PopupManager::HideCurrent();
    RunFrames(60);
    EXPECT_EQ(TimesBought(goods->SaveID.c_str()), 1);
    for (auto [currency, amount] : purse)
        EXPECT_EQ(Currencies::GetCurrencyAmount(currency), amount) << EnumText(currency);
}

TEST_F(Store, SellsNoRefillForAFullPool) {
    MagicPoolMgr& pool = MagicPoolMgr::Instance();
    pool.SetRemindSecs(int(pool.Max()));
    Buy(Pack::k_poolRefill);
    EXPECT_EQ(TimesBought(Pack::k_poolRefill), 0);
    pool.SetRemindSecs(0);
    Buy(Pack::k_poolRefill);
    EXPECT_EQ(TimesBought(Pack::k_poolRefill), 1);
}

TEST_F(Store, ReportsHowManyGemsWereBought) {
    static std::string heard;
    heard.clear();
    ShopSaveManager::S().HardCoinIDsPurchased.clear();
    Track::Heard().Add([](std::string report) { heard += report + "\n"; });
    Buy(k_purse);
    EXPECT_NE(heard.find("PurchaseGems " + std::string(k_purse) + " 1 10\n"), heard.npos) << heard;
}

TEST_F(Store, EventuallyDeliversWhatWasPaidFor) {
    using Fault = LocalServer::Fault;
    const std::string validate = "/api/pb.CLBillValidate", deliver = "/api/pb.CLBillComplete";
    const struct {
        const char* store;
        Fault fault;
        int now, later;    // number of purses
        const char* told;  // if nothing came
    } cases[] = {
        {"cancel", {}, 0, 0, "Cancelled"},
        {"failure", {}, 0, 0, "Not finished"},
        {"limit", {}, 0, 0, "Not now"},
        {"late", {}, 1, 1, ""},
        {"twice", {}, 1, 1, ""},
        {"lost", {}, 0, 1, ""},
        {"on", {.route = validate, .status = 400, .body = "E02"}, 0, 0, "Not finished"},
        {"on", {.route = validate, .status = 400, .body = "E99"}, 0, 1, "Not finished"},
        {"on", {.route = validate, .drop = true}, 0, 1, "Not finished"},
        {"on", {.route = validate, .status = 200, .body = "nonsense"}, 0, 1, "Not finished"},
        {"on", {.route = deliver, .drop = true}, 1, 1, ""},
    };
    Pack::Find(k_purse)->CoolDown = 0;
    Shared<Revenue> revenue = Revenue::Listen();
    static int begun;
    GameEventMgr::Instance().AddEventListener(
        EVENT_ID::BUY_ITEM, +[] { ++begun; });
    for (const auto& each : cases) {
        revenue->told = begun = 0;
        SCOPED_TRACE(std::string(each.store) + " " + each.fault.route + " " + each.fault.body);
        PopupManager::SceneExitCleanup();
        int gems = Gems();
        NativeSdk::Switch("store", each.store);
        if (!each.fault.route.empty()) GameServer::Inside()->AddFault(each.fault);
        Buy(k_purse);
        RunFrames(300);
        EXPECT_TRUE(Billing::Ready() || std::string(each.store) == "lost");
        EXPECT_EQ(Gems(), gems + 5 * each.now);
        if (*each.told) EXPECT_EQ(Told(), each.told);
        GameServer::Inside()->EndFaults();
        for (int i = 0; i < 2; ++i) {
            Billing::ObtainOwnedPurchases();
            RunFrames(60);
        }
        EXPECT_EQ(Gems(), gems + 5 * each.later);
        EXPECT_EQ(revenue->told, each.later);
        EXPECT_EQ(begun, 1) << "the previous payment has ended";
        EXPECT_FALSE(IsPaymentOpen());
    }
}

/// The game may be killed when the server has recorded a card, but the player has received nothing yet.
TEST_F(Store, AMonthCardDeliveredTwiceGivesItsFirstGiftOnce) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    const int gems = Gems();
    GameServer::Inside()->AddFault({.route = "/api/pb.CLMonthCardCollectAll", .drop = true});
    for (int expected : {gems, gems + 5, gems + 5}) {
        MonthCardMgr::Ins().NewMonthCardPurchased(*Pack::Find("MoonCard_C"));
        RunFrames(60);
        EXPECT_EQ(Gems(), expected);
        PopupManager::SceneExitCleanup();
        GameServer::Inside()->EndFaults();
    }
}

TEST_F(Store, AMonthCardAlsoLosesMissedDaysWhileTheGameIsOpen) {
    Buy("MoonCard_C");
    PopupManager::SceneExitCleanup();
    const DailyPass& card = *MonthCardMgr::Ins().Find("MoonCard_C");
    EXPECT_EQ(card.DaysLeftToCollect, 29);
    frameclock::SetUtcStart(DateTime::UtcNow().AddDays(2).Ticks() - int64_t(Time::FrameClock() * 1e7));
    RunFrames(120);
    EXPECT_EQ(card.DaysLeftToCollect, 28);
    EXPECT_EQ(card.DaysMissed(), 1);
    frameclock::SetUtcStart(DateTime::UtcNow().AddDays(-9).Ticks() - int64_t(Time::FrameClock() * 1e7));
    RunFrames(120);
    EXPECT_EQ(card.DaysLeftToCollect, 29) << "the clock was ahead before";
    EXPECT_EQ(card.DaysMissed(), 0);

    // Then its end is far away, and the server counts more days than the card has.
    int64_t now = DateTime::UtcNow().ToUnixSeconds(), day = 86400;
    DailyPass known(
        MonthCard{"MoonCard_C", now + 9 * day, now + 10 * day, {"2024-01-01", "2024-01-02", "2024-01-03"}});
    EXPECT_EQ(known.DaysLeftToCollect, 0);
    EXPECT_EQ(known.DaysMissed(), 0);
}

/// At the start, an open payment is delivered before the game checks which cards have ended.
TEST_F(Store, AMonthCardBoughtAgainIsActiveImmediately) {
    Buy("MoonCard_C");
    PopupManager::SceneExitCleanup();
    frameclock::SetUtcStart(DateTime::UtcNow().AddDays(40).Ticks() - int64_t(Time::FrameClock() * 1e7));
    RunFrame();
    MonthCardMgr::Ins().NewMonthCardPurchased(*Pack::Find("MoonCard_C"));
    RunFrames(120);
    const DailyPass* card = MonthCardMgr::Ins().Find("MoonCard_C");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->DaysLeftToCollect, 29);
}

TEST_F(Store, RestoresUnreportedPurchasesOnce) {
    int gems = Gems();
    NativeSdk::Switch("store", "lost");
    Buy(k_purse);
    EXPECT_EQ(Gems(), gems);
    NativeSdk::Switch("store", "off");
    EXPECT_FALSE(Restore());
    EXPECT_EQ(Gems(), gems);
    NativeSdk::Switch("store", "on");
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(Restore());
        EXPECT_EQ(Gems(), gems + 5);
    }
    EXPECT_FALSE(IsPaymentOpen());
}

TEST_F(Store, SellsWeeklyGoodsOncePerWeek) {
    ASSERT_TRUE(RunUntil([] { return LimitShopMgr::Instance().HasShop(k_copper); }));
    Buy(k_copper);
    Buy(k_copper);  // from a question that was still open
    EXPECT_EQ(TimesBought(k_copper), 1);
}

TEST_F(Store, AWindowConfirmsOnlyPurchasesOfCurrency) {
    ServiceLocator& services = ServiceLocator::Instance();
    services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    services.BootService(ServiceLocator::Of<IGameStatsService>(Make<GameStatsService>()));
    services.BootService(ServiceLocator::Of<IBundleService>(Make<BundleService>()));
    const std::pair<const char*, bool> products[] = {
        {k_purse, true},      {"SL_ZQCopper_128C", true},    {"starter_pack", false},
        {"MP_Refill", false}, {"ItemLimit_Parcel_1", false}, {"premium_land", false}};
    ASSERT_TRUE(RunUntil([] { return LimitShopMgr::Instance().HasShop(k_copper); }));
    for (auto [id, isTold] : products) {
        SCOPED_TRACE(id);
        auto before = PopupManager::GetCurrentDefinition();
        Buy(id);
        EXPECT_EQ(TimesBought(id), 1);
        auto last = PopupManager::GetCurrentDefinition();
        EXPECT_EQ(last != before && last->PrefabName == "ModalDialogBoughtGems", isTold);
        PopupManager::SceneExitCleanup();
    }
}

TEST_F(Store, ReadsTheReceiptsOfAllStores) {
    auto proofOf = [](const std::string& store, const std::string& payload) {
        StoreItem paid{.product = {k_purse, "id"}};
        paid.receipt =
            Json::MakeObject({{"Store", store}, {"TransactionID", "t1"}, {"Payload", payload}}).Text();
        PaymentProof proof = BillingProviderOversea::ProofOf(paid);
        return proof.platformId + " " + std::to_string(proof.retries) + " " +
               Replaced(proof.token, paid.receipt, "all of it");
    };
    const std::string order = R"({"orderId":"t1","productId":"Gold_6_A"})";
    EXPECT_EQ(proofOf("AppleAppStore", "p"), "apple 0 all of it");
    EXPECT_EQ(proofOf("GooglePlay", "p"), "google 0 p");
    EXPECT_EQ(proofOf("fake", "p"), "fake 0 " + order);
    EXPECT_EQ(proofOf("MainLand", R"({"orderId":"t1","channel":"taptap","token":"secret"})"),
              "taptap 10 " + order);
    EXPECT_EQ(proofOf("MainLand", R"({"orderId":"t1","channel":"honor","token":"secret"})"),
              "honor 0 secret");
    try {
        proofOf("Elsewhere", "p");
        ADD_FAILURE();
    } catch (const RecipeErrorException& refusal) {
        EXPECT_STREQ(refusal.what(), "未支持的商店:Elsewhere");
        EXPECT_FALSE(refusal.NeedConsume);
    }
}

/// A shop that takes payments itself reports them to the store.
TEST_F(Store, AcceptsPaymentsReportedByAShop) {
    Ref<PurchaseListener> billing(&Billing::Instance());
    std::vector<StoreProduct> products{{k_purse, Pack::Find(k_purse)->GooglePlayProductID}};
    auto shop = Make<Purchasing>("MainLand", Make<QuickStore>(), products, billing);
    shop->Initialize();
    RunFrames(10);
    // For a gift that failed before, the store knows only the price.
    NativeSdk::Switch("store", "failure");
    for (int tries = 0; tries < 2; ++tries) Buy("ItemLimit_Parcel_1");
    auto listener = shop->Extension<IPayResultListener>();
    const PaymentResult known{.ProductId = k_purse, .OrderId = "o1"}, unknown{.ProductId = "nothing"};
    auto told = [] {
        RunFrames(10);
        return Told();
    };
    listener->Cancel(known, nullptr);
    EXPECT_EQ(told(), "Cancelled");
    listener->Failed(known, nullptr, "broken");
    EXPECT_EQ(told(), "Not finished");
    EXPECT_FALSE(ShopSaveManager::S().IapIndicator.Contains(products[0].storeId)) << "it isn't a gift";
    PopupManager::SceneExitCleanup();
    listener->Success(unknown, nullptr);
    EXPECT_EQ(told(), Localization::Get("Script/Dialog_Purcahase_Unavailable_Title"));
    PopupManager::SceneExitCleanup();
    int gems = Gems();
    listener->Success(known, nullptr);  // without a receipt
    EXPECT_EQ(told(), "Not finished");
    EXPECT_EQ(Gems(), gems);
    EXPECT_THROW(FakeProvider().Success(known, nullptr), Error);

    auto closed = Make<Purchasing>("MainLand", Make<QuickStore>(), products, billing);
    closed->Initialize();
    closed->Extension<QuickStore>()->SetUpFailed(StoreSetupFailure::AppNotKnown, "no such game");
    EXPECT_FALSE(Billing::Ready());
    PopupManager::SceneExitCleanup();
    Buy(k_purse);
    EXPECT_EQ(PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->BodyText,
              Localization::Get("Script/Dialog_Purcahase_NotAvailable_Body"));
}

TEST_F(Store, DeliversTheProductNamedInThePayload) {
    auto provider = Make<BillingProviderOversea>();
    provider->GetConfiguration(Billing::IAPNAME_START);
    BillingData payment{.CONTENT_ID = Pack::Find("premium_land")->GooglePlayProductID, .RECEIPT_ID = "T99"};
    payment.PayloadDevelopment = "nothing";
    EXPECT_FALSE(Await(provider->ProcessDeliverProduct(payment)));
    payment.PayloadDevelopment = k_purse;
    EXPECT_TRUE(Await(provider->ProcessDeliverProduct(payment)));
    EXPECT_EQ(TimesBought(k_purse), 1);
    EXPECT_FALSE(ShopSaveManager::DidPurchasePremiumLand(1));
}

TEST_F(Store, KeepsOrdersSavedByOlderGames) {
    SaveData_Shop saved, again;
    saved.m_quickEggOrders = R"([{"OrderId":"e1","OrderType":"MP_QE","EggCnt":3}])";
    ZoSaveLoad::Save(SaveData_EventCharger{.m_orders = R"([{"UID":7,"OrderId":"Charger_7","Route":2}])"},
                     SaveData_EventCharger::FileId);
    ShopSaveManager::LoadPart(saved);
    ShopSaveManager::SavePart(again);
    EXPECT_THAT(again.m_quickEggOrders,
                testing::HasSubstr(R"("OrderId":"e1","OrderType":"MP_QE","EggCnt":3)"));
    EXPECT_EQ(ShopSaveManager::S().EventChargerOrder.At("Charger_7").Route, 2);
    ShopSaveManager::S().EventChargerOrder.Remove("Charger_7");
    ShopSaveManager::SaveEventChargerOrder();
    ShopSaveManager::LoadPart(saved);
    EXPECT_TRUE(ShopSaveManager::S().EventChargerOrder.IsEmpty());
}

TEST_F(Store, TheButtonForChalicesOffersARefill) {
    Currencies::SetCurrencyAmount(CurrencyID::Energy, 0);
    Shared<Revenue> reports = Revenue::Listen();
    Node::Create("Button")->AddComponent<Component_NGUI_PremiumPurchaseButton>()->RefillEnergyButtonPressed();
    RunFrames(10);
    EXPECT_EQ(Told(), Localization::Get("Script/Dialog_RefillChalices_Title"));
    EXPECT_EQ(reports->lastTap, "PremiumCurrencyMenu RefillEnergy");
}

/// "tiny" is the product that developers buy if they name none.
TEST_F(Store, LetsDevelopersTestPurchases) {
    Pack::Find(k_purse)->CoolDown = 0;
    int gems = Gems();
    Console::Run({"TestPurchase", Pack::Find(k_purse)->GooglePlayProductID});
    RunFrames(60);
    EXPECT_EQ(Gems(), gems + 5);
    Pack::AddNewDefinitionFromInstance(k_purse, "tiny");
    Console::Run({"TestPurchase"});
    RunFrames(60);
    EXPECT_EQ(TimesBought("tiny"), 1);
}

TEST(StoreOptions, SwitchTheSandboxMode) {
    AddPurchaseOptions();
    for (bool isOn : {true, false}) {
        DeveloperPanel::Use("IapSandboxMode", ToText(isOn));
        EXPECT_EQ(HalyardBridge::Instance().IsSandbox(), isOn);
    }
}

TEST_F(Store, SellsNothingTwiceWhileAPaymentIsBeingChecked) {
    const std::string validate = "/api/pb.CLBillValidate";
    Pack::Find(k_purse)->CoolDown = 0;
    int gems = Gems();
    auto expectPatience = [] {
        RunFrames(10);
        EXPECT_EQ(PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->BodyText,
                  Localization::Get("Script/Dialog_Purcahse_StillPending_Body"));
        PopupManager::SceneExitCleanup();
    };
    GameServer::Inside()->AddFault({.route = validate, .status = 500});
    NativeSdk::Switch("store", "late");
    Billing::TryMakePurchase(k_purse);
    Billing::TriggerMenuError();  // instead of a shop
    expectPatience();
    RunFrames(300);
    NativeSdk::Switch("store", "on");
    GameServer::Inside()->AddFault({.route = validate, .status = 400, .body = "E99"});  // asked again later
    Billing::ObtainOwnedPurchases();
    RunFrames(30);
    PopupManager::SceneExitCleanup();
    Billing::TryMakePurchase(k_purse);
    expectPatience();
    GameServer::Inside()->EndFaults();
    RunFrames(300);
    EXPECT_EQ(Gems(), gems + 5);
}

TEST_F(Store, TellsThePlayerWhileTheLastPaymentIsStillPending) {
    Billing::TryMakePurchase(k_purse);
    bool isTold = false;
    for (int frame = 0; frame < 60 && !isTold; ++frame) {
        RunFrame();
        Billing::TryMakePurchase("MoonCard_C");
        auto notice = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        isTold = notice && notice->BodyText == Localization::Get("Script/Dialog_Purcahse_StillPending_Body");
    }
    EXPECT_TRUE(isTold);
    EXPECT_EQ(TimesBought("MoonCard_C"), 0);
}

/// A gate for those who can read: it shows digits as words.
TEST_F(Store, SellsNothingWhilePurchasesAreForbidden) {
    PopupManager::Show("ModalChildModeToggle");
    RunFrames(30);
    auto gate = PopupManager::GetCurrentTransition()->GetComponent<Modal_NoPurchaseModeToggle>();
    std::string code = gate->GetNode()->Find("Code")->GetComponent<UiLabel>()->Text();
    for (const char* digit : {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"})
        code = Replaced(code, Localization::Get(std::string("Script/Number_") + digit), digit);
    gate->GetNode()->Find("Input")->GetComponent<UiInput>()->SetValue(code);
    for (int taps = 0; taps < 2; ++taps) gate->TryEnterValidCode();
    EXPECT_FALSE(Game::CanMakePurchase());
    Buy("premium_land");
    EXPECT_FALSE(ShopSaveManager::DidPurchasePremiumLand(1));
}

/// Two gifts cost as much as the purse, which is the only one that the store knows.
TEST_F(Store, DeliversTheProductThatWasChosen) {
    auto addGifts = [] {
        Pack::Find(k_purse)->CoolDown = 0;
        for (const char* gift : {"Gift_1", "Gift_2"}) Pack::AddNewDefinitionFromInstance(k_purse, gift);
    };
    addGifts();
    Buy("Gift_1");
    EXPECT_EQ(TimesBought("Gift_1"), 1);

    GameServer::Inside()->AddFault({.route = "/api/pb.CLBillValidate", .status = 500});
    Buy("Gift_2");
    Buy("Gift_1");  // refused, as the other one is still open
    NativeSdk::Switch("store", "failure");
    Buy(k_purse);
    GameServer::Inside()->EndFaults();
    EXPECT_EQ(TimesBought("Gift_2"), 0);
    Return();
    addGifts();
    Billing::ObtainOwnedPurchases();
    RunFrames(60);
    EXPECT_EQ(TimesBought("Gift_2"), 1);
    EXPECT_EQ(TimesBought("Gift_1"), 1);
    Buy(k_purse);
    EXPECT_EQ(TimesBought(k_purse), 1);
}

/// The store has a payment for the purse, whose answer got lost, and accepts none for the gift.
TEST_F(Store, ARefusedPaymentLeavesAnOpenOneAsItWas) {
    Pack::Find(k_purse)->CoolDown = 0;
    Pack::AddNewDefinitionFromInstance(k_purse, "Gift_1");
    GameServer::Inside()->AddFault({.route = "/api/pb.CLBillValidate", .status = 500});
    Buy(k_purse);
    NativeSdk::Switch("store", "failure");
    Buy("Gift_1");
    GameServer::Inside()->EndFaults();
    NativeSdk::Switch("store", "lost");
    Billing::ObtainOwnedPurchases();
    RunFrames(60);
    EXPECT_EQ(TimesBought(k_purse), 1);
    EXPECT_EQ(TimesBought("Gift_1"), 0);

    // An unreadable answer isn't a refusal.
    Billing::TryMakePurchase("Gift_1");
    RunFrames(30);
    NativeSdk::Report("SetPay", "onPayComplete", {k_purse, "nonsense"});
    RunFrames(30);
    Billing::ObtainOwnedPurchases();
    RunFrames(60);
    EXPECT_EQ(TimesBought("Gift_1"), 1);
    EXPECT_EQ(TimesBought(k_purse), 1);
}

/// An old payment ends while the next one is under way, or appears again in an old list.
TEST_F(Store, OldPaymentsDontTouchTheNextOne) {
    Pack::Find(k_purse)->CoolDown = 0;
    Pack::AddNewDefinitionFromInstance(k_purse, "Gift_1");
    for (int frames = 0; frames < 12; ++frames) {
        SCOPED_TRACE(frames);
        int before = TimesBought("Gift_1");
        NativeSdk::Switch("store", "lost");
        Buy("Gift_1");
        NativeSdk::Switch("store", "late");
        Billing::ObtainOwnedPurchases();
        RunFrames(frames);
        Billing::ObtainOwnedPurchases();
        // Refused until the old one is settled.
        for (int tries = 0; tries < 10 && TimesBought("Gift_1") < before + 2; ++tries) {
            Buy("Gift_1");
            RunFrames(300);
        }
        EXPECT_EQ(TimesBought("Gift_1"), before + 2);
    }
    EXPECT_EQ(TimesBought(k_purse), 0);
    EXPECT_FALSE(IsPaymentOpen());
}

/// In that shop the player chooses how to pay, and the game's server keeps unreported orders.
TEST_F(Store, SupportsTheRulesOfAnotherShop) {
    auto comesFromAnotherShop = [] { NativeSdk::Switch("channel", "taptap"); };
    Return(comesFromAnotherShop);
    Billing::TryMakePurchase(k_purse);
    RunFrames(30);
    PopupManager::SceneExitCleanup();  // the question closes with its scene
    EXPECT_TRUE(Billing::Ready());
    PopupManager::SceneExitCleanup();
    int gems = Gems();
    GameServer::Inside()->AddFault({.route = "/api/pb.CLBillComplete", .drop = true});
    Billing::TryMakePurchase(k_purse);
    RunFrames(60);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "PayMod");
    PopupManager::GetCurrentDefinition()->Confirm();
    PopupManager::HideCurrent();
    RunFrames(120);
    EXPECT_EQ(Gems(), gems + 5);
    EXPECT_EQ(ShopSaveManager::S().DeliveredReceipt.size(), 1u);
    Return(comesFromAnotherShop);
    EXPECT_EQ(Gems(), gems + 5);
    EXPECT_TRUE(ShopSaveManager::S().DeliveredReceipt.empty());
}

TEST_F(Store, LetsDevelopersChooseHowAPaymentEnds) {
    Return([] { GameDebugHelper::S().isDebugMode = SROptions::S().FakeStore = true; });
    Pack::Find(k_purse)->CoolDown = 0;
    const struct {
        std::vector<bool> answers;  // whether the player pays, and whether that succeeds
        int purses;
        const char* told;
    } cases[] = {{{false}, 0, "Cancelled"}, {{true, false}, 0, "Payment declined"}, {{true, true}, 1, ""}};
    for (const auto& each : cases) {
        int gems = Gems();
        Billing::TryMakePurchase(k_purse);
        for (bool answer : each.answers) {
            RunFrames(3);
            NativeDialog::Answer(answer);
        }
        RunFrames(60);
        EXPECT_EQ(Gems(), gems + 5 * each.purses) << each.told;
        if (*each.told) EXPECT_EQ(Told(), each.told);
    }
}

TEST_F(Store, SellsPermanentGoodsOnlyOnce) {
    Pack::AddNewDefinitionFromInstance("timelimit_offer_1", "timedbundlechest_1");
    ShopSaveManager::S().PurchasedTimedBundleChests = {"timedbundlechest_1"};
    Buy("timedbundlechest_1");
    EXPECT_FALSE(IsPaymentOpen()) << "it has nothing left to give";
    Buy("premium_land");
    EXPECT_TRUE(ShopSaveManager::DidPurchasePremiumLand(1));
    Buy("premium_land");  // from a panel that was still open
    EXPECT_EQ(TimesBought("premium_land"), 1);
    Buy("premium_land_2b");
    Return();
    EXPECT_TRUE(ShopSaveManager::DidPurchasePremiumLand(1));
    EXPECT_TRUE(ShopSaveManager::DidPurchasePremiumLand(2));
    EXPECT_FALSE(ShopSaveManager::DidPurchasePremiumLand(3));
}
