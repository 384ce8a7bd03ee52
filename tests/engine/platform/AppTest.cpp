#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Shared.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Preferences.h"
#include "engine/platform/MainLoop.h"
#include "engine/platform/Reminders.h"
#include "engine/text/DateTime.h"

namespace {
struct Player : Component {
    std::string said;
    int updates = 0;
    float played = 0;

    void Awake() override {
        App::Paused().Add({this, &Player::OnPaused});
        App::Quitting().Add({this, &Player::OnQuitting});
    }
    void Update() override {
        ++updates;
        played += Time::Delta();
    }
    void OnDestroy() override { Preferences::SetInt("last", 7); }
    void OnPaused(bool paused) {
        said += paused ? "paused " : "back ";
        if (paused) Save("pause").Forget();
    }
    void OnQuitting() { Save("quit").Forget(); }
    Task<> Save(std::string when) {
        UnfinishedWork saving("the save");
        co_await Frames(3);
        said += "saved at " + when + " ";
    }
    Task<> Wait() {
        co_await Delay(0.5);
        said += "waited ";
    }
};

struct AppLife : testing::Test {
    Shared<MainLoop> loop = Make<MainLoop>(false);
    Ref<Player> player = Node::Create("player")->AddComponent<Player>();

    void Step(int count) {
        while (count-- > 0) loop->Step();
    }
};
}  // namespace

TEST_F(AppLife, APausedGameFinishesItsSaveAndThenStandsStill) {
    player->Wait().Forget();
    Step(10);
    float played = player->played;
    WindowNotices()(WindowNotice::Minimised);
    Step(2);
    EXPECT_FALSE(loop->IsStandingStill());
    Step(2);
    EXPECT_EQ(player->said, "paused saved at pause ");
    EXPECT_TRUE(loop->IsStandingStill());
    int updates = player->updates;
    Step(2);
    EXPECT_EQ(player->updates, updates);
    EXPECT_EQ(player->played, played);
    WindowNotices()(WindowNotice::Restored);
    Step(19);
    EXPECT_EQ(player->said, "paused saved at pause back ");
    Step(2);
    EXPECT_EQ(player->said, "paused saved at pause back waited ");
}

TEST_F(AppLife, AMinimisedGameRemindsThePlayer) {
    WindowNotices()(WindowNotice::Minimised);
    int64_t now = DateTime::UtcNow().ToUnixSeconds();
    Reminders::Add("Come back!", now);
    Reminders::Add("It is late", now + 1000);
    LogCapture log;
    Step(10);
    EXPECT_EQ(log.Text(), "Info: the device reminds: Come back!\n");
}

TEST_F(AppLife, QuittingWaitsForUnfinishedWork) {
    App::Quit(3);
    App::Quit(4);
    EXPECT_EQ(loop->Run(), 3);
    EXPECT_FALSE(player);
    EXPECT_EQ(Preferences::GetInt("last"), 7);
    LogCapture log;
    EXPECT_TRUE(Preferences::Save());
    EXPECT_EQ(log.Text(), "");
}

TEST_F(AppLife, QuittingDoesNotWaitForever) {
    LogCapture log;
    loop->patience = 0.05;
    auto held = std::make_optional<UnfinishedWork>("the upload");
    UnfinishedWork copy = *held;
    std::thread([&] { held.reset(); }).join();
    WindowNotices()(WindowNotice::CloseAsked);
    EXPECT_EQ(loop->Run(), 0);
    EXPECT_EQ(log.Text(), "Error: the game ends although this is not done: the upload\n");
}

TEST_F(AppLife, ComponentsOfTheLastFrameHaveStartedBeforeTheySave) {
    struct Made : Component {
        bool isStarted = false, isSaved = false;
        void Awake() override {
            App::Paused().Add({this, &Made::Save});
            App::Quitting().Add({this, &Made::SaveLast});
        }
        void Start() override { isStarted = true; }
        void Save(bool) { isSaved = isStarted; }
        void SaveLast() { Preferences::SetInt("saved", isStarted); }
    };
    Ref<Made> made = Node::Create("made")->AddComponent<Made>();
    WindowNotices()(WindowNotice::Minimised);
    EXPECT_TRUE(made->isSaved);
    made = Node::Create("made")->AddComponent<Made>();
    App::Quit();
    loop->Run();
    EXPECT_EQ(Preferences::GetInt("saved"), 1);
}

TEST_F(AppLife, FramesKeepToTheirRate) {
    auto paced = Make<MainLoop>(true);
    App::SetFrameRate(30);
    double start = Time::Reading();
    for (int i = 0; i < 7; ++i) paced->Step();
    EXPECT_GE(Time::Reading() - start, 6 / 30.0 - 0.01);
}
