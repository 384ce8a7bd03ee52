#include "account/AuthMgr.h"

#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "foundation/MainThreadDispatcher.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/sdk/IHalyardCombine.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/IPersistencyService.h"

namespace {
std::optional<SaveOwner> WhoPlays() {
    AuthMgr& accounts = AuthMgr::Instance();
    return accounts.IsLogin() ? std::optional(accounts.GetSaveOwner()) : std::nullopt;
}
std::optional<std::string> IdOfWhoPlays() {
    auto player = WhoPlays();
    return player ? std::optional(player->account) : std::nullopt;
}
}  // namespace

AuthMgr::AuthMgr() : _gameAccount(Make<GameAccount>()) {
    ZoSyncManagerSQLite::S().player = &WhoPlays;
    LoggerManager::SetPlayer(&IdOfWhoPlays);
    DatabaseCheck::S().OnBackedUp = [] { AuthMgr::Instance().BackupDatabase(ZoSyncManagerSQLite::DB_NAME); };
}

HalyardLogin& AuthMgr::GetThirdPlugin() {
    return *_userInfo;
}

std::string AuthMgr::GetUserId() const {
    std::string id = _gameAccount->GetThirdUid();
    return id.empty() || id == "default" ? "default" + Device::Id() : id;
}

SaveOwner AuthMgr::GetSaveOwner() const {
    const UserInfo* info = _gameAccount->GetUserInfo();
    return {GetUserId(), info ? info->ServerId : ""};
}

void AuthMgr::Init(Callback<void(bool)> callback) {
    _userInfo = Make<HalyardLogin>();
    CloudDBMgr::getInstance().init();
    _userInfo->Init({this, [=, this](bool) { ProcessAutoLogin(callback).Forget(); }});
}

void AuthMgr::LoginWithMethod(LoginAnswer callback, LoginPlatformId platform, bool silent) {
    if (silent)
        _userInfo->Login(std::move(callback), platform);
    else
        _userInfo->LoginNotSilent(std::move(callback), platform);
}

void AuthMgr::Logout() {
    if (_userInfo) _userInfo->Logout();
    _gameAccount->Logout(true);
}

Task<> AuthMgr::ProcessAutoLogin(Callback<void(bool)> callback) {
    AnalyticsUtils::Debug2ServerTimeStamp("开始自动登录");
    _gameAccount->Logout(false);
    autoLoginComplete = false;
    _gameAccount->FollowDevice();
    try {
        std::string error = co_await SignInSilently();
        bool canBeMended = error == GameAccount::k_wrongSecret || GameAccount::HasNoRoom();
        if (!error.empty() && canBeMended) GameAccount::TellFailure(error);
    } catch (...) {  // players can still sign in themselves
        CrashReports::Exception(std::current_exception(), "the automatic login");
    }
    autoLoginComplete = true;
    callback(true);
}

Task<std::string> AuthMgr::LoginAtServer() {
    std::string platform = _userInfo->ThirdPlatformID(), token = co_await _userInfo->ThirdToken();
    co_return co_await _gameAccount->LoginWithThirdPlat(token, platform);
}

Task<std::string> AuthMgr::SignInSilently() {
    bool isSignedIn = _userInfo->IsLogin();
    AnalyticsUtils::Debug2ServerTimeStamp("Gid自动登录完成:");
    if (!isSignedIn) co_return "";
    // In that channel the player must agree to each version first.
    bool isAllowed = HalyardBridge::Instance().GetChannelName() != "mi" ||
                     ZoServices::GetDB().GetString(k_agreement) == Build::Version();
    if (!isAllowed) {
        AnalyticsUtils::Debug2ServerTimeStamp("跳过自动登录");
        co_return "";
    }
    std::string error = co_await LoginAtServer();
    AnalyticsUtils::Debug2ServerTimeStamp("自动登录,三方登录结果:" + error);
    co_return error;
}

void AuthMgr::AsyncToken(Callback<void(std::string)> callback) {
    TaskSource<> answered;
    _userInfo->AsyncToken({this, [=](std::string token) {
                               if (answered.Set()) callback(token);
                           }});
    MainThreadDispatcher::Enqueue(
        [=] {
            if (answered.Set()) callback(k_noToken);
        },
        10);
}

bool AuthMgr::InMigrate() {
    return Preferences::GetInt(IsMigrate) == 1;
}
void AuthMgr::SetMigrate(bool on) {
    Preferences::SetInt(IsMigrate, on);
    Preferences::Save();
}
void AuthMgr::LoginForMigrate(MigrateAnswer callback, LoginPlatformId platform) {
    StartMigrate();
    _userInfo->LoginForMigrate({this,
                                [=](MigrateStatus status, std::string message) {
                                    if (status != MigrateStatus::WaitUserConfirm) StopMigrate();
                                    callback(status, message);
                                }},
                               platform);
}
Task<> AuthMgr::MigrateFromLocal(std::string database) {
    StopMigrate();
    return _userInfo->MigrateFromLocal(database);
}
void AuthMgr::BackupDatabase(const std::string& database) {
    if (_userInfo && IsLogin() && !InMigrate()) _userInfo->BackupDatabase(database);
}
