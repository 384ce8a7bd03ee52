#include "login/PellanorChannel.h"

#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/App.h"
#include "platform/sdk/IHalyardCombine.h"
#include "server/client/Fen_Server.h"

namespace {
constexpr double k_sessionCheck = 30;  // seconds
}

void PellanorChannel::OnInit(Callback<void(InitResult)> callback) {
    IHalyardCombine& sdk = HalyardBridge::Instance();
    sdk.SetInitSDK({.OnSuccessCallback = {this, [=] { callback({.Success = true}); }},
                    .OnExitCallback = +[] { LogInfo("InitSDK: exit"); },
                    .OnFailedCallback = {this, [=](std::string text) { callback({.Msg = text}); }},
                    .OnNetworkErrorCallback = +[] { LogInfo("InitSDK: network error"); }});
    sdk.SetExitGame({.OnExitCallback = +[] {
        if (Game::Instance()) App::Quit();
    }});
    sdk.InitSDK();
}

void PellanorChannel::EnterLoginScene() {
    InLoginScne = true;
    HalyardBridge::Instance().SetAccountChangedCallback(
        {.OnAccountChangedCallback = {this,
                                      [this](std::optional<AuthAccountInfo> account) {
                                          OnAccountChanged(std::move(account)).Forget();
                                      }},
         .OnAccountLogoutCallback = +[] { AuthMgr::Instance().GetThirdPlugin().OnLogoutSuccess(); }});
}

Task<> PellanorChannel::OnAccountChanged(std::optional<AuthAccountInfo> account) {
    AuthMgr& accounts = AuthMgr::Instance();
    accounts.GetGameAccount().Logout(true);
    if (!InLoginScne || !account) co_return;
    accounts.GetThirdPlugin().OnAccountChanged(*account);
    co_await accounts.LoginAtServer();
}

void PellanorChannel::EnterGame() {
    InLoginScne = false;
    IHalyardCombine& sdk = HalyardBridge::Instance();
    GameAccount& account = AuthMgr::Instance().GetGameAccount();
    if (account.IsLogin()) sdk.SetUserId(account.GetPureGameId());
    sdk.DisableExit(true);
    WatchSession().Forget();
}

Task<> PellanorChannel::WatchSession() {
    do {
        co_await Delay(k_sessionCheck);
        if (Game::S().InLoginMode) co_return;
        co_await Fen_Server::GetInstance().Test();
    } while (true);
}

void PellanorChannel::TryExit(Callback<void()> exit) {
    HalyardBridge::Instance().HasExit() ? HalyardBridge::Instance().ExitGame() : exit();
}
