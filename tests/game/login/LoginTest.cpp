#include <sys/stat.h>

#include <chrono>
#include <locale>
#include <random>
#include <thread>

#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "core/start/SceneSheet.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/templates/SceneLoader.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "localserver/LocalServer.h"
#include "login/LoginMgr.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SaveDataConvert.h"
#include "save/store/SyncDataFromDB.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "tests/base/save/SaveTesting.h"

namespace {
constexpr const char* k_me = "1000000001";

struct Login : testing::Test {
    Login() { Begin(); }
    static void Begin() {
        frameclock::SetFixedStep(1 / 60.0);
        Places::SetPackage("build/package");
        Localization::Initialize();
        Fen_Server::GetInstance();
        Scenes::Load("Scene__Login");
        Until([] { return Panel() && AuthMgr::Instance().autoLoginComplete; });
    }
    static Ref<LoginMgr> Panel() { return FindComponent<LoginMgr>(); }
    static bool IsEntering() { return !Panel() || Scenes::Active() == "Scene__GameLoader"; }
    template <class F>
    static void Until(F condition) {
        for (int i = 0; i < 1500 && !condition(); ++i) RunFrame();
        EXPECT_TRUE(condition());
    }
    static void Run(int frames) {
        while (frames-- > 0) RunFrame();
    }
    static std::string In(const std::string& folder, const std::string& file = "") {
        std::string path = Files::Join(Places::Data(), folder);
        return file.empty() ? path : Files::Join(path, file);
    }
    static std::string Database(const std::string& folder) { return In(folder, "fc_db.db"); }
    /// A save with this dragon power, and its summary.
    static std::string Blob(int power) {
        return SaveDataConvert::ConvertZoKeyValuePairs2Bytes(
                   {{ZoSaveLoad::HOME_STATS, TreeOf(power).WriteToJson()}})
            .bytes;
    }
    static int PowerIn(const std::string& path) {
        SyncDataFromDB save(path);
        save.GetData();
        return save.Summary().DragonPower;
    }
    /// Answers the open popup, which must have this text.
    static void Answer(const std::string& term, std::optional<bool> answer) {
        auto isOpen = [&] {
            auto shown = PopupManager::GetCurrentDefinition();
            auto question = shown ? shown.As<ModalGeneric1ButtonDefinition>() : nullptr;
            return question && question->BodyText.starts_with(Localization::Get(term).substr(0, 30));
        };
        Until(isOpen);
        auto question = PopupManager::GetCurrentDefinition();
        if (answer) *answer ? question->Confirm() : question->Cancel();
        PopupManager::HideCurrent();
        Run(2);
    }
};
}  // namespace

TEST_F(Login, TheFirstToSignInContinuesTheCampPlayedHere) {
    ASSERT_TRUE(Await(SaveSyncDataToDBFile::Save(Database(LoginMgr::k_onlyPlayer), Blob(4))));
    Files::MakeFolder(In("BinarySaveData", LoginMgr::k_onlyPlayer));
    Files::Write(In("BinarySaveData/local", "saveData.bin"), "backup");
    Panel()->ClickPlayGame();
    Until(IsEntering);
    EXPECT_EQ(PowerIn(Database(k_me)), 4);
    EXPECT_EQ(LocalBinaryDBMgr::ReadDataFromBin(AuthMgr::Instance().GetSaveOwner().BackupName()), "backup");
    EXPECT_FALSE(Files::Exists(In(LoginMgr::k_onlyPlayer)));
}

TEST_F(Login, NothingCanBeTouchedWhileItIsBusy) {
    Screen::Resize(540, 960);  // the buttons at the edges are far from the middle
    Panel()->GetNode()->Find("Busy")->SetActive(true);
    Run(60);  // until the scene is uncovered
    for (Vector2 corner : {Vector2{1, 1}, Vector2{539, 959}})
        EXPECT_EQ(UiEvents::NodeAt(corner)->Name(), "Busy");
    Screen::Resize(1280, 720);
}

