#include "account/HalyardLogin.h"

#include "account/AuthMgr.h"
#include "core/events/GameEventMgr.h"
#include "core/services/ZoServices.h"
#include "engine/core/Json.h"
#include "engine/core/Waits.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ToastMgr.h"
#include "save/store/IPersistencyService.h"
#include "text/ScriptLocalization.h"

namespace {
bool IsHuawei() {
    return HalyardBridge::Instance().GetChannelName() == "huawei";
}
Json TextOrNone(const std::string& text) {
    return text.empty() ? Json() : Json(text);
}
}  // namespace

std::string HalyardLogin::GetUserId() const {
    return IsHuawei() ? userInfo.value().unionId : userInfo.value().openId;
}

void HalyardLogin::Init(Callback<void(bool)> callback) {
    GameEventMgr::Instance().AddEventListener(EVENT_ID::LOGIN_STATUS_CHANGED,
                                              {this, &HalyardLogin::TellUserId});
    // There the player must agree first.
    if (IsHuawei() && ZoServices::GetDB().GetBool(AuthMgr::k_isFirstLogin, true)) return callback(true);
    StartLogin({this, [=](bool, bool) { callback(true); }}, true, true).Forget();
    HalyardBridge::Instance().SilentSignIn();
}

void HalyardLogin::TellUserId() {
    GameAccount& account = AuthMgr::Instance().GetGameAccount();
    if (account.IsLogin()) HalyardBridge::Instance().SetUserId(account.GetPureGameId());
}

void HalyardLogin::Login(LoginAnswer callback, LoginPlatformId) {
    StartLogin(std::move(callback), true, false).Forget();
    HalyardBridge::Instance().SilentSignIn();
}
void HalyardLogin::LoginNotSilent(LoginAnswer callback, LoginPlatformId) {
    StartLogin(std::move(callback), false, false).Forget();
    HalyardBridge::Instance().SignIn();
}
void HalyardLogin::Logout() {
    HalyardBridge::Instance().SignOut();
}

Task<HalyardLogin::Outcome> HalyardLogin::HearAnswer(bool silent) {
    m_run.Set(Outcome{.canceled = true});  // the SDK only answers the last request
    m_run.Rearm();
    TaskSource<Outcome> run = m_run;
    SignInCallback heard{
        .OnSuccessCallback = {this,
                              [=](std::optional<AuthAccountInfo> account) {
                                  run.Set(Outcome{.account = std::move(account)});
                              }},
        .OnFailedCallback = {this, [=](std::string message) { run.Set(Outcome{.message = message}); }},
        .OnCancelCallback = {this, [=] { run.Set(Outcome()); }}};
    if (silent)
        HalyardBridge::Instance().SetSilentSignIn({heard});
    else
        HalyardBridge::Instance().SetSignIn(heard);

    Outcome outcome = co_await run.GetTask();
    co_await NextFrame();
    if (outcome.account) userInfo = outcome.account;  // otherwise the last account stays signed in
    co_return outcome;
}

Task<> HalyardLogin::StartLogin(LoginAnswer callback, bool silent, bool initial) {
    Outcome outcome = co_await HearAnswer(silent);
    callback(outcome.account.has_value(), outcome.canceled);
    if (outcome.account)
        OnSignedIn(!initial);
    else if (!initial && !outcome.message.empty())  // players who cancelled know it already
        ToastMgr::Toast(ScriptLocalization::Script::SaveLoginFailed() + outcome.message);
}

void HalyardLogin::OnSignedIn(bool isNews) {
    HalyardBridge::Instance().SetSignOut({.OnSuccessCallback = {this, &HalyardLogin::OnLogoutSuccess}});
    if (isNews) GameEventMgr::Instance().DispatchEvent(EVENT_ID::CHANNEL_ACCOUNT_SWITCH);
}

void HalyardLogin::LoginForMigrate(MigrateAnswer callback, LoginPlatformId) {
    StartMigration(std::move(callback)).Forget();
    HalyardBridge::Instance().SignIn();
}
Task<> HalyardLogin::StartMigration(MigrateAnswer callback) {
    Outcome outcome = co_await HearAnswer(false);
    if (!outcome.account) co_return callback(MigrateStatus::LoginFailed, outcome.message);
    OnSignedIn(true);
    GameAccount& account = AuthMgr::Instance().GetGameAccount();
    while (account.IsSigningIn()) co_await NextFrame();
    // If the game's server refuses the account, the player was already told why.
    callback(account.IsLogin() ? MigrateStatus::Success : MigrateStatus::LoginFailed, "");
}

void HalyardLogin::OnLogoutSuccess() {
    userInfo.reset();
    GameEventMgr::Instance().DispatchEvent(EVENT_ID::CHANNEL_ACCOUNT_SWITCH);
}

Task<std::string> HalyardLogin::ThirdToken() {
    const AuthAccountInfo& account = userInfo.value();
    Json token;
    token.Set("plat", HalyardBridge::Instance().GetChannelName());
    token.Set("token", TextOrNone(account.idToken));
    token.Set("access_token", TextOrNone(account.accessToken));
    token.Set("uid", TextOrNone(account.uid));
    token.Set("openid", TextOrNone(account.openId));
    token.Set("unionId", TextOrNone(account.unionId));
    token.Set("key", TextOrNone(account.macKey));
    co_return token.Text();
}
