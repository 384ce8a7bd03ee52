#pragma once
#include "engine/core/List.h"

struct ServerReward;

/// What the game itself owes to players of three events of the past, in which something went wrong.
struct FixRewards {
    static constexpr const char* k_command = "LocalReward";

    /// Those that this player is still to get.
    static List<ServerReward> Query();
    /// Gives one, if the player hasn't had it.
    static void Send(const std::string& id, const std::string& data);
    static void Register();
};
