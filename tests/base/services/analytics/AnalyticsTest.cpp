#include <gtest/gtest.h>

#include "core/app/Context.h"
#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/AdjustEvents.h"
#include "reports/InnerMetrics.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "services/AnalyticsTypes.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/base/services/analytics/Collecting.h"
#include "tests/game/objects/merge/Merging.h"

TEST(AnalyticsService, HearsNothingBeforeItIsReady) {
    auto first = Make<Collector>("a"), second = Make<Collector>("b");
    auto service = Boot({first, second});  // without a store
    service->TrackEvent("lost", {});
    service->MissionEvent("Level_1", true);
    EXPECT_EQ(first->calls + second->calls, "Level_1 Level_1 ");
    BootStore();
    service = Boot({first, second});
    service->TrackEvent("load", {});
    EXPECT_EQ(first->calls, "Level_1 start load ");
    EXPECT_EQ(service->CreateServerRevenueEvent("b", 5, {}), Json(5));
    EXPECT_TRUE(service->CreateServerRevenueEvent("c", 5, {}).IsNone());

    auto lame = Make<Collector>("lame", false), behind = Make<Collector>();
    Boot({lame, behind})->TrackEvent("lost", {});
    EXPECT_EQ(lame->calls + behind->calls, "start ");
}

TEST(AnalyticsService, AdaptersReadTheirSettings) {
    Context::PutData("AnalyticsService", "ApplicationId", "fen");
    auto adapter = Make<Collector>();
    struct Case {
        const char* key;
        ConfigOptions options;
        bool isText, result;
        std::string value;  // for a text; before that, it is the number 7
    };
    using enum ConfigOptions;
    for (const Case& each :
         {Case{"ApplicationId", Required, true, true, "fen"}, Case{"Missing", None, true, true, "before"},
          Case{"Missing", Required, true, false, "before"},
          Case{"ApplicationId", Required, false, false, "7"},
          Case{"ApplicationId", Nullable, false, true, "0"}}) {
        std::string text = "before";
        int number = 7;
        bool result = each.isText ? adapter->SetConfigFromContext(text, each.key, each.options)
                                  : adapter->SetConfigFromContext(number, each.key, each.options);
        EXPECT_EQ(result, each.result) << each.key;
        EXPECT_EQ(each.isText ? text : std::to_string(number), each.value);
    }
}

TEST_F(GameEvents, IncludeThePlayersBalancesOnceTheGameHasLoaded) {
    ZoAnalyticsHelper::SendLoadEvent("core_services_init", 1);
    EXPECT_EQ(Report(*collector), "type=core_services_init step=1 ");
    Game::S().IsDataLoaded = true;
    Currencies::SetCurrencyAmount(CurrencyID::Stone, 70);
    StartStore();
    NecessaryLevelData::S().NecessaryLevelDataDictionary.Set("Level_Home", {.LevelID = "Level_Home"});
    SaveData_HomeStats camp;
    camp.m_dragonPower = 40;
    camp.m_starsEarned = 3;
    ZoSaveLoad::Save(camp, ZoSaveLoad::HOME_STATS);
    ZoAnalyticsHelper::SendLoadEvent("finish", 13);
    EXPECT_EQ(collector->values.Count(), 13);
    EXPECT_EQ(collector->values.Get("食材"), "70");
    EXPECT_TRUE(Report(*collector).starts_with("type=finish step=13 家园龙力=40 家园星星总数=3 "));
}

TEST_F(GameEvents, NameTheObject) {
    MatchObjectDefinition flower;
    flower.EnglishName = "Moon Bell";
    flower.EnglishChainName = "Fen Flowers";
    flower.PrefabName = "Flower_2";
    flower.ItemLevel = flower.ChainPosition = 2;
    const std::string object =
        "item=MoonBell item_level=2 item_fid=FenFlowers item_iid=5 item_id=Flower_2 item_co=2 ";
    const std::string nothing = "item= item_level=-1 item_fid= item_iid=-1 item_id= item_co=-1 ";
    ZoAnalyticsHelper::SendMergeEvent("Level_1", &flower, 5, 3, 1, false);
    EXPECT_EQ(Report(*collector, k_common), "level=Level_1 count=3 combo=1 " + object);
    ZoAnalyticsHelper::SendMergeEvent("Level_Home", &flower, 5, 3, 1, true);
    EXPECT_TRUE(Report(*collector).ends_with("item_co=2 stamina_total=0 stamina_left=0 "));
    ZoAnalyticsHelper::SendProgressionDupeEvent("expire", nullptr, 5, 1.5, -1);
    EXPECT_EQ(Report(*collector, k_common), "step=expire cooldown=1.5 " + nothing + "amount=-1 ");

    ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Stone, EnumEconSpendType::SPEEDUP, "L", nullptr, 5, 9,
                                          "Pack", "Packs");
    EXPECT_EQ(Report(*collector, k_common),
              "currency=石材 type=加速 level=L amount=9 item=Pack item_level=-1 item_fid=Packs item_iid=-1 "
              "item_id= "
              "item_co=-1 ");
    ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Copper, EnumEconSpendType::EGG_BANK, "L", nullptr, 5,
                                          9);
    EXPECT_EQ(Report(*collector, k_common), "currency= type= level=L amount=9 " + nothing);
    ZoAnalyticsHelper::SendEconEarnEvent(CurrencyID::Energy, EnumEconEarnType::CRM_GIFT_REDEEM, "L", &flower,
                                         5, 9, "CODE");
    EXPECT_EQ(Report(*collector, k_common), "currency=精力 type=redeemed_code redeemed_code=CODE amount=9 ");
}

