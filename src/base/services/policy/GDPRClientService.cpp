#include "services/policy/GDPRClientService.h"

#include "account/IUserService.h"
#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/app/ZoApp.h"
#include "core/services/EventDispatcher.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Resources.h"
#include "engine/platform/App.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/templates/Template.h"
#include "engine/text/Format.h"
#include "foundation/logging/ZoLogger.h"
#include "platform/NativeMgr.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"
#include "services/IAnalyticsService.h"
#include "services/policy/GDPRRecords.h"
#include "services/policy/Translator.h"

namespace {
constexpr const char *k_canvas = "GDPRCanvas_Legacy_Dummy", *k_networkList = "NetworkList";

// In the key-value store.
constexpr const char *k_termsAccepted = "data_policy_terms_of_services_status",
                     *k_consent = "data_policy_consent_status",
                     *k_originalLocale = "data_policy_original_locale",
                     *k_lastLocale = "data_policy_last_locale",
                     *k_consentShown = "data_policy_consent_showed_once",
                     *k_termsSynced = "terms_of_services_status_synced",
                     *k_consentSynced = "consent_status_synced",
                     *k_adNetworks = "consent_last_read_ad_network_list",
                     *k_adNetworksVersion = "consent_last_controlled_app_version_network_list";

LogWriter Logger() {
    return ZoLogger::GetLogWriter("GDPRClientService");
}
bool SkipsConsent() {
    return Context::GetData("GDPRClientService", "GDPRSkipConsentApproval").AsBool();
}
bool IsJapanese() {
    return Device::Language() == SystemLanguage::Japanese;  // has other laws, so there are no questions
}
IPersistencyService& Store() {
    return ZoServices::GetDB();
}

void SetConsent(ConsentStatus status) {
    Store().SetInt(k_consent, int(status), true);
}
void DispatchConsent(const std::string& event) {
    EventDispatcher::DispatchEvent(event,
                                   {{event + "-payload-concent-status", ToText(Store().GetInt(k_consent))},
                                    {"sdk_version", GDPRClientServiceConsts::k_sdkVersion}});
}

/// Reports how far players get.
void SendEvent(const std::string& type, const std::string& step) {
    auto* analyticsService = ServiceLocator::Instance().TryGetService<IAnalyticsService>();
    if (!analyticsService) return Logger().Critical("Service dependency did not work");
    analyticsService->TrackEvent(
        "gdpr_funnel",
        {{"type", type}, {"step", step}, {"sdk_version", GDPRClientServiceConsts::k_sdkVersion}});
}

void SetLastReadAdNetworks() {
    std::optional<std::string> list = Resources::Load(k_networkList, Resources::k_text);
    if (!list) return Logger().Debug("[GDPR] Network list is null");
    Logger().Debug("[GDPR] Last read ad network list saved");
    Store().SetString(k_adNetworks, *list);
    Store().SetString(k_adNetworksVersion, ZoApp::AppVersion());
}

bool IsAdNetworksChanged() {
    if (Store().GetString(k_adNetworksVersion) == ZoApp::AppVersion()) return false;
    std::optional<std::string> list = Resources::Load(k_networkList, Resources::k_text);
    if (!list) {
        Logger().Debug("[GDPR] Generated network list is null");
        return false;
    }
    std::string last = Store().GetString(k_adNetworks);
    if (last.empty()) {
        Logger().Debug("[GDPR] Last read network list is empty");
        return true;
    }
    auto now = FromJsonText<AdNetworkList>(*list), before = FromJsonText<AdNetworkList>(last);
    if (!now || !before || !now->Equals(*before)) return true;
    Store().SetString(k_adNetworksVersion, ZoApp::AppVersion());
    return false;
}

/// Whether the player must be asked. They are asked again if the networks have changed.
bool IsConsentVisible(ConsentStatus consent) {
    bool isFirstTime = consent == ConsentStatus::NO_RESPONSE, wasShown = Store().GetBool(k_consentShown);
    bool isChanged = IsAdNetworksChanged(), isVisible = isChanged || (isFirstTime && !wasShown);
    Logger().Debug(
        Format("Consent Visibility Status Detection for EEA User: {0} (First Time = {1}, Showed "
               "Once = {2}), Is Ad Network List Changed : {3}",
               isVisible, isFirstTime, wasShown, isChanged));
    return isVisible;
}

Task<> CallAfter(Task<> wait, Callback<void()> callback) {
    co_await wait;
    callback();
}

template <class Request>
Request Filled() {
    Request request;
    request.AppID = ZoApp::AppID();
    request.AppVersion = ZoApp::AppVersion();
    request.Platform = ZoApp::PlatformStr();
    request.SDKVersion = GDPRClientServiceConsts::k_sdkVersion;
    request.UserID = ZoServices::GetUserService().GetUserID();
    request.Language = EnumText(Device::Language());
    return request;
}
}  // namespace

