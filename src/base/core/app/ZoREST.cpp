#include "core/app/ZoREST.h"

#include "engine/core/Fields.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"

ZoRESTBaseRequest::ZoRESTBaseRequest() : RequestTimestamp(DateTime::UtcNow().ToUnixSeconds()) {}

bool ZoRESTBaseRequest::Validate() const {
    return !AppID.empty() && !AppVersion.empty() && !UserID.empty() && !Platform.empty() &&
           !SDKVersion.empty();
}

void ZoRESTBaseRequest::Describe(Fields<ZoRESTBaseRequest>& fields) {
    using T = ZoRESTBaseRequest;
    fields.Add("requestTimestamp", &T::RequestTimestamp).Add("header", &T::Header).Add("appId", &T::AppID);
    fields.Add("appVersion", &T::AppVersion).Add("userId", &T::UserID).Add("platform", &T::Platform);
    fields.Add("segments", &T::Segments).Add("sdkVersion", &T::SDKVersion);
}

void ZoRESTBaseResponse::Describe(Fields<ZoRESTBaseResponse>& fields) {
    using T = ZoRESTBaseResponse;
    fields.Add("responseTimestamp", &T::ResponseTimestamp)
        .Add("header", &T::Header)
        .Add("status", &T::Status);
}

void ZoRESTErrorResponse::Describe(Fields<ZoRESTErrorResponse>& fields) {
    using T = ZoRESTErrorResponse;
    fields.Inherit<ZoRESTBaseResponse>().Add("errorCode", &T::ErrorCode);
    fields.Add("errorMessage", &T::ErrorMessage).Add("additionalPayload", &T::AdditionalPayload);
}

ZoRESTErrorResponse ZoRESTUtils::CreateErrorResponse(std::string answer) {
    ZoRESTErrorResponse response;
    response.Status = "error";
    response.ErrorCode = ZoRESTConsts::UNKNWOWN;
    response.ErrorMessage = answer.empty() ? "Cannot parse error response" : std::move(answer);
    return response;
}

std::string ZoRESTUtils::GetLogText(std::string_view address, std::string_view request,
                                    std::string_view answer) {
    return Format("<color=green>[REST] {0}</color> request: {1} response: {2}", address, request, answer);
}
