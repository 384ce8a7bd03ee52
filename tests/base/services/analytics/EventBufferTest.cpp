#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "services/analytics/GA.h"
#include "tests/SmallServer.h"

namespace {
struct Events : testing::Test {
    GAConfig Config(BufferType type = BufferType::ASYNC) {
        return {.ApplicationId = "fen",
                .UserUniqueId = "me",
                .ApplicationVersion = "1",
                .sandboxEndpoint = "http://127.0.0.1:1",  // nobody listens there
                .productionEndpoint = server.Address() + "/events",
                .bufferType = type};
    }
    Shared<GAnalytics> Start(BufferType type = BufferType::ASYNC) { return Make<GAnalytics>(Config(type)); }
    void Wait(double seconds = 0.5) {
        for (int i = 0; i < seconds * 60; ++i) RunFrame();
    }
    std::string Heard() {
        std::lock_guard guard(lock);
        return std::exchange(heard, "");
    }
    static std::string FileOf(const char* name) { return Files::Join(Places::Data(), name); }

    std::mutex lock;
    std::string heard, answer = "ok";
    SmallServer server{[this](const Request&, const std::string& body) {
        std::lock_guard guard(lock);
        Json event = Json::Parse(body);
        const std::string& name = event["d"]["ev"].AsText();
        heard += (name.empty() ? event["e"].AsText() : name) + event["p"]["o"].AsText() + " ";
        return Response{.body = answer};
    }};
};
}  // namespace

TEST_F(Events, AreKeptInOrderUntilTheCollectorAcceptsThem) {
    for (BufferType type : {BufferType::SYNC, BufferType::ASYNC}) {
        Shared<GAnalytics> game = Start(type);
        Wait();
        Heard();
        answer = "busy";  // with status 200
        game->TrackEvent("a", {{"secret", "swordfish"}});
        Wait();
        game->TrackEvent("b", {});
        Wait();
        EXPECT_EQ(Heard(), "a1 a0 ");
        std::string file = Files::Read(FileOf("quill_analytics_buffer"));
        EXPECT_EQ(std::ranges::count(file, '\n'), 2);
        EXPECT_EQ(file.find("swordfish"), std::string::npos);
        answer = "ok";
        game = nullptr;
        game = Start(type);
        Wait();
        EXPECT_EQ(Heard(), "a0 b0 l1 ");
        EXPECT_FALSE(game->HasPendingEvents());
    }
}

TEST_F(Events, AreLimitedInNumberWithoutACollector) {
    answer = "nobody is here";
    Shared<GAnalytics> game = Start();
    for (int i = 0; i < 2000; ++i) game->TrackEvent(std::to_string(i), {});
    Wait();
    std::string file = Files::Read(FileOf("quill_analytics_buffer"));
    EXPECT_EQ(std::ranges::count(file, '\n'), EventBuffer::k_most);
    Heard();
    answer = "ok";
    game->TrackEvent("last", {});
    Wait(0.1);
    EXPECT_TRUE(Heard().starts_with("i0 15021 15031 "))
        << "the oldest events are dropped, except the one being sent";
}

TEST_F(Events, BelongToSessions) {
    Shared<GAnalytics> game = Start();
    Wait();
    EXPECT_EQ(Heard(), "i1 l1 ");
    auto comeBackAfter = [&](double seconds) {
        App::Paused().CallEach("test", true);
        frameclock::SetUtcStart(Time::UtcTicks() + int64_t(seconds * 1e7));
        App::Paused().CallEach("test", false);
        Wait();
        return Heard();
    };
    EXPECT_EQ(comeBackAfter(200), "");
    EXPECT_EQ(comeBackAfter(400), "l1 ");
    game->DestroyAnalyticsData();
    game->TrackEvent("late", {});
    EXPECT_EQ(comeBackAfter(400), "");
    for (const char* name : {"quill_analytics_buffer", "quill_analytics_store",
                             "quill_analytics_store.signature", "quill_analytics_key"})
        EXPECT_FALSE(Files::Exists(FileOf(name))) << name;
}

TEST_F(Events, AreRefusedBeforeCollectionHasStarted) {
    LogCapture log;
    const char* early = "SDK has not been initialized. Initialize it first with QuillAnalytics.Init().";
    GA::TrackEvent("early", {});
    EXPECT_TRUE(log.Has(early));
    EXPECT_TRUE(GA::CreateServerRevenueEvent(5, {}).IsNone());
    GA::Init({.ApplicationId = "fen"});
    EXPECT_TRUE(log.Has("Config does not provide a unique user identifier."));
    EXPECT_TRUE(log.Has("Invalid configuration provided."));

    GAConfig config = Config();
    config.Env = GAEnvironment::Sandbox;
    EXPECT_EQ(config.AttributionEndPoint(), "http://127.0.0.1:1/id-mapping");
    config.Env = GAEnvironment::Production;
    config.Mode = GAMode::DEBUG;
    config.SetSDKOffline();
    config.AddToPayload("build", [] { return std::string("7"); });
    GA::Init(config);
    EXPECT_FALSE(log.Has("Already initialized, no action taken."));
    GA::Init(config);
    EXPECT_TRUE(log.Has("Already initialized, no action taken."));
    Wait();
    GA::TrackRevenue(5, {});
    Wait();
    EXPECT_EQ(Heard(), "i0 l0 r1 ") << "it was offline at first";
    EXPECT_EQ(GA::CreateServerRevenueEvent(5, {})["p"].Text().substr(0, 20), R"({"build":"7","o":"1")");
    for (const char* line : {"Initializing Quill Analytics in DEBUG mode.", "Tracking install.",
                             "Tracking login.", "Tracking Revenue.", "Creating Server Revenue Event."})
        EXPECT_TRUE(log.Has(line)) << line;

    EXPECT_FALSE(GA::TrackAttribution("ad7").Result());
    EXPECT_TRUE(log.Has("You need to provide IDFA either via parameter or in Config for Attribution."));
}
