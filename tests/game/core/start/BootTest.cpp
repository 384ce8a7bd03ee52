#include <gtest/gtest.h>

#include <algorithm>

#include "account/AuthMgr.h"
#include "account/IUserService.h"
#include "assets/BundleDownloaderQueue.h"
#include "assets/IResolutionService.h"
#include "core/app/Context.h"
#include "core/app/ZoApp.h"
#include "core/app/ZoAppVersionTracker.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoException.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "core/start/InitializeServices.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/App.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "login/LoginMgr.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "rewards/RewardActions.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/PlayersNotes.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"
#include "server/client/SimpleHttpRequestMgr.h"
#include "services/GameBackendService.h"
#include "services/analytics/AnalyticsService.h"
#include "tests/PressPlay.h"
#include "tests/base/save/SaveTesting.h"
#include "ui/notices/NewVersion.h"
#include "ui/settings/Modal_Settings.h"

namespace {
struct Boot : testing::Test {
    void SetUp() override {
        Places::SetPackage("build/package");
        ServiceLocator::Instance().LoadProgress.Add({log.Get(), &Log::Hear});
    }
    void Run(int frames = 40) {
        for (int i = 0; i < frames; ++i) RunFrame();
    }
    struct Log : Object {
        void Hear(std::string text) { last = text; }
        std::string last;
    };
    Shared<Log> log = Make<Log>();
};
}  // namespace

TEST_F(Boot, TheDiskRestsWhileThePlayerOnlyLooksOn) {
    ASSERT_TRUE(PressPlay());
    Run(600);
    const std::string preferences = Files::Join(Places::Data(), "preferences.json");
    Files::Delete(preferences);
    Run(1200);
    EXPECT_FALSE(Files::Exists(preferences));
    Preferences::SetInt("a choice", 1);
    Run(100);
    EXPECT_TRUE(Files::Exists(preferences));
}

TEST_F(Boot, AllServicesStartOnePerFrame) {
    EXPECT_THROW(ZoApp::RunMode(), ZoException);
    ZoServices::Init().Forget();
    RunFrame();
    EXPECT_EQ(log->last, "2/14");
    EXPECT_THROW(ZoServices::GetTimerService(), ZoException);
    Run();
    EXPECT_TRUE(ZoServices::IsReady());
    EXPECT_EQ(log->last, "12/14");
    EXPECT_NO_THROW(ZoServices::GetTimerService());
    EXPECT_TRUE(ZoServices::GetUserService().IsFirstInstall());
    EXPECT_EQ(ZoServices::GetUserService().GetIDFA(), "");
    EXPECT_EQ(ZoServices::GetUserService().GetDeviceID(), "device id 001");
    EXPECT_TRUE(ZoServices::GetGameBackendService().IsAuthenticated());
    EXPECT_THROW(ZoServices::GetPingService(), ZoException) << "the game has no such service";
    EXPECT_EQ(Context::GetData("ctx/coreapp", "userid").AsText(), ZoServices::GetUserService().GetUserID());
    EXPECT_EQ(ZoApp::RunMode(), ZoMode::PRODUCTION);
}

TEST_F(Boot, TheLoginPanelAppearsAfterServicesAndBundles) {
    Localization::Initialize();
    Scenes::Load("Scene__Login");
    Run(2);
    Ref<Node> progress = FindNode("Progress"), panel = FindNode("HUD")->Find("LoginPanel(Clone)");
    std::string before = Localization::Get("Script/InitializeServices");
    ASSERT_TRUE(progress && panel);
    EXPECT_EQ(progress->GetComponent<UiLabel>()->Text(), before + "2/14");
    EXPECT_TRUE(before.ends_with(' ')) << "the count follows the text";
    EXPECT_FALSE(panel->IsActiveInTree());
    Run();
    EXPECT_FALSE(progress->IsActiveInTree());
    EXPECT_TRUE(panel->IsActiveInTree());
    EXPECT_EQ(panel->Layer(), panel->Parent()->Layer()) << "otherwise another camera draws it";

    InitializeServices::Instance()->OnSyncError("DB_LOST", "no disk");
    EXPECT_EQ(Game::S().GameState, GameStateID::Error);
    EXPECT_TRUE(FindNode("FatalFailure"));
}

