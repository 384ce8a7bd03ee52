#include "engine/core/Time.h"
#include "server/client/ApiManager.h"
#include "server/client/CLMagicPoolApi.h"
#include "server/client/CLMailApi.h"
#include "server/client/CLMonthCardApi.h"
#include "server/client/CLPendingApi.h"
#include "server/client/CLPlayerApi.h"
#include "server/client/CLSaveDataApi.h"
#include "server/client/CLStorageApi.h"
#include "server/client/SmapleHandle.h"
#include "tests/SmallServer.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
struct Transport : SignedIn {};

/// "answer", "none", or the error in brackets.
template <class T>
std::string Text(const Outcome<T>& outcome) {
    if (outcome.error) return "[" + *outcome.error + "]";
    return outcome.answer ? "answer" : "none";
}

std::string g_notice;
}  // namespace

TEST_F(Transport, EveryOutcomeIsReturnedAsAValue) {
    SmapleHandle::S().OnErrorMessage.Add([](std::string error) { g_notice += "[" + error + "]"; });
    struct Case {
        LocalServer::Fault fault;
        const char *post, *notice, *get, *number, *login;
    } cases[] = {
        {{.status = 200}, "answer", "", "answer", "none", "none"},
        {{.status = 400, .body = "E01"}, "[E01]", "[E01]", "[E01]", "[E01]", "[E01]"},
        {{.status = 500},
         "[HTTP/1.1 500 Internal Server Error]",
         "[HTTP/1.1 500 Internal Server Error]",
         "[]",
         "[]",
         "[HTTP/1.1 500 Internal Server Error]"},
        {{.drop = true}, "[timeout]", "[timeout]", "[]", "[]", "[timeout]"},
        {{.status = 200, .body = "<html>Sign in to the hotel's network"},
         "[unreadable answer]",
         "[unreadable answer]",
         "answer",
         "[unreadable answer]",
         "[unreadable answer]"},
    };
    for (Case& each : cases) {
        each.fault.route = "/";
        server.EndFaults();
        server.AddFault(each.fault);
        SCOPED_TRACE(each.post);
        g_notice.clear();
        EXPECT_EQ(Text(Wait(transport.SendMessageErr<pb::CLPendingCheck>("api", pb::CLPendingCheck()))),
                  each.post);
        EXPECT_EQ(g_notice, "");
        EXPECT_EQ(Wait(transport.SendMessage<pb::CLPendingCheck>("api", pb::CLPendingCheck())).list_size(),
                  0);
        EXPECT_EQ(g_notice, each.notice);
        EXPECT_EQ(Text(Wait(transport.SendHttpGetRequest("/mvc/test"))), each.get);
        EXPECT_EQ(Text(Wait(transport.SendHttpGetRequest<int64_t>("/obj/check?type=0"))), each.number);
        EXPECT_EQ(Text(Wait(transport.UploadBody("save", pb::CLSaveData()))), each.get);
        EXPECT_EQ(Text(Wait(transport.DownloadFile("7", ""))), each.get);
        EXPECT_EQ(Text(Wait(transport.PlatformLogin("Halyard", "{}"))), each.login);
    }
}

TEST_F(Transport, OnlyAnswersWithSavesMayBeLong) {
    server.AddFault({.route = "/", .status = 200, .body = std::string(5 << 20, '[')});
    EXPECT_EQ(Text(Wait(transport.SendMessageErr<pb::CLPendingCheck>("api", pb::CLPendingCheck()))),
              "[timeout]");
    EXPECT_EQ(Text(Wait(transport.SendHttpGetRequest("/mvc/test"))), "[]");
    EXPECT_EQ(Text(Wait(transport.DownloadFile("7", ""))), "answer");
}

TEST_F(Transport, RequestsLookAsTheServerExpects) {
    SmallServer echo([](const Request& request, const std::string& body) {
        std::string text = (request.isPost ? "POST " : "GET ") + request.path;
        if (!request.query.empty()) text += "?" + request.query;
        for (const char* name : {"Content-Type", "Version", "Authorization", "JsonData"})
            if (request.HasHeader(name)) text += "\n" + std::string(name) + ": " + request.Header(name);
        return Response{.body = text + "\n" + body};
    });
    transport.Host = echo.Address();
    transport.Token = "secret";
    LogCapture log;

    EXPECT_EQ(Wait(transport.SendHttpGetRequest("/mvc/test")).answer,
              "GET /mvc/test\nVersion: 7\nAuthorization: Bearer secret\n");
    pb::CLSaveData description;
    description.add_game_data(5000000000);
    EXPECT_EQ(Wait(transport.UploadBody("s\nave", description)).answer->bytes,
              "POST /obj/uploadBody\nVersion: 7\nAuthorization: Bearer secret\n"
              "JsonData: {\"gameData\":[\"5000000000\"]}\ns\nave");
    // A path is sent as it is, but can't end its value or the request.
    EXPECT_EQ(Wait(transport.DownloadFile("7", "u1/a:b+c d&e#f\xc3\xbc")).answer->bytes,
              "GET /obj/download?id=7&fileName=u1/a:b+c%20d%26e%23f%C3%BC\nVersion: 7\n"
              "Authorization: Bearer secret\n");
    EXPECT_TRUE(Wait(transport.DownloadFile("7", std::string("a\0b", 3))).error);
    transport.Token = "";
    Wait(transport.PlatformLogin("Halyard", R"({"token": "pass"})"));
    EXPECT_TRUE(log.Has("/sdk/Halyard/login")) << log.Text();
    EXPECT_FALSE(log.Has("secret") || log.Has("pass"));
}