// ---- The start ----

void GDPRClientService::Start() {
    const ServiceLocator& services = ServiceLocator::Instance();
    if (!services.HasService<IPersistencyService>() || !services.HasService<IUserService>())
        return Logger().Critical("Service dependency did not work");

    originalLocale = currentLocale = Device::Locale();
    Store().SetBool(k_termsAccepted, true, true);
    SetConsent(ConsentStatus::ACCEPT);
    Store().SetString(k_originalLocale, originalLocale);
    Store().SetBool(k_consentShown, true);
    SetLastReadAdNetworks();

    Translator::SwitchTranslationViaSystemLanguage(Device::Language());
    App::Focused().Add({this, [](bool isFocused) {
                            if (isFocused) Translator::SwitchTranslationViaSystemLanguage(Device::Language());
                        }});
    if (Json value = Context::GetData("GDPRClientService", "RollbackTimeScaleValue"); value.IsNumber())
        rollbackTimeScale = float(value.AsFloat());
    else
        Logger().Warning(
            "Context has not been initialised with rollback time scale value. It will be set to 1f.");
    if (BuildDialogQueue(Store().GetBool(k_termsAccepted), GetConsentStatus())) {
        dialogController->OnQueueCompleted.Add({this, &GDPRClientService::CompleteProcess});
        dialogController->Dequeue();
    } else {
        CompleteProcess();
    }
    Store().SetString(k_lastLocale, currentLocale);
}

bool GDPRClientService::BuildDialogQueue(bool areTermsAccepted, ConsentStatus consent) {
    bool needsNotice = originalLocale.empty() || (!areTermsAccepted && !IsJapanese());
    bool needsConsent = !IsJapanese() && IsConsentVisible(consent) && !SkipsConsent();
    if ((!needsNotice && !needsConsent) || !Dialogs()) return false;
    GDPRDialogController::DialogQueue& queue = dialogController->BuildQueue();
    if (needsNotice)
        queue.Add(DialogType::Notice, {.EXISTING_PLAYER_FIRST_TIME_AFTER_CORVATH = areTermsAccepted});
    if (needsNotice && areTermsAccepted) Store().SetBool(k_termsSynced, false, true);
    if (needsConsent) queue.Add(DialogType::Consent, {.SHOW_WITH_ALLOW_DENY = true});
    LogInfo(Format("Skip GDPR, isEEA:{0}", !currentLocale.empty() && IsEEAUser()));
    return true;
}

/// There are no questions left.
void GDPRClientService::CompleteProcess() {
    if (dialogController)
        dialogController->OnQueueCompleted.Remove({this, &GDPRClientService::CompleteProcess});
    if (m_peers.isServerReachable()) {
        Store().SetBool(k_consentSynced, true, true);
        Store().SetBool(k_termsSynced, true, true);
    }
    if (!Store().GetBool(k_consentShown) || GetConsentStatus() == ConsentStatus::NO_RESPONSE)
        App::Paused().Add({this, &GDPRClientService::OnPause});
    delayedCall(0.1, [] { DispatchConsent("gdpr-boot-complete"); });
}

