#include "account/AuthMgr.h"
#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/text/Numbers.h"
#include "login/ChannelHelper.h"
#include "login/Register.h"
#include "platform/NativeMgr.h"
#include "popups/ToastMgr.h"
#include "server/client/Fen_Server.h"

namespace {
template <LoginPlatformId platform>
void SignIn() {
    AuthMgr::Instance().Login([](bool, bool) {}, platform);
}
void SignOut() {
    AuthMgr::Instance().Logout();
}
Task<> SignInAtServer() {
    AuthMgr& accounts = AuthMgr::Instance();
    if (!accounts.GetThirdPlugin().IsLogin()) {
        TaskSource<bool> answered;
        accounts.Login({&accounts, [=](bool success, bool) { answered.Set(success); }},
                       LoginPlatformId::Default);
        if (!co_await answered.GetTask()) co_return LogInfo("登录失败");
    }
    LogInfo("LoginAtServer: " + co_await accounts.LoginAtServer());
}
Task<> SignInWithSession() {
    bool success = co_await AuthMgr::Instance().LoginAccountWithCache();
    LogInfo(std::string("LoginAccountWithCache: ") + (success ? "True" : "False"));
}
template <Task<std::string> (Fen_Server::*test)()>
Task<> TestServer() {
    LogInfo(co_await (Fen_Server::GetInstance().*test)());
}

struct Options {
    std::string TwitterPin;
};
/// The device signs players in by itself, so there is no web page that waits for a PIN.
void SignInWithPin() {
    ToastMgr::Toast("没有等待PIN的网页登录");
}
}  // namespace

void AddAccountOptions() {
    DeveloperPanel::Add(
        "900_服务器",
        {{"GameLoginWithThirdPlatform", "使用第三方账号,登录游戏账号", [] { return SignInAtServer(); }},
         {"LoginWithID_Passwd", "游戏普通登录", [] { return SignInWithSession(); }},
         {"TestLoginInfo", "测试登录信息", [] { return TestServer<&Fen_Server::Test>(); }},
         {"TestError", "测试请求错误", [] { return TestServer<&Fen_Server::TestError>(); }},
         {"DumpGameAccount", "查看游戏账号",
          [] {
              LogError("GameID:" + AuthMgr::Instance().GetGameId());
              LogError("PlatID:" + AuthMgr::Instance().GetUserId());
          }},
         DeveloperOption("ServerLogout", "登出当前账号", &SignOut).EndsPlay()});
    DeveloperPanel::Add("测试", {{"CopyUserId", "复制用户ID",
                                  [] {
                                      Device::CopyToClipboard(AuthMgr::Instance().GetUserId());
                                      NativeMgr::Toast("CopyID:" + AuthMgr::Instance().GetUserId());
                                  }},
                                 {"DeleteSDSavedata", "删除sd卡", [] {
                                      AuthMgr::Instance().DeleteSdCardDb([](bool isDeleted) {
                                          NativeMgr::Toast("删除sd卡:" + ToText(isDeleted));
                                      });
                                  }}});
    DeveloperPanel::Add("999_登录",
                        {{"LoginWithFacebook", "facebook登录", &SignIn<LoginPlatformId::Facebook>},
                         {"LoginWithGithub", "Github登录", &SignIn<LoginPlatformId::Github>},
                         DeveloperOption("LogoutFirebase", "登出firebase", &SignOut).EndsPlay(),
                         {"LoginWithTwitter", "twitter登录", &SignIn<LoginPlatformId::Twitter>, 10},
                         {"LoginWithYahoo", "yahoo登录", &SignIn<LoginPlatformId::Yahoo>, 11},
                         {"TwitterPin", "twitterPin", Field<&Options::TwitterPin>, 11},
                         {"LoginWithMicrosoft", "microsoft登录", &SignIn<LoginPlatformId::Microsoft>, 12},
                         {"LoginWithTwitterPin", "twitter登录(Pin)", &SignInWithPin, 12}});
    DeveloperPanel::Add(
        "BUG_地覆盖变气泡",
        {{"FirebaseAutoLogout", "触发Firebase自动登出", Field<&SROptions::FirebaseAutoLogout>},
         {"SaveDataPlayerError", "复现变气泡错误", Field<&SROptions::SaveDataPlayerError>}});
    DeveloperPanel::Add("Halyard", {DeveloperOption("MergeLogout", "登出", &SignOut).EndsPlay()});
    DeveloperPanel::Add("开发测试", {DeveloperOption("SessionTimeout", "显示SESSION提示", [] {
                                         ChannelHelper::Instance().TriggerSessionTimeout();
                                     }).EndsPlay()});
}