TEST_F(Boot, AnalyticsAreToldThePlayersId) {
    struct Collector : AbstractAnalyticsAdapter {
        std::string GetImplementationId() const override { return "test"; }
        void Start() override { m_isReady = true; }
        void SetUserId(const std::string& id) override { player = id; }
        std::string player;
    };
    Scenes::Load("Scene__Login");
    Run();
    auto collector = Make<Collector>();
    std::vector<Shared<AbstractAnalyticsAdapter>> adapters{collector};
    ServiceLocator::Instance().ReplaceService(
        ServiceLocator::Of<IAnalyticsService>(Make<AnalyticsService>(adapters)));
    for (int i = 0; i < 300 && !AuthMgr::Instance().IsLogin(); ++i) RunFrame();
    FindNode("HUD")->GetComponentInChildren<LoginMgr>(true)->ClickPlayGame();
    for (int i = 0; i < 300 && collector->player.empty(); ++i) RunFrame();
    EXPECT_EQ(collector->player, "1000000001");
}

TEST_F(Boot, PendingReportsAreSentBeforeTheyAreDeleted) {
    struct Collector : AbstractAnalyticsAdapter {
        std::string GetImplementationId() const override { return "test"; }
        bool HasPendingEvents() const override { return isPending; }
        void DestroyAnalyticsData() override { isForgotten = true; }
        bool isPending = true, isForgotten = false;
    };
    ZoServices::Init().Forget();
    Run();
    StartStore();
    for (bool isEverSent : {true, false}) {
        auto collector = Make<Collector>();
        std::vector<Shared<AbstractAnalyticsAdapter>> adapters{collector};
        ServiceLocator::Instance().ReplaceService(
            ServiceLocator::Of<IAnalyticsService>(Make<AnalyticsService>(adapters)));
        Task<> deletion = ZoServices::OnDeleteDataFromDevice();
        Run(9 * 60);
        EXPECT_FALSE(collector->isForgotten);
        collector->isPending = !isEverSent;
        Run(isEverSent ? 3 : 2 * 60);
        EXPECT_TRUE(collector->isForgotten && deletion.IsDone()) << isEverSent;
    }
}

TEST_F(Boot, PlayersAreToldOnceAboutANewerVersion) {
    Files::MakeFolder(Files::Join(Places::Data(), "server"));
    Files::Write(Files::Join(Places::Data(), "server/settings.json"), R"({"LIVE_APP_VERSION": "999.1"})");
    Fen_Server::GetInstance();
    SimpleHttpRequestMgr::Instance().SetHost(RequestManager::Instance().Host);
    ZoServices::Init().Forget();
    Run();
    EXPECT_FALSE(NewVersion::TakeDue());
    ZoServices::GetDB().SetString("liveAppVersion", "soon");
    EXPECT_FALSE(NewVersion::TakeDue());
    Await(Game::UpdateRemoteApplicationSettings());
    EXPECT_TRUE(NewVersion::TakeDue());
    EXPECT_FALSE(NewVersion::TakeDue()) << "it is reported only once";
}

TEST_F(Boot, ASyncErrorDuringPlayEndsInTheErrorScene) {
    Scenes::Load("Scene__Login");
    Run();
    Node::Create("Game")->AddComponent<Game>();
    PopupManager::Show("ModalLanguageChooser");
    Run(2);
    ASSERT_TRUE(PopupManager::GetCurrentTransition());
    InitializeServices::Instance()->OnSyncError("LongTimeNotSave", "LongTimeNotSave");
    PopupManager::Show("ModalLanguageChooser");
    Run(2);
    EXPECT_FALSE(PopupManager::GetCurrentTransition()) << "it would cover the message";
    EXPECT_EQ(Scenes::Active(), "Scene__Error");
    EXPECT_EQ(Game::S().GameState, GameStateID::Error);
    EXPECT_TRUE(FindNode("FatalFailure"));
}

