#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"

/// The player's points in one run of a live event.
struct EventCurrency {
    static constexpr int k_cap = 10000;

    std::string LevelName, EventID;
    int64_t Stamp = 0;  // when the event began, in Unix seconds
    int Amount = 0;     // available to spend
    int Total = 0;      // total ever earned
    int CurrencyCaps = k_cap;
    int ChargerCnt = 0;  // how often the charger was used

    static void Describe(Fields<EventCurrency>& fields) {
        using T = EventCurrency;
        fields.Add<&T::LevelName>().Add<&T::Amount>().Add<&T::CurrencyCaps>();
        fields.Add<&T::Total>().Add<&T::EventID>().Add<&T::Stamp>();
        fields.Add<&T::ChargerCnt>();
    }
};
