#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include "core/app/GlobalDefine.h"
#include "core/game/RemoteGameSettings.h"
#include "core/start/AppLoader.h"
#include "core/start/ComponentLoadingDebug.h"
#include "data/FileUtils.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/DeveloperSwitches.h"
#include "engine/platform/NativeDialog.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "localserver/LocalServer.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"

namespace {
struct Loader : testing::Test {
    void SetUp() override { Places::SetPackage("build/package"); }
    /// Returns the scene at the end.
    std::string Run(int frames = 60) {
        Scenes::Load("Scene__AppLoader");
        RunFrame();
        return GoOn(frames);
    }
    std::string GoOn(int frames = 60) {
        for (int i = 0; i < frames && Scenes::Active() != "Scene__Login"; ++i) RunFrame();
        return Scenes::Active();
    }
    void Answer(const char* route, int status, const char* body) {
        GameServer::Inside()->AddFault({.route = route, .status = status, .body = body});
    }
};
}  // namespace

TEST_F(Loader, LeadsToTheLoginWithServerAndTablesReady) {
    Answer("/obj/load_json", 200, R"({"AUTO_SAVE_INTERVAL":90,"USE_OLD_SERVER_CMD":false})");
    EXPECT_EQ(Run(), "Scene__Login");
    EXPECT_EQ(RequestManager::Instance().Host, GameServer::Address());
    EXPECT_EQ(RequestManager::Instance().Version, std::to_string(GlobalDefine::Get().hardVersionCode));
    EXPECT_FALSE(FileUtils::Instance()->GetFilePath("lb/levels.bytes").empty());
    GameServer::Inside()->EndFaults();
    auto settings = RemoteGameSettings::GetRemoteSettings();
    ASSERT_TRUE(settings.IsDone()) << "they were downloaded before";
    EXPECT_EQ(settings.Result()->AUTO_SAVE_INTERVAL, 90);
}

TEST_F(Loader, DevicesCanPauseTheGameAndSkipTheLogin) {
    ASSERT_EQ(Run(), "Scene__Login");
    AppLoader::OnHide(false);
    EXPECT_EQ(Time::Scale(), 0);
    AppLoader::OnHide(true);
    EXPECT_EQ(Time::Scale(), 1);
    AppLoader::EnterGameLoader();
    for (int i = 0; i < 100 && Scenes::Active() == "Scene__Login"; ++i) RunFrame();
    EXPECT_EQ(Scenes::Active(), "Scene__GameLoader");
}

TEST_F(Loader, OnlyADevelopersDeviceOpensThePanel) {
    auto isOpenAfterTaps = [&] {
        Run();
        for (int i = 0; i < 6; ++i) {
            inject::Touch(1, {10, float(Screen::Height()) - 10},
                          i % 2 ? TouchPhase::Ended : TouchPhase::Began);
            RunFrame();
        }
        return DeveloperPanel::IsShown();
    };
    EXPECT_FALSE(isOpenAfterTaps());
    DeveloperSwitches::Set("isDebug", true);
    EXPECT_TRUE(isOpenAfterTaps());
}

TEST_F(Loader, AStartThatHangsIsReported) {
    struct Case {
        void (*enter)();
        int patience;  // seconds
        const char* report;
    };
    for (const Case& each : {Case{&ComponentLoadingDebug::EnterAppLoader, 6, "AppLoaderTimeout"},
                             {&ComponentLoadingDebug::EnterGameLoader, 13, "GameLoaderTimeout"}})
        for (bool hangs : {true, false}) {
            Scenes::Load("Scene__Error");
            RunFrame();
            LogCapture log;
            each.enter();
            for (int i = 0; i < (each.patience - 1) * 60; ++i) RunFrame();
            EXPECT_FALSE(log.Has("still shows"));
            if (!hangs) Scenes::Load("Scene__AppLoader");
            for (int i = 0; i < 2 * 60; ++i) RunFrame();
            EXPECT_EQ(log.Has(std::string(each.report) + ": Scene__Error still shows after " +
                              std::to_string(each.patience) + " s"),
                      hangs);
        }
}

TEST_F(Loader, ReportsMissingFilesAndQuits) {
    Places::SetPackage(Places::Data());
    Node::Create("Loader")->AddComponent<AppLoader>();
    RunFrame();
    ASSERT_TRUE(NativeDialog::Shown().starts_with("Hallowfen: Some of the game's files are missing"));
    NativeDialog::Answer(true);
    RunFrame();
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Loader, NeverRunsBesideAnotherGameOfTheSamePlayer) {
    int other = open(Files::Join(Places::Data(), "running").c_str(), O_RDWR | O_CREAT, 0600);
    ASSERT_EQ(flock(other, LOCK_EX | LOCK_NB), 0);
    Files::Write(Files::Join(Places::Data(), "preferences.json"), R"({"LanguageCode":"de"})");
    Localization::Initialize();
    EXPECT_EQ(Run(400), "Scene__AppLoader");
    EXPECT_EQ(NativeDialog::Shown(), "Hallowfen: Das Spiel läuft schon.");
    NativeDialog::Answer(true);
    RunFrame();
    EXPECT_TRUE(App::IsQuitting());

    ResetEngine();
    Places::SetPackage("build/package");
    EXPECT_EQ(Run(20), "Scene__AppLoader");
    ASSERT_EQ(Preferences::GetInt("volume"), 0);
    Files::Write(Files::Join(Places::Data(), "preferences.json"), R"({"volume":3,"LanguageCode":"fr"})");
    close(other);  // it was just ending
    EXPECT_EQ(GoOn(), "Scene__Login");
    EXPECT_EQ(Preferences::GetInt("volume"), 3) << "the last changes of the other process would be lost";
    EXPECT_EQ(Localization::LanguageCode(), "fr");
}

TEST_F(Loader, ReportsThatNothingCanBeSavedAndQuits) {
    for (const char* file : {"running", "preferences.json"}) {
        ResetEngine();
        Places::SetPackage("build/package");
        std::string inTheWay = Files::Join(Places::Data(), file);
        Files::Delete(inTheWay);
        Files::MakeFolder(inTheWay);
        Run(5);
        EXPECT_TRUE(NativeDialog::Shown().starts_with("Hallowfen: Your progress can't be saved:\ncan't "))
            << NativeDialog::Shown();
        NativeDialog::Answer(true);
        RunFrame();
        EXPECT_TRUE(App::IsQuitting());
        Files::Delete(inTheWay);
    }
}

TEST_F(Loader, ContinuesWithoutAServer) {
    GameServer::Inside()->AddFault({.route = "/", .drop = true});
    EXPECT_EQ(Run(), "Scene__Login");

    ResetEngine();
    Places::SetPackage("build/package");
    Files::Delete(Files::Join(Places::Data(), "server"));
    Files::Write(Files::Join(Places::Data(), "server"), "in the way");
    EXPECT_EQ(Run(), "Scene__Login");  // shows the message
}

TEST_F(Loader, StopsOnlyABuildThatTheServerRefuses) {
    Localization::Initialize();
    Answer("/event/product/checkVersion.php", 500, "false");
    EXPECT_EQ(Run(), "Scene__Login");
    Answer("/event/product/checkVersion.php", 200, "false");
    EXPECT_EQ(Run(), "Scene__AppLoader");
    ASSERT_EQ(NativeDialog::Shown(), "Please note: The game needs an update to continue.");
    NativeDialog::Answer(false);
    RunFrame();
    EXPECT_TRUE(App::IsQuitting());
}