TEST_F(Transport, UnusedCallsWorkToo) {
    std::string heard, answer;
    SmallServer server([&](const Request& request, const std::string& body) {
        heard = request.path + " " + body;
        return Response{.body = answer};
    });
    transport.Host = server.Address();
    auto check = [&](const auto& sent, const auto& given, auto call) {
        answer = given.SerializeAsString();
        auto got = Wait(call(sent));
        EXPECT_EQ(heard, "/api/" + sent.GetTypeName() + " " + sent.SerializeAsString());
        if constexpr (requires { got.answer; })
            EXPECT_EQ(got.answer->SerializeAsString(), answer);
        else
            EXPECT_EQ(got.SerializeAsString(), answer);
    };
    auto& player = ApiManager::GetApi<CLPlayerApi>();
    auto& cards = ApiManager::GetApi<CLMonthCardApi>();
    pb::DBPlayer account;
    account.set_user_name("Juniper");
    pb::CLPlayerSetName name;
    name.set_user_name("Juniper");
    check(name, account, [&](const auto& r) { return player.SetName(r); });
    pb::CLCompleteFlow flow;
    flow.set_id("f7");
    check(flow, flow, [&](const auto& r) { return player.CLCompleteFlow(r); });

    pb::DBMonthCard owned;
    owned.add_list()->set_id("MoonCard_A");
    pb::CLMonthCardBuy bought;
    bought.set_id("MoonCard_A");
    check(bought, owned, [&](const auto& r) { return cards.Buy(r); });
    pb::CLMonthCardCollect collected;
    collected.set_id("MoonCard_A");
    check(collected, owned, [&](const auto& r) { return cards.Collect(r); });

    pb::DBMagicPool pool;
    pool.set_current_energy(7200);
    check(pb::DBMagicPool(), pool, [](const auto&) { return ApiManager::GetApi<CLMagicPoolApi>().Get(); });
    pb::CLVerifyMakeOrb orbs;
    orbs.add_orders();
    check(orbs, orbs, [](const auto& r) { return ApiManager::GetApi<CLStorageApi>().CLVerifyMakeOrb(r); });

    pb::CLMail mail, gone;
    mail.set_type(pb::DELETE);
    mail.set_guid("m7");
    gone.mutable_data()->set_title("Spring");
    answer = gone.SerializeAsString();
    EXPECT_EQ(Wait(ApiManager::GetApi<CLMailApi>().DeleteMail("m7"))->title(), "Spring");
    EXPECT_EQ(heard, "/api/pb.CLMail " + mail.SerializeAsString());
    answer = "";
    EXPECT_FALSE(Wait(ApiManager::GetApi<CLMailApi>().DeleteMail("m7")));
}

TEST_F(Transport, TwoHundredRequestsAtOnceEndInTime) {
    std::vector<Task<Outcome<pb::CLGetForbidTime>>> posts;
    std::vector<Task<std::string>> tests;
    auto send = [&] {
        posts.clear();
        tests.clear();
        for (int i = 0; i < 100; ++i) {
            posts.push_back(ApiManager::GetApi<CLPlayerApi>().GetForbidTime());
            tests.push_back(client.Test());
        }
    };
    send();
    for (auto& post : posts) EXPECT_FALSE(Wait(post).error);
    for (auto& test : tests) EXPECT_EQ(Wait(test), "");

    // A server that accepts connections and then says nothing.
    server.AddFault({.route = "/", .delay = 3600});
    double start = Time::Reading();
    send();
    for (auto& post : posts) EXPECT_EQ(Wait(post).error, "timeout");
    for (auto& test : tests) EXPECT_EQ(Wait(test), "");  // a session isn't over just because nobody answers
    EXPECT_LT(Time::Reading() - start, 200) << "each waits for 20 s, but not for the others";
}

TEST_F(Transport, DevelopersCanDelaySuccessfulAnswers) {
    transport.DelayTime = 2;
    double start = Time::GameTime();
    Wait(transport.SendHttpGetRequest("/mvc/test"));
    EXPECT_NEAR(Time::GameTime() - start, 2, 0.1);
    Answer("/", 400, "E1");
    start = Time::GameTime();
    Wait(transport.SendHttpGetRequest("/mvc/test"));
    EXPECT_LT(Time::GameTime() - start, 1);
}

TEST_F(Transport, EachCallClassExistsOnceAndOpensNoConnection) {
    auto& pending = ApiManager::GetApi<CLPendingApi>();
    EXPECT_EQ(&pending, &ApiManager::GetApi<CLPendingApi>());
    EXPECT_EQ(&pending.db, &ApiManager::GetApi<CLStorageApi>().db);
    EXPECT_NE(&pending.db, &ApiManager::GetApi<CLPlayerApi>().db);
}
