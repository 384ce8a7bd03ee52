#pragma once
#include <optional>
#include <string_view>

#include "engine/ui/UiTouchBox.h"
#include "services/policy/GDPRDialogController.h"

class UiInput;
class UiLabel;
class UiToggle;
class UiWidget;

/// Whether a text looks like a mail address: "fern@mill.example.org", with two to four
/// characters after the last dot.
bool IsMailAddress(std::string_view text);

// The dialogs of the data policy. Their texts and looks come from their templates, whose buttons call the
// same functions as the plain dialogs: `ConfirmButtonPressed` and so on.

template <GDPRDialogController::DialogType type>
class GDPRDialog : public Component, public IGDPRControllerAware {
public:
    using DialogType = GDPRDialogController::DialogType;

    void SetGDPRDialogController(Ref<GDPRDialogController> controller) override { m_controller = controller; }
    Ref<GDPRDialogController> GetGDPRDialogController() const override { return m_controller; }
    DialogType GetDialogType() const override { return type; }
    bool RequestShow(const DialogOptions&) override {
        GetNode()->SetActive(true);
        return true;
    }
    bool RequestHide() override {
        GetNode()->SetActive(false);
        return true;
    }
    virtual void ConfirmButtonPressed() { m_controller->HideDialog(false); }
    virtual void CancelButtonPressed() {}
    virtual void CloseButtonPressed() { m_controller->HideDialog(true); }
    static void Describe(Fields<GDPRDialog>& fields) {
        fields.Handler("ConfirmButtonPressed", &GDPRDialog::ConfirmButtonPressed)
            .Handler("CancelButtonPressed", &GDPRDialog::CancelButtonPressed)
            .Handler("CloseButtonPressed", &GDPRDialog::CloseButtonPressed);
    }

protected:
    Ref<GDPRDialogController> m_controller;
};

/// The terms of service. Players who don't accept them can only leave.
class NoticeDialog : public GDPRDialog<GDPRDialogController::DialogType::Notice> {
public:
    bool RequestShow(const DialogOptions& options) override;
    void ConfirmButtonPressed() override { m_controller->HideDialogWithTermsOfServiceResult(true); }
    void CancelButtonPressed() override;
    /// Whether the player already played before these terms.
    bool IsForExistingPlayer() const { return showForExistingPlayers; }
    static void Describe(Fields<NoticeDialog>& fields);

private:
    Ref<UiLabel> noticeBody;
    bool showForExistingPlayers = false;
};

/// Personalised advertising. As a question it has two answers, as a setting a switch.
class ConsentDialog : public GDPRDialog<GDPRDialogController::DialogType::Consent> {
public:
    bool RequestShow(const DialogOptions& options) override;
    void ConfirmButtonPressed() override { m_controller->HideDialogWithConsentResult(true); }
    void CancelButtonPressed() override { m_controller->HideDialogWithConsentResult(false); }
    void OkButtonPressed();
    void StatusSwitched(bool isOn);
    static void Describe(Fields<ConsentDialog>& fields);

private:
    void ShowStatus(ConsentStatus status);

    Ref<UiLabel> consentBody, consentStatusTitle;
    Ref<Node> footerAllowDeny, footerOk;
    Ref<UiToggle> consentChangeStatusButton;
    ConsentStatus consentStatus = ConsentStatus::NO_RESPONSE;
    std::optional<ConsentStatus> wipConsentStatus;  // chosen, but not yet confirmed
};

class PrivacySettingsDialog : public GDPRDialog<GDPRDialogController::DialogType::PrivacySettings> {
public:
    bool RequestShow(const DialogOptions& options) override;
    void TermsOfServicePressed();
    void PrivacyPolicyPressed();
    void DeleteMyDataPressed();
    void ShowMyDataPressed() { m_controller->HideDialogWithShowMyDataRequest(); }
    void ChangeConsentStatusPressed();
    static void Describe(Fields<PrivacySettingsDialog>& fields);

private:
    ConsentStatus consentStatus = ConsentStatus::NO_RESPONSE;
};

/// Asks where to send a copy of the player's data.
class ShowMyDataDialog : public GDPRDialog<GDPRDialogController::DialogType::ShowMyData> {
public:
    bool RequestShow(const DialogOptions& options) override;
    void ConfirmButtonPressed() override;
    void EnterCodePressed();
    void Typed();
    static void Describe(Fields<ShowMyDataDialog>& fields);

private:
    Ref<UiInput> emailInputField;
    Ref<Node> errorMessage;
};

/// Asks for the code that was sent to that address.
class ConfirmationDialog : public GDPRDialog<GDPRDialogController::DialogType::Confirmation> {
public:
    /// Without an address it refuses, and the dialog that asks for one is shown instead.
    bool RequestShow(const DialogOptions& options) override;
    void ConfirmButtonPressed() override;
    void NewCodePressed() { m_controller->HideDialogWithNewCodeRequest(email); }
    void Typed();
    static void Describe(Fields<ConfirmationDialog>& fields);

private:
    Ref<UiInput> codeInputField;
    Ref<Node> errorMessage;
    std::string email;
};

class SuccessDialog : public GDPRDialog<GDPRDialogController::DialogType::Success> {};

class DeleteMyDataDialog : public GDPRDialog<GDPRDialogController::DialogType::DeleteMyData> {
public:
    void ConfirmButtonPressed() override { m_controller->HideDialogWithDeleteMyDataRequestResult(true); }
    void CancelButtonPressed() override { m_controller->HideDialogWithDeleteMyDataRequestResult(false); }
};

class DeleteMyDataConfirmationDialog
    : public GDPRDialog<GDPRDialogController::DialogType::DeleteMyDataConfirmation> {
public:
    void OnEnable() override;
    void ConfirmButtonPressed() override;
    void CancelButtonPressed() override { m_controller->HideDialogWithDeleteMyDataResult(false); }
};

class DeletedDataDialog : public GDPRDialog<GDPRDialogController::DialogType::DeletedData> {
public:
    void ConfirmButtonPressed() override { m_controller->HideDialogWithDeletedDataResult(); }
};

class ErrorDialog : public GDPRDialog<GDPRDialogController::DialogType::Error> {
public:
    bool RequestShow(const DialogOptions& options) override;
    static void Describe(Fields<ErrorDialog>& fields);

private:
    Ref<UiLabel> errorTitle, errorBody;
};

/// A placeholder for a form that some platforms provide. This one doesn't, so it never shows.
class GoogleUMPConsent : public GDPRDialog<GDPRDialogController::DialogType::GoogleUMPConsent> {
public:
    bool RequestShow(const DialogOptions&) override { return false; }
    bool RequestHide() override { return true; }
};

/// Opens the links in a dialog's text. It is on the text's node, whose dialog has a name
/// that ends with "Dialog".
class TextClickHandler : public Component, public IUiTouchable {
public:
    void OnUiClick() override;
    void Open(std::string_view link);

private:
    Ref<Node> dialogRoot;
};

void RegisterGDPRDialogs();
