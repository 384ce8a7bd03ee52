#include "core/app/SROptions.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Localization.h"
#include "events/gacha/ZoGachaManager.h"
#include "events/live/ZoEventManager.h"
#include "foundation/TimerService.h"
#include "loot/Currencies.h"
#include "loot/views/LootInformation.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/PersistencyService.h"
#include "server/messages/eshop.pb.h"
#include "tests/base/server/client/SignedIn.h"
#include "tests/game/objects/merge/Merging.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace {
/// Sets what the game's server announces.
struct Events : SignedIn {
    TimerService& clock = *Boot<ITimerService, TimerService>();
    IPersistencyService& store = *Boot<IPersistencyService, PersistencyService>();
    int64_t now = clock.UtcNowStamp();

    Events() {
        clock.MarkRemoteTimeClear();
        GameDebugHelper::S().skipInitialEvent = true;
        Localization::SetLanguageCode("en");
        Localization::Import("Script", Files::Read("content/terms/Script.csv"));
    }
    template <class I, class T>
    static T* Boot() {
        auto service = Make<T>();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<I>(service));
        return service.Get();
    }
    std::string Record(const std::string& id, const std::string& level, int64_t ends, const char* more = "") {
        return R"({"ID": ")" + id + R"(", "TeaserStartDateTimestamp": )" + std::to_string(now - 20) +
               R"(, "StartDateTimestamp": )" + std::to_string(now - 10) + R"(, "EndDateTimestamp": )" +
               std::to_string(now + ends) +
               R"(, "RewardData": {"Tiers": [{"Tier": 10, "RewardObjectID": "a"}, {"tier": 20}, {"Tier": 30,
                  "RewardObjectID": "c"}]}, "Localizations": {"title": {"en": "Toys"}}, "CustomParameters":
                  {"levelName": ")" +
               level + R"(", "eventType": "MergeCombo", "actionRewards": [{"Action": "Match",
                  "Multipliers": [{"CurrencyMultiplier": 3}]}]})" +
               more + "}";
    }
    void Announce(const std::vector<std::string>& records) {
        pb::CLEventListConfig list;
        for (const std::string& record : records) list.add_list(record);
        Answer("/mvc/pb.CLEventListConfig", 200, list.SerializeAsString());
    }
    /// Returns what is loaded then.
    std::string Load() {
        ZoEventManager::LoadEvent();
        for (int i = 0; i < 300 && ZoEventManager::S().GameEventFetchStatus == EventFetchStatus::InProgress;
             ++i)
            RunFrame();
        std::string all;
        for (const auto& event : ZoEventManager::S().events) all += event->GetID() + " ";
        return all + EnumText(ZoEventManager::S().GameEventFetchStatus.Get());
    }
};
}  // namespace

TEST_F(Events, OnlyOneIsLoadedPerLevel) {
    Announce({Record("toys", "Toys", 90), Record("old", "Moon", 90), Record("moon", "Moon", 90),
              Record("test", "Kettle", 90, R"(, "IsDebugEvent": true)"), Record("kettle", "Kettle", 90)});
    EXPECT_EQ(Load(), "toys moon test Success");
    EXPECT_EQ(ZoEventManager::S().eventDefinition->GetID(), "test");
    ZoEventManager::OnEnterEvent("Toys");
    ZoEventDefinition& toys = *ZoEventManager::S().eventDefinition;
    EXPECT_EQ(toys.EventName(), "Toys");
    EXPECT_EQ(toys.GetEventType(), ZoEventType::MergeCombo);
    EXPECT_EQ(toys.zoEventCustomData().actionRewards[0].Multipliers[0].Category, CategoryID::ANY);
    EXPECT_EQ(toys.GetEventState(), EventState::Live);
    toys.EndNow();
    EXPECT_EQ(toys.GetEventState(), EventState::Finished);
    ZoEventManager::OnEnterEvent("Nowhere");
    EXPECT_FALSE(ZoEventManager::S().eventDefinition);
}

