#include "ui/settings/Modal_Settings.h"

#include <algorithm>

#include "account/AuthMgr.h"
#include "account/IUserService.h"
#include "ads/ReRir.h"
#include "core/app/Deployment.h"
#include "core/app/Utils.h"
#include "core/app/ZoApp.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LiveCalls.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/App.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "foundation/GlobalHelpers.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/GuiManager.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"
#include "services/policy/GDPRClientService.h"
#include "sound/AudioManager.h"
#include "text/LanguageManager.h"
#include "text/ScriptLocalization.h"
#include "ui/notices/NoticeHelper.h"
#include "worldmap/tips/TomeTip.h"

namespace Texts = ScriptLocalization::Script;

namespace {
void ShowStacked(const char* prefabName) {
    auto popup = ModalDialogDefinition::Create(prefabName);
    popup->CloseWithExternalTap = false;
    PopupManager::Show(popup);
}
void TellSuccess(std::string body) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Texts::SuccessExclamation(), std::move(body)));
}

/// When a store is reviewing the game, show an address, not a chat number.
bool IsServiceMailed() {
    const Deployment& operators = Deployment::Get();
    return operators.customerServiceNumber.empty() ||
           (Utils::IsInReview_Android() && !operators.customerServiceAddress.empty());
}
const std::string& ServiceContact() {
    return IsServiceMailed() ? Deployment::Get().customerServiceAddress
                             : Deployment::Get().customerServiceNumber;
}
/// The player can copy it.
Task<> ShowContact(std::string title, const char* term, std::string contact) {
    auto note =
        ModalGeneric1ButtonDefinition::Create(std::move(title), Format(Localization::Get(term), contact));
    note->ConfirmButtonLabel = Texts::CopyEmailButton();
    note->ConfirmButtonStyle = ButtonStyle::OrangeButton;
    if (!co_await PopupManager::ShowAsync(note)) co_return;
    Device::CopyToClipboard(contact);
    ToastMgr::Toast(Texts::CopyEmailSuccess());
}
}  // namespace

void Modal_Settings::Describe(Fields<Modal_Settings>& fields) {
    using T = Modal_Settings;
    fields.Add<&T::m_versionLabel>().Add<&T::m_userID>();
    fields.Add<&T::m_languageButtonLabel>();
    fields.Add<&T::m_padToggleContainer>()
        .Add<&T::m_notchUI>()
        .Add<&T::m_contact>()
        .Add<&T::m_service>()
        .Add<&T::m_hints>()
        .Add<&T::m_RestorePurchaseContainer>();
    fields.Add<&T::privatePolicyBtn>().Add<&T::privatePolicyBtn_CN>();
    fields.Add<&T::m_loginContainer>().Add<&T::m_loginApple>();
    fields.Add<&T::m_loginQQ>().Add<&T::m_loginWechat>();
    fields.Add<&T::m_IDButton>().Add<&T::m_IDlable>();
    fields.Handler("LoginDefault", &T::Login<LoginPlatformId::Google>)
        .Handler("LoginApple", &T::Login<LoginPlatformId::Apple>)
        .Handler("LoginQQ", &T::Login<LoginPlatformId::QQ>)
        .Handler("LoginWechat", &T::Login<LoginPlatformId::Wechat>);
    fields.Handler<&T::Event_BatterySettingsTapped>()
        .Handler<&T::Event_LanguageTapped>()
        .Handler<&T::Event_PicturesTapped>()
        .Handler<&T::Event_ResetTutorialTapped>()
        .Handler<&T::Event_RestorePurchasesButtonPressed>()
        .Handler<&T::EmailDeveloper_Confirmed>()
        .Handler<&T::Event_ContactUsWithEmailTapped>()
        .Handler<&T::Event_OpenHintsPageTapped>()
        .Handler<&T::CopyUserID>()
        .Handler<&T::OnClick_GDRPPrivacyPolicyButton>()
        .Handler<&T::OnClick_YSZC>()
        .Handler<&T::Event_Done>();
}

