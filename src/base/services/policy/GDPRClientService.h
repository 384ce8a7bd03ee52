#pragma once
#include "core/services/AbstractService.h"
#include "engine/core/Callback.h"
#include "engine/core/Json.h"
#include "engine/core/Task.h"
#include "services/policy/DataPolicyPeers.h"
#include "services/policy/GDPRDialogController.h"

struct GDPRClientServiceConsts {
    static constexpr const char* k_sdkVersion = "0.3.14";
    static constexpr const char* k_publisher = "Corvath";  // whose terms the player accepts
    static constexpr double WAIT_TIME_BEFORE_CLOSE = 10;   // seconds, once the data is deleted
};

/// The player's say in what is kept of him.
struct IGDPRClientService {
    virtual ~IGDPRClientService() = default;
    /// Asks whether the player's data is to be deleted. False when that can't be done now.
    virtual bool ShowPrivacyPolicySettings() = 0;
    virtual void OverrideRollbackTimeScaleValue(float value) = 0;
    virtual ConsentStatus GetConsentStatus() const = 0;
    virtual bool IsEEAUser() const = 0;
};

/// Keeps the player's answers to the data policy, asks what is still open at the start, and deletes his data
/// when he wants it. Announces "gdpr-boot-complete" once he was asked, for which the whole boot waits.
class GDPRClientService : public AbstractService, public IGDPRClientService {
public:
    explicit GDPRClientService(DataPolicyPeers peers) : m_peers(std::move(peers)) {}
    void Start() override;

    bool ShowPrivacyPolicySettings() override;
    void OverrideRollbackTimeScaleValue(float value) override { rollbackTimeScale = value; }
    ConsentStatus GetConsentStatus() const override;
    bool IsEEAUser() const override;

    /// The speed of the game to which it is to go back after a dialog that stops it. None does so far.
    float RollbackTimeScale() const { return rollbackTimeScale; }
    static void setTimeScale(float scale);
    /// Asks by the device's own means.
    static Task<bool> ShowMyDataDialog(std::string title, std::string content, std::string confirm,
                                       std::string cancel);
    // After some time of the game, and after some of the clock.
    static void delayedCall(double seconds, Callback<void()> callback);
    static void delayedAction(double seconds, Callback<void()> callback);
    static std::string getLastLocale();
    static bool isTermsOfServiceStatusSynced();

    /// The dialogs, made anew when they went with their scene; none when the package hasn't them.
    Ref<GDPRDialogController> Dialogs();

private:
    using DialogType = GDPRDialogController::DialogType;
    using Next = GDPRDialogController::QueueStack;

    // The start.
    bool BuildDialogQueue(bool areTermsAccepted, ConsentStatus consent);
    void CompleteProcess();
    void OnPause(bool isPaused);

    // What the player answers.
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
    /// In the next frame: the dialog that has just answered must go first. It ends the wait, if there was
    /// one.
    Task<> ShowNext(Next next);
    /// True when the server can't be reached, which the player is told.
    bool ConnectionErrorOccured();
    Task<> ShowConnectionError();

    DataPolicyPeers m_peers;
    Ref<GDPRDialogController> dialogController;
    std::string originalLocale, currentLocale;
    float rollbackTimeScale = 1;
};
