#include "login/LoginMgr.h"

#include "account/AuthMgr.h"
#include "account/IChannel.h"
#include "assets/Component_ResolutionChange.h"
#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "core/start/AppLoader.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiToggle.h"
#include "foundation/logging/LoggerManager.h"
#include "login/ChannelHelper.h"
#include "login/LoginDialog.h"
#include "platform/NativeMgr.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/slots/SlotScreen.h"
#include "save/store/IPersistencyService.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "sound/AudioManager.h"
#include "text/LocalizeUpdater.h"
#include "text/ScriptLocalization.h"
#include "ui/notices/NoticeHelper.h"

namespace Texts = ScriptLocalization::Script;

void LoginMgr::Describe(Fields<LoginMgr>& fields) {
    using T = LoginMgr;
    fields.Require<&T::startBtn>().Require<&T::userId>().Require<&T::gameId>();
    fields.Require<&T::version>().Require<&T::loading>().Require<&T::busyText>();
    fields.Require<&T::loginGameObjects>();
    fields.Require<&T::unLoginGameObjects>();
    fields.Require<&T::loadingSlider>().Require<&T::loadingText>();
    fields.Require<&T::NoticeButton>().Require<&T::UI>();
    fields.Require<&T::Toggle_YSXY>().Require<&T::YSXY_TIPS>();
    fields.Handler<&T::ClickPlayGame>().Handler<&T::ShowLogin>();
    fields.Handler<&T::OnLogout>().Handler<&T::OnYSXYToggle>();
    fields.Handler<&T::CopyUserId>().Handler<&T::ShowNotice>();
    fields.Require<&T::UploadPanel>().Require<&T::lbPower>();
    fields.Handler<&T::ShowResolution>().Handler<&T::ShowAutoSavePanel>();
    fields.Handler<&T::ShowUploadPanel>().Handler<&T::HideUploadPanel>();
    fields.Handler<&T::ClickExit>().Handler<&T::ToggleLowMemoryAds>().Handler<&T::HideLoginPanel>();
    fields.Handler<&T::ClickLoginGoogle>().Handler<&T::ClickLoginApple>();
    fields.Require<&T::LoginContainer>();
}

void LoginMgr::Awake() {
    EnterPlayMode(false);  // the last panel may have led to a game that never loaded
    if (Preferences::GetInt(k_silent) && AudioManager::Exists())
        Destroy(Ref<Component>(AudioManager::Instance()));
    LocalizeUpdater::CheckUpdateAndLoad(std::to_string(GlobalDefine::Get().hardVersionCode));
    GameEventMgr& events = GameEventMgr::Instance();
    events.AddEventListener(EVENT_ID::SHOW_LOGIN_LOADING_PANEL, {this, [this] {
                                                                     Show(loading, true);
                                                                     Show(UI, false);
                                                                 }});
    events.AddEventListener(EVENT_ID::HIDE_LOGIN_LOADING_PANEL, {this, [this] {
                                                                     Show(loading, false);
                                                                     Show(UI, true);
                                                                 }});
    events.AddEventListener(EVENT_ID::HTTP_REQUEST_SUCCESS, {this, [this] { TimeoutCnt = 0; }});
    events.AddEventListener(EVENT_ID::HTTP_REQUEST_TIMEOUT, {this, &LoginMgr::OnServerTimeout});
    events.AddEventListenerString(EVENT_ID::LOGIN_UPDATE_BUSY_TEXT,
                                  {this, [this](std::string text) { SetText(busyText, text); }});
    ChannelHelper::Instance().RegisterSessionTimeOut({this, [] { AuthMgr::Instance().Logout(); }});
}

void LoginMgr::Start() {
    constexpr float k_buttonsAndName = 470;
    ToastMgr::StayBelow(k_buttonsAndName);
    _loginController = Make<MustLoginController>();
    AppLoader::GameChannel().EnterLoginScene();
    SetText(version, "Ver:" + Build::VersionWithNumber());
    NativeMgr::Ins().InitUmeng(GlobalDefine::Get().channelVersion);
    PrepareSignInPage();
    ShowBusyLoading(Texts::LogoinTips_1());
    AuthMgr::Instance().Init({this, [this](bool) { OnAccountsReady(); }});
    LookForNotices().Forget();
}

