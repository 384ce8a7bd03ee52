#include "services/analytics/TesselRecords.h"

#include "engine/text/DateTime.h"
#include "engine/text/Hashes.h"

namespace CRMService::CorvathTessel {
TesselBaseRequest::TesselBaseRequest(std::string appId, std::string environment, std::string clientId,
                                     std::string playerId, std::string corvathId)
    : AppID(std::move(appId)),
      Environment(std::move(environment)),
      ClientId(std::move(clientId)),
      PlayerId(std::move(playerId)),
      CorvathId(std::move(corvathId)),
      RequestKey(NewGuid()),
      RequestTimestamp(DateTime::UtcNow().ToUnixSeconds()) {}

void TesselBaseRequest::Describe(Fields<TesselBaseRequest>& fields) {
    using T = TesselBaseRequest;
    fields.Add<&T::AppID>().Add<&T::Environment>().Add<&T::ClientId>().Add<&T::PlayerId>();
    fields.Add<&T::CorvathId>().Add<&T::RequestKey>().Add<&T::RequestTimestamp>();
}
void TesselGetAssignmetsRequest::Describe(Fields<TesselGetAssignmetsRequest>& fields) {
    using T = TesselGetAssignmetsRequest;
    fields.Inherit<TesselBaseRequest>().Add<&T::Attributes>().Add<&T::Assignments>();
}
void TesselErrorResponse::Describe(Fields<TesselErrorResponse>& fields) {
    fields.Add<&TesselErrorResponse::ErrorCode>().Add<&TesselErrorResponse::ErrorMessage>();
}
void TesselGetAssignmentsResponse::Describe(Fields<TesselGetAssignmentsResponse>& fields) {
    fields.Add<&TesselGetAssignmentsResponse::Data>();
}
}  // namespace CRMService::CorvathTessel
