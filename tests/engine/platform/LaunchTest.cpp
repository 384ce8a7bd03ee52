#include "engine/platform/Launch.h"

#include <gtest/gtest.h>
#include <malloc.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/input/Input.h"

namespace {
/// A game of one empty scene.
struct Launch : testing::Test {
    std::string folder = Places::Data(), before = Places::Package();
    LogCapture log;

    void SetUp() override {
        Places::SetPackage(folder);
        Files::Write(folder + "/Start.scene", "[]");
    }
    void TearDown() override {
        Places::SetPackage(before);
        Places::SetData(folder);
    }
    static int Run(std::vector<std::string> options, std::string_view scene = "Start") {
        std::vector<char*> words;
        options.insert(options.begin(), "hallowfen");
        for (std::string& option : options) words.push_back(option.data());
        return RunApp(int(words.size()), words.data(), scene);
    }
    int Play(const std::string& script) {
        Files::Write(folder + "/script.txt", script);
        return Run({"--headless", "--data", folder + "/player", "--script", folder + "/script.txt"});
    }
};
}  // namespace

TEST_F(Launch, AScriptRunsToItsEndAndReturnsItsResult) {
    EXPECT_EQ(Play("until scene Start 1\nwait 60\nquit 3\n"), 3);
    EXPECT_EQ(Play("wait 1"), 0);
    EXPECT_EQ(log.Text(), "");
    EXPECT_EQ(Play("wait 1\nexpect scene Other"), 1);
    EXPECT_TRUE(log.Has("line 2 of the script, \"expect scene Other\": scene is Start")) << log.Text();
    EXPECT_EQ(Play("sdk"), 1);
    EXPECT_TRUE(log.Has("line 1 of the script, \"sdk\": ")) << log.Text();
    EXPECT_EQ(LaunchOptions::Get().seed, 1u);
}

TEST_F(Launch, SignalsToTerminateAreObeyed) {
    for (int request : {SIGTERM, SIGHUP}) {              // the latter when the terminal is closed
        std::signal(request, SIG_DFL);                   // under nohup it would be ignored
        mainthread::Post([=] { std::raise(request); });  // arrives in the first frame
        EXPECT_EQ(Run({"--headless", "--data", folder + "/player"}), 0);
    }
}

TEST_F(Launch, PicturesThatAreGoneTakeNoMemory) {
    EXPECT_EQ(Play("wait 0.1"), 0);
    size_t before = mallinfo2().fordblks;  // bytes that are kept, but not in use
    for (int i = 0; i < 2; ++i)
        std::thread([] {
            Image(1, 1);  // with glibc 2.43, threads keep the memory of their first block
            Image(2000, 2000);
        }).join();
    EXPECT_LT(mallinfo2().fordblks, before + (1 << 20));
}

TEST_F(Launch, TheNextFrameUsesTheMemoryOfTheLast) {
    EXPECT_EQ(Play("wait 0.1"), 0);
    size_t taken = 0;
    {
        // What Mesa needs for a frame without a graphics card.
        std::vector<std::string> blocks(128, std::string(64 << 10, ' '));
        taken = mallinfo2().arena;
    }
    EXPECT_EQ(mallinfo2().arena, taken);
}

TEST_F(Launch, InvalidOptionsAreReported) {
    testing::internal::CaptureStderr();
    EXPECT_EQ(Run({"--headles"}), 2);
    EXPECT_EQ(Run({"--seed", "x"}), 2);
    EXPECT_EQ(Run({"--data"}), 2);
    std::string said = testing::internal::GetCapturedStderr();
    EXPECT_NE(said.find("hallowfen: there is no option --headles"), said.npos);
    EXPECT_NE(said.find("--seed needs a whole number"), said.npos);
    EXPECT_NE(said.find("--data needs a value"), said.npos);
    EXPECT_EQ(Run({"--headless", "--data", folder}, "Nowhere"), 1);
    EXPECT_TRUE(log.Has("the scene Nowhere is missing"));
    EXPECT_EQ(Run({"--headless", "--data", "/dev/null/x"}), 1);
    EXPECT_TRUE(log.Has("/dev/null/x"));
    EXPECT_EQ(Run({"--headless", "--data", folder, "--card", folder + "/"}), 1);
    EXPECT_TRUE(log.Has("--card needs another folder than --data"));
}

TEST(LaunchForAPlayer, EndsIfThereCanBeNoWindow) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto play = [] {
        std::string folder = testing::TempDir() + "hallowfen-unseen-" + std::to_string(getpid());
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("DISPLAY", ":nowhere", 1);
        SetLogToConsole(true);
        int code = Launch::Run({"--data", folder});
        Files::Delete(folder);
        _exit(code);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(1), "the game needs a display");
}

TEST(LaunchForAPlayer, OpensTheSoundDeviceAndReadsThePointer) {
    // In a separate process, as this one has already drawn something and keeps the resources for that.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto play = [] {
        std::string folder = testing::TempDir() + "hallowfen-player-" + std::to_string(getpid());
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("SDL_AUDIODRIVER", "nonsense", 1);
        SetLogToConsole(true);
        Places::SetPackage(folder);
        Files::MakeFolder(folder);
        Files::Write(folder + "/Start.scene", "[]");
        Files::Write(folder + "/script.txt",
                     "wait 0.1\nexpect tilt \"0.3 -0.3\"\n"
                     "tilt 0.2 0.1\nwait 0.1\nexpect tilt \"0.2 0.1\"\nquit");
        inject::Mouse({9999, 0}, false);
        int code = Launch::Run({"--data", folder, "--script", folder + "/script.txt"});
        Files::Delete(folder);
        _exit(code);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "no sound: ");
}
