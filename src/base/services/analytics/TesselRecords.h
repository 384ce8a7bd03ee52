#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Json.h"

// What the game and an experiment service send each other, in JSON: which variants a player has. Given;
// nothing in the game uses it.

namespace CRMService::CorvathTessel {
/// A request with its own key.
struct TesselBaseRequest {
    TesselBaseRequest() = default;
    TesselBaseRequest(std::string appId, std::string environment, std::string clientId, std::string playerId,
                      std::string corvathId);
    static void Describe(Fields<TesselBaseRequest>& fields);

    std::string AppID, Environment, ClientId, PlayerId, CorvathId;
    std::string RequestKey;
    int64_t RequestTimestamp = 0;  // unix seconds
};

/// Asks for the variants of a player with these attributes, who has had the given assignments.
struct TesselGetAssignmetsRequest : TesselBaseRequest {
    TesselGetAssignmetsRequest() = default;
    TesselGetAssignmetsRequest(std::string appId, std::string environment, std::string clientId,
                               std::string playerId, std::string corvathId, Json attributes,
                               std::vector<Json> assignments)
        : TesselBaseRequest(std::move(appId), std::move(environment), std::move(clientId),
                            std::move(playerId), std::move(corvathId)),
          Attributes(std::move(attributes)),
          Assignments(std::move(assignments)) {}
    static void Describe(Fields<TesselGetAssignmetsRequest>& fields);

    Json Attributes;
    std::vector<Json> Assignments;
};

struct TesselBaseResponse {};
struct TesselErrorResponse : TesselBaseResponse {
    static void Describe(Fields<TesselErrorResponse>& fields);
    int ErrorCode = 0;
    std::string ErrorMessage;
};
struct TesselGetAssignmentsResponse : TesselBaseResponse {
    static void Describe(Fields<TesselGetAssignmentsResponse>& fields);
    std::vector<Json> Data;
};
}  // namespace CRMService::CorvathTessel
