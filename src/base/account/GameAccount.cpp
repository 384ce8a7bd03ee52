#include "account/GameAccount.h"

#include "account/AuthMgr.h"
#include "core/events/GameEventMgr.h"
#include "core/game/PlayState.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/text/Format.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* SERVER_TOKEN = "G_SERVER_TOKEN";

void KeepToken(const std::string& token) {
    Preferences::SetText(SERVER_TOKEN, token);
    Preferences::SaveSoon();
}
}  // namespace

GameAccount::GameAccount() {
    GameEventMgr::Instance().AddEventListener(EVENT_ID::CHANNEL_ACCOUNT_SWITCH,
                                              {this, [this] { OnAccountSwitch().Forget(); }});
}

std::string GameAccount::GetPureGameId() const {
    if (!_userInfo) return "";
    if (!_userInfo->Guid.empty()) return _userInfo->Guid;
    LogError("GetPureGameId guid is null");
    return _userInfo->GameID;
}

/// The server keeps only the newest session, so sign-ins must run one after the other.
Task<> GameAccount::WaitForLogin() {
    while (m_login && !m_login.IsDone()) co_await NextFrame();
}

Task<std::string> GameAccount::LoginWithThirdPlat(std::string token, std::string platformId) {
    int change = ++m_changes;
    co_await WaitForLogin();
    if (change != m_changes) co_return "";
    m_login = Fen_Server::GetInstance().Login3rd(token, platformId);
    auto [info, error] = co_await m_login;
    if (change != m_changes) co_return "";
    if (info) {
        const std::string& session = RequestManager::Instance().Token;
        if (!session.empty()) KeepToken(session);
        GameEventMgr::Instance().DispatchEvent(EVENT_ID::HTTP_REQUEST_SUCCESS);
        OnLoginSuccess(std::move(*info));
        co_return "";
    }
    if (error->IsTimeout()) GameEventMgr::Instance().DispatchEvent(EVENT_ID::HTTP_REQUEST_TIMEOUT);
    co_return error->ErrorCode;
}

Task<bool> GameAccount::AutoLogin() {
    std::string token = Preferences::GetText(SERVER_TOKEN);
    if (token.empty()) co_return false;
    int change = ++m_changes;
    co_await WaitForLogin();
    if (change != m_changes) co_return false;
    RequestManager::Instance().Token = token;
    if (!(co_await Fen_Server::GetInstance().Test()).empty()) co_return false;
    auto [info, error] = co_await Fen_Server::GetInstance().GetUserInfo();
    if (!info || change != m_changes) co_return false;
    OnLoginSuccess(std::move(*info));
    co_return true;
}

void GameAccount::OnLoginSuccess(UserInfo info) {
    _userInfo = std::move(info);
    try {
        SaveFolders(AuthMgr::Instance().GetSaveOwner(), GetGameId()).Arrange();
    } catch (const Error& error) {  // the save is checked again before it is opened
        LogError("the saves can't be arranged: " + std::string(error.what()));
    }
    GameEventMgr::Instance().DispatchEvent(EVENT_ID::LOGIN_STATUS_CHANGED);
}

void GameAccount::Logout(bool fire) {
    ++m_changes;
    _userInfo.reset();
    KeepToken("");
    if (fire) GameEventMgr::Instance().DispatchEvent(EVENT_ID::LOGIN_STATUS_CHANGED);
}

Task<> GameAccount::OnAccountSwitch() {
    if (!started) co_return;  // the automatic login will notice who is signed in
    HalyardLogin& provider = AuthMgr::Instance().GetThirdPlugin();
    if (!provider.IsLogin()) co_return Logout(true);
    std::string now = provider.GetUserId(), before = GetThirdUid();
    if (!before.empty() && before == now) co_return;
    if (!PlayState::S().InLoginMode) {
        LogError("切换账号不一致:" + before + "," + now);
        co_return Logout(true);
    }
    std::string error = co_await AuthMgr::Instance().LoginAtServer();
    if (!error.empty()) TellFailure(error);
}

bool GameAccount::HasNoRoom() {
    constexpr uint64_t k_leastRoom = 256 << 10;  // bytes: a few pages of databases and their journals
    return !Files::HasRoom(Places::Data(), k_leastRoom);
}

void GameAccount::TellFailure(const std::string& error) {
    std::string text = ScriptLocalization::Dialogs::Online_Server_Error();
    if (HasNoRoom()) {
        text = Texts::NoSpaceLeftOnDevice();
    } else if (error == k_wrongSecret) {
        AuthMgr::Instance().Logout();  // the next sign-in asks for the account
        text = Format(Texts::Login_Refused(), Places::Data());
    } else if (error == ErrorMessage::TimeoutError().ErrorCode) {
        text = Texts::Server_TimeOut();
    }
    PopupManager::Show(ModalGeneric1ButtonDefinition::CreatePlain(std::move(text)));
}
