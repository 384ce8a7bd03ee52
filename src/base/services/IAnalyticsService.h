#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"

struct IPersistencyService;
enum class ZoEnvironment : int;

/// A message from one analytics adapter to others that know its type.
struct AnalyticsImplementationEvent {
    explicit AnalyticsImplementationEvent(std::string type, Json data = {})
        : type(std::move(type)), data(std::move(data)) {}
    virtual ~AnalyticsImplementationEvent() = default;

    std::string type;
    Json data;
};
/// The advert that brought the player is now known.
struct AttributionIdEvent : AnalyticsImplementationEvent {
    explicit AttributionIdEvent(std::string adId)
        : AnalyticsImplementationEvent("AttributionIdEvent"), adId(std::move(adId)) {}

    std::string adId;
};

/// Reports what happens in the game to services that study how it is played. Features report through
/// `ZoAnalyticsHelper`. Reports made before the service is ready are dropped.
struct IAnalyticsService {
    using Values = Map<std::string, std::string>;

    virtual ~IAnalyticsService() = default;
    virtual void TrackEvent(const std::string& event, const Values& values = {}) = 0;
    virtual void TrackRevenue(int amount, const Values& values) = 0;
    /// A mission begins, or has been completed.
    virtual void MissionEvent(const std::string& id, bool isStart) = 0;
    virtual void MissionFail(const std::string& id, const std::string& reason) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    /// Whether some report hasn't reached its collector yet.
    virtual bool HasPendingEvents() const = 0;
    /// Deletes what was collected about the player.
    virtual void DestroyAnalyticsData() = 0;

    // ---- For the adapters ----
    /// The report that an adapter would send, so that the server can send it; none for an unknown adapter.
    virtual Json CreateServerRevenueEvent(const std::string& implementationId, int amount,
                                          const Values& values) = 0;
    virtual Event<const AnalyticsImplementationEvent&>& implementationEventDelegate() = 0;
    virtual void PublishEvent(const AnalyticsImplementationEvent& event) = 0;
    virtual ZoEnvironment Environment() const = 0;
    virtual IPersistencyService& GetDB() = 0;
};