TEST_F(Login, LeftoversOfInterruptedWritesAreCleanedUp) {
    std::string needed = In(k_me, "needed.tmp");
    struct Case {
        const char* name;
        bool isCopyNewer;
        int power;  // the power afterwards
    };
    for (Case each :
         {Case{"the copy is newer", true, 2}, {"the copy is older", false, 1}, {"damaged", false, 2}}) {
        ResetEngine();
        Files::Delete(In(k_me));
        std::string first = Database(k_me), second = first + ".sync";
        if (!each.isCopyNewer) std::swap(first, second);
        for (const std::string& path : {first, second}) {
            ASSERT_TRUE(Await(SaveSyncDataToDBFile::Save(path, Blob(path.ends_with(".sync") ? 2 : 1))));
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        if (each.name == std::string("damaged")) Files::Write(Database(k_me), "damaged");
        Files::Write(In(k_me, "old.tmp"), "half");
        Files::Write(needed, "whole");
        Preferences::SetText("SQLITE_V2_TMP", needed);
        Begin();
        Panel()->ClickPlayGame();
        Until(IsEntering);
        EXPECT_EQ(PowerIn(Database(k_me)), each.power) << each.name;
        EXPECT_FALSE(Files::Exists(In(k_me, "old.tmp")) || Files::Exists(Database(k_me) + ".sync"));
        EXPECT_TRUE(Files::Exists(needed));
    }
}

TEST_F(Login, NobodyEntersWithAnUnsupportedNumberFormat) {
    struct Comma : std::numpunct<char> {
        char do_decimal_point() const override { return ','; }
    };
    std::locale before = std::locale::global(std::locale(std::locale(), new Comma));
    LogCapture log;
    Panel()->ClickPlayGame();
    Run(60);
    std::locale::global(before);
    EXPECT_TRUE(log.Has("CultureError"));
    EXPECT_FALSE(IsEntering());
    Panel()->ClickPlayGame();
    Until(IsEntering);
}

TEST_F(Login, TheLogoFollowsTheLanguage) {
    for (auto [code, picture] :
         {std::pair("en", "title/logo"), {"de", "title/logo"}, {"zh-CN", "title/logo_zh"}}) {
        Localization::SetLanguageCode(code);
        Ref<Node> panel = FindTemplate("LoginPanel")->Create(nullptr);
        EXPECT_EQ(panel->Find("Logo")->GetComponent<UiSprite>()->GetSprite(), FindSprite(picture)) << code;
        Destroy(panel);
    }
}

TEST_F(Login, TheAgreementWaitsForTheAutomaticSignIn) {
    ZoServices::GetDB().SetBool(AuthMgr::k_isFirstLogin, false);
    NativeSdk::Switch("channel", "huawei");
    Scenes::Load("Scene__Login");
    RunFrame();
    auto isShown = [] { return Panel()->GetNode()->Find("Controls/Agree")->IsActiveInTree(); };
    Until([] { return Panel() && !AuthMgr::Instance().autoLoginComplete; });
    for (; !AuthMgr::Instance().autoLoginComplete; RunFrame()) ASSERT_FALSE(isShown());
    AuthMgr::Instance().Logout();
    Until(isShown);
}

TEST_F(Login, OneShopRequiresAgreementToEachVersion) {
    auto start = [](const std::string& agreedTo) {
        ZoServices::GetDB().SetString("YSXY_Clicked", agreedTo, true);
        ResetEngine();
        NativeSdk::Switch("channel", "mi");
        Begin();
        Until([] { return !Panel()->GetNode()->Find("Busy")->IsActiveInTree(); });
        return Panel()->GetNode()->Find("Controls/Agree/Line/Box")->GetComponent<UiToggle>();
    };
    for (const char* before : {"", "0.0.1"}) {
        Ref<UiToggle> box = start(before);
        EXPECT_FALSE(AuthMgr::Instance().IsLogin() || box->IsChosen()) << before;
        EXPECT_TRUE(box->GetNode()->IsActiveInTree());
        box->OnUiClick();
        Panel()->ShowLogin();
        Until([] { return AuthMgr::Instance().IsLogin(); });
        EXPECT_EQ(ZoServices::GetDB().GetString(AuthMgr::k_agreement), Build::Version());
    }
    start(Build::Version());
    EXPECT_TRUE(AuthMgr::Instance().IsLogin());
}

TEST_F(Login, HiddenControlsWorkToo) {
    Ref<Node> panel = Panel()->GetNode();
    EXPECT_FALSE(panel->Find("SignInPage")->IsActiveInTree());
    AuthMgr::Instance().Logout();
    Run(3);
    panel->Find("SignInPage")->SetActive(true);
    Run(30);
    panel->Find("SignInPage/Ways/Apple")->GetComponent<UiButton>()->PressedDown();
    Until([] {
        if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
        return AuthMgr::Instance().IsLogin();
    });
    panel->Find("Controls/Reading/Memory")->SetActive(true);
    RunFrame();
    panel->Find("Controls/Reading/Memory")->GetComponent<UiButton>()->Click();
    Until([] { return bool(PopupManager::GetCurrentTransition()); });
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalDialogRamOptimizationInfo");
}

TEST_F(Login, ThePanelIsCoveredWhileTheNewsIsOpen) {
    Ref<Node> panel = Panel()->GetNode();
    GameServer::Inside()->AddFault({.route = "/mvc/notice/show", .status = 500});
    auto toasts = [] { return ToastMgr::Instance()->GetComponentsInChildren<PoolItem>(); };
    panel->Find("Controls/Ways/News")->GetComponent<UiButton>()->Click();
    EXPECT_TRUE(panel->Find("Busy")->IsActiveSelf());
    Until([&] { return toasts().Count() == 1; });
    EXPECT_TRUE(toasts()[0]->Says("Error:HTTP/1.1 500 Internal Server Error"));
    EXPECT_TRUE(PopupManager::GetCurrentTransition()->GetNode()->Find("Open")->IsActiveSelf())
        << "it can be opened in a browser";
    PopupManager::HideCurrent();
    Run(2);
    EXPECT_FALSE(panel->Find("Busy")->IsActiveSelf());
}

/// An empty camp would soon be sent to the server, over the only good copy.
TEST_F(Login, ThePlayerIsAskedAboutASaveThatCantBeDownloaded) {
    ASSERT_TRUE(
        Await(Fen_Server::GetInstance().UploadSavedata(Blob(7), {0, 0, 0, 0, 0, 0}, {0, 0, 0, 0, 0, 0})));
    Await(AuthMgr::Instance().LoginAtServer());
    LocalServer& server = *GameServer::Inside();
    server.AddFault({.route = "/obj/download", .status = 500, .body = "E2"});
    Panel()->ClickPlayGame();
    Answer("Script/Login_Download_Failed", {});
    Run(30);
    EXPECT_FALSE(IsEntering()) << "this only closed the question";
    EXPECT_TRUE(Game::S().InLoginMode);

    server.AddFault({.route = "/obj/download", .status = 200, .body = "no save"});
    Panel()->ClickPlayGame();
    Answer("Script/Login_Download_Failed", true);
    server.EndFaults();
    Answer("Script/Login_Download_Failed", true);
    Until(IsEntering);
    EXPECT_EQ(PowerIn(Database(k_me)), 7);
}

TEST_F(Login, NobodyIsAskedBeforeThePanelHasStarted) {
    using Answer = ILoginController::Answer;
    auto gate = Make<DefaultLoginController>();
    EXPECT_EQ(Await(gate->CanEnterGame()), Answer::Enter);
    AuthMgr::Instance().Logout();
    Until([] { return !AuthMgr::Instance().IsLogin(); });
    Task<Answer> answer = gate->CanEnterGame();
    ASSERT_TRUE(answer.IsDone());
    EXPECT_EQ(answer.Result(), Answer::Stay);
}

/// As if the game was killed while creating the file.
TEST_F(Login, AnEmptyStoreDoesNotHideTheServersSave) {
    ASSERT_TRUE(
        Await(Fen_Server::GetInstance().UploadSavedata(Blob(7), {0, 0, 0, 0, 0, 0}, {0, 0, 0, 0, 0, 0})));
    Await(AuthMgr::Instance().LoginAtServer());
    Files::MakeFolder(In(k_me));
    SQLiteHelper(Database(k_me), true).Close();
    Panel()->ClickPlayGame();
    Until(IsEntering);
    EXPECT_EQ(PowerIn(Database(k_me)), 7);
}

/// It numbers its players again from the start.
TEST_F(Login, CampsStayWithTheirOwnersWhenTheServerHasLostItsFile) {
    constexpr const char* k_other = "1000000002";
    auto beginAs = [](int player) {
        ResetEngine();
        std::string accounts =
            R"({"accounts":[{"id":"anna","secret":"a"},{"id":"ben","secret":"b"}],"current":)";
        Files::Write(In("accounts"), accounts + std::to_string(player) + "}");
        Begin();
    };
    beginAs(0);
    ASSERT_TRUE(Await(SaveSyncDataToDBFile::Save(Database(k_me), Blob(4))));
    Places::SetCard(In("card"));  // nobody is asked about another player's copy, or about a camp left behind
    Files::MakeFolder(In("card", k_me));
    Files::Copy(Database(k_me), In("card", k_me) + "/fc_db.db");
    ResetEngine();
    Files::Delete(In("server"));

    beginAs(1);
    ASSERT_EQ(AuthMgr::Instance().GetGameId(), k_me);
    Panel()->ClickPlayGame();
    Answer("Script/Login_DB_Check", false);
    Answer("Script/Login_DB_Check_2", true);
    Until(IsEntering);
    EXPECT_EQ(PowerIn(Database(k_me)), 0);

    for (bool wantsCopy : {false, true}) {
        beginAs(0);
        ASSERT_EQ(AuthMgr::Instance().GetGameId(), k_other);
        Run(60);  // until the scene is uncovered
        // A slow double click on Play doesn't answer the question.
        for (TouchPhase phase :
             {TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began, TouchPhase::Ended}) {
            inject::Touch(1, {580, 235}, phase);
            Run(15);
        }
        Answer("Script/Login_OtherServer", wantsCopy);
        Until(IsEntering);
        EXPECT_EQ(PowerIn(Database(k_other)), wantsCopy ? 4 : 0);
    }
    EXPECT_EQ(PowerIn(In("card", k_me) + "-2/fc_db.db"), 4);
    Places::SetCard("");
}

TEST_F(Login, ADamagedSaveDoesNotReplaceTheSoundOneOnTheCard) {
    for (const char* damaged : {"a file", "the database"}) {
        SCOPED_TRACE(damaged);
        ResetEngine();
        Places::SetCard(In("card"));
        std::string copy = In("card", k_me) + "/fc_db.db";
        for (const std::string& path : {Database(k_me), copy}) {
            Files::Delete(Files::FolderOf(path));
            ASSERT_TRUE(Await(SaveSyncDataToDBFile::Save(path, Blob(4))));
            SQLiteHelper(path, false).Write({{SaveId::k_row, [] { return "the same"; }}});
        }
        if (damaged == std::string("a file"))
            SQLiteHelper(Database(k_me), false).Write({{"Level_Home", [] { return "{"; }}});
        else
            Files::Write(Database(k_me), std::string(5000, 'x'));
        Begin();
        Panel()->ClickPlayGame();
        for (const char* question : {"CardSaveChoice", "ModalDialogGeneric2ButtonMute"}) {
            auto shown = [] { return PopupManager::GetCurrentDefinition(); };
            Until([&] { return shown() && shown()->PrefabName == question; });
            shown()->Confirm();  // keep the device's
            PopupManager::HideCurrent();
        }
        Until([] { return !NativeDialog::Shown().empty(); });
        NativeDialog::Answer(true);
        Until(IsEntering);
        EXPECT_EQ(PowerIn(copy), 4);
        EXPECT_EQ(DatabaseCheck::CheckDB(copy), "");
    }
    Places::SetCard("");
}

TEST_F(Login, LostAccountsAreRestoredOrThePlayerIsToldWhatToDo) {
    Panel()->ClickPlayGame();
    Until(IsEntering);
    struct stat copy {};
    ASSERT_EQ(stat(In(k_me, "accounts").c_str(), &copy), 0);
    EXPECT_EQ(copy.st_mode & 0777, 0600u) << "it contains the account's secret";
    for (const char* damage : {"", "{", "gone"}) {
        ResetEngine();
        Files::Write(In("accounts"), damage);
        if (std::string(damage) == "gone") Files::Delete(In("accounts"));
        Begin();
        EXPECT_EQ(AuthMgr::Instance().GetGameId(), k_me) << damage;
    }

    ResetEngine();
    Files::Delete(In("accounts"));
    Files::Delete(In(k_me, "accounts"));
    Begin();
    Answer("Script/Login_Refused", true);
    EXPECT_FALSE(AuthMgr::Instance().IsLogin());
    // The player can't go on under the old account.
    Panel()->ShowLogin();
    for (bool answer : {false, true}) {
        Until([] { return !NativeDialog::Shown().empty(); });
        NativeDialog::Answer(answer);
        Run(2);
    }
    Until([] { return AuthMgr::Instance().IsLogin(); });
    EXPECT_EQ(AuthMgr::Instance().GetGameId(), "1000000002");
}

TEST_F(Login, NobodyEntersWithoutAServer) {
    ResetEngine();
    Files::Delete(In("server"));
    Files::Write(In("server"), "in the way");
    Begin();
    for (int i = 0; i < 2; ++i) {  // at the start, and at each Play
        Answer("Script/Login_NoServer", {});
        Panel()->ClickPlayGame();
    }
    Answer("Script/Login_NoServer", {});
    EXPECT_FALSE(AuthMgr::Instance().IsLogin());
    Files::Delete(In("server"));
    Panel()->ClickPlayGame();
    Until(IsEntering);
    EXPECT_EQ(AuthMgr::Instance().GetGameId(), k_me);
}

TEST_F(Login, PlayersAreToldIfTheServerPreventsSigningIn) {
    struct {
        LocalServer::Fault fault;
        const char* told;
    } cases[] = {
        {{.route = "/sdk/", .drop = true}, "Script/Server_TimeOut"},
        {{.route = "/sdk/", .status = 500}, "Dialogs/Online_Server_Error"},
        {{.route = "/mvc/pb.CLUserInfo", .status = 200, .body = "<html>"}, "Dialogs/Online_Server_Error"}};
    for (const auto& [fault, told] : cases) {
        ResetEngine();
        Fen_Server::GetInstance();
        GameServer::Inside()->AddFault(fault);
        Begin();
        EXPECT_FALSE(AuthMgr::Instance().IsLogin());
        Panel()->ClickPlayGame();
        Answer(told, {});
    }
    GameServer::Inside()->EndFaults();
    Panel()->ClickPlayGame();
    Until(IsEntering);
}

TEST_F(Login, ThreeTimeoutsInARowSwitchToTheOtherServerAddress) {
    ResetEngine();
    Files::MakeFolder(In("overlay", "config"));
    Files::Write(In("overlay/config", "FenServerCfg.json"), R"({"url": {"NewCDN": "http://127.0.0.1:1"}})");
    Places::AddOverlay(In("overlay"));
    Begin();
    Run(30);  // the start tries the first way
    auto signIn = [](bool isHeard) {
        GameServer::Inside()->EndFaults();
        GameServer::Inside()->AddFault({.route = isHeard ? "/nothing" : "/sdk/", .drop = true});
        EXPECT_EQ(Await(AuthMgr::Instance().LoginAtServer()), isHeard ? "" : "-1");
    };
    for (bool isHeard : {false, false, true, false, false}) signIn(isHeard);
    EXPECT_EQ(RequestManager::Instance().Host, GameServer::Address());
    signIn(false);
    EXPECT_EQ(RequestManager::Instance().Host, "http://127.0.0.1:1");
}

TEST_F(Login, UnreadableSavesLeaveThePlayerAtTheLogin) {
    Files::Write(In(k_me), "in the way");
    Panel()->ClickPlayGame();
    Run(60);
    EXPECT_FALSE(IsEntering());
    EXPECT_TRUE(Game::S().InLoginMode);
    Files::Delete(In(k_me));
    Panel()->ClickPlayGame();
    Until(IsEntering);
}

TEST_F(Login, PlayersSentBackToTheLoginCanSignInAgain) {
    auto isCovered = [] { return bool(FindComponent<SceneSheet>()); };
    Until([&] { return !isCovered(); });
    Panel()->ClickPlayGame();
    Until(isCovered);
    EXPECT_FALSE(Game::S().InLoginMode);
    Scenes::Load("Scene__Login");
    RunFrame();
    Until([] { return Panel() && AuthMgr::Instance().IsLogin(); });
    Run(60);
    AuthMgr::Instance().Logout();
    Panel()->ShowLogin();
    Until([] {
        if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
        return AuthMgr::Instance().IsLogin();
    });
}

/// The panel may have closed, and another one opened, before an answer comes.
TEST_F(Login, PanelsComeAndGoInAnyOrder) {
    std::mt19937 random(5);
    auto startAgain = [&] {
        ResetEngine();
        Begin();
    };
    for (int step = 0; step < 300; ++step) {
        if (IsEntering()) startAgain();
        switch (random() % 7) {
            case 0: Panel()->ClickPlayGame(); break;
            case 1: Panel()->ShowLogin(); break;
            case 2: AuthMgr::Instance().Logout(); break;
            case 3: Scenes::Load("Scene__Login"); break;
            case 4: NativeSdk::Report("SetAccountChangedCallback", "onAccountLogout"); break;
            case 5: NativeSdk::Switch("sign-in", random() % 2 ? "success" : "failure"); break;
            case 6: GameServer::Inside()->EndSessions(Device::Id()); break;
        }
        Run(int(random() % 5));
        if (!NativeDialog::Shown().empty()) NativeDialog::Answer(random() % 2);
        if (PopupManager::GetCurrentDefinition()) PopupManager::HideCurrent();
    }

    Run(60);  // a player on the way in gets there, and a login scene that was just requested opens
    // Whatever happened, the next sign-in must lead into the game.
    NativeSdk::Switch("sign-in", "success");
    if (IsEntering()) startAgain();
    auto agree = [] {
        if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
    };
    Until([&] {
        agree();
        return !Panel()->GetNode()->Find("Busy")->IsActiveInTree();  // it covers the panel
    });
    if (!AuthMgr::Instance().IsLogin()) Panel()->ShowLogin();
    Until([&] {
        agree();
        return AuthMgr::Instance().IsLogin();
    });
    Panel()->ClickPlayGame();
    // New players are asked whether they want to continue one of the other camps.
    Until([] {
        if (PopupManager::GetCurrentTransition()) {
            auto question = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
            bool isLast = question->BodyText == Localization::Get("Script/Login_DB_Check_2");
            isLast ? question->Confirm() : question->Cancel();
            PopupManager::HideCurrent();
        }
        return IsEntering();
    });
}
