#include "services/policy/GDPRDialogs.h"

#include <unicode/uchar.h>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/platform/App.h"
#include "engine/text/Format.h"
#include "engine/text/Utf8.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "foundation/logging/LoggerManager.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/Translator.h"
#include "text/ScriptLocalization.h"

namespace {
bool IsWordCharacter(char32_t c) {
    return c == '-' || c == '_' || u_isalnum(UChar32(c)) || u_charType(UChar32(c)) == U_NON_SPACING_MARK;
}
/// The number of characters, if all of them can be part of a word; otherwise 0.
int WordLength(std::string_view text) {
    int length = 0;
    for (; !text.empty(); ++length)
        if (!IsWordCharacter(TakeCharacter(text))) return 0;
    return length;
}
}  // namespace

bool IsMailAddress(std::string_view text) {
    size_t at = text.find('@');
    if (at == text.npos || at == 0) return false;
    for (std::string_view part : Split(text.substr(0, at), '.'))
        if (!part.empty() && WordLength(part) == 0) return false;
    std::vector<std::string_view> domain = Split(text.substr(at + 1), '.');
    for (std::string_view part : domain)
        if (WordLength(part) == 0) return false;
    int last = WordLength(domain.back());
    return domain.size() > 1 && last >= 2 && last <= 4;
}

// ---- The questions at the start ----

void NoticeDialog::Describe(Fields<NoticeDialog>& fields) {
    fields.Inherit<GDPRDialog>().Require<&NoticeDialog::noticeBody>();
}
bool NoticeDialog::RequestShow(const DialogOptions& options) {
    showForExistingPlayers = options.EXISTING_PLAYER_FIRST_TIME_AFTER_CORVATH;
    SetText(noticeBody, Format(ScriptLocalization::Get("Policy/Notice_BodyForNewPlayers"),
                               GDPRClientServiceConsts::k_publisher));
    return GDPRDialog::RequestShow(options);
}
void NoticeDialog::CancelButtonPressed() {
    App::Quit();
}

void ConsentDialog::Describe(Fields<ConsentDialog>& fields) {
    using T = ConsentDialog;
    fields.Inherit<GDPRDialog>().Require<&T::consentBody>();
    fields.Require<&T::consentStatusTitle>();
    fields.Require<&T::footerAllowDeny>().Require<&T::footerOk>();
    fields.Require<&T::consentChangeStatusButton>();
    fields.Handler<&T::OkButtonPressed>().Handler<&T::StatusSwitched>();
}
bool ConsentDialog::RequestShow(const DialogOptions& options) {
    SetText(consentBody,
            Format(ScriptLocalization::Get("Policy/Consent_Body"), GDPRClientServiceConsts::k_publisher));
    consentStatus = options.CONSENT_STATUS;
    wipConsentStatus.reset();
    ShowStatus(consentStatus);
    SetChosen(consentChangeStatusButton, consentStatus == ConsentStatus::ACCEPT);
    Show(footerAllowDeny, options.SHOW_WITH_ALLOW_DENY);
    Show(footerOk, !options.SHOW_WITH_ALLOW_DENY);
    return GDPRDialog::RequestShow(options);
}
void ConsentDialog::ShowStatus(ConsentStatus status) {
    SetText(consentStatusTitle,
            Translator::Instance().GetPhrase(status == ConsentStatus::ACCEPT ? "Consent_On" : "Consent_Off"));
}
void ConsentDialog::StatusSwitched(bool isOn) {
    wipConsentStatus = isOn ? ConsentStatus::ACCEPT : ConsentStatus::DENY;
    ShowStatus(*wipConsentStatus);
}
void ConsentDialog::OkButtonPressed() {
    ConsentStatus chosen = std::exchange(wipConsentStatus, {}).value_or(consentStatus);
    m_controller->HideDialogWithConsentResultWithImmediateSync(chosen != consentStatus, chosen);
}

// ---- The privacy settings ----

void PrivacySettingsDialog::Describe(Fields<PrivacySettingsDialog>& fields) {
    using T = PrivacySettingsDialog;
    fields.Inherit<GDPRDialog>().Handler<&T::TermsOfServicePressed>();
    fields.Handler<&T::PrivacyPolicyPressed>();
    fields.Handler<&T::DeleteMyDataPressed>();
    fields.Handler<&T::ShowMyDataPressed>();
    fields.Handler<&T::ChangeConsentStatusPressed>();
}
bool PrivacySettingsDialog::RequestShow(const DialogOptions& options) {
    constexpr float k_short = 730, k_long = 863;
    Ref<UiWidget> page = GetComponent<UiWidget>();
    page->SetSize({page->Size().x, options.SKIP_CONSENT ? k_short : k_long});
    consentStatus = options.CONSENT_STATUS;
    return GDPRDialog::RequestShow(options);
}
void PrivacySettingsDialog::TermsOfServicePressed() {
    m_controller->HandleTermsOfServiceOpenRequest(DialogType::PrivacySettings);
    m_controller->HideDialog(false);
}
void PrivacySettingsDialog::PrivacyPolicyPressed() {
    m_controller->HandlePrivacyPolicyOpenRequest(DialogType::PrivacySettings);
    m_controller->HideDialog(false);
}
void PrivacySettingsDialog::DeleteMyDataPressed() {
    LoggerManager::Logger().Debug("点击删除数据按钮");
    m_controller->ShowDialog(DialogType::DeleteMyData);
}
void PrivacySettingsDialog::ChangeConsentStatusPressed() {
    m_controller->ShowDialog(DialogType::Consent, {.CONSENT_STATUS = consentStatus});
}

