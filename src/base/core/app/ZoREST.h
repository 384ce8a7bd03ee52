#pragma once
#include <cstdint>
#include <string>
#include <string_view>

template <class T>
class Fields;

/// Error numbers of `ZoRESTErrorResponse`.
struct ZoRESTConsts {
    static constexpr int UNKNWOWN = 10000, NOT_FOUND = 10001, UNDER_MAINTENANCE = 10002,
                         COULD_NOT_CREATE_RESPONSE = 10003, COULD_NOT_CREATE_JSON_RESPONSE = 10004,
                         COULD_NOT_READ_BODY = 10005, INVALID_REQUEST = 10006, INVALID_DATA = 10007,
                         ALREADY_FOUND = 10008, ZO_REST_API_REQUEST_PARAMETERS_NOT_VALID = 11000;
};

/// What every request to a service of the framework says about the game. Requests derive from it and add
/// their own required fields to `Validate`.
struct ZoRESTBaseRequest {
    ZoRESTBaseRequest();
    virtual ~ZoRESTBaseRequest() = default;
    virtual bool Validate() const;
    static void Describe(Fields<ZoRESTBaseRequest>& fields);

    int64_t RequestTimestamp;  // unix seconds
    std::string Header, AppID, AppVersion, UserID, Platform, Segments, SDKVersion;
};

struct ZoRESTBaseResponse {
    virtual ~ZoRESTBaseResponse() = default;
    virtual bool Validate() const { return !Status.empty(); }
    static void Describe(Fields<ZoRESTBaseResponse>& fields);

    int64_t ResponseTimestamp = 0;
    std::string Header, Status;  // "ok" or "error"
};

struct ZoRESTErrorResponse : ZoRESTBaseResponse {
    bool Validate() const override {
        return ZoRESTBaseResponse::Validate() && ErrorCode >= 0 && !ErrorMessage.empty();
    }
    static void Describe(Fields<ZoRESTErrorResponse>& fields);

    int ErrorCode = 0;
    std::string ErrorMessage, AdditionalPayload;
};

struct ZoRESTUtils {
    /// Takes the place of an answer that can't be read.
    static ZoRESTErrorResponse CreateErrorResponse(std::string answer);
    /// A call and its answer, as a coloured log line.
    static std::string GetLogText(std::string_view address, std::string_view request,
                                  std::string_view answer);
};