TEST_F(Events, ComeFromTheLastListWhenTheServerIsUnreachable) {
    Announce({Record("toys", "Toys", 90), Record("short", "Moon", 2, R"(, "CustomData": "for later")")});
    EXPECT_EQ(Load(), "toys short Success");
    server.EndFaults();
    server.AddFault({.route = "/mvc/pb.CLEventListConfig", .drop = true});
    EXPECT_EQ(Load(), "toys short Success");
    EXPECT_EQ(ZoEventManager::S().eventDefinition->Record().CustomData, "for later");
    while (clock.UtcNowStamp() < now + 4) RunFrame();
    EXPECT_EQ(Load(), "toys short Success");  // one running event is enough
    while (clock.UtcNowStamp() < now + 92) RunFrame();
    ZoEventManager::ClearCurrentEvent();
    EXPECT_EQ(Load(), "Error");
    EXPECT_EQ(store.GetString(ZoEventManager::CACHED_EVENT_KEY), "");
}

TEST_F(Events, NewPlayersGetTheirOwnForADay) {
    GameDebugHelper::S().skipInitialEvent = false;
    Files::MakeFolder(package.folder + "/events");
    Files::Write(package.folder + "/events/InitalEvent.json", Record("Level_Event_Novice", "Novice", 0));
    Announce({Record("toys", "Toys", 9000)});
    struct {
        int64_t age;
        const char* events;
    } cases[] = {{0, "Level_Event_Novice Success"},
                 {99, "Level_Event_Novice Success"},
                 {101, "toys Success"},
                 {-50, "toys Success"}};  // the clock was ahead then
    for (const auto& each : cases) {
        ZoEventManager::ClearCurrentEvent();
        ZoEventManager::S().initalEventStarted = true;
        ZoEventManager::S().initalEventStartTime = clock.UtcNowStamp() - each.age;
        EXPECT_EQ(Load(), each.events) << each.age;
    }
}

TEST_F(Events, DevelopersCanAddOneUnderTest) {
    GameDebugHelper::S().isDebugMode = true;
    store.SetBool(SROptions::k_addsEventSuffix, true);
    store.SetString(SROptions::k_eventSuffix, "_x");
    Announce({Record("toys", "Toys", 90), Record("kettle", "Kettle", 90)});
    pb::CLQueryEventByName found;
    found.set_data(Record("tested", "Kettle", 5));
    server.AddFault(
        {.route = "/mvc/pb.CLQueryEventByName", .status = 200, .body = found.SerializeAsString()});
    ZoEventManager::SetDebugEvent({.name = "Kettle", .teaser = now, .start = now + 40, .end = now + 80});
    EXPECT_EQ(Load(), "toys tested_x Success");
    EXPECT_EQ(ZoEventManager::S().eventDefinition->GetEventState(), EventState::Countdown);
    ZoEventManager::EndDebugEvent();
    EXPECT_EQ(Load(), "toys kettle Success");
}

TEST_F(Events, UnreadableOnesAreRequestedAgain) {
    const char* bad[] = {
        "{", R"({"ID": "bare"})", R"({"platformMinVersion": {"else": "1"}})",
        // It would fill the memory with gifts.
        R"({"RewardData": {}, "CustomParameters": {"levelName": "Moon", "offerItems": [{"Amount": 2000000000}]}})",
        R"({"RewardData": {}, "CustomParameters": {"levelName": "Moon"},
            "GachaData": {"GachaTierMap": {"small": {"MaxResource": 2000000000}}}})"};
    for (const char* record : bad) {
        Announce({Record("toys", "Toys", 90), record});
        Load();
        EXPECT_TRUE(ZoEventManager::IsEventLoadedWithError()) << record;
        EXPECT_TRUE(ZoEventManager::ShouldTryFetchNewEvent()) << record;
        EXPECT_EQ(store.GetString(ZoEventManager::CACHED_EVENT_KEY), "");
    }
}

TEST_F(Events, DevelopersCanPostponeThem) {
    GameDebugHelper::S().isDebugMode = SROptions::S().EventDelay = true;
    ZoEventDefinition event(*ZoLiveEventResponse::Parse(Record("toys", "Toys", 90)));
    EXPECT_NEAR(double(event.GetTimeUntilEventTeaeser()), 3600, 5);
    EXPECT_NEAR(double(event.GetTimeUntilEventStarts()), 7200, 5);
}

