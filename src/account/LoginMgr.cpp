#include "account/LoginMgr.h"

#include "core/app/GlobalDefine.h"
#include "core/app/ZoApp.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "core/start/GameFlow.h"
#include "core/start/InitializeServices.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "text/LocalizeUpdater.h"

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
/// False, which the player is told, when what was saved can't be read: the game must not begin anew over it.
Task<bool> OpenSaves() {
    if (!co_await GameFlow::LoadDB(LoginMgr::k_onlyPlayer)) co_return false;
    if (!ZoSyncManager::IsEnabled()) co_return true;  // each file is kept by itself
    co_await ZoSyncManagerSQLite::CheckAndRepairDB();
    if (co_await ZoSyncManager::Instance()->LoadGameState()) co_return true;
    if (Ref<InitializeServices> services = InitializeServices::Instance()) services->ShowFatalFailurePopup();
    co_return false;
}
}  // namespace

Task<> LoginMgr::PlayGame() {
    if (co_await OpenSaves()) {
        Game::S().IsPlayingGame = true;
        co_return Game::Request_LoadLevel(Globals::k_homeLevelID);
    }
    isLoading = false;
    Show(startBtn, true);
}
