#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/app/ZoREST.h"
#include "engine/core/Callback.h"
#include "engine/core/Fields.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"

// What the game and a data policy server send each other, in JSON. `Validate` returns
// whether nothing is missing.

namespace DataPolicy {
/// A request with the language in which to answer the player.
struct Request : ZoRESTBaseRequest {
    bool Validate() const override { return ZoRESTBaseRequest::Validate() && !Language.empty(); }
    static void Describe(Fields<Request>& fields);
    std::string Language;
};
struct RequestWithLocale : Request {
    bool Validate() const override { return Request::Validate() && !Locale.empty(); }
    static void Describe(Fields<RequestWithLocale>& fields);
    std::string Locale;
};
struct RequestWithEmail : Request {
    bool Validate() const override { return Request::Validate() && !Email.empty(); }
    static void Describe(Fields<RequestWithEmail>& fields);
    std::string Email;
};

/// What the server knows about the player. It may also contain "email" and "emailIsVerified".
struct UserDataResponse : ZoRESTBaseResponse {
    bool Validate() const override;
    /// The text from which the hash with the shared secret is made; none without data.
    std::optional<std::string> CreateValidationString(const std::string& secret) const;
    static void Describe(Fields<UserDataResponse>& fields);
    Json userdata;
};

struct Util {
    /// Countries of the European Economic Area, and others with its rules.
    static const std::vector<std::string_view>& EEACountries();
    /// Uses a locale such as "de_DE", or otherwise the device's; throws if it is empty.
    static bool IsEEAUser(const std::optional<std::string>& locale = {});
};

/// Asks which players another network knows by these ids.
struct IdLookupRequest {
    static void Describe(Fields<IdLookupRequest>& fields);
    int fromNetwork = 0;
    std::vector<std::string> uids;
};
}  // namespace DataPolicy

using AcceptToSRESTRequest = DataPolicy::Request;
using AcceptConsentRESTRequest = DataPolicy::RequestWithLocale;
using DenyConsentRESTRequest = DataPolicy::RequestWithLocale;
using ShowPersonalDataRequestRESTRequest = DataPolicy::RequestWithEmail;
using DeletePersonalDataRequestRESTRequest = DataPolicy::RequestWithEmail;
using GetUserDataRESTRequest = DataPolicy::RequestWithEmail;
struct VerifyEmailForShowPersonalDataRESTRequest : DataPolicy::RequestWithEmail {
    bool Validate() const override { return RequestWithEmail::Validate() && !EmailVerificationCode.empty(); }
    static void Describe(Fields<VerifyEmailForShowPersonalDataRESTRequest>& fields);
    std::string EmailVerificationCode;
};
struct GetTextRESTRequest : DataPolicy::Request {
    bool Validate() const override { return Request::Validate() && !TextKey.empty(); }
    static void Describe(Fields<GetTextRESTRequest>& fields);
    std::string TextKey, Hash;
};
struct GetLanguageContentRESTRequest : DataPolicy::Request {
    static void Describe(Fields<GetLanguageContentRESTRequest>& fields);
    std::string Hash;
};

using AcceptToSRESTResponse = DataPolicy::UserDataResponse;
using AcceptConsentRESTResponse = DataPolicy::UserDataResponse;
using DenyConsentRESTResponse = DataPolicy::UserDataResponse;
using ShowPersonalDataRequestRESTResponse = DataPolicy::UserDataResponse;
using VerifyEmailForShowPersonalDataRESTResponse = DataPolicy::UserDataResponse;
using DeletePersonalDataRequestRESTResponse = DataPolicy::UserDataResponse;
using GetUserDataRESTResponse = DataPolicy::UserDataResponse;
struct GetTextRESTResponse : ZoRESTBaseResponse {
    bool Validate() const override;
    std::string CreateValidationString(const std::string& secret) const;
    static void Describe(Fields<GetTextRESTResponse>& fields);
    std::string Language, TextKey, TextValue;
};
struct GetLanguageContentRESTResponse : ZoRESTBaseResponse {
    bool Validate() const override { return ZoRESTBaseResponse::Validate() && !LanguageText.IsNone(); }
    std::string CreateValidationString(const std::string& secret) const;
    static void Describe(Fields<GetLanguageContentRESTResponse>& fields);
    Map<std::string, std::string> LanguageTextDict() const;

    std::string Language;
    Json LanguageText;  // phrases by key
};

/// The advertising networks that the game works with. New ones need the player's consent again.
struct AdNetworkList {
    AdNetworkList() = default;
    /// Uses the current partners.
    explicit AdNetworkList(std::vector<std::string> local)
        : localNetworkList(std::move(local)),
          partnerNetworkList(partnerList),
          mopubPartnerNetworkList(mopubPartnerList) {}
    static void Describe(Fields<AdNetworkList>& fields);
    /// Whether the game's own networks are the same, in any order.
    bool Equals(const AdNetworkList& other) const;

    std::vector<std::string> localNetworkList, partnerNetworkList, mopubPartnerNetworkList;
    static const std::vector<std::string> partnerList, mopubPartnerList;
};

/// The connection to a server of the data policy: each request goes to its own path.
struct IGDPRClientAPIAdapter {
    using Success = Callback<void(const ZoRESTBaseResponse&, const std::string& text)>;
    using Failure = Callback<void(const ZoRESTErrorResponse&, const std::string& text)>;

    virtual ~IGDPRClientAPIAdapter() = default;
    virtual void AcceptToS(AcceptToSRESTRequest, Success, Failure);
    virtual void AcceptConsent(AcceptConsentRESTRequest, Success, Failure);
    virtual void DenyConsent(DenyConsentRESTRequest, Success, Failure);
    virtual void ShowPersonalDataRequest(ShowPersonalDataRequestRESTRequest, Success, Failure);
    virtual void VerifyEmailForShowPersonalData(VerifyEmailForShowPersonalDataRESTRequest, Success, Failure);
    virtual void DeletePersonalDataRequest(DeletePersonalDataRequestRESTRequest, Success, Failure);
    virtual void GetTextRequest(GetTextRESTRequest, Success, Failure);
    virtual void GetLanguageContentRequest(GetLanguageContentRESTRequest, Success, Failure);
    virtual void GetUserData(GetUserDataRESTRequest, Success, Failure);
    virtual void PostStatusToServer(const std::string& address, const Json& request,
                                    const std::string& actionPath, Success, Failure) = 0;

private:
    void Post(const char* path, const Json& request, const Success& success, const Failure& failure);
};
