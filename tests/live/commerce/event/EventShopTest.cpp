#include "account/AuthMgr.h"
#include "commerce/Billing.h"
#include "commerce/event/EventShopMgr.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "commerce/gold/FrameData.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/platform/NativeDialog.h"
#include "events/live/ZoEventManager.h"
#include "foundation/TimerService.h"
#include "localserver/LocalServer.h"
#include "loot/Currencies.h"
#include "popups/PopupManager.h"
#include "save/engine/SaveLoad.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/Outcome.h"
#include "shop/ShopSaveManager.h"
#include "tests/base/save/PlayedGame.h"

namespace {
constexpr int k_points = 1000;

/// The real game on the world map, during the event of the day.
struct EventShop : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        Enter();
        Await(Fen_Server::GetInstance().AddEventCurrency(k_points, Event().GetLevelId(), Event().GetID(),
                                                         Event().StartTimeStamp(), "gift"));
    }
    void Enter(int64_t now = 0) {
        frameclock::SetFixedStep(1 / 60.0, now);
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        Await(AuthMgr::Instance().GetGameAccount().LoginWithThirdPlat(
            R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
        ASSERT_EQ(Play(), GameStateID::WorldMap);
        ZoEventManager::LoadEvent();
        for (int frame = 0; frame < 2000 && !ZoEventManager::IsEventLoaded(); ++frame) RunFrame();
        ASSERT_TRUE(ZoEventManager::GetEventByEventOffer());
        ZoEventManager::OnEnterEvent(ZoEventManager::GetEventByEventOffer()->GetLevelId());
    }
    void Return() {
        while (background::UnderWay()) RunFrame();
        const int64_t now = Time::UtcTicks();  // no second comes twice, as seconds identify orders
        ResetEngine();
        StartStore();
        Enter(now);
    }
    static void RunFrames(int count) {
        while (count-- > 0) RunFrame();
    }

    static ZoEventDefinition& Event() { return *ZoEventManager::S().eventDefinition; }
    /// Today's row for this product.
    static GoldShopDefinition& Row(const std::string& name) {
        for (const Ptr<GoldShopDefinition>& row : GoldShopDefinition::EventDefinitions())
            if (row->LevelName == Event().GetLevelId() && row->IconPrefab == name) return *row;
        throw std::runtime_error("the shop doesn't sell " + name);
    }
    /// An egg without a limit.
    static GoldShopDefinition& Egg() {
        for (const Ptr<GoldShopDefinition>& row : GoldShopDefinition::EventDefinitions())
            if (row->LevelName == Event().GetLevelId() && row->LimitNumber == 0) return *row;
        throw std::runtime_error("the shop has no egg");
    }
    static void Buy(const GoldShopDefinition& row) {
        Await(EventShopMgr::Purchase(row.CindleID, row.LimitNumber > 0));
        RunFrames(5);
    }
    static int Points() {
        return Await(Fen_Server::GetInstance().QueryEventCurrencyFromServer(
                         Event().GetLevelId(), Event().GetID(), Event().StartTimeStamp()))
            .answer->Amount;
    }
    static bool HasOpenOrders() {
        return !Await(Fen_Server::GetInstance().RevertEventShopOrder())->IsEmpty();
    }
    static int Count(const std::vector<SaveData_DrawnObject>& things, const std::string& name) {
        return int(std::ranges::count(things, name, &SaveData_DrawnObject::m_prefabName));
    }
    /// Things waiting for the event's board.
    static int Waiting(const std::string& name) {
        int count = 0;
        for (const SaveData_BringEvent& event : SaveLoad::LoadBringHomeData().m_drawnObjectsEvent)
            if (event.m_eventId == Event().GetID()) count += Count(event.m_drawnObjectsData, name);
        return count;
    }
    static int WaitingAtHome(const std::string& name) {
        return Count(SaveLoad::LoadBringHomeData().m_drawnObjectsData, name);
    }
};
}  // namespace

TEST_F(EventShop, DeliversWhatWasPaidForExactlyOnce) {
    const std::string buy = "/api/pb.CLBuyOrder", complete = "/api/pb.CLDelOrder";
    const struct {
        const char* what;
        LocalServer::Fault fault;
        int now, later;
    } cases[] = {
        {"nothing happens", {}, 1, 1},
        {"the order gets lost", {.route = buy, .drop = true}, 0, 0},
        {"its answer gets lost", {.route = buy, .lose = true}, 0, 1},
        {"the answer is late", {.route = buy, .delay = 1}, 1, 1},
        {"the server doesn't hear that it came", {.route = complete, .drop = true}, 1, 1},
        {"its answer to that gets lost", {.route = complete, .lose = true}, 1, 1},
    };
    const std::string name = Egg().IconPrefab;
    int had = 0;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        if (!each.fault.route.empty()) GameServer::Inside()->AddFault(each.fault);
        Buy(Egg());
        GameServer::Inside()->EndFaults();
        EXPECT_EQ(Waiting(name), had + each.now);
        Return();
        had += each.later;
        RunFrames(120);
        EXPECT_EQ(Waiting(name), had);
        EXPECT_EQ(ShopSaveManager::GetShopPurchaseCnt(Egg().SaveID, true), had);
        EXPECT_EQ(Points(), k_points - had * Egg().Cost);
        EXPECT_FALSE(HasOpenOrders());
        EXPECT_TRUE(ShopSaveManager::S().EventShopOrder.IsEmpty());
    }
}

