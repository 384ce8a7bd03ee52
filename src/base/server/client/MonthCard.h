#pragma once
#include <cstdint>
#include <string>

#include "engine/core/List.h"

/// A month card of the player, as the server keeps it.
struct MonthCard {
    std::string id;                         // the product's id
    int64_t create_time = 0, end_time = 0;  // Unix seconds
    List<std::string> collected;            // the days whose reward was taken
};
