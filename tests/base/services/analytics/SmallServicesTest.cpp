#include "account/UserService.h"
#include "data/FCConsts.h"
#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/text/DateTime.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/Track.h"
#include "services/CRMAttributeManagementService.h"
#include "services/PingService.h"
#include "services/analytics/LoadTimeWatch.h"
#include "services/analytics/TesselRecords.h"
#include "tests/base/services/analytics/Collecting.h"
#include "tests/game/objects/merge/Merging.h"

namespace {
struct Pings : GameEvents {
    /// How often a new player is reported in this time.
    size_t Count(int seconds) {
        collector->calls.clear();
        for (int i = 0; i < seconds * 60; ++i) RunFrame();
        return size_t(std::ranges::count(collector->calls, ' '));
    }
    IPersistencyService& store = ServiceLocator::Instance().GetService<IPersistencyService>();
};
}  // namespace

TEST_F(Pings, AreSentEveryMinuteInTheFirstWeek) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<IUserService>(Make<UserService>()));
    auto pings = Make<PingService>();
    pings->Start();
    EXPECT_EQ(Count(121), 2u);
    EXPECT_EQ(Report(*collector), "type=ping ");
    pings->SetInterval(10 * PingService::SECOND);
    EXPECT_EQ(Count(31), 3u);
    store.SetBool(FCConsts::MINUTE_TRACKING_ENABLED, false);
    EXPECT_EQ(Count(30), 0u);
    store.SetBool(FCConsts::MINUTE_TRACKING_ENABLED, true);
    EXPECT_EQ(Count(30), 0u) << "it has stopped";

    // Later starts count from the first one.
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IUserService>(Make<UserService>()));
    for (double days : {6.9, 7.1}) {
        store.SetLong(PingService::INSTALL_TIMESTAMP, DateTime::Now().AddDays(-days).Ticks());
        pings->Start();
        EXPECT_EQ(Count(61), days < 7 ? 1u : 0u) << days;
        pings->Destroy();
    }
}

TEST(CRMAttributes, AreKeptOnTheDevice) {
    BootStore();
    auto boot = [] {
        auto service = Make<CRMAttributeManagementService>();
        service->Awake();
        return service;
    };
    boot()->SetAttribute("group", "a");
    boot()->SetAttribute("age", "7");
    auto& store = ServiceLocator::Instance().GetService<IPersistencyService>();
    EXPECT_EQ(store.GetString("crm_attributes"), R"({"group":"a","age":"7"})");
    store.SetString("crm_attributes", "torn {");
    boot()->SetAttribute("age", "8");
    EXPECT_EQ(store.GetString("crm_attributes"), R"({"age":"8"})");
    EXPECT_TRUE(Node::Create("Offers")->AddComponent<CRMAttributeHelper>());
}

TEST(LoadTimeWatch, KeepsAKeyUntilItIsRemoved) {
    auto& watch = KAVO::Analytic::LoadTimeWatch::Instance();
    LogCapture log;
    watch.StopWatch("map", false);
    EXPECT_TRUE(log.Has("Error: 未找到加载时间统计key: map"));
    watch.StartWatch("map");
    watch.StopWatch("map", false);
    EXPECT_TRUE(log.Has("Warning: 统计加载时间：map : "));
    EXPECT_FALSE(log.Has("重复的加载时间统计key"));
    watch.StartWatch("map");
    EXPECT_TRUE(log.Has("Error: 重复的加载时间统计key: map"));
    watch.StopWatch("map", true);
    LogCapture later;
    watch.StopWatch("map", true);
    EXPECT_TRUE(later.Has("未找到加载时间统计key: map"));
}

TEST(Experiments, HaveRequestAndResponseRecords) {
    using namespace CRMService::CorvathTessel;
    Json attributes = Json::MakeObject({{"level", 3}});
    TesselGetAssignmetsRequest request("fen", "test", "client", "player", "corvath", attributes,
                                       {attributes});
    EXPECT_EQ(request.RequestKey.size(), 36u);
    EXPECT_NE(request.RequestKey, TesselBaseRequest("fen", "", "", "", "").RequestKey);
    request.RequestKey = "key";
    request.RequestTimestamp = 7;
    std::string text = ToJson(request).Text();
    EXPECT_EQ(text,
              R"({"AppID":"fen","Environment":"test","ClientId":"client","PlayerId":"player",)"
              R"("CorvathId":"corvath","RequestKey":"key","RequestTimestamp":7,"Attributes":{"level":3},)"
              R"("Assignments":[{"level":3}]})");
    EXPECT_EQ(ToJson(*FromJsonText<TesselGetAssignmetsRequest>(text)).Text(), text);
    EXPECT_EQ(FromJsonText<TesselErrorResponse>(R"({"ErrorCode":4,"ErrorMessage":"no"})")->ErrorCode, 4);
    auto answer = FromJsonText<TesselGetAssignmentsResponse>(R"({"Data":[{"offer":"b"}]})");
    EXPECT_EQ(answer->Data.at(0)["offer"].AsText(), "b");
}

struct Tracking : Merging {};

TEST_F(Tracking, FollowsThePlayersChoice) {
    Track::OptInOutChanged(true);
    EXPECT_TRUE(Track::Disabled());
    Track::Enable();
    EXPECT_TRUE(Track::Enabled());
    Track::Disable();
    EXPECT_FALSE(InnerMetrics::S().MetricsOn);

    Play({"##"});
    Ref<DrawnObject> seed = Merging::Put("Seed", 0, 0);
    Kind("Seed").EnglishName = "Old Seed";
    static std::string heard;
    heard.clear();
    Track::Heard().Add([](std::string report) { heard += report + "\n"; });
    struct Case {
        bool isMeasured, isMarked, isFault;
    };
    for (Case each : {Case{false, false, false}, Case{true, true, false}, Case{true, false, true}}) {
        Track::OptInOutChanged(!each.isMeasured);
        Kind("Seed").TrackCreationInHomeLevels = each.isMarked;
        LogCapture log;
        Track::ObjectCreated("Level_Home", seed, 1);
        EXPECT_EQ(log.Has("Trying to track creation of an object that isn't marked as desired for tracking: "
                          "Old Seed"),
                  each.isFault && Build::IsDevelopment());
    }
    std::string name = Track::GetDrawnObjDisplayName(seed);
    Track::SpendGems("Level_Home", 0, "Nothing");
    Track::SpendGems("Level_Home", 5, "Unlock Chest");
    EXPECT_EQ(heard, "ObjectCreated Level_Home " + name + " 1\nSpendGems Level_Home 5 Unlock Chest\n");
    Kind("Seed").VisibleLevel = 3;
    EXPECT_EQ(Track::GetDrawnObjDisplayName(seed), name + "-3");
}
