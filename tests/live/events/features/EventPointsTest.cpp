#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/features/EventCharger.h"
#include "events/live/ZoEventManager.h"
#include "foundation/TimerService.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"
#include "loot/Currencies.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/PersistencyService.h"
#include "server/client/QuickEggOrder.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
/// The weekend of kettles, with the game's own tables and server.
struct EventPoints : testing::Test {
    EventPoints() {
        Places::SetPackage("build/package");
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        ServiceLocator::Instance().BootService(
            ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        ConfigMgr::Instance()->Init();
        TableValues::Load();
        SteamPointDefinition::LoadSteamPointDefinition();
        Currencies::Init();
        Wait(Fen_Server::GetInstance().Login3rd(Credentials("me"), "Halyard"));
        ZoEventManager::S().eventDefinition = Event("kettle_1");
        Points().OnEnterEvent("");
    }
    static Shared<ZoEventDefinition> Event(const std::string& id, const std::string& chargers = "{}") {
        ZoLiveEventResponse record{.ID = id, .Name = k_level, .StartDateTimestamp = 5};
        record.RewardData.emplace();
        record.CustomParameters = {.levelName = k_level, .UILevelFeaturesConfig = {{"SteamPunk", chargers}}};
        return Make<ZoEventDefinition>(record);
    }
    static EventCurrencyMgr& Points() { return EventCurrencyMgr::Instance(); }
    static int Amount() { return Points().GetCurrentCurrency()->Amount; }
    static List<QuickEggOrder> Open() {
        return ConfigMgr::Instance()->GetLevels().Get(k_level)->GetEventCurrencyOrders();
    }
    static void Run(double seconds = 1) {
        for (int i = 0; i < int(seconds * 60); ++i) RunFrame();
    }
    static EventChargerMgr::Result Charge(uint64_t guid) { return Wait(EventChargerMgr::Charge(guid, 3)); }

    static constexpr const char* k_level = "Level_Event_Kettle";
    LocalServer& server = *GameServer::Inside();
};
}  // namespace

TEST_F(EventPoints, AreCreditedOnceWhateverHappensOnTheWay) {
    struct {
        const char* what;
        bool drop, lose;
    } cases[] = {{"nothing", false, false}, {"no server", true, false}, {"no answer", false, true}};
    int expected = 0;
    uint64_t guid = 0;
    for (const auto& each : cases) {
        bool isLost = each.drop || each.lose;
        if (isLost) server.AddFault({.route = "/api/pb.CLAddCurrency", .drop = each.drop, .lose = each.lose});
        Points().AddEventCurrency(++guid, 12);
        EXPECT_EQ(Open().Count(), 1) << each.what;  // before the answer, as the game may end now
        Run(30);
        EXPECT_EQ(Open().Count(), int(isLost)) << each.what;
        server.EndFaults();
        Points().OnEnterEvent("");
        Points().AddEventCurrency(guid, 12);
        Run();
        EXPECT_EQ(Open().Count(), 0) << each.what;
        expected += 12;
        auto told = Wait(Fen_Server::GetInstance().QueryEventCurrencyFromServer(k_level, "kettle_1", 5));
        EXPECT_EQ(told.answer->Amount, expected) << each.what;
    }
}

TEST_F(EventPoints, AreKnownAtOnceInTheNextRunAndResetForEachEvent) {
    Points().AddEventCurrency(1, 40);
    Run();
    EXPECT_EQ(*Points().GetCurrentCurrency()->GetAmountReactiveProperty(), 40);
    EventCurrencyMgr nextRun;
    EXPECT_EQ(nextRun.GetCurrentCurrency()->Amount, 40);
    ZoEventManager::S().eventDefinition = Event("kettle_2");
    EXPECT_EQ(Amount(), 0);
    EXPECT_EQ(*Points().GetCurrentCurrency()->GetAmountReactiveProperty(), 0);
}

TEST_F(EventPoints, AreRequestedOncePerSecondWhileTheServerRefuses) {
    Run();
    int refused = 0;
    int sink = AddLogSink(
        [](void* count, LogLevel, std::string_view text) {
            *static_cast<int*>(count) += text.starts_with("HTTP POST failed");
        },
        &refused);
    server.AddFault({.route = "/api/pb.CLGetCurrency", .status = 500});
    ZoEventManager::S().eventDefinition = Event("kettle_2");
    for (int frame = 0; frame < 150; ++frame) {
        Amount();  // like the shop
        RunFrame();
    }
    RemoveLogSink(sink);
    EXPECT_EQ(refused, 3);
}

