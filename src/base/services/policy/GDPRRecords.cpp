#include "services/policy/GDPRRecords.h"

#include <algorithm>

#include "core/app/Deployment.h"
#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Text.h"
#include "engine/platform/Device.h"
#include "engine/text/Format.h"

namespace DataPolicy {
void Request::Describe(Fields<Request>& fields) {
    fields.Inherit<ZoRESTBaseRequest>().Add("language", &Request::Language);
}
void RequestWithLocale::Describe(Fields<RequestWithLocale>& fields) {
    fields.Inherit<Request>().Add("locale", &RequestWithLocale::Locale);
}
void RequestWithEmail::Describe(Fields<RequestWithEmail>& fields) {
    fields.Inherit<Request>().Add("email", &RequestWithEmail::Email);
}

void UserDataResponse::Describe(Fields<UserDataResponse>& fields) {
    fields.Inherit<ZoRESTBaseResponse>().Add<&UserDataResponse::userdata>();
}
bool UserDataResponse::Validate() const {
    constexpr const char* k_needed[] = {"appId",    "appVersion", "language",
                                        "platform", "sdkVersion", "userId"};
    return ZoRESTBaseResponse::Validate() &&
           std::ranges::all_of(k_needed, [&](const char* key) { return userdata.Has(key); });
}
std::optional<std::string> UserDataResponse::CreateValidationString(const std::string& secret) const {
    if (userdata.Count() == 0) return {};
    auto value = [&](const char* key) {
        const Json& json = userdata[key];
        return json.IsText() ? json.AsText() : json.Text();
    };
    return Format("{0}-{1}-{2}-{3}-{4}-{5}-{6}-{7}", value("appId"), value("appVersion"), value("language"),
                  value("platform"), ResponseTimestamp, value("sdkVersion"), value("userId"), secret);
}

const std::vector<std::string_view>& Util::EEACountries() {
    static const std::vector<std::string_view> countries = {
        "BE", "BG", "CZ", "DK", "DE", "EE", "IE", "GR", "ES", "FR", "HR", "IT", "CY", "LV", "LT", "LU",
        "HU", "MT", "NL", "AT", "PL", "PT", "RO", "SI", "SK", "FI", "SE", "GB", "IS", "LI", "NO", "CH"};
    return countries;
}
bool Util::IsEEAUser(const std::optional<std::string>& given) {
    std::string locale = given ? *given : Device::Locale();
    if (locale.empty()) throw InvalidOperation("Locale is not a valid string. (currentLocale)");
    std::vector<std::string_view> parts = Split(locale, '_');
    if (parts.size() < 2) return false;
    std::string country(parts[1]);
    for (char& c : country)
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    return std::ranges::find(EEACountries(), country) != EEACountries().end();
}

void IdLookupRequest::Describe(Fields<IdLookupRequest>& fields) {
    fields.Add<&IdLookupRequest::fromNetwork>().Add<&IdLookupRequest::uids>();
}
}  // namespace DataPolicy

void VerifyEmailForShowPersonalDataRESTRequest::Describe(
    Fields<VerifyEmailForShowPersonalDataRESTRequest>& fields) {
    using T = VerifyEmailForShowPersonalDataRESTRequest;
    fields.Inherit<RequestWithEmail>().Add("emailVerificationCode", &T::EmailVerificationCode);
}
void GetTextRESTRequest::Describe(Fields<GetTextRESTRequest>& fields) {
    fields.Inherit<Request>().Add("textKey", &GetTextRESTRequest::TextKey);
    fields.Add("hash", &GetTextRESTRequest::Hash);
}
void GetLanguageContentRESTRequest::Describe(Fields<GetLanguageContentRESTRequest>& fields) {
    fields.Inherit<Request>().Add("hash", &GetLanguageContentRESTRequest::Hash);
}

void GetTextRESTResponse::Describe(Fields<GetTextRESTResponse>& fields) {
    using T = GetTextRESTResponse;
    fields.Inherit<ZoRESTBaseResponse>().Add("language", &T::Language);
    fields.Add("textKey", &T::TextKey).Add("textValue", &T::TextValue);
}
bool GetTextRESTResponse::Validate() const {
    return ZoRESTBaseResponse::Validate() && !Language.empty() && !TextKey.empty() && !TextValue.empty();
}
std::string GetTextRESTResponse::CreateValidationString(const std::string& secret) const {
    return Format("{0}-{1}-{2}-{3}-{4}", Language, TextKey, TextValue, ResponseTimestamp, secret);
}

