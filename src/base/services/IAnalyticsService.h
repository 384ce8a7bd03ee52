#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"

struct IPersistencyService;
enum class ZoEnvironment : int;

/// A message from one adapter of the analytics to those that know its type.
struct AnalyticsImplementationEvent {
    explicit AnalyticsImplementationEvent(std::string type, Json data = {})
        : type(std::move(type)), data(std::move(data)) {}
    virtual ~AnalyticsImplementationEvent() = default;

    std::string type;
    Json data;
};
/// Somebody has learnt by which advert the player came.
struct AttributionIdEvent : AnalyticsImplementationEvent {
    explicit AttributionIdEvent(std::string adId)
        : AnalyticsImplementationEvent("AttributionIdEvent"), adId(std::move(adId)) {}

    std::string adId;
};

/// Tells what happens in the game to those who want to know how it is played. Features report through
/// `ZoAnalyticsHelper`. What is sent before the service is ready is dropped.
struct IAnalyticsService {
    using Values = Map<std::string, std::string>;

    virtual ~IAnalyticsService() = default;
    virtual void TrackEvent(const std::string& event, const Values& values = {}) = 0;
    virtual void TrackRevenue(int amount, const Values& values) = 0;
    /// A mission begins, or was done.
    virtual void MissionEvent(const std::string& id, bool isStart) = 0;
    virtual void MissionFail(const std::string& id, const std::string& reason) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    /// Whether something that was reported isn't with its collector yet.
    virtual bool HasPendingEvents() const = 0;
    /// Forgets what was collected of the player.
    virtual void DestroyAnalyticsData() = 0;

    // ---- For the adapters ----
    /// The report that an adapter would send, for the server to send it; none for an unknown adapter.
    virtual Json CreateServerRevenueEvent(const std::string& implementationId, int amount,
                                          const Values& values) = 0;
    virtual Event<const AnalyticsImplementationEvent&>& implementationEventDelegate() = 0;
    virtual void PublishEvent(const AnalyticsImplementationEvent& event) = 0;
    virtual ZoEnvironment Environment() const = 0;
    virtual IPersistencyService& GetDB() = 0;
};
