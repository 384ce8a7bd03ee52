#pragma once
#include <string_view>

#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "events/EventCurrency.h"

/// The player's points in each event level, as the server last told them.
struct EventCurrencyMgr {
    Map<std::string, EventCurrency> eventCurrencies;  // by level

    static EventCurrencyMgr& Instance() { return Static<EventCurrencyMgr>(); }
    Ptr<const EventCurrency> GetCurrency(std::string_view levelName) const {
        return eventCurrencies.Find(levelName);
    }
};
