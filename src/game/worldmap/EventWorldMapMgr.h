#pragma once
#include <cstdint>
#include <string_view>

#include "engine/core/Task.h"

/// World maps that are only available for a while, as decided by the game's server.
struct EventWorldMapMgr {
    static constexpr const char* EVENT_XMAS = "XMas";

    /// Until the server answers, there is no such map.
    static Task<> RequestEventInfo();
    /// Waits if an answer is on its way, but only for a few seconds.
    static Task<> WaitForAnswer();
    static bool MapEnabled(std::string_view map) { return MapCountdownSpin(map) > 0; }
    /// How many more seconds the map is available; 0 if it isn't.
    static int64_t MapCountdownSpin(std::string_view map);

    static void Register();
};
