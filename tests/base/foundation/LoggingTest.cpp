#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/MainThread.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/files/Places.h"
#include "engine/text/Format.h"
#include "foundation/logging/LoggerManager.h"
#include "foundation/logging/ZoLogger.h"
#include "tests/SmallServer.h"

#include <mutex>
#include <optional>
#include <thread>

namespace {
std::optional<std::string> player;

/// A log server that keeps what it gets, and can be set to fail.
struct LogServer : testing::Test {
    std::mutex lock;
    std::vector<std::string> batches;
    bool isBroken = false;
    SmallServer server{[this](const Request&, const std::string& body) {
        std::lock_guard guard(lock);
        batches.push_back(localserver::FormValue(body, "uid") + "|" + localserver::FormValue(body, "log"));
        return Response{.status = isBroken ? 500 : 200};
    }};
    const std::string url = server.Address() + "/main";

    void SetUp() override {
        Places::SetPackage("build/package");
        frameclock::SetFixedStep(0.1);
        player.reset();
        LoggerManager::SetPlayer([] {
            EXPECT_TRUE(mainthread::IsCurrent());
            return player;
        });
        LoggerManager::Init({std::vector<std::string>{url}});
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    }
    /// The index numbers of the lines, in the order in which they arrived.
    std::string Heard() {
        std::lock_guard guard(lock);
        std::string text;
        for (const std::string& batch : batches)
            for (size_t at = 0; (at = batch.find("Index:", at)) != batch.npos; ++at)
                text += batch.substr(at + 6, 1);
        return text;
    }
};
}  // namespace

TEST_F(LogServer, EntriesWaitUntilThePlayerIsKnown) {
    CategoryLogger logger = LoggerManager::GetLogger("Test");
    logger.Debug("one", LoggerManager::NetWorkEventID);
    logger.Debug("for nobody");
    logger.Debug("no address", LoggerManager::NetWorkGoalID);
    Run(3);
    EXPECT_EQ(Heard(), "");
    player = "u7";
    std::thread([&] { logger.Debug("two", LoggerManager::NetWorkEventID); }).join();
    Run(5);
    EXPECT_EQ(Heard(), "02");
    EXPECT_EQ(batches[0].substr(0, 3), "u7|");
}

TEST_F(LogServer, ReceivesATimestampForEachStepOfTheStart) {
    player = "me";
    LoggerManager::AppendUrl(LoggerManager::NetWorkActionID, url);
    AnalyticsUtils::Debug2ServerTimeStamp("camp {0}", 7);
    while (Heard().empty()) RunFrame();
    std::lock_guard guard(lock);
    EXPECT_NE(batches[0].find("camp 7_<"), std::string::npos) << batches[0];
}

TEST_F(LogServer, ANewAddressLosesNoEntry) {
    LoggerManager::GetLogger("Test").Debug("one", LoggerManager::NetWorkEventID);
    player = "u7";
    LoggerManager::GetLogger("Test").Debug("two", LoggerManager::NetWorkEventID);
    LoggerManager::AppendUrl(LoggerManager::NetWorkGoalID, url);
    Run(5);
    EXPECT_EQ(Heard(), "01");
}

TEST_F(LogServer, AFailedBatchIsSentAgainAfterAPause) {
    player = "";
    isBroken = true;
    CategoryLogger logger = LoggerManager::GetLogger("Test");
    logger.Debug("one", LoggerManager::NetWorkEventID);
    Run(100);
    EXPECT_LT(Heard().size(), 6u) << "within ten seconds";
    {
        std::lock_guard guard(lock);
        isBroken = false;
        batches.clear();
    }
    logger.Debug("two", LoggerManager::NetWorkEventID);
    Run(200);
    EXPECT_EQ(Heard(), "01");
}

TEST(CategoryLog, FilterRulesSwitchLevelsOnAndOff) {
    struct Keeper : ZoLogger::Plugin {
        void Write(const ZoLogger::Line& line) override { text = line.BuildMessage(); }
        std::string text;
    };
    auto keeper = Make<Keeper>();
    ZoLogger& log = ZoLogger::GetInstance();
    log.AddPlugin(keeper);
    EXPECT_THROW(log.AddPlugin(Make<Keeper>()), InvalidOperation);
    auto heard = [&](const char* category, LogWriter::Level level) {
        keeper->text.clear();
        ZoLogger::GetLogWriter(category).Log(level, "hello");
        return !keeper->text.empty();
    };
    using enum LogWriter::Level;
    EXPECT_TRUE(heard("Store", Info));
    EXPECT_TRUE(keeper->text.ends_with("[Info] [Store] hello")) << keeper->text;
    log.configuration = {.timestamp = false, .formatCategoryManually = true};
    ZoLogger::GetLogWriter("Store").Log(Custom, "hello", ZoLogger::COLOR__RED);
    EXPECT_EQ(keeper->text, "<color=#ff0000ff>[Zo] [Debug] hello</color>");
    EXPECT_FALSE(heard("Store", Verbose));
    log.SetFilterRule(" Store.debug|loud|info=false ");
    EXPECT_FALSE(heard("Store", Info));
    EXPECT_TRUE(heard("Shop", Info));
    log.SetFilterRule("Sto*.=0");
    EXPECT_FALSE(heard("Stove", Fatal)) << "the rules also apply to later categories";
    EXPECT_TRUE(heard("Sto", Fatal));
    log.SetFilterRule("*.verbose=1");
    EXPECT_TRUE(heard("Shop", Verbose));
    EXPECT_THROW(log.SetFilterRule("Shop.debug"), FormatError);
    EXPECT_THROW(log.SetFilterRule("Later.=true"), FormatError);
    EXPECT_TRUE(heard("Later", Info)) << "a rejected rule changes nothing";
    log.ClearPlugins();
    EXPECT_FALSE(heard("Later", Info));
}
