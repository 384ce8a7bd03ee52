#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Callback.h"
#include "engine/core/Json.h"
#include "engine/core/Task.h"
#include "services/policy/DataPolicyPeers.h"
#include "services/policy/GDPRDialogController.h"

struct GDPRClientServiceConsts {
    static constexpr const char* k_sdkVersion = "0.3.14";
    static constexpr const char* k_publisher = "Corvath";  // the player accepts this company's terms
    static constexpr double WAIT_TIME_BEFORE_CLOSE = 10;   // seconds, after the data was deleted
};

/// Lets the player decide which data about them is kept.
struct IGDPRClientService {
    virtual ~IGDPRClientService() = default;
    /// Asks whether to delete the player's data. False if that can't be done now.
    virtual bool ShowPrivacyPolicySettings() = 0;
    virtual void OverrideRollbackTimeScaleValue(float value) = 0;
    virtual ConsentStatus GetConsentStatus() const = 0;
    virtual bool IsEEAUser() const = 0;
};

/// Keeps the player's answers to the data policy, asks the open questions at the start, and deletes the
/// player's data on request. Announces "gdpr-boot-complete" when all is answered; the boot waits for that.
class GDPRClientService : public AbstractService, public IGDPRClientService {
public:
    explicit GDPRClientService(DataPolicyPeers peers) : m_peers(std::move(peers)) {}
    void Start() override;

    bool ShowPrivacyPolicySettings() override;
    void OverrideRollbackTimeScaleValue(float value) override { rollbackTimeScale = value; }
    ConsentStatus GetConsentStatus() const override;
    bool IsEEAUser() const override;

    /// The game speed to return to after a dialog that stops the game. No dialog does so yet.
    float RollbackTimeScale() const { return rollbackTimeScale; }
    static void setTimeScale(float scale);
    /// Asks with the device's own dialog.
    static Task<bool> ShowMyDataDialog(std::string title, std::string content, std::string confirm,
                                       std::string cancel);
    // The first counts the game's time, the second real time.
    static void delayedCall(double seconds, Callback<void()> callback);
    static void delayedAction(double seconds, Callback<void()> callback);
    static std::string getLastLocale();
    static bool isTermsOfServiceStatusSynced();

    /// The dialogs, created again if their scene was unloaded; none if the package lacks them.
    Ref<GDPRDialogController> Dialogs();

private:
    using DialogType = GDPRDialogController::DialogType;
    using Next = GDPRDialogController::QueueStack;

    // The start.
    bool BuildDialogQueue(bool areTermsAccepted, ConsentStatus consent);
    void CompleteProcess();
    void OnPause(bool isPaused);

    // What the player answered.
    void OnTermOfServiceResult(bool accepted);
    void OnConsentResult(bool allowed);
    void OnConsentResultWithImmediateSync(bool changed, ConsentStatus status);
    void OnShowMyDataRequest();
    void OnShowMyData(std::string email);
    void OnRequestCode(std::optional<std::string> email);
    void OnConfirmation(std::string email, std::string code);
    void OnRequestNewCode(std::string email);
    void OnDeleteDataRequest(bool confirmed);
    void OnDeleteDataConfirmedRequest(bool confirmed);
    void OnDeletedDataResult();
    void OnDialogShow(DialogType type);
    void OnDialogHide(DialogType type, bool closed);
    void OpenTermsOfService(DialogType from);
    void OpenPrivacyPolicy(DialogType from);

    Task<> DeletePersonalData();
    template <class Request, class... Handlers>
    void Ask(void (IGDPRClientAPIAdapter::*operation)(Request, Handlers...), Request request,
             Callback<Next(const Json& userData)> answered);
    /// Waits a frame, as the dialog that has just answered must go first. Ends the waiting
    /// screen, if there is one.
    Task<> ShowNext(Next next);
    /// True if the server can't be reached; then the player is told.
    bool ConnectionErrorOccured();
    Task<> ShowConnectionError();

    DataPolicyPeers m_peers;
    Ref<GDPRDialogController> dialogController;
    std::string originalLocale, currentLocale;
    float rollbackTimeScale = 1;
};
