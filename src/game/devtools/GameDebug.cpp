#include "devtools/GameDebug.h"

#include "account/AuthMgr.h"
#include "engine/core/Scene.h"
#include "engine/platform/Device.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "foundation/MainThreadDispatcher.h"
#include "login/LoginMgr.h"
#include "platform/NativeMgr.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/support/Logger.h"

void GameDebug::Describe(Fields<GameDebug>& fields) {
    using T = GameDebug;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add<&T::loginButton>().Add<&T::copyButton>().Add<&T::UserID>();
    fields.Handler<&T::Login>().Handler<&T::UploadFile>().Handler<&T::CopyUserId>().Handler<&T::EnterGame>();
}

void GameDebug::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    CheckLogin();
    if (!AuthMgr::Instance().IsLogin()) Login();
}

void GameDebug::CheckLogin() {
    bool isLogin = AuthMgr::Instance().IsLogin();
    Show(copyButton, isLogin);
    Show(loginButton, !isLogin);
    SetText(UserID, "UserID:" + (isLogin ? AuthMgr::Instance().GetUserId() : "notLogin"));
}
void GameDebug::Login() {
    AuthMgr::Instance().Login({this, [this](bool, bool) { CheckLogin(); }}, LoginPlatformId::Default);
}

void GameDebug::CopyUserId() {
    std::string id = AuthMgr::Instance().GetUserId();
    Device::CopyToClipboard(id);
    ShowMsg("CopyID:" + id);
}
void GameDebug::ShowMsg(const std::string& text) {
    NativeMgr::Toast(text);
}

void GameDebug::UploadFile() {
    const AuthMgr& accounts = AuthMgr::Instance();
    Upload(accounts.IsLogin() ? accounts.GetUserId()
                              : "default_" + ToText(DateTime::UtcNow().ToUnixSeconds()))
        .Forget();
}
Task<> GameDebug::Upload(std::string userId) {
    ShowMsg(co_await Logger::UploadSaveFile(std::move(userId)));
    if (AuthMgr::Instance().IsLogin()) AuthMgr::Instance().BackupDatabase(ZoSyncManagerSQLite::DB_NAME);
}

/// Like pressing Play: opens the player's saves.
void GameDebug::EnterGame() {
    CloseButtonPressed();
    MainThreadDispatcher::Enqueue([] {
        if (Ref<LoginMgr> login = FindComponent<LoginMgr>()) login->ClickPlayGame();
    });
}