/// Players who have moved to another country may have to be asked.
void GDPRClientService::OnPause(bool isPaused) {
    std::string locale = Device::Locale();
    if (isPaused || locale == currentLocale) return;
    originalLocale = std::exchange(currentLocale, locale);
    Store().SetString(k_lastLocale, currentLocale);
    Store().SetString(k_originalLocale, originalLocale);
    if (BuildDialogQueue(true, GetConsentStatus())) dialogController->Dequeue();
}

// ---- Queries by others ----

bool GDPRClientService::ShowPrivacyPolicySettings() {
    bool isReachable = m_peers.isServerReachable();
    if (!Dialogs()) {
        if (!isReachable)
            Logger().Critical("Internet is not reachable and DialogController is not instantiating.");
        return false;
    }
    if (!isReachable) {
        dialogController->ShowDialog(DialogType::Error, {.CONNECTION_ERROR = true});
        return false;
    }
    ConsentStatus consent = GetConsentStatus();
    bool wasAsked = consent != ConsentStatus::NO_RESPONSE || Store().GetBool(k_consentShown);
    dialogController->ShowDialog(DialogType::DeleteMyData,
                                 {.SKIP_CONSENT = !wasAsked || SkipsConsent(), .CONSENT_STATUS = consent});
    return true;
}

ConsentStatus GDPRClientService::GetConsentStatus() const {
    return ConsentStatus(Store().GetInt(k_consent));
}
bool GDPRClientService::IsEEAUser() const {
    return DataPolicy::Util::IsEEAUser(currentLocale);
}

void GDPRClientService::setTimeScale(float scale) {
    Time::SetScale(scale);
}
Task<bool> GDPRClientService::ShowMyDataDialog(std::string title, std::string content, std::string confirm,
                                               std::string cancel) {
    return NativeMgr::Ins().ShowDialog(title, content, confirm, cancel);
}
void GDPRClientService::delayedCall(double seconds, Callback<void()> callback) {
    CallAfter(Delay(seconds), callback).Forget();
}
void GDPRClientService::delayedAction(double seconds, Callback<void()> callback) {
    CallAfter(DelayUnscaled(seconds), callback).Forget();
}
std::string GDPRClientService::getLastLocale() {
    return Store().GetString(k_lastLocale);
}
bool GDPRClientService::isTermsOfServiceStatusSynced() {
    return Store().GetBool(k_termsSynced);
}

// ---- The dialogs ----

Ref<GDPRDialogController> GDPRClientService::Dialogs() {
    if (dialogController) return dialogController;
    Ptr<Template> canvas = FindTemplate(k_canvas);
    Ref<Node> node = canvas ? canvas->CreateInactive() : nullptr;
    if (!node) {
        Logger().Debug(Format("No Resources found as {0}", k_canvas));
        return nullptr;
    }
    dialogController = node->GetComponent<GDPRDialogController>();
    using T = GDPRClientService;
    GDPRDialogController& dialogs = *dialogController;
    dialogs.OnTermOfServiceResult.Add({this, &T::OnTermOfServiceResult});
    dialogs.OnConsentResult.Add({this, &T::OnConsentResult});
    dialogs.OnConsentResultWithImmediateSync.Add({this, &T::OnConsentResultWithImmediateSync});
    dialogs.OnShowMyData.Add({this, &T::OnShowMyData});
    dialogs.OnConfirmation.Add({this, &T::OnConfirmation});
    dialogs.OnRequestCode.Add({this, &T::OnRequestCode});
    dialogs.OnRequestNewCode.Add({this, &T::OnRequestNewCode});
    dialogs.OnShowMyDataRequest.Add({this, &T::OnShowMyDataRequest});
    dialogs.OnDeleteDataRequest.Add({this, &T::OnDeleteDataRequest});
    dialogs.OnDeleteDataConfirmedRequest.Add({this, &T::OnDeleteDataConfirmedRequest});
    dialogs.OnDeletedDataResult.Add({this, &T::OnDeletedDataResult});
    dialogs.OnShow.Add({this, &T::OnDialogShow});
    dialogs.OnHide.Add({this, &T::OnDialogHide});
    dialogs.OnTermsOfServiceOpenRequest.Add({this, &T::OpenTermsOfService});
    dialogs.OnPrivacyPolicyOpenRequest.Add({this, &T::OpenPrivacyPolicy});
    dialogs.OnQuillPrivacyPolicyOpenRequest.Add({this, &T::OpenPrivacyPolicy});
    dialogs.OnLegalAdsOpenRequest.Add({this, &T::OpenPrivacyPolicy});
    return dialogController;
}