TEST_F(Events, RewardsAreReachedByPoints) {
    ZoEventDefinition event(*ZoLiveEventResponse::Parse(Record("toys", "Toys", 90)));
    struct {
        int points, level, width, gained;
        const char* reward;
    } cases[] = {{0, 0, 10, 0, "a"},   {5, 0, 10, 5, "a"},   {10, 1, 10, 0, ""},
                 {30, 2, 10, 10, "c"}, {31, 3, 10, 10, "c"}, {1000, 3, 10, 10, "c"}};
    for (const auto& each : cases) {
        ZoEventProgress progress = *event.GetEventProgress(each.points);
        EXPECT_EQ(std::tuple(progress.level, progress.pointsInCurrentTier, progress.progressInCurrentTier,
                             progress.rewardId),
                  std::tuple(each.level, each.width, each.gained, std::string(each.reward)))
            << each.points;
    }
}

// ---- Points ----

TEST_F(Events, ActionsEarnTheProductOfAllMatchingMultipliers) {
    Announce({Record("toys", "Toys", 90, R"(, "GachaData": null)")});
    Load();
    auto rule = [](GameActionTypeID action, std::vector<ZoeventActionRewardMultiplier> multipliers) {
        return ZoEventActionReward{action, std::move(multipliers)};
    };
    auto record = ZoEventManager::S().eventDefinition->Record();
    using G = GameActionTypeID;
    record.CustomParameters->actionRewards = {
        rule(G::Match, {{.CurrencyMultiplier = 3}, {.PrefabName = "Toy", .CurrencyMultiplier = 2}}),
        rule(G::Match, {{.CurrencyMultiplier = 100}}),  // never used
        rule(G::Create, {{.Level = 2, .CurrencyMultiplier = 7}}),
        rule(G::MatchCombo, {{.CurrencyMultiplier = 2}, {.ActionStep = 3, .CurrencyMultiplier = 5}})};
    ZoEventManager::S().eventDefinition = Make<ZoEventDefinition>(record);
    MatchObjectDefinition toy, other;
    toy.PrefabName = "Toy";
    other.ItemLevel = 2;
    auto value = [](const auto&... what) { return ZoEventManager::GetActionRewardValue(what...); };
    EXPECT_EQ(value(G::Match, toy), 6);
    EXPECT_EQ(value(G::Match, other), 3);
    EXPECT_EQ(value(G::Create, toy), 0);
    EXPECT_EQ(value(G::Create, other), 7);
    EXPECT_EQ(value(G::MatchCombo, 3), 10);
    EXPECT_EQ(value(G::MatchCombo, 2), 2);
    EXPECT_EQ(value(G::Activate, toy), 0);
}

TEST_F(Events, PointsEarnEachRewardOnce) {
    Announce({Record("toys", "Toys", 90)});
    Load();
    for (const char* name : {"a", "c"}) {
        auto kind = std::make_unique<MatchObjectDefinition>();
        kind->PrefabName = name;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    }
    struct {
        int points;
        const char* rewards;
        int total;
    } steps[] = {{9, "", 9}, {1, "a", 10}, {19, "", 29}, {1, "c", 31}, {5, "", 31}};
    for (const auto& step : steps) {
        std::string rewards;
        for (const std::string& reward : ZoEventManager::RecieveEventCurrency(step.points, {}))
            rewards += reward;
        EXPECT_EQ(rewards, step.rewards) << step.total;
        EXPECT_EQ(ZoEventManager::GetCurrentEventCurrency(), step.total);
    }
    ZoEventManager::GetEventSaveDataForCurrentEvent()->m_eventProgress = 0;
    EXPECT_EQ(ZoEventManager::RecieveEventCurrency(31, {}).Count(), 2) << "both at the same time";
    auto record = ZoEventManager::S().eventDefinition->Record();
    record.CustomParameters->finalMissionRewards = {{.PrefabName = "c"}};
    ZoEventManager::S().eventDefinition = Make<ZoEventDefinition>(record);
    EXPECT_TRUE(ZoEventManager::TryGiveEndMissionReward());
    EXPECT_FALSE(ZoEventManager::TryGiveEndMissionReward());
}

