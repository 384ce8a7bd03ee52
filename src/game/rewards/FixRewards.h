#pragma once
#include "engine/core/List.h"

struct ServerReward;

/// What the game itself owes players from three past events in which something went wrong.
struct FixRewards {
    static constexpr const char* k_command = "LocalReward";

    /// Those that this player hasn't received yet.
    static List<ServerReward> Query();
    /// Gives one, unless the player has had it.
    static void Send(const std::string& id, const std::string& data);
    static void Register();
};
