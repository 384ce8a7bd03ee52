#include <random>
#include <thread>

#include "account/AuthMgr.h"
#include "account/UserService.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Device.h"
#include "engine/platform/DeviceAccounts.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/text/Localization.h"
#include "login/PellanorChannel.h"
#include "save/store/PersistencyService.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
struct Accounts : testing::Test {
    SmallPackage package;
    LocalServer& server = (Fen_Server::GetInstance(), *GameServer::Inside());
    AuthMgr& accounts = AuthMgr::Instance();
    Shared<Object> panel = Make<Object>();
    std::string said;

    Accounts() { ReadTexts(); }
    static void ReadTexts() {
        Localization::Import("Device", Files::Read("content/terms/Device.csv"));
        Localization::SetLanguageCode("en");
    }
    void Play(int frames = 1) {
        while (frames-- > 0) RunFrame();
    }
    void Until(bool (*condition)()) { EXPECT_TRUE(RunUntil(condition)); }
    void Start() {
        accounts.Init({});
        Until([] { return AuthMgr::Instance().autoLoginComplete; });
    }
    IUserInfo::LoginAnswer Say(std::string name) {
        return {panel.Get(), [this, name](bool success, bool canceled) {
                    said += name + (success ? " in, " : canceled ? " overtaken, " : " failed, ");
                }};
    }
    /// Answers the device's question.
    void Answer(const std::string& question, bool yes) {
        for (int i = 0; i < 30 && NativeDialog::Shown().empty(); ++i) RunFrame();
        EXPECT_NE(NativeDialog::Shown().find(question), std::string::npos) << NativeDialog::Shown();
        NativeDialog::Answer(yes);
        Play(2);
    }
};
}  // namespace

TEST_F(Accounts, TheDeviceSignsItsPlayerIn) {
    EXPECT_EQ(accounts.GetUserId(), "default" + Device::Id());
    Start();
    EXPECT_TRUE(accounts.IsLogin());
    EXPECT_EQ(accounts.GetUserId(), Device::Id());
    EXPECT_EQ(accounts.GetGameId(), "1000000001");
    EXPECT_EQ(accounts.GetGameAccount().GetPureGameId(), "u1");

    // The player's id may be public: without the secret it opens nothing.
    std::string stranger = R"({"plat":"local","token":"guessed","openid":")" + Device::Id() + "\"}";
    EXPECT_EQ(Wait(RequestManager::Instance().PlatformLogin("Halyard", stranger)).error, "E_CRED");
    EXPECT_EQ(Wait(Fen_Server::GetInstance().Test()), "");
}

TEST_F(Accounts, AnotherPlayerGetsTheirOwnGame) {
    Start();
    accounts.Logout();
    Play(3);
    EXPECT_EQ(accounts.GetGameId() + accounts.GetGameAccount().GetThirdUid(), "");

    ResetStatics();  // the next start asks nobody, as nobody has wanted to sign in yet
    ReadTexts();
    Fen_Server::GetInstance();
    AuthMgr& next = AuthMgr::Instance();
    next.Init({});
    Until([] { return AuthMgr::Instance().autoLoginComplete; });
    EXPECT_FALSE(next.IsLogin());

    next.Login(Say("Ann"), LoginPlatformId::Default);
    Answer("Continue as player 1", false);
    Answer("new player", true);
    Until([] { return AuthMgr::Instance().IsLogin(); });
    EXPECT_EQ(next.GetGameId(), "1000000002");
    next.Logout();
    Play(3);
    next.Login(Say("Bob"), LoginPlatformId::Default);
    Answer("Continue as player 1", true);
    Until([] { return AuthMgr::Instance().IsLogin(); });
    EXPECT_EQ(next.GetGameId(), "1000000001");
    EXPECT_EQ(said, "Ann in, Bob in, ");
}

TEST_F(Accounts, ASessionIsKeptUntilTheSignOut) {
    Start();
    std::string token = Preferences::GetText("G_SERVER_TOKEN");
    EXPECT_EQ(token, RequestManager::Instance().Token);
    EXPECT_FALSE(token.empty());
    RequestManager::Instance().Token = "lost";
    EXPECT_TRUE(Wait(accounts.LoginAccountWithCache()));
    EXPECT_EQ(accounts.GetGameId(), "1000000001");
    EXPECT_EQ(Wait(Fen_Server::GetInstance().Test()), "");

    accounts.Logout();
    EXPECT_EQ(Preferences::GetText("G_SERVER_TOKEN"), "");
    EXPECT_FALSE(Wait(accounts.LoginAccountWithCache()));
    Preferences::SetText("G_SERVER_TOKEN", "guessed");
    EXPECT_FALSE(Wait(accounts.LoginAccountWithCache()));
    EXPECT_FALSE(accounts.IsLogin());
}

/// The channel's own question replaces the game's.
TEST_F(Accounts, TheDevicesOwnExitQuestionReplacesTheGames) {
    PellanorChannel channel;
    channel.OnInit({});
    Play();
    for (const char* way : {"off", "onCancel"}) {
        NativeSdk::Switch("exit", way);
        int asked = 0;
        channel.TryExit({panel.Get(), [&] { ++asked; }});
        Play(2);
        EXPECT_EQ(asked, std::string(way) == "off") << way;
    }
}

