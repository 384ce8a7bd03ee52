#include "account/LoginMgr.h"

#include "core/app/GlobalDefine.h"
#include "core/app/ZoApp.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/CrashReports.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "foundation/logging/LoggerManager.h"
#include "fx/sound/AudioManager.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "services/IAnalyticsService.h"
#include "text/LocalizeUpdater.h"
#include "ui/ToastMgr.h"

void LoginMgr::Describe(Fields<LoginMgr>& fields) {
    fields.Require("startBtn", &LoginMgr::startBtn)
        .Require("version", &LoginMgr::version)
        .Handler("ClickPlayGame", &LoginMgr::ClickPlayGame);
}

void LoginMgr::Awake() {
    LocalizeUpdater::CheckUpdateAndLoad(std::to_string(GlobalDefine::Get().hardVersionCode));
    SetText(version, "Ver:" + ZoApp::AppVersion());
}

void LoginMgr::ClickPlayGame() {
    if (isLoading) return;
    isLoading = true;
    AudioManager::Play("SFX_ButtonClick1");
    Show(startBtn, false);
    PlayGame().Forget();
}

namespace {
/// Puts a sound copy in the place of a damaged or missing database, before anybody opens it.
Task<> CheckSQLiteDB(std::string db) {
    if (!Files::Exists(db) && !Files::Exists(db + ".sync") && !Files::Exists(db + ".ok"))
        co_return LogInfo(db + "没有检测到存档文件!");
    try {
        DatabaseCheck::Outcome outcome = co_await DatabaseCheck::TryCheckAndFixDB(db);
        std::string text = "检查存档文件结果:" + EnumText(outcome.result);
        if (outcome.result == SQLiteCheckResult::Normal) co_return LogInfo(text);
        LogInfo(text + ",error:" + outcome.message);
        CrashReports::Log(outcome.message);
        bool isFixed = outcome.result == SQLiteCheckResult::Invalid_ButFix;
        CrashReports::Custom(isFixed ? "FixDBSuccess" : "FixDBError", outcome.message, "");
    } catch (const DatabaseLocked&) {
        throw;
    } catch (...) {
        CrashReports::Exception(std::current_exception(), "FixDBError");
    }
}

/// False when the login has to stop.
Task<bool> OpenSaves() {
    std::string folder = Files::Join(Places::Data(), LoginMgr::k_onlyPlayer);
    co_await CheckSQLiteDB(Files::Join(folder, std::string(ZoSyncManagerSQLite::DB_NAME) + ".db"));
    co_return co_await GameFlow::LoadDB(LoginMgr::k_onlyPlayer);
}
}  // namespace

Task<> LoginMgr::PlayGame() {
    auto userId = +[] { return std::optional<std::string>(k_onlyPlayer); };
    ZoSyncManagerSQLite::S().userId = userId;
    LoggerManager::SetPlayer(userId);
    bool isOpen = false;
    try {
        isOpen = co_await OpenSaves();
    } catch (...) {
        CrashReports::Exception(std::current_exception(), "opening the saves");
    }
    if (isOpen) {
        Game::S().InLoginMode = false;
        Scenes::LoadAsync("Scene__GameLoader");
        co_return ZoServices::GetAnalytics().SetUserId(GameFlow::S().gameId);
    }
    ToastMgr::Toast(Localization::Get("Script/LogoinTips_5"));
    isLoading = false;
    Show(startBtn, true);
}
