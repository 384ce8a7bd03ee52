#pragma once
#include <cstdint>
#include <string_view>

#include "engine/core/Task.h"

/// World maps that are there for a while, as the game's server says.
struct EventWorldMapMgr {
    static constexpr const char* EVENT_XMAS = "XMas";

    /// Until the answer comes, no such map is there.
    static Task<> RequestEventInfo();
    static bool MapEnabled(std::string_view map) { return MapCountdownSpin(map) > 0; }
    /// How many seconds the map still stays; 0 while it isn't there.
    static int64_t MapCountdownSpin(std::string_view map);

    static void Register();
};
