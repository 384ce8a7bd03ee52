#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/platform/CategoryLogger.h"
#include "engine/platform/CrashReports.h"

namespace {
struct Kept : LogSink {
    std::vector<LogEntry> entries;
    std::thread::id thread;
    void Write(const LogEntry& entry) override {
        entries.push_back(entry);
        thread = std::this_thread::get_id();
    }
};
struct Broken : LogSink {
    void Write(const LogEntry&) override { throw InvalidOperation("the disk is gone"); }
};
}  // namespace

TEST(Loggers, WriteToTheSinksThatTheirFactoryHad) {
    LogCapture log;
    auto first = Make<Kept>(), second = Make<Kept>();
    auto factory =
        Make<LoggerFactory>(std::vector<Shared<LogSink>>{Make<Broken>(), first}, EntryLevel::Debug);
    CategoryLogger logger = factory->GetLogger("Game");
    factory = Make<LoggerFactory>(std::vector<Shared<LogSink>>{second, Make<ConsoleSink>()});
    logger.Write(EntryLevel::Trace, "too fine");
    std::thread([&] { logger.Debug("hello", {9999, "FOR_NETWORK"}); }).join();
    ASSERT_EQ(first->entries.size(), 1u);
    EXPECT_NE(first->thread, std::this_thread::get_id());
    EXPECT_EQ(first->entries[0].event.number, 9999);
    EXPECT_EQ(first->entries[0].category + " " + first->entries[0].message, "Game hello");
    EXPECT_EQ(first->entries[0].time.GetKind(), DateTime::Kind::Utc);
    EXPECT_TRUE(log.Has("the disk is gone"));
    EXPECT_TRUE(second->entries.empty());
    factory->GetLogger("Level").Warning("late");
    EXPECT_TRUE(log.Has("Warning: [Level] late"));
    CategoryLogger().Error("nobody hears this");
}

TEST(CrashReports, IncludeWhatIsKnownAboutTheCrash) {
    LogCapture log;
    CrashReports::SetKey("InWorld", "false");
    CrashReports::SetKey("InWorld", "true");
    CrashReports::Exception(std::make_exception_ptr(RangeError("far out")), "while loading");
    EXPECT_EQ(log.Text(), "Error: crash report: while loading: RangeError: far out\n  InWorld: true\n");
    CrashReports::Custom("LongTimeNotSave", "no save", StackText());
    EXPECT_TRUE(log.Has("crash report: LongTimeNotSave: no save\n  at ")) << log.Text();
}
