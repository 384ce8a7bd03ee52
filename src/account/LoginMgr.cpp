#include "account/LoginMgr.h"

#include "core/app/ZoApp.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "core/start/GameFlow.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"

void LoginMgr::Describe(Fields<LoginMgr>& fields) {
    fields.Require("startBtn", &LoginMgr::startBtn)
        .Require("version", &LoginMgr::version)
        .Handler("ClickPlayGame", &LoginMgr::ClickPlayGame);
}

void LoginMgr::Awake() {
    SetText(version, "Ver:" + ZoApp::AppVersion());
}

void LoginMgr::ClickPlayGame() {
    if (isLoading) return;
    isLoading = true;
    Show(startBtn, false);
    PlayGame().Forget();
}

Task<> LoginMgr::PlayGame() {
    if (co_await GameFlow::LoadDB(k_onlyPlayer)) co_return Game::Request_LoadLevel(Globals::k_homeLevelID);
    isLoading = false;
    Show(startBtn, true);
}