void Modal_Settings::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    definition->CloseWithExternalTap = false;
    definition->TransientPersist = true;  // the player returns to the same page
    // Another popup may have covered it.
    if (!std::exchange(m_isOpen, true)) {
        start_ShowSoldOutItemStatus = GameSettings::S().ShowSoldOutItemInShop;
        constexpr int k_atSettings = 2;
        if (Game::InWorld()) ReRir::ShowInsertAds(k_atSettings);
    }
    SetText(m_versionLabel, Format("v{0} b{1}", ZoApp::AppVersion(), ZoApp::AppBuildNumber()));
    SetText(m_userID, ZoServices::GetUserService().GetUserID());
    ShowLanguage();
    Show(m_padToggleContainer, GuiManager::Aspect4x3());
    Show(m_notchUI, Device::SafeArea().width < float(Screen::Width()));
    const Deployment& operators = Deployment::Get();
    Show(m_contact, !operators.feedbackAddress.empty());
    Show(m_service, !ServiceContact().empty());
    Show(m_hints, !operators.tipsPage.empty());
    Show(m_RestorePurchaseContainer, GetConfig().RestorePurchaseContainer);
    SetLoginActive(AuthMgr::Instance().SupportLogin() && !AuthMgr::Instance().IsLogin());
    bool isHuawei = HalyardBridge::Instance().GetChannelName() == "huawei";
    Show(privatePolicyBtn, !isHuawei);
    Show(privatePolicyBtn_CN, isHuawei);
}

void Modal_Settings::ShowLanguage() {
    SetText(m_languageButtonLabel, LanguageManager::GetCurrentLanguageName());
}

void Modal_Settings::SetLoginActive(bool active) {
    const AuthMgr& accounts = AuthMgr::Instance();
    const std::vector<LoginPlatformId> offered = accounts.SupportPlatform();
    for (auto& [way, platform] : {std::pair(m_loginContainer, LoginPlatformId::Google),
                                  {m_loginApple, LoginPlatformId::Apple},
                                  {m_loginQQ, LoginPlatformId::QQ},
                                  {m_loginWechat, LoginPlatformId::Wechat}})
        Show(way, active && std::ranges::count(offered, platform) > 0);
    Show(m_IDButton, accounts.SupportLogin() && !active);
    if (!accounts.IsLogin()) return;
    SetText(m_IDlable, accounts.GetUserId());
    ReRir::SetUserId(accounts.GetGameId());
}
template <LoginPlatformId Platform>
void Modal_Settings::Login() {
    OnShowEditProfileClicked(Platform, {this, [this] { SetLoginActive(false); }});
}

void Modal_Settings::OnDisable() {
    if (!std::exchange(m_isOpen, false) || Game::S().IsShuttingDown) return;
    ZoSaveLoad::SaveEssentials();
    if (GameSettings::S().ShowSoldOutItemInShop != start_ShowSoldOutItemStatus)
        GameEventSoldOutChanged::Fire();
}

void Modal_Settings::Event_BatterySettingsTapped() {
    ZoAnalyticsHelper::SendUIEvent("ModalSettings", "BatterySettings");
    ShowStacked("ModalBattery");
}
void Modal_Settings::Event_LanguageTapped() {
    ShowStacked("ModalLanguageChooser");
}
void Modal_Settings::Event_PicturesTapped() {
    ShowStacked("ModalDialogResolutionChange");
}

void Modal_Settings::Event_ResetTutorialTapped() {
    // Starting over is the red answer.
    auto question = ModalGeneric2ButtonDefinition::Create(
        Texts::Button_ResetTutorialQuestion(), Texts::Dialog_ResetTutorial_Body(), Texts::Button_Cancel());
    question->DeclineButtonLabel = Texts::Button_ResetTutorial();
    question->CancelCallback = [] {
        ZoAnalyticsHelper::SendUIEvent("ModalSettings", "ResetTutorial");
        GameSettings::S().TutorialOn = true;
        TomeTip::ResetAllProgress();
        TellSuccess(Texts::Dialog_ResetTutorialSuccess_Body());
        AudioManager::Play("SFX_OptionToggleOn");
    };
    PopupManager::Show(question);
}

void Modal_Settings::Event_RestorePurchasesButtonPressed() {
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::Dialog_RestorePurchases_Header(),
                                                          Texts::Dialog_RestorePurchases_Body(),
                                                          Texts::Dialog_RestorePurchases_ConfirmButton());
    question->ConfirmCallback = [] {
        LiveCalls::Get().RestorePurchases([](bool success) {
            PopupManager::Show(
                success ? ModalGeneric1ButtonDefinition::Create(Texts::Dialog_PurchasesRestored_Header(),
                                                                Texts::Dialog_PurchasesRestored_Body())
                        : ModalGeneric1ButtonDefinition::Create(Texts::Dialog_PurchasesRestoreFailed_Header(),
                                                                Texts::Dialog_PurchasesRestoreFailed_Body()));
        });
    };
    PopupManager::Show(question);
}