// ---- A copy of the player's data ----

void ShowMyDataDialog::Describe(Fields<ShowMyDataDialog>& fields) {
    using T = ShowMyDataDialog;
    fields.Inherit<GDPRDialog>().Require<&T::emailInputField>();
    fields.Require<&T::errorMessage>().Handler<&T::Typed>();
    fields.Handler<&T::EnterCodePressed>();
}
bool ShowMyDataDialog::RequestShow(const DialogOptions& options) {
    emailInputField->SetValue("");
    Show(errorMessage, options.SHOW_ENTER_EMAIL_ERROR);
    return GDPRDialog::RequestShow(options);
}
void ShowMyDataDialog::ConfirmButtonPressed() {
    const std::string& address = emailInputField->Value();
    if (!IsMailAddress(address)) return Show(errorMessage, true);
    m_controller->HideDialogWithShowMyDataResult(address);
}
void ShowMyDataDialog::EnterCodePressed() {
    const std::string& address = emailInputField->Value();
    m_controller->HideDialogWithEnterCodeRequest(IsMailAddress(address) ? std::optional(address)
                                                                        : std::nullopt);
}
void ShowMyDataDialog::Typed() {
    Show(errorMessage, false);
}

void ConfirmationDialog::Describe(Fields<ConfirmationDialog>& fields) {
    using T = ConfirmationDialog;
    fields.Inherit<GDPRDialog>().Require<&T::codeInputField>();
    fields.Require<&T::errorMessage>().Handler<&T::Typed>();
    fields.Handler<&T::NewCodePressed>();
}
bool ConfirmationDialog::RequestShow(const DialogOptions& options) {
    if (options.CONFIRMATION_EMAIL.empty()) {
        m_controller->ShowDialog(DialogType::ShowMyData, {.SHOW_ENTER_EMAIL_ERROR = true});
        return false;
    }
    email = options.CONFIRMATION_EMAIL;
    codeInputField->SetValue("");
    Show(errorMessage, false);
    return GDPRDialog::RequestShow(options);
}
void ConfirmationDialog::ConfirmButtonPressed() {
    const std::string& code = codeInputField->Value();
    if (code.empty()) return Show(errorMessage, true);
    m_controller->HideDialogWithConfirmationResult(email, code);
}
void ConfirmationDialog::Typed() {
    Show(errorMessage, false);
}

// ---- The end of the player's data ----

void DeleteMyDataConfirmationDialog::OnEnable() {
    UiIntent::RenewUnasked(*GetNode(), 0);  // whoever just keeps clicking hasn't read it, wherever they click
}
void DeleteMyDataConfirmationDialog::ConfirmButtonPressed() {
    LoggerManager::Logger().Debug("点击删除数据按钮,确认!!");
    m_controller->HideDialogWithDeleteMyDataResult(true);
}

void ErrorDialog::Describe(Fields<ErrorDialog>& fields) {
    fields.Inherit<GDPRDialog>().Require<&ErrorDialog::errorTitle>();
    fields.Require<&ErrorDialog::errorBody>();
}
bool ErrorDialog::RequestShow(const DialogOptions& options) {
    std::string error = options.CONNECTION_ERROR ? "Policy/Connection_Error_" : "Policy/Error_";
    SetText(errorTitle, ScriptLocalization::Get(error + "Title"));
    SetText(errorBody, ScriptLocalization::Get(error + "Body"));
    return GDPRDialog::RequestShow(options);
}

// ---- Links ----

void TextClickHandler::OnUiClick() {
    if (Ref<UiLabel> text = GetComponent<UiLabel>())
        Open(text->LinkUnderFinger());
    else
        LogError("TextClickHandler needs a UiLabel on its node.");
}

void TextClickHandler::Open(std::string_view link) {
    constexpr int k_levels = 5;  // including its own
    Ref<Node> node = GetNode();
    for (int level = 0; !dialogRoot && node && level < k_levels; ++level, node = node->Parent())
        if (node->Name().ends_with("Dialog")) dialogRoot = node;
    Ref<IGDPRControllerAware> dialog =
        dialogRoot ? dialogRoot->GetComponent<IGDPRControllerAware>() : nullptr;
    if (!dialog) return LogError("TextClickHandler should be used with IGDPRControllerAware.");
    Ref<GDPRDialogController> controller = dialog->GetGDPRDialogController();
    GDPRDialogController::DialogType type = dialog->GetDialogType();
    if (link == "tosLink") controller->HandleTermsOfServiceOpenRequest(type);
    if (link == "privacyPolicyLink") controller->HandlePrivacyPolicyOpenRequest(type);
    if (link == "quillPrivacyPolicyLink") controller->HandleQuillPrivacyPolicyOpenRequest(type);
    if (link == "legalAds") controller->HandleLegalAdsOpenRequest(type);
}

void RegisterGDPRDialogs() {
    RegisterComponent<GDPRDialogController>();
    RegisterComponent<GDPR_DUMMY>();
    RegisterComponent<NoticeDialog>();
    RegisterComponent<ConsentDialog>();
    RegisterComponent<PrivacySettingsDialog>();
    RegisterComponent<ShowMyDataDialog>();
    RegisterComponent<ConfirmationDialog>();
    RegisterComponent<SuccessDialog>();
    RegisterComponent<DeleteMyDataDialog>();
    RegisterComponent<DeleteMyDataConfirmationDialog>();
    RegisterComponent<DeletedDataDialog>();
    RegisterComponent<ErrorDialog>();
    RegisterComponent<GoogleUMPConsent>();
    RegisterComponent<TextClickHandler>();
}
