#pragma once
#include <string>
#include <string_view>

#include "engine/core/Map.h"

/// Tells whoever brought the player what the player does. Here nobody listens: the log names the events.
struct Attribution {
    static void SetCustomerId(std::string_view id);
    static void Send(std::string_view event, const Map<std::string, std::string>& values);
};