void GetLanguageContentRESTResponse::Describe(Fields<GetLanguageContentRESTResponse>& fields) {
    using T = GetLanguageContentRESTResponse;
    fields.Inherit<ZoRESTBaseResponse>().Add("language", &T::Language);
    fields.Add("languageText", &T::LanguageText);
}
std::string GetLanguageContentRESTResponse::CreateValidationString(const std::string& secret) const {
    return Format("{0}-{1}-{2}", LanguageText.Text(), ResponseTimestamp, secret);
}

Map<std::string, std::string> GetLanguageContentRESTResponse::LanguageTextDict() const {
    Map<std::string, std::string> phrases;
    for (const auto& [key, phrase] : LanguageText.Members()) phrases.Set(key, phrase.AsText());
    return phrases;
}

// ---- Networks ----

const std::vector<std::string> AdNetworkList::partnerList = {
    "adcolony",    "admob",  "aerserv",  "applovin",   "baidu",   "chartboost", "conversant",
    "doubleclick", "fyber",  "inmobi",   "ironsource", "mopub",   "oath",       "salesforce",
    "smaato",      "tapjoy", "pellanor", "vungle",     "yeahmobi"};
const std::vector<std::string> AdNetworkList::mopubPartnerList = {
    "adcolony",   "applovin", "chartboost", "conversant", "facebook", "flurry",   "ironsource",
    "lifestreet", "mobfox",   "mobilecore", "onemobile",  "tapjoy",   "pellanor", "vungle"};

void AdNetworkList::Describe(Fields<AdNetworkList>& fields) {
    using T = AdNetworkList;
    fields.Add<&T::localNetworkList>().Add<&T::partnerNetworkList>();
    fields.Add<&T::mopubPartnerNetworkList>();
}
bool AdNetworkList::Equals(const AdNetworkList& other) const {
    return localNetworkList.size() == other.localNetworkList.size() &&
           std::ranges::all_of(localNetworkList, [&](const std::string& name) {
               return std::ranges::find(other.localNetworkList, name) != other.localNetworkList.end();
           });
}

// ---- The connection to the server ----

using Adapter = IGDPRClientAPIAdapter;

void Adapter::Post(const char* path, const Json& request, const Success& success, const Failure& failure) {
    PostStatusToServer(Deployment::Get().dataPolicyServer, request, path, success, failure);
}
void Adapter::AcceptToS(AcceptToSRESTRequest request, Success success, Failure failure) {
    Post("/accept", ToJson(request), success, failure);
}
void Adapter::AcceptConsent(AcceptConsentRESTRequest request, Success success, Failure failure) {
    Post("/consent/accept", ToJson(request), success, failure);
}
void Adapter::DenyConsent(DenyConsentRESTRequest request, Success success, Failure failure) {
    Post("/consent/deny", ToJson(request), success, failure);
}
void Adapter::ShowPersonalDataRequest(ShowPersonalDataRequestRESTRequest request, Success success,
                                      Failure failure) {
    Post("/personal-data/show", ToJson(request), success, failure);
}
void Adapter::VerifyEmailForShowPersonalData(VerifyEmailForShowPersonalDataRESTRequest request,
                                             Success success, Failure failure) {
    Post("/personal-data/verify-email", ToJson(request), success, failure);
}
void Adapter::DeletePersonalDataRequest(DeletePersonalDataRequestRESTRequest request, Success success,
                                        Failure failure) {
    Post("/personal-data/delete", ToJson(request), success, failure);
}
void Adapter::GetTextRequest(GetTextRESTRequest request, Success success, Failure failure) {
    Post("/get-text", ToJson(request), success, failure);
}
void Adapter::GetLanguageContentRequest(GetLanguageContentRESTRequest request, Success success,
                                        Failure failure) {
    Post("/get-language-content", ToJson(request), success, failure);
}
void Adapter::GetUserData(GetUserDataRESTRequest request, Success success, Failure failure) {
    Post("/get-user-data", ToJson(request), success, failure);
}