TEST_F(Events, ARescheduledEventKeepsItsPoints) {
    Announce({Record("toys", "Toys", 90)});
    Load();
    ZoEventManager::RecieveEventCurrency(7, {});
    Announce({Record("toys", "Toys", 500)});
    Load();
    ASSERT_EQ(ZoEventManager::S().userEventData.size(), 1u);
    EXPECT_EQ(ZoEventManager::GetCurrentEventCurrency(), 7);
    EXPECT_EQ(ZoEventManager::S().userEventData[0].m_timeOfEventEnd, now + 500);
}

TEST_F(Events, OffersAfterTheEndDependOnThePointsReached) {
    struct {
        int points;
        bool offersMore, offersTwice;
    } cases[] = {{35, false, false}, {45, true, true}, {55, false, true}};
    for (const auto& each : cases) {
        ZoEventManager::S().userEventData = {{.m_eventId = "running", .m_timeOfEventEnd = now + 90},
                                             {.m_eventId = ZoEventManager::k_initialEvent,
                                              .m_eventProgress = each.points,
                                              .m_timeOfEventEnd = now - 5,
                                              .m_rewardProgressThresholds = {10, 20, 30, 40, 50}}};
        SaveData_Event& over = ZoEventManager::S().userEventData[1];
        EXPECT_EQ(bool(ZoEventManager::ShouldShowUpSellPopup()), each.offersMore) << each.points;
        EXPECT_EQ(bool(ZoEventManager::ShouldShowEventDoublePopup()), each.offersTwice) << each.points;
        EXPECT_EQ(over.m_hasUserSeenEventUpSellPopup, !each.offersMore);
        EXPECT_EQ(over.m_hasUserSeenDoubleOffer, !each.offersTwice);
        EXPECT_EQ(std::exchange(WorldMap_UIEventHandler::S().needShowRate, false), !each.offersTwice);
    }
}

TEST_F(Events, VaultsGiveTheirRewardsByWeight) {
    std::string points;
    for (const std::string& name :
         Currencies::GetCurrencyRewards({{1, "one "}, {5, "five "}, {10, "ten "}}, 27))
        points += name;
    EXPECT_EQ(points, "ten ten five one one ");
    EXPECT_EQ(ZoGachaManager::GetRewardsFromGachaEntries({}).Quantity, 0);
    int drawn[2] = {};
    for (int i = 0; i < 400; ++i)
        ++drawn[ZoGachaManager::GetRewardsFromGachaEntries({{"a", 10, 0}, {"b", 30, 1}}).Quantity];
    EXPECT_NEAR(drawn[1], 300, 50);
}

TEST_F(Merging, TheChancesOfVaultsAreKnown) {
    Localization::SetLanguageCode("en");
    Localization::Import("Script", R"(Term,en
LootDropRates_GuaranteedReward,Always:
LootDropRates_GachaEventPoints,{0} points
LootDropRates_GachaItems,{0} of:
ObjectLevelLabel_WithNumber_Short,(level {0})
)");
    Localization::Import("Thing", "Term,en\nSeed,Seed\nFlower,Flower\n");
    for (const char* name : {"Seed", "Flower"}) Kind(name).m_locKey_Name = std::string("Thing/") + name;
    Kind("Flower").VisibleLevel = 3;
    LiveEventGachaTierRO tier{.MinResource = 5, .MaxResource = 5, .MinRewards = 2, .MaxRewards = 4};
    tier.Items = {{"Seed", 1}, {"Flower", 3}};
    EXPECT_EQ(LootInformation::GetGachaLootInfo(tier),
              "Always:\n5-5 points\n5 of:\n57.8% Seed\n98.4% Flower (level 3)");
}

TEST_F(Events, OneVaultIsFreeEveryThreeHours) {
    Announce({Record("toys", "Toys", 90000)});
    Load();
    EXPECT_TRUE(ZoGachaManager::IsGachaFree());
    SaveData_Event& saved = *ZoEventManager::GetEventSaveDataForCurrentEvent();
    constexpr int k_clockWasAhead = -600;
    for (auto [minutes, isFree] : {std::pair(179, false), {181, true}, {k_clockWasAhead, true}}) {
        saved.m_timeOfLastFreeGacha = DateTime::FromUnixSeconds(now - minutes * 60).ToFileTime();
        EXPECT_EQ(ZoGachaManager::IsGachaFree(), isFree) << minutes;
    }
}