TEST_F(Boot, AnUnreadableCampIsReportedAndLeftAsItIs) {
    Scenes::Load("Scene__Login");
    Run();
    StartStore();
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"anna"}); };
    SaveData_PlayerData player;  // left the game in the camp
    player.m_wasSavedInLevel = true;
    player.m_savedInLevelID = "Level_Home";
    SQLiteHelper(DatabasePath(), false)
        .Write({{"Level_Home", [] { return R"({"0":5,)"; }},
                {"_playerData", [&] { return records::Export(player).WriteToJson(); }}});
    Game::S().InLoginMode = false;
    Scenes::Load("Scene__GameLoader");
    for (int i = 0; i < 1000 && !Game::InWorld(); ++i) RunFrame();
    Run(3);
    auto isTold = [](const Ref<PoolItem>& toast) {
        return toast->Says(Localization::Get("Script/Load_NoCamp"));
    };
    EXPECT_TRUE(
        std::ranges::any_of(ToastMgr::Instance()->GetComponentsInChildren<PoolItem>().Items(), isTold));
    Await(Game::SaveCurrentSceneAndPlayerData(true));
    EXPECT_EQ(RowsOf(DatabasePath())["Level_Home"], R"({"0":5,)");
    // Copies without the camp would replace those that have it, or data that is unreadable now.
    EXPECT_FALSE(Await(ZoSyncManager::Instance()->GetBinarySaveFile())->IsWhole());
    Run();
    EXPECT_FALSE(LocalBinaryDBMgr::ReadDataFromBin("anna"));
}

TEST_F(Boot, ANewVersionIsRecordedAndRunsItsMigrator) {
    struct Failing : ZoAppVersionTracker::Migrator {
        explicit Failing(std::string& steps) : steps(steps) {}
        void Backup() override { steps += "backup "; }
        void Migrate() override { throw InvalidOperation("no"); }
        void Rollback() override { steps += "back "; }
        std::string& steps;
    };
    std::string steps;
    ZoServices::Init().Forget();
    Run();
    ZoServices::GetDB().SetString("sttg/coreapp/versiontrackdata",
                                  "{\"VersionChangeHistory\":[{\"Index\":4,\"ToVersion\":\"0.9\"}],"
                                  "\"LastTrackedVersion\":\"0.9\",\"CurrentIndex\":4}");
    ZoAppVersionTracker::AddMigrator("0.9", ZoApp::AppVersion(), Make<Failing>(steps));
    ZoAppVersionTracker::Track();
    ZoAppVersionTracker::Track();
    auto data = ZoAppVersionTracker::TrackData();
    ASSERT_EQ(data.VersionChangeHistory.size(), 2u);
    EXPECT_EQ(data.VersionChangeHistory[1].Index, 5);
    EXPECT_EQ(data.VersionChangeHistory[1].FromVersion, "0.9");
    EXPECT_EQ(steps, "backup back ");
}

TEST_F(Boot, ADeviceSavesBatteryUntilItsPlayerChooses) {
    ZoServices::Init().Forget();
    Run();
    Modal_Battery::TakeSaved(true);  // chosen on another device, or the default of a new player
    EXPECT_EQ(App::FrameRate(), 30);
    Modal_Battery::TakeSaved(true);
    EXPECT_EQ(App::FrameRate(), 60);
}

TEST_F(Boot, DownloadsContinueWhereTheLastRunEnded) {
    ZoServices::Init().Forget();
    Run();
    auto& bundles = ServiceLocator::Instance().GetService<IBundleMgr>();
    BundleDownloaderQueue& queue = bundles.GetDownloaderQueue();
    struct Case {
        const char* saved;
        size_t listed;
    };
    for (Case each : {Case{"[{\"BundleName\":", 0},
                      {"[{\"BundleName\":\"gone\",\"State\":0}]", 0},
                      {"[{\"BundleName\":\"pack_low\",\"State\":2}]", 1}}) {
        ZoServices::GetDB().SetString("_downloadingStatus", each.saved);
        queue.LoadStatus();
        EXPECT_EQ(queue.GetDownloadingList().size(), each.listed) << each.saved;
    }
    EXPECT_EQ(bundles.QueryBundleLoadStatus("pack_low"), BundleLoadState::Failed);
    queue.StartDownload("pack_mid");
    Run(3);
    EXPECT_FALSE(bundles.IsBundleLoaded("pack_mid")) << "a failed download still occupies the only place";
    queue.StartDownload("pack_low");
    Run(8);
    EXPECT_TRUE(bundles.IsBundleLoaded("pack_mid"));
    EXPECT_EQ(ZoServices::GetDB().GetString("_downloadingStatus"), "[]");
}