TEST_F(EventShop, SellsLimitedGoodsOneAtATime) {
    auto silver = [] { return Currencies::GetCurrencyAmount(CurrencyID::Sliver); };
    const GoldShopDefinition handful = Row("Goods_SilverHandful");
    int before = silver(), all = before + handful.LimitNumber * handful.NumberOfCurrency;
    EventShopMgr::Purchase(handful.CindleID, true).Forget();
    EXPECT_FALSE(EventShopMgr::CloudByItem(handful.CindleID, true));
    Buy(handful);
    RunFrames(120);
    EXPECT_EQ(silver(), before + handful.NumberOfCurrency);
    for (int i = 0; i < handful.LimitNumber; ++i) Buy(handful);
    EXPECT_EQ(silver(), all);
    Return();
    EXPECT_EQ(silver(), all);
}

TEST_F(EventShop, SellsLimitedGoodsAgainWhenTheEventReturns) {
    const GoldShopDefinition handful = Row("Goods_SilverHandful");
    const FrameData ticket(GoldShopDefinition::FindOfEvent(handful.CindleID));
    for (int i = 0; i < handful.LimitNumber; ++i) Buy(handful);
    EXPECT_TRUE(ticket.HasReachedLimit());
    Await(ZoEventManager::EnterEvent(ZoEventManager::S().eventDefinition));
    RunFrames(60);
    EXPECT_TRUE(ticket.HasReachedLimit()) << "the server may have reported the sales of this run";
    // The game stays open for a week, in the event's level.
    frameclock::SetUtcStart(DateTime::UtcNow().AddDays(7).Ticks() - int64_t(Time::FrameClock() * 1e7));
    ZoEventManager::LoadEvent();
    RunFrames(60);
    PopupManager::Show(ModalDialogDefinition::Create("EventBonusShop"));
    RunFrames(60);
    EXPECT_EQ(ticket.NumLeft(), handful.LimitNumber);
}

TEST_F(EventShop, ChargesNothingForGoodsItCantDeliver) {
    GoldShopDefinition& chest = Row("Chest_3");
    int gems = Currencies::GetCurrencyAmount(CurrencyID::Premium);
    const GoldShopDefinition good = chest;
    chest.CostCurrencyType = GoldShopCurrency::Gold;
    const struct {
        GoldShopType type;
        int cost;
        const char* thing;
        int count;
    } cases[] = {
        {GoldShopType::Pack, 1, "Chest_3", 0},
        {GoldShopType::Item, 1, "Chest_99", 0},
        {GoldShopType::Item, gems + 1, "Chest_3", 0},  // the server can't know that
        {GoldShopType::Item, gems, "Chest_3", 1},
    };
    for (const auto& each : cases) {
        chest.Type = each.type;
        chest.Cost = each.cost;
        chest.Prefabs = ObjectName(each.thing);
        Buy(chest);
        EXPECT_EQ(Waiting("Chest_3"), each.count);
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), each.count ? 0 : gems);
        EXPECT_EQ(Points(), k_points - each.count * good.Cost);
        EXPECT_FALSE(HasOpenOrders());
    }
}

TEST_F(EventShop, APaidOfferWaitsForItsEvent) {
    auto events = ZoEventManager::S().events;
    ZoEventManager::PrepareBuyEventOffer();
    ZoEventManager::S().events.clear();
    auto play = [] {
        for (int frame = 0; frame < 300; ++frame) {
            if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
            RunFrame();
        }
    };
    auto isOpen = [] { return Preferences::GetText("SdkOwnedPurchases", "[]") != "[]"; };
    Billing::TryMakePurchase("event_offer");
    play();
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(WaitingAtHome("Chest_3"), 0);
    ZoEventManager::S().events = events;
    Billing::ObtainOwnedPurchases();
    play();
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(ZoTimedEventOfferManager::IsBought(Event()));
    // 30 points become two objects.
    EXPECT_EQ(Waiting("Event_Ticket_25"), 1);
    EXPECT_EQ(Waiting("Event_Ticket_5"), 1);
    EXPECT_EQ(WaitingAtHome("Chest_3"), 1);
    Return();
    EXPECT_TRUE(ZoTimedEventOfferManager::IsBought(Event()));
    EXPECT_EQ(WaitingAtHome("Chest_3"), 1);
}
