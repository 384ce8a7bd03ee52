#pragma once
#include <cstdint>
#include <string>

template <class T>
class Fields;

/// What every request to a service of the framework says of the game. Requests derive from it, and add what
/// else must be there to `Validate`.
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
