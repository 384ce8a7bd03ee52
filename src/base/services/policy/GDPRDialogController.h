#pragma once
#include <deque>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

class GDPRClientService;

/// The player's answer to whether they may be shown personalised advertising.
ENUM(ConsentStatus, NO_RESPONSE, ACCEPT, DENY)

/// The options that a dialog is shown with; each dialog reads its own.
struct DialogOptions {
    bool SHOW_WITH_ALLOW_DENY = false;  // for consent: asks a question instead of showing a switch
    bool EXISTING_PLAYER_FIRST_TIME_AFTER_CORVATH = false;  // for the notice
    bool SKIP_CONSENT = false;                              // for the privacy settings: without the consent
    std::string CONFIRMATION_EMAIL;
    bool SHOW_ENTER_EMAIL_ERROR = false;
    ConsentStatus CONSENT_STATUS = ConsentStatus::NO_RESPONSE;
    bool CONNECTION_ERROR = false;
};

/// Shows the dialogs of the data policy, one at a time or one after the other, on top of the current screen,
/// and reports the player's answers. `GDPRClientService` decides what follows from them.
class GDPRDialogController : public Component {
public:
    ENUM_IN_CLASS(DialogType, None, Notice, Consent, PrivacySettings, ShowMyData, Confirmation, Success,
                  DeleteMyData, DeleteMyDataConfirmation, DeletedData, Error, GoogleUMPConsent)

    struct QueueStack {
        DialogType type = DialogType::None;
        DialogOptions options;
        Callback<void()> onLoad;                                // called when the dialog has appeared
        Callback<void(GDPRDialogController&)> insteadOfDialog;  // runs instead of the dialog
    };
    class DialogQueue {
    public:
        DialogQueue& Add(QueueStack entry) {
            m_entries.push_back(std::move(entry));
            return *this;
        }
        DialogQueue& Add(DialogType type, DialogOptions options = {}, Callback<void()> onLoad = {}) {
            return Add({type, std::move(options), std::move(onLoad), {}});
        }
        DialogQueue& Add(DialogType type, Callback<void(GDPRDialogController&)> insteadOfDialog) {
            return Add({type, {}, {}, std::move(insteadOfDialog)});
        }
        // Adds an entry at the front of the queue.
        DialogQueue& Promote(QueueStack entry) {
            m_entries.push_front(std::move(entry));
            return *this;
        }
        DialogQueue& Promote(DialogType type, DialogOptions options = {}, Callback<void()> onLoad = {}) {
            return Promote({type, std::move(options), std::move(onLoad), {}});
        }
        DialogQueue& Promote(DialogType type, Callback<void(GDPRDialogController&)> insteadOfDialog) {
            return Promote({type, {}, {}, std::move(insteadOfDialog)});
        }

    private:
        friend class GDPRDialogController;
        std::deque<QueueStack> m_entries;
    };

    DialogType CurrentDialogType() const { return m_current.type; }
    /// Replaces the current dialog without reporting an answer. Does nothing if this type is already shown.
    void ShowDialog(DialogType type, DialogOptions options = {}, Callback<void()> onLoad = {});
    /// The next dialog in the queue follows. `closed`: the player dismissed it without an answer.
    void HideDialog(bool closed);
    void ShowLoading();
    void HideLoading();

    /// The queue, created by the first call.
    DialogQueue& BuildQueue();
    /// Shows the next dialog; returns `None` if there is none left.
    DialogType Dequeue();
    /// The current dialog comes back after the one that replaces it.
    void PromoteCurrentIntoQueue() { BuildQueue().Promote(m_current); }
    /// The current dialog comes back after all others.
    void PutCurrentIntoQueue() { BuildQueue().Add(m_current); }

    /// Sets who decides what follows. Throws if there is none.
    void SetClientService(Ref<GDPRClientService> clientService);
    Ref<GDPRClientService> ClientService() const { return m_clientService; }

