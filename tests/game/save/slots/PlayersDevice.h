#pragma once
#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/start/GameFlow.h"
#include "engine/files/Places.h"
#include "engine/platform/Launch.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiLabel.h"
#include "foundation/TimerService.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "save/slots/IProgressPanel.h"
#include "save/slots/SlotScreen.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/PersistencyService.h"
#include "tests/KilledProcess.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/game/ui/UiTesting.h"

/// One of a player's devices: its own data folder, the interface, and a session at the game's server. The
/// dragon power of the camp represents the whole save.
struct PlayersDevice {
    static void UseServer(const std::string& address) {
        const_cast<LaunchOptions&>(LaunchOptions::Get()).server = address;
    }
    /// Starts the game there, up to the login.
    static void Start(const std::string& folder, const std::string& player = "anna") {
        while (background::UnderWay()) RunFrame();
        ResetEngine();
        Files::MakeFolder(folder);
        Places::SetData(folder);
        Places::SetPackage("build/package");
        Localization::Initialize();
        Screen::Resize(1280, 720);
        FindTemplate("SceneInterface")->Create();
        ServiceLocator::Instance().BootService(
            ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        auto clock = Make<TimerService>();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(clock));
        clock->UpdateRemoteTime();
        Await(clock->UntilConnectServerTime());
        Fen_Server::GetInstance();
        SignIn(player);
    }
    static void SignIn(const std::string& player) {
        std::string credentials =
            R"({"plat":"local","token":"secret-of-)" + player + R"(","openid":")" + player + "\"}";
        EXPECT_EQ(Await(AuthMgr::Instance().GetGameAccount().LoginWithThirdPlat(credentials, "Halyard")), "");
    }
    /// The player continues into the game.
    static void OpenSaves() {
        std::string path = Files::Join(Places::Data(), AuthMgr::Instance().GetGameId() + "/fc_db.db");
        if (Files::Exists(path)) Await(DatabaseCheck::TryCheckAndFixDB(path));
        EXPECT_TRUE(Await(GameFlow::LoadDB(AuthMgr::Instance().GetGameId())));
        Await(ZoSyncManagerSQLite::CheckAndRepairDB());
        EXPECT_TRUE(Await(ZoSyncManager::Instance()->LoadGameState()));
        Game::S().InLoginMode = false;
    }

    static int Power() { return ZoSaveLoad::LoadHomeStats().m_dragonPower; }
    static bool Play(int power, SyncType type = SyncType::Synchronous, int healedLand = 20) {
        return ZoSaveLoad::Save(SaveData_HomeStats{.m_dragonPower = power, .m_healedLand = healedLand},
                                ZoSaveLoad::HOME_STATS, type);
    }
    static std::string Kept(const char* key) {
        return ServiceLocator::Instance().GetService<IPersistencyService>().GetString(key);
    }

    struct Panel : Object, IProgressPanel {
        void Report(float share) override { isReported |= share > 0; }
        void ProgressComplete() override { isDone = true; }
        bool isReported = false, isDone = false;
    };
    /// Whether it arrived.
    static bool SendToOtherDevice() {
        auto panel = Make<Panel>();
        std::string before = Kept("SaveData_TransformPath");
        ZoSaveLoad::UploadTransformSaveData(panel.Get());
        while (!panel->isDone) RunFrame();
        GameScreen::Run(3);
        return Kept("SaveData_TransformPath") != before;
    }
    /// The dragon power shown in the question; empty if there is no question.
    static std::string FetchFromOtherDevice() {
        auto panel = Make<Panel>();
        ZoSaveLoad::DownloadTransformSaveData(panel.Get());
        while (!panel->isDone) RunFrame();
        GameScreen::Run();
        return Asked();
    }
    static std::string Asked() {
        Ref<Node> view = GameScreen::View();
        Ref<Node> power = view ? view->Find("Power/Amount") : nullptr;
        return power ? power->GetComponent<UiLabel>()->Text() : "";
    }
    static void Answer(const char* button) {
        GameScreen::Press(button);
        GameScreen::Run(20);
    }
};

/// A device that is killed again and again: its folder contains notes of what it was promised.
struct KilledDevice : PlayersDevice {
    const std::string folder = KilledProcess::Folder(), root = Files::FolderOf(folder);
    std::mt19937 random{KilledProcess::Seed()};
    Promises here{folder + "/notes"};  // its save's progress

    /// The device knows the player.
    void StartSignedIn() {
        Files::Write(folder + "/accounts",
                     R"({"accounts":[{"id":"anna","secret":"secret-of-anna"}],"current":0})");
        Start(folder);
        AuthMgr::Instance().Init({});
        while (!AuthMgr::Instance().autoLoginComplete) RunFrame();
    }
    /// Call it once the saves are open.
    void CheckWhatWasPromised() {
        std::string found = ToText(Power());
        if (!Promises(folder + "/notes").Allow(found)) KilledProcess::Fail("the save is " + found);
        here.Becomes(found);
        here.Keep();
    }
};
