#include <gtest/gtest.h>

#include <map>
#include <mutex>
#include <optional>

#include "engine/core/Frame.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Device.h"
#include "services/analytics/PellanorAnalytics.h"
#include "tests/SmallServer.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
constexpr const char* k_queue = "_sdk_analytics_restore_pay_report";

/// A collector at another address, with answers set by hand.
struct Collector : testing::Test {
    struct Answer {
        int status = 200;
        std::string body = R"({"data":{"id":7,"msg":""},"success":true})";
    };
    void SetUp() override { StartGame(); }
    void StartGame() {
        game = Make<PellanorAnalytics>();
        game->Awake();
    }
    void Buy(const std::string& order) {
        game->TrackRevenue(0, {{"pl_order_id", order},
                               {"pl_in_game_id", "Gold_6"},
                               {"pl_revenue_cent", "499"},
                               {"pl_currency", "CNY"}});
    }
    void Wait(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame();
    }
    static std::string Waiting() {
        std::string orders;
        for (const Json& report : Json::Parse(Preferences::GetText(k_queue, "[]")).Items())
            orders += report["order_id"].AsText() + " ";
        return orders;
    }

    std::mutex lock;
    std::string heard;
    std::map<std::string, std::string> bodies;
    std::map<std::string, Answer> answers;
    std::optional<SmallServer> server{[this](const Request& request, const std::string& body) {
        std::lock_guard guard(lock);
        std::string call = request.path.substr(request.path.rfind('/') + 1);
        heard += call + " ";
        bodies[call] = body;
        return Response{.status = answers[call].status, .body = answers[call].body};
    }};
    SmallPackage package{server->Address()};
    Shared<PellanorAnalytics> game;
};
}  // namespace

TEST_F(Collector, ReceivesTheDeviceTheAccountAndPurchases) {
    Wait(1);
    Buy("order-1");
    game->SetUserId("1000000001");
    game->TrackEvent("merge", {{"level", "Level_1"}});
    Wait(1);
    EXPECT_EQ(heard, "init pay_report ") << "the request for the account waits for two seconds";
    Wait(4);
    EXPECT_EQ(heard, "init pay_report set_user_id ");
    EXPECT_EQ(bodies["pay_report"], R"({"user_id":7,"version":")" + Build::Version() +
                                        R"(","order_id":"order-1","item_name":"Gold_6","price":499,)"
                                        R"("currency":"CNY","target_api":2})");
    EXPECT_EQ(bodies["set_user_id"], R"({"user_id":7,"login_user_id":"1000000001","target_api":2})");
    EXPECT_EQ(Json::Parse(bodies["init"])["device_id2"].AsText(), SDKAnalytics::GetDeviceId());
    EXPECT_EQ(bodies["init"].find(Device::Id()), std::string::npos)
        << "only the game's server may know this id";
    EXPECT_EQ(Waiting(), "");
}

TEST_F(Collector, ReceivesEachPurchaseEventually) {
    Wait(1);
    struct Case {
        const char *name, *call;
        Answer answer;
    };
    for (const Case& each : {Case{"the registration is refused", "init", {503, ""}},
                             Case{"it gives no number", "init", {200, R"({"data":null,"success":false})"}},
                             Case{"it is no JSON", "init", {200, "<html>"}},
                             Case{"the report is refused", "pay_report", {500, ""}}}) {
        answers[each.call] = each.answer;
        answers["restore_pay_report"].status = 503;
        StartGame();
        Buy("a");
        Buy("b");
        Wait(5);
        EXPECT_EQ(Waiting(), "a b ") << each.name;
        answers.clear();
        StartGame();
        Wait(5);
        EXPECT_EQ(Waiting(), "") << each.name;
        Json batch = Json::Parse(bodies["restore_pay_report"]);
        EXPECT_EQ(batch.Count(), 2);
        EXPECT_EQ(batch[0]["user_id"], Json(7));
    }
}

TEST_F(Collector, RefusesABatchForGoodOnlyWith500) {
    Preferences::SetText(k_queue, "torn [");
    Wait(1);
    answers["pay_report"].status = answers["restore_pay_report"].status = 503;
    Buy("a");
    StartGame();
    Wait(5);
    EXPECT_EQ(Waiting(), "a ");
    answers["restore_pay_report"].status = 500;
    StartGame();
    Wait(5);
    EXPECT_EQ(Waiting(), "");
}

TEST_F(Collector, MayBeUnreachable) {
    server.reset();
    Buy("a");
    EXPECT_EQ(Waiting(), "a ") << "it is stored before anything is sent, because the game may end";
    for (int i = 0; i < 100; ++i) game->SetUserId("1000000001");
    Wait(5);
    EXPECT_EQ(Waiting(), "a ") << "the other events are dropped";
}