TEST_F(GameEvents, ReportHowAVisitEnded) {
    LevelEndReport visit{
        .level = "Level_Home", .duration = 2.5f, .quest2Completed = true, .isHomeLevel = true};
    ZoAnalyticsHelper::SendEndLevelEvent(visit);
    EXPECT_EQ(
        Report(*collector, k_common),
        "type=success level=Level_Home level_index=0 game_index=-1 duration=2.5 score=0 merge_count=0 "
        "moves_count=0 order_count=0 combo_count=0 quest_1=False quest_2=True quest_3=False coin_earned=0 "
        "gem_earned=0 stone_earned=0 lh_merge=0 lh_heart=0 lh_boost=0 lh_end=0 allHealed=False secret=False "
        "optional=False stamina_total=0 stamina_left=0 challenge=False ");
    ZoAnalyticsHelper::SendDragonBookEvent({{"Grass", {0, 2, 0, 1}}, {"Stone", {0, 0}}});
    EXPECT_EQ(Report(*collector, k_common), "Grass=1:2,3:1 ");
}

struct Milestones : GameEvents {
    /// The reports since the last call.
    std::string Told() {
        std::string told = std::exchange(collector->calls, "");
        return told.starts_with("start ") ? told.substr(6) : told;
    }
    static void PlaySince(double days) {
        InnerMetrics::S().TimeStamp_FirstSession.m_timestamp =
            TimeStamp().Seconds() - uint64_t(days * TimeStamp::k_SECONDS_IN_DAY);
    }
};

TEST_F(Milestones, AreReportedOncePerPlayer) {
    struct Day {
        double day;
        const char* event;
    };
    for (const Day& each : {Day{6.9, ""}, Day{7.5, "event_day_7 "}, Day{7.6, ""}, Day{8, ""},
                            Day{30, "event_day_30 "}, Day{30.5, ""}, Day{31, ""}}) {
        PlaySince(each.day);
        AdjustEvents::OnLaunch();
        EXPECT_EQ(Told(), each.event) << each.day;
    }
    AdjustEvents::OnLevelComplete("Level_Grove_7_Challenge1");
    AdjustEvents::OnLevelComplete("Level_Grove_7");
    AdjustEvents::OnLevelComplete("Level_Grove_6");
    EXPECT_EQ(Told(), "event_level_30_complete ");

    PlaySince(4);
    for (int i = 0; i < 4; ++i) AdjustEvents::OnChestOpenedWithGem();
    EXPECT_EQ(Told(), "");
    PlaySince(2);
    for (int i = 0; i < 3; ++i) AdjustEvents::OnChestOpenedWithGem();
    EXPECT_EQ(Told(), "event_chest_open5plus event_chest_open7plus ");

    InnerMetrics::S().NumPurchasesMade = 2;  // from before milestones were counted
    AdjustEvents::OnPurchase();
    EXPECT_EQ(Told(), "");

    StartStore();
    ZoSaveLoad::Save(InnerMetrics::S(), ZoSaveLoad::METRICS, SyncType::Synchronous);
    InnerMetrics::Init({});
    EXPECT_EQ(InnerMetrics::S().TimeStamp_FirstSession.m_timestamp, TimeStamp().Seconds());
    InnerMetrics::Init(ZoSaveLoad::Load<SaveData_InnerMetrics>(ZoSaveLoad::METRICS));
    AdjustEvents::OnLevelComplete("Level_Grove_7");
    EXPECT_EQ(Told(), "") << "it is saved";
}

struct ReportsOfPlay : Merging {};

TEST_F(ReportsOfPlay, AreSentForWhatHappensInTheGame) {
    BootStore();
    auto collector = Make<Collector>();
    Boot({collector});
    Play({"##"});
    level->Data.IsAHomeArea = true;
    Kind("Seed").Categories.Add(CategoryID::EggChests);
    Kind("Seed").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    Kind("Seed").TapBehavior->OnTapGemCost = 7;
    Ref<DrawnObject> chest = Put("Seed", 0, 0);
    RunFrame();
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 7);
    collector->calls.clear();
    chest->TapPaymentConfirmed();
    EXPECT_EQ(collector->calls, "econ_spend chest ");
    EXPECT_EQ(collector->values.Get("type"), "unlock");
}