Task<> GDPRClientService::ShowNext(Next next) {
    co_await NextFrame();
    if (!dialogController) co_return;
    dialogController->ShowDialog(next.type, next.options);
    dialogController->HideLoading();
}

bool GDPRClientService::ConnectionErrorOccured() {
    if (m_peers.isServerReachable()) return false;
    ShowConnectionError().Forget();
    return true;
}
Task<> GDPRClientService::ShowConnectionError() {
    co_await NextFrame();
    if (!dialogController) co_return;
    DialogType current = dialogController->CurrentDialogType();
    if (current == DialogType::Notice || current == DialogType::Consent)
        dialogController->PromoteCurrentIntoQueue();  // the player still has to answer it
    dialogController->ShowDialog(DialogType::Error, {.CONNECTION_ERROR = true});
}

void GDPRClientService::OnDialogShow(DialogType type) {
    static const Map<DialogType, std::string> names = {{DialogType::Notice, "tos_notice"},
                                                       {DialogType::Consent, "consent_notice"},
                                                       {DialogType::PrivacySettings, "privacy_settings"},
                                                       {DialogType::ShowMyData, "show_my_data"},
                                                       {DialogType::DeleteMyData, "delete_my_data"}};
    if (const std::string* name = names.Find(type)) SendEvent(*name, "visible");
}
void GDPRClientService::OnDialogHide(DialogType type, bool closed) {
    if (closed && type == DialogType::Error) SendEvent("error", "close");
    if (closed && type == DialogType::PrivacySettings) SendEvent("privacy_settings", "close");
}

namespace {
void OpenPage(const std::string& page) {
    std::string address = GameServer::AddressOf(page);
    if (!Device::OpenAddress(address)) NativeMgr::Ins().Toast(address);  // for reading elsewhere
}
}  // namespace

void GDPRClientService::OpenTermsOfService(DialogType) {
    if (ConnectionErrorOccured()) return;
    SendEvent("tos_notice", "terms_of_services");
    OpenPage(Deployment::Get().termsPage);
}
void GDPRClientService::OpenPrivacyPolicy(DialogType) {
    if (!ConnectionErrorOccured()) OpenPage(Deployment::Get().privacyPage);
}

// ---- Terms and consent ----

void GDPRClientService::OnTermOfServiceResult(bool) {
    Store().SetBool(k_termsAccepted, true, true);
    SendEvent("tos_notice", "accept");
}

void GDPRClientService::OnConsentResult(bool allowed) {
    SetConsent(allowed ? ConsentStatus::ACCEPT : ConsentStatus::DENY);
    Store().SetBool(k_consentSynced, false, true);
    Store().SetBool(k_consentShown, true);
    SetLastReadAdNetworks();
    DispatchConsent("gdpr-consent-change");
    SendEvent("consent_notice", allowed ? "accept" : "deny");
    Store().PersistData();
}

void GDPRClientService::OnConsentResultWithImmediateSync(bool changed, ConsentStatus status) {
    if (changed) {
        SetConsent(status);
        DispatchConsent("gdpr-consent-change");
        Logger().Debug("[GDPR] Syncing Consent Status : " + EnumText(status));
        Store().SetBool(k_consentSynced, true, true);
        SendEvent("change_consent_status", status == ConsentStatus::ACCEPT ? "consent_on" : "consent_off");
    }
    SendEvent("change_consent_status", "ok");
}

// ---- A copy of the player's data ----