void Modal_Settings::EmailDeveloper_Confirmed() {
    if (!GlobalHelpers::SendFeedbackEmail_General("About Fablecrest!"))
        ShowContact(Localization::Get("Dialogs/Settings_ContactUs"), "Misc/Service_Address",
                    Deployment::Get().feedbackAddress)
            .Forget();
}
void Modal_Settings::Event_ContactUsWithEmailTapped() {
    ShowContact(Localization::Get("Misc/Service_Title"),
                IsServiceMailed() ? "Misc/Service_Address" : "Misc/Service_Number", ServiceContact())
        .Forget();
}
void Modal_Settings::Event_OpenHintsPageTapped() {
    ZoAnalyticsHelper::SendUIEvent("ModalSettings", "OpenHints");
    GetComponent<Component_NGUI_UITransition>()->Hide();
    NoticeHelper::ShowOutside(Localization::Get("Dialogs/Info_Popup_Desc"), Deployment::Get().tipsPage);
}
void Modal_Settings::CopyUserID() {
    Device::CopyToClipboard(AuthMgr::Instance().GetUserId());
    PopupManager::Show(ModalGeneric1ButtonDefinition::CreatePlain(Texts::CopyIDSuccess()));
}
void Modal_Settings::OnClick_GDRPPrivacyPolicyButton() {
    ZoServices::GetGDPRService().ShowPrivacyPolicySettings();
    Event_Done();
}
void Modal_Settings::OnClick_YSZC() {
    NoticeHelper::ShowYSZC(Localization::Get("Misc/Login_Privacy"), "yszc");
}
void Modal_Settings::Event_Done() {
    ZoAnalyticsHelper::SendUIEvent("ModalSettings", "Done");
    GetComponent<Component_NGUI_UITransition>()->Hide();
}

// ---- Frames per second ----

void Modal_Battery::TakeSaved(bool isHighPerformance) {
    constexpr const char* PREF_FLAG_RESET = "PerformanceResetDone";
    S().IsHighPerformance = isHighPerformance;
    if (ZoServices::IsReady() && !ZoServices::GetDB().GetBool(PREF_FLAG_RESET)) {
        ZoServices::GetDB().SetBool(PREF_FLAG_RESET, true, true);
        S().IsHighPerformance = false;
    }
    SetApplicationFrameRate();
}
void Modal_Battery::SetApplicationFrameRate() {
    int target = S().IsHighPerformance ? 60 : 30;
    App::SetFrameRate(target);
    LogInfo("Setting Target FPS to: " + std::to_string(target));
}

void Modal_Battery::Describe(Fields<Modal_Battery>& fields) {
    using T = Modal_Battery;
    fields.Require<&T::Battery_Label>().Require<&T::FPS_Label>();
    fields.Require<&T::m_performanceToggle>();
    fields.Handler<&T::Event_PerformanceToggled>()
        .Handler<&T::Event_OkayPressed>()
        .Handler<&T::Event_XPressed>();
}
void Modal_Battery::InitFromDefinition(Shared<ModalDialogDefinition>) {
    SetChosen(m_performanceToggle, S().IsHighPerformance);
    ShowBars(S().IsHighPerformance);
}
void Modal_Battery::ShowBars(bool isHigh) {
    constexpr std::string_view k_many = "||||||||||||", k_few = "||||||";
    SetText(Battery_Label, isHigh ? k_few : k_many);
    SetText(FPS_Label, isHigh ? k_many : k_few);
}
void Modal_Battery::Event_PerformanceToggled(bool isOn) {
    ZoAnalyticsHelper::SendUIEvent("ModalBattery", "Performance");
    ShowBars(isOn);
    AudioManager::Play(isOn ? "SFX_OptionToggleOn" : "SFX_OptionToggleOff");
}
void Modal_Battery::Event_OkayPressed() {
    ZoAnalyticsHelper::SendUIEvent("ModalBattery", "Okay");
    S().IsHighPerformance = m_performanceToggle->IsChosen();
    SetApplicationFrameRate();
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
void Modal_Battery::Event_XPressed() {
    ZoAnalyticsHelper::SendUIEvent("ModalBattery", "X");
    GetComponent<Component_NGUI_UITransition>()->Hide();
}