void LoginMgr::OnAccountsReady() {
    LoggerManager::Logger().Debug(Format("授权模块 初始化结果: {1}:{0}", Time::Reading(), true));
    CrashReports::SetUserId(AuthMgr::Instance().GetUserId());
    SetLoginStatus();
    ChannelHelper::Instance().RegisterLoginStatusChanged({this, &LoginMgr::SetLoginStatus});
    HideBusyLoading();
    if (!GameServer::Problem().empty()) TellServerProblem();
}

void LoginMgr::OnDestroy() {
    ToastMgr::StayBelow(0);
    if (clickedPlayGame && !isLoading) EnterPlayMode(false);
}

void LoginMgr::Update() {
    if (!_loadingScene) return;
    SetValue(loadingSlider, _loadingScene->Progress());
    SetText(loadingText, std::to_string(int(_loadingScene->Progress() * 100)) + "%");
}

void LoginMgr::ShowBusyLoading(std::string_view text) {
    SetText(busyText, text);
    Show(loading, true);
}
void LoginMgr::HideBusyLoading() {
    Show(loading, false);
}

void LoginMgr::OnServerTimeout() {
    constexpr int k_patience = 3;
    if (++TimeoutCnt >= k_patience) Fen_Server::GetInstance().SetCDNMode();
}

Task<> LoginMgr::LookForNotices() {
    std::optional<int> flags = co_await NoticeHelper::AskForNotices();
    if (!flags || IsLeaving() || isLoading) co_return;
    Show(NoticeButton, true);
    if (NoticeHelper::OpensByItself(NoticeScene::Login, *flags)) ShowNotice();
}

// ---- Who is signed in ----

void LoginMgr::SetLoginStatus() {
    AuthMgr& accounts = AuthMgr::Instance();
    bool isSignedIn = accounts.IsLogin(), canSignIn = !isSignedIn && accounts.SupportLogin();
    for (const Ref<Node>& node : loginGameObjects) Show(node, isSignedIn);
    for (const Ref<Node>& node : unLoginGameObjects) Show(node, canSignIn);
    SetText(userId, "UID:" + accounts.GetUserId());
    SetText(gameId, "GID:" + accounts.GetGameId());

    Show(YSXY_TIPS, canSignIn);
    if (!canSignIn) return SetChosen(Toggle_YSXY, true);
    if (HalyardBridge::Instance().GetChannelName() == "mi")
        SetChosen(Toggle_YSXY, ZoServices::GetDB().GetString(AuthMgr::k_agreement) == Build::Version());
}

void LoginMgr::OnYSXYToggle() {
    if (Toggle_YSXY->IsChosen()) ZoServices::GetDB().SetString(AuthMgr::k_agreement, Build::Version());
}

void LoginMgr::ShowLogin() {
    ClickLogin(LoginPlatformId::Default, HalyardBridge::Instance().GetChannelName() != "huawei");
}

void LoginMgr::ClickLogin(LoginPlatformId platform, bool silent) {
    LoggerManager::Logger().Debug("点击登录" + EnumText(platform), LoggerManager::NetWorkEventID);
    AuthMgr::Instance().LoginWithMethod({this,
                                         [this](bool success, bool) {
                                             SetLoginStatus();
                                             LogInfo(std::string("登录结果") + (success ? "True" : "False"));
                                             if (success) CoverSignIn().Forget();
                                         }},
                                        platform, silent);
}

/// The device is done, but the game's server may take longer.
Task<> LoginMgr::CoverSignIn() {
    co_await NextFrame();
    auto isOver = +[] { return !AuthMgr::Instance().GetGameAccount().IsSigningIn(); };
    if (IsLeaving() || isOver()) co_return;
    ShowBusyLoading(Texts::LogoinTips_1());
    co_await Until(isOver);
    if (!clickedPlayGame) HideBusyLoading();
}