TEST_F(EventPoints, FollowTheNewestAnswerWhicheverArrivesLast) {
    Points().AddEventCurrency(1, 40);
    Run();
    for (int amount : {52, 46}) Points().UpdateData(k_level, amount, amount, 0);
    EXPECT_EQ(Amount(), 52);
    Points().UpdateData(k_level, 12, 52, 1);  // some were spent
    EXPECT_EQ(Amount(), 12);
}

TEST_F(EventPoints, AreLeftByDestroyedObjectsAsTheirRowsSay) {
    MatchObjectDefinition kind;
    kind.RegisterStrings = {"12"};
    for (auto [call, reason, points] :
         {std::tuple("Destroyed_CreateEventBonusDirectly", DeathReasonID::SoldOrTrashed, 12),
          {"Destroyed_CreateEventBonus", DeathReasonID::SoldOrTrashed, 0},
          {"Destroyed_CreateEventBonus", DeathReasonID::NoHPLeft, 12}}) {
        int before = Amount();
        Ref<Node> node = Node::Create("Thing");
        auto thing = node->AddComponent<DrawnObject>();
        thing->Definition = thing->OriginalDefinition = &kind;
        thing->MainInitialization();
        CustomCalls::Run(call, thing, {.deathReason = reason});
        DestroyNow(node);
        Run();
        EXPECT_EQ(Amount() - before, points) << call;
    }
}

TEST_F(EventPoints, PayForAChargerOnce) {
    Points().AddEventCurrency(1, 450);
    Run();
    int steam = Currencies::GetCurrencyAmount(CurrencyID::Steam);
    auto gained = [=] { return Currencies::GetCurrencyAmount(CurrencyID::Steam) - steam; };
    EventChargerMgr::Result first = Charge(7);
    EXPECT_TRUE(first.answered && !first.alreadyCharged);
    EXPECT_EQ(Amount(), 250);
    EXPECT_EQ(gained(), 150);
    EXPECT_EQ(*Points().GetCurrentCurrency()->GetChargeReactiveProperty(), 1);

    // The answer is lost; the player is told, and taps again.
    server.AddFault({.route = "/api/pb.CLBuyEventCharger", .lose = true});
    LogCapture log;
    EXPECT_FALSE(Charge(8).answered);
    EXPECT_TRUE(log.Has("toastmagr")) << "a toast, for which there is no screen here";
    server.EndFaults();
    EventChargerMgr::Result again = Charge(8);
    EXPECT_TRUE(again.answered && again.alreadyCharged);
    EXPECT_EQ(Amount(), 50);
    EXPECT_EQ(gained(), 300);

    EXPECT_FALSE(Charge(9).answered);
    EXPECT_EQ(Amount(), 50);

    ZoEventManager::S().eventDefinition = {};  // it has ended, and the new calendar lacks it
    EXPECT_FALSE(Charge(10).answered);
}

TEST_F(EventPoints, AnEventMayChangeItsChargers) {
    struct {
        const char* config;
        int cost, most;
    } cases[] = {{"{}", 200, 10},
                 {R"({"MaxChargerCnt": 0})", 200, 10},
                 {R"({"MaxChargerCnt": 4, "SteamPointDef": {"ID": 9, "Cost": 5}})", 5, 4},
                 {"{broken", 200, 10}};
    for (const auto& each : cases) {
        const auto config = *Event("x", each.config)->zoEventCustomData().SteamPunkConfig;
        EXPECT_EQ(std::pair(config.SteamPointDef.Cost, config.MaxChargerCnt), std::pair(each.cost, each.most))
            << each.config;
    }
    auto routers = Event("x", R"({"Routers": [{"TargetEnum": 2, "TargetPoint": 80}]})")
                       ->zoEventCustomData()
                       .SteamPunkConfig->Routers;
    ASSERT_EQ(routers.size(), 1u);
    EXPECT_EQ(routers[0].TargetEnum, SteamPunkData::RouterEnum::EGG_STORAGE);
}