    // What the player answered. The dialog is still there during the event, and closes afterwards.
    void HideDialogWithTermsOfServiceResult(bool accepted) { Answer(OnTermOfServiceResult, accepted); }
    void HideDialogWithConsentResult(bool allowed) { Answer(OnConsentResult, allowed); }
    void HideDialogWithConsentResultWithImmediateSync(bool changed, ConsentStatus status) {
        Answer(OnConsentResultWithImmediateSync, changed, status);
    }
    void HideDialogWithShowMyDataResult(std::string email) { Answer(OnShowMyData, email); }
    void HideDialogWithEnterCodeRequest(std::optional<std::string> email) { Answer(OnRequestCode, email); }
    void HideDialogWithConfirmationResult(std::string email, std::string code) {
        Answer(OnConfirmation, email, code);
    }
    void HideDialogWithNewCodeRequest(std::string email) { Answer(OnRequestNewCode, email); }
    void HideDialogWithShowMyDataRequest() { Answer(OnShowMyDataRequest); }
    void HideDialogWithDeleteMyDataRequestResult(bool confirmed) { Answer(OnDeleteDataRequest, confirmed); }
    void HideDialogWithDeleteMyDataResult(bool confirmed) { Answer(OnDeleteDataConfirmedRequest, confirmed); }
    void HideDialogWithDeletedDataResult() { Answer(OnDeletedDataResult); }

    // Pages that the player wants to read. The dialog stays.
    void HandleTermsOfServiceOpenRequest(DialogType from) { OnTermsOfServiceOpenRequest(from); }
    void HandlePrivacyPolicyOpenRequest(DialogType from) { OnPrivacyPolicyOpenRequest(from); }
    void HandleQuillPrivacyPolicyOpenRequest(DialogType from) { OnQuillPrivacyPolicyOpenRequest(from); }
    void HandleLegalAdsOpenRequest(DialogType from) { OnLegalAdsOpenRequest(from); }

    Event<> OnQueueCompleted;
    Event<bool> OnTermOfServiceResult, OnConsentResult;
    Event<bool, ConsentStatus> OnConsentResultWithImmediateSync;
    Event<std::string> OnShowMyData, OnRequestNewCode;
    Event<std::string, std::string> OnConfirmation;
    Event<std::optional<std::string>> OnRequestCode;
    Event<> OnShowMyDataRequest, OnDeletedDataResult;
    Event<bool> OnDeleteDataRequest, OnDeleteDataConfirmedRequest;
    Event<DialogType> OnShow;
    Event<DialogType, bool> OnHide;
    Event<DialogType> OnTermsOfServiceOpenRequest, OnPrivacyPolicyOpenRequest,
        OnQuillPrivacyPolicyOpenRequest, OnLegalAdsOpenRequest;

    static void Describe(Fields<GDPRDialogController>& fields);

private:
    template <class... Args, class... Values>
    void Answer(const Event<Args...>& event, const Values&... values) {
        event(values...);
        HideDialog(false);
    }
    void LoadDialogs();
    Ref<Node> DialogOf(DialogType type);
    bool IsLoading() const { return m_screens && m_screens->loadingIndicator->IsActiveSelf(); }

    Ref<Node> loadingIndicator;
    Ref<Node> noticeDialog, consentDialog, privacySettingsDialog, showMyDataDialog, confirmationDialog,
        successDialog, deleteMyDataDialog, deleteMyDataConfirmationDialog, deletedDataDialog, errorDialog,
        googleUMPConsentDialog;
    Ref<GDPRDialogController> m_screens;  // the template of the dialogs, with the references above
    bool m_isInitialised = false;
    QueueStack m_current;
    std::optional<DialogQueue> m_queue;
    Ref<GDPRClientService> m_clientService;
};

/// A dialog, as seen by the controller.
struct IGDPRControllerAware {
    virtual ~IGDPRControllerAware() = default;
    virtual void SetGDPRDialogController(Ref<GDPRDialogController> controller) = 0;
    virtual Ref<GDPRDialogController> GetGDPRDialogController() const = 0;
    // False when it refuses.
    virtual bool RequestShow(const DialogOptions& options) = 0;
    virtual bool RequestHide() = 0;
    virtual GDPRDialogController::DialogType GetDialogType() const = 0;
};

/// Stands in for the dialogs until the first one is needed, as most players never see any.
class GDPR_DUMMY : public Component {
public:
    Ref<GDPRDialogController> Load();
};