template <class Request, class... Handlers>
void GDPRClientService::Ask(void (IGDPRClientAPIAdapter::*operation)(Request, Handlers...), Request request,
                            Callback<Next(const Json& userData)> answered) {
    if (!m_peers.adapter) return ShowNext({DialogType::Error}).Forget();
    dialogController->ShowLoading();
    IGDPRClientAPIAdapter::Success succeeded{
        this, [=, this](const ZoRESTBaseResponse& response, const std::string&) {
            ShowNext(answered(dynamic_cast<const DataPolicy::UserDataResponse&>(response).userdata)).Forget();
        }};
    IGDPRClientAPIAdapter::Failure failed{this, [this](const ZoRESTErrorResponse&, const std::string&) {
                                              ShowNext({DialogType::Error}).Forget();
                                          }};
    ((*m_peers.adapter).*operation)(std::move(request), succeeded, failed);
}

void GDPRClientService::OnShowMyDataRequest() {
    if (!ConnectionErrorOccured()) ShowNext({DialogType::ShowMyData}).Forget();
}

void GDPRClientService::OnShowMyData(std::string email) {
    if (ConnectionErrorOccured()) return;
    SendEvent("show_my_data", "submit_email");
    auto request = Filled<ShowPersonalDataRequestRESTRequest>();
    request.Email = email;
    Ask(&IGDPRClientAPIAdapter::ShowPersonalDataRequest, request,
        {this, [=](const Json&) {
             return Next{DialogType::Confirmation, {.CONFIRMATION_EMAIL = email}};
         }});
}

void GDPRClientService::OnRequestCode(std::optional<std::string> email) {
    SendEvent("show_my_data", "enter_code");
    if (email) return ShowNext({DialogType::Confirmation, {.CONFIRMATION_EMAIL = *email}}).Forget();
    // The server may know the address.
    Ask(&IGDPRClientAPIAdapter::GetUserData, Filled<GetUserDataRESTRequest>(),
        {this, [](const Json& userData) {
             return Next{DialogType::Confirmation, {.CONFIRMATION_EMAIL = userData["email"].AsText()}};
         }});
}

void GDPRClientService::OnConfirmation(std::string email, std::string code) {
    if (ConnectionErrorOccured()) return;
    SendEvent("show_my_data", "submit_code");
    auto request = Filled<VerifyEmailForShowPersonalDataRESTRequest>();
    request.Email = email;
    request.EmailVerificationCode = code;
    Ask(&IGDPRClientAPIAdapter::VerifyEmailForShowPersonalData, request,
        {this, [](const Json&) { return Next{DialogType::Success}; }});
}

void GDPRClientService::OnRequestNewCode(std::string) {
    SendEvent("show_my_data", "request_new_code");
    ShowNext({DialogType::ShowMyData}).Forget();
}

// ---- The end of the player's data ----

void GDPRClientService::OnDeleteDataRequest(bool confirmed) {
    if (!confirmed || ConnectionErrorOccured()) return;
    SendEvent("delete_my_data", "confirm_first");
    ShowNext({DialogType::DeleteMyDataConfirmation}).Forget();
}

void GDPRClientService::OnDeleteDataConfirmedRequest(bool confirmed) {
    if (confirmed && !ConnectionErrorOccured()) DeletePersonalData().Forget();
}

Task<> GDPRClientService::DeletePersonalData() {
    UnfinishedWork work("deleting the player's data");  // even if they close the game now
    dialogController->ShowLoading();
    co_await Delay(EngineRandom::Int(3, 6));
    bool isDeleted = co_await m_peers.deleteServerData();
    if (isDeleted) {
        Store().SetBool(k_termsAccepted, false, true);
        SetConsent(ConsentStatus::NO_RESPONSE);
        SendEvent("delete_my_data", "confirm_second");
        try {
            co_await m_peers.deleteDeviceData();
        } catch (...) {
            CrashReports::Exception(std::current_exception(), "deleting the player's data");
            isDeleted = false;
        }
        // Even if some files couldn't be deleted, as nothing is saved any more.
        delayedCall(GDPRClientServiceConsts::WAIT_TIME_BEFORE_CLOSE, [] { App::Quit(); });
    }
    co_await ShowNext({isDeleted ? DialogType::DeletedData : DialogType::Error});
}

void GDPRClientService::OnDeletedDataResult() {
    if (ConnectionErrorOccured()) return;
    SendEvent("delete_my_data", "ok");
    App::Quit();
}
