#include "account/LoginMgr.h"

#include "core/app/GlobalDefine.h"
#include "core/app/ZoApp.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "core/start/GameFlow.h"
#include "core/start/InitializeServices.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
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

/// False, which the player is told, when what was saved can't be read: the game must not begin anew over it.
Task<bool> OpenSaves() {
    std::string folder = Files::Join(Places::Data(), LoginMgr::k_onlyPlayer);
    co_await CheckSQLiteDB(Files::Join(folder, std::string(ZoSyncManagerSQLite::DB_NAME) + ".db"));
    if (!co_await GameFlow::LoadDB(LoginMgr::k_onlyPlayer)) co_return false;
    if (!ZoSyncManager::IsEnabled()) co_return true;  // each file is kept by itself
    co_await ZoSyncManagerSQLite::CheckAndRepairDB();
    if (co_await ZoSyncManager::Instance()->LoadGameState()) co_return true;
    if (Ref<InitializeServices> services = InitializeServices::Instance()) services->ShowFatalFailurePopup();
    co_return false;
}
}  // namespace

Task<> LoginMgr::PlayGame() {
    ZoSyncManagerSQLite::S().userId = [] { return std::optional<std::string>(k_onlyPlayer); };
    bool isOpen = false;
    try {
        isOpen = co_await OpenSaves();
    } catch (...) {
        CrashReports::Exception(std::current_exception(), "opening the saves");
    }
    if (isOpen) {
        Game::S().IsPlayingGame = true;
        co_return Game::Request_LoadLevel(Globals::k_homeLevelID);
    }
    ToastMgr::Toast(Localization::Get("Script/LogoinTips_5"));
    isLoading = false;
    Show(startBtn, true);
}