TEST_F(Accounts, ALaterSignInReplacesTheOneBefore) {
    Start();
    accounts.Login(Say("first"), LoginPlatformId::Default);
    accounts.Login(Say("second"), LoginPlatformId::Default);
    Play(4);
    EXPECT_EQ(said, "first overtaken, second in, ");
    said.clear();
    accounts.Login(Say("unread"), LoginPlatformId::Default);
    NativeSdk::Switch("sign-in", "failure");
    NativeSdk::Report("SetSilentSignIn", "onSuccess", {"no account"});
    Play(4);
    EXPECT_EQ(said, "unread in, ");  // the real answer came first
}

TEST_F(Accounts, SigningInFromTheCloudPageReportsTheResult) {
    Start();
    accounts.Logout();
    Play(3);
    auto signIn = [&](const char* way) {
        said.clear();
        NativeSdk::Switch("sign-in", way);
        accounts.LoginForMigrate({panel.Get(),
                                  [this](MigrateStatus status, std::string message) {
                                      EXPECT_FALSE(AuthMgr::InMigrate());
                                      said += EnumText(status) + ":" + message;
                                  }},
                                 LoginPlatformId::Apple);
        EXPECT_TRUE(AuthMgr::InMigrate());
    };
    signIn("failure");
    Play(4);
    EXPECT_EQ(said, "LoginFailed:the sign-in was switched off");
    signIn("cancel");
    Play(4);
    EXPECT_EQ(said, "LoginFailed:");
    signIn("success");
    Answer("Continue as player 1", true);
    Until([] { return !AuthMgr::InMigrate(); });
    EXPECT_EQ(said, "Success:");
    EXPECT_EQ(accounts.GetGameId(), "1000000001") << "the game's server knows the player, too";
}

TEST_F(Accounts, SigningInFailsIfTheAccountsAreUnreadable) {
    Files::MakeFolder(Files::Join(Places::Data(), "accounts"));
    Start();
    EXPECT_FALSE(accounts.IsLogin());
    accounts.Login(Say("me"), LoginPlatformId::Default);
    Play(4);
    EXPECT_EQ(said, "me failed, ");
}

/// Whatever the device says, and whenever: in the end the game's server knows who is signed in there, and
/// each request was answered once.
TEST_F(Accounts, StayInStepWithTheDeviceInAnyOrder) {
    std::mt19937 random(7);
    PellanorChannel& channel = Static<PellanorChannel>();
    channel.EnterLoginScene();
    Start();
    std::string other = R"({"openId":"other","uid":"other","idToken":"x"})";
    for (int round = 0; round < 40; ++round) {
        said.clear();
        int asked = 0;
        for (int step = 0; step < 12; ++step) {
            switch (random() % 8) {
                case 0: accounts.Login(Say("x"), LoginPlatformId::Default), ++asked; break;
                case 1: accounts.LoginWithMethod(Say("x"), LoginPlatformId::Default, false), ++asked; break;
                case 2: accounts.Logout(); break;
                case 3: NativeSdk::Switch("sign-in", random() % 2 ? "success" : "cancel"); break;
                case 4:
                    std::thread([&] {
                        NativeSdk::Report("SetAccountChangedCallback", "onAccountChanged", {other});
                    }).join();
                    break;
                case 5: NativeSdk::Report("SetAccountChangedCallback", "onAccountLogout"); break;
                case 6: NativeSdk::Report("SetSignIn", "onSuccess", {random() % 2 ? "" : "{"}); break;
                case 7: panel = Make<Object>(), said.clear(), asked = 0; break;  // the old one is gone
            }
            for (uint32_t frames = random() % 4; frames > 0; --frames) RunFrame();
            if (!NativeDialog::Shown().empty()) NativeDialog::Answer(random() % 2);
        }
        NativeSdk::Switch("sign-in", "success");
        for (int i = 0; i < 40; ++i) {
            if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
            RunFrame();
        }
        EXPECT_EQ(std::ranges::count(said, ','), asked) << said;
        HalyardLogin& device = accounts.GetThirdPlugin();
        EXPECT_EQ(accounts.IsLogin(), device.IsLogin()) << "round " << round;
        if (device.IsLogin() && accounts.IsLogin()) {
            EXPECT_EQ(accounts.GetUserId(), device.GetUserId());
        }
        if (accounts.IsLogin()) {
            EXPECT_EQ(Wait(Fen_Server::GetInstance().Test()), "");
        }
    }
}

TEST(UserService, ALostOrSharedIdIsReplaced) {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    auto first = Make<UserService>(), second = Make<UserService>();
    const std::string early = first->GetUserID();
    EXPECT_EQ(early.size(), 32u);
    EXPECT_NE(second->GetUserID(), early);
    first->Start();
    second->Start();  // the device has an id by then
    EXPECT_EQ(first->GetUserID(), early);
    EXPECT_EQ(second->GetUserID(), early);
    EXPECT_TRUE(first->IsFirstInstall());

    for (std::string stored : {"", "521214d453fe36d20ac094dec9916bbd"}) {
        ZoServices::GetDB().SetString("userService_UserId", stored);
        auto service = Make<UserService>(), later = Make<UserService>();
        service->Start();
        later->Start();
        EXPECT_EQ(service->GetUserID().size(), 32u);
        EXPECT_NE(service->GetUserID(), stored);
        EXPECT_FALSE(service->IsFirstInstall());
        EXPECT_EQ(later->GetUserID(), service->GetUserID());
    }
}
