#pragma once
#include <deque>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

class GDPRClientService;

/// The player's answer to whether he may be shown advertising made for him.
ENUM(ConsentStatus, NO_RESPONSE, ACCEPT, DENY)

/// What a dialog is shown with; each reads its own.
struct DialogOptions {
    bool SHOW_WITH_ALLOW_DENY = false;  // the consent dialog: a question, otherwise a switch
    bool EXISTING_PLAYER_FIRST_TIME_AFTER_CORVATH = false;  // the notice
    bool SKIP_CONSENT = false;                              // the privacy settings: without the consent
    std::string CONFIRMATION_EMAIL;
    bool SHOW_ENTER_EMAIL_ERROR = false;
    ConsentStatus CONSENT_STATUS = ConsentStatus::NO_RESPONSE;
    bool CONNECTION_ERROR = false;
};

/// Shows the dialogs of the data policy, one at a time or one after the other, over whatever the screen
/// shows, and tells what the player answers. What follows from that is up to `GDPRClientService`.
class GDPRDialogController : public Component {
public:
    ENUM_IN_CLASS(DialogType, None, Notice, Consent, PrivacySettings, ShowMyData, Confirmation, Success,
                  DeleteMyData, DeleteMyDataConfirmation, DeletedData, Error, GoogleUMPConsent)

    struct QueueStack {
        DialogType type = DialogType::None;
        DialogOptions options;
        Callback<void()> onLoad;                                // when the dialog has come
        Callback<void(GDPRDialogController&)> insteadOfDialog;  // runs in its place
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
        // The same for what comes next.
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
    /// In place of the present one, which nobody hears of. Nothing for the type that is there already.
    void ShowDialog(DialogType type, DialogOptions options = {}, Callback<void()> onLoad = {});
    /// The next one of the queue follows. `closed`: the player dismissed it without an answer.
    void HideDialog(bool closed);
    void ShowLoading();
    void HideLoading();

    /// The queue, which begins with the first call.
    DialogQueue& BuildQueue();
    /// Shows the next one; none is left when it answers `None`.
    DialogType Dequeue();
    /// What is shown now comes back after what takes its place.
    void PromoteCurrentIntoQueue() { BuildQueue().Promote(m_current); }
    /// The same after all others.
    void PutCurrentIntoQueue() { BuildQueue().Add(m_current); }

    /// Who decides what follows. Throws when there is none.
    void SetClientService(Ref<GDPRClientService> clientService);
    Ref<GDPRClientService> ClientService() const { return m_clientService; }

    // What the player answered. The dialog is still there when the event is told, and goes afterwards.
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

/// A dialog, as the controller sees it.
struct IGDPRControllerAware {
    virtual ~IGDPRControllerAware() = default;
    virtual void SetGDPRDialogController(Ref<GDPRDialogController> controller) = 0;
    virtual Ref<GDPRDialogController> GetGDPRDialogController() const = 0;
    // False when it refuses.
    virtual bool RequestShow(const DialogOptions& options) = 0;
    virtual bool RequestHide() = 0;
    virtual GDPRDialogController::DialogType GetDialogType() const = 0;
};

/// Stands in for the dialogs until the first one is needed: most players never see any.
class GDPR_DUMMY : public Component {
public:
    Ref<GDPRDialogController> Load();
};