TEST_F(Boot, AnUnavailableQualityFallsBackToTheMiddleOne) {
    ZoServices::Init().Forget();
    Run();
    auto& resolutions = ServiceLocator::Instance().GetService<IResolutionService>();
    resolutions.DeterminedResolution();
    EXPECT_EQ(resolutions.QueryCurrentResolution(), ResolutionEnum::Middle);
    resolutions.SetResolutionState(ResolutionEnum::High, ResolutionStatue::Unload);
    EXPECT_FALSE(resolutions.ChangeResolution(ResolutionEnum::High));
    EXPECT_EQ(resolutions.QueryCurrentResolution(), ResolutionEnum::High) << "it is being loaded";
    EXPECT_EQ(resolutions.GetResolutionEnumFromPackName("pack_low"), ResolutionEnum::Low);
    EXPECT_EQ(resolutions.GetResolutionEnumFromPackName("main_cfg"), ResolutionEnum::Unset);
}

TEST_F(Boot, AnInterruptedDeletionContinuesAtTheNextStart) {
    Places::SetCard(Places::Data() + "/card");
    const std::string onCard = Places::Card() + "/7/fc_db.db";
    Files::MakeFolder(Places::Card() + "/7");
    SQLiteHelper(onCard, true).Write({{"_userID", [] { return "anna"; }}, {"a", [] { return "{}"; }}});
    ZoServices::Init().Forget();
    Run();
    GameFlow::S().gameId = "7";
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"anna"}); };
    RewardActions::S().LogoutAccount = {log.Get(), [] { throw InvalidOperation("the game is killed"); }};
    EXPECT_THROW(Await(ZoServices::OnDeleteDataFromDevice()), InvalidOperation);
    EXPECT_TRUE(Files::Exists(onCard));
    ResetEngine();
    background::SetInOrder(true);
    frameclock::SetFixedStep(1 / 60.0);
    ZoServices::Init().Forget();
    Run();
    EXPECT_FALSE(Files::Exists(onCard));
    EXPECT_FALSE(Files::Exists(Places::Data() + "/deleting"));
    Places::SetCard("");
}

TEST_F(Boot, DeletingThePlayersDataLeavesNothing) {
    ZoServices::Init().Forget();
    Run();
    PlayersNotes::Add("gift");
    for (const char* player : {"bob", "anna"}) {
        PlayersNotes::ChangeTo(player);
        ZoServices::GetDB().SetString("gift", player);
    }
    PlayersNotes::ChangeTo("bob");  // the last player
    ZoServices::GetDB().SetInt("kept", 1);
    Shared<ZoSyncManagerSQLite> store = StartStore();
    SaveFile("_Settings", 4);
    ASSERT_TRUE(FlushSync());
    Files::Copy(DatabasePath(), DatabasePath() + ".ok");
    Files::Copy(DatabasePath(), DatabasePath() + ".damaged");
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"anna"}); };
    LocalBinaryDBMgr::GetInstance().CanSave("anna", {});
    ASSERT_TRUE(Await(LocalBinaryDBMgr::GetInstance().WriteSaveData("anna", {}, "blob")));
    RewardActions::S().LogoutAccount = {log.Get(), [this] { log->last = "signed out"; }};
    auto left = [] {
        auto rows = RowsOf(DatabasePath());
        rows.erase("__saveId");  // an emptied store is a save, too
        return rows;
    };
    Await(ZoServices::OnDeleteDataFromDevice());
    EXPECT_FALSE(ZoServices::GetDB().HasKey("kept"));
    EXPECT_FALSE(ZoServices::GetDB().HasKey("gift"));
    PlayersNotes::ChangeTo("bob");
    EXPECT_EQ(ZoServices::GetDB().GetString("gift"), "bob");
    PlayersNotes::ChangeTo("anna");
    EXPECT_FALSE(ZoServices::GetDB().HasKey("gift"));
    EXPECT_TRUE(store->GetFilenames().empty());
    EXPECT_TRUE(left().empty());
    EXPECT_FALSE(Files::Exists(DatabasePath() + ".ok") || Files::Exists(DatabasePath() + ".damaged"));

    EXPECT_FALSE(LocalBinaryDBMgr::GetInstance().ReadDataFromBin("anna"));
    EXPECT_EQ(log->last, "signed out");

    // The game continues for a while, and so does its autosave.
    SaveFile("_Settings", 5);
    FlushSync();
    Run(5);
    EXPECT_TRUE(left().empty());
}