void LoginMgr::OnLogout() {
    LoggerManager::Logger().Debug(std::string("点击登出按钮 clickedPlayGame=") +
                                  (clickedPlayGame ? "True" : "False"));
    if (clickedPlayGame) return;
    auto question = ModalGeneric2ButtonDefinition::Create(
        ScriptLocalization::Dialogs::Settings_OpenTipsButton(), Texts::LogoinTips_6());
    question->ConfirmCallback = {this, [this] {
                                     // The next player must agree again.
                                     ZoServices::GetDB().SetString(AuthMgr::k_agreement, "");
                                     SetChosen(Toggle_YSXY, false);
                                     AuthMgr::Instance().Logout();
                                 }};
    PopupManager::Show(question);
}

void LoginMgr::CopyUserId() {
    std::string text = AuthMgr::Instance().GetUserId();
    if (AuthMgr::Instance().IsLogin()) text += "\nGameID:" + AuthMgr::Instance().GetGameId();
    Device::CopyToClipboard(text);
    NativeMgr::Toast(Texts::CopyIDSuccess());
}

void LoginMgr::PrepareSignInPage() {
    auto with = [this](LoginPlatformId platform) {
        return LoginDialogDefinition::LoginAction{
            this, [=, this](Callback<void()>) { ClickLogin(platform, true); }};
    };
    using Id = LoginPlatformId;
    LoginContainer->InitFromDefinition(Make<LoginDialogDefinition>(
        with(Id::Google), with(Id::Apple), with(Id::QQ), with(Id::Wechat), with(Id::Facebook),
        Callback<void(Id)>{this, [this](Id platform) { ClickLogin(platform, true); }}));
}
void LoginMgr::HideLoginPanel() {
    LoginContainer->Hide();
}

// ---- Pages ----

void LoginMgr::ToggleLowMemoryAds() {
    PopupManager::Show("ModalDialogRamOptimizationInfo");
}

void LoginMgr::ShowNotice() {
    if (!loading->IsActiveSelf()) {  // otherwise whatever covers the panel will uncover it
        ShowBusyLoading("");
        NoticeHelper::RegisterCloseNotice({this, &LoginMgr::HideBusyLoading});
    }
    NoticeHelper::ShowNotice();
}

void LoginMgr::ShowResolution() {
    Component_ResolutionChange::Open();
}

void LoginMgr::ShowAutoSavePanel() {
    PopupManager::Show(Make<AutoSaveData_Definition>());
}

void LoginMgr::ShowUploadPanel() {
    if (!AuthMgr::Instance().IsLogin()) return ToastMgr::Toast(Texts::PleaseLogin());
    std::string folder = Files::Join(Places::Data(), AuthMgr::Instance().GetGameId());
    SyncDataFromDB save(Files::Join(folder, k_database));
    if (!save.GetData()) {
        LogError("没有数据库信息:" + save.QueryErrorMsg());
        return ToastMgr::Toast(ScriptLocalization::Get("Saves/Help_NoSave"));
    }
    const MetaInfoSaveData& worth = save.Summary();
    SetText(lbPower, ScriptLocalization::Get("Saves/Help_Stuck") + "\n" +
                         Format(Texts::Login_UpdateSave_Info(), worth.DragonPower, worth.Tiled, worth.Leaf,
                                worth.Gem, worth.Stone));
    Show(UploadPanel, true);
}
void LoginMgr::HideUploadPanel() {
    Show(UploadPanel, false);
}
void LoginMgr::ClickExit() {
    SendSave().Forget();
}
Task<> LoginMgr::SendSave() {
    bool isSure = co_await NativeMgr::Ins().ShowDialog(Localization::Get("Misc/Question_Title"),
                                                       Texts::Login_UpdateSave_Confirm(),
                                                       Texts::Button_Okay(), Texts::Button_Cancel());
    if (!isSure || IsLeaving()) co_return;
    HideUploadPanel();
    if (!AuthMgr::Instance().IsLogin()) co_return ToastMgr::Toast(Texts::PleaseLogin());
    ToastMgr::Toast(Texts::SavedataEmpty());
    co_await Logger::UploadUserData(true);
}
