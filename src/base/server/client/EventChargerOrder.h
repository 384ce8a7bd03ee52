#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"

/// A charge of an event's charger, paid with event points.
struct EventChargerOrder {
    uint64_t UID = 0;
    std::string OrderId, LevelName, EventID;
    int OrderStatus = 0;
    int Route = 0;      // what the player chose on the charger
    int64_t Stamp = 0;  // when the event began, in Unix seconds

    static void Describe(Fields<EventChargerOrder>& fields) {
        using T = EventChargerOrder;
        fields.Add<&T::UID>().Add<&T::OrderId>().Add<&T::OrderStatus>().Add<&T::Route>();
        fields.Add<&T::LevelName>().Add<&T::EventID>().Add<&T::Stamp>();
    }
};
