#pragma once
#include "engine/core/Task.h"

struct IGDPRClientAPIAdapter;

/// What the data policy needs from parts of the game that start long after it.
struct DataPolicyPeers {
    bool (*isServerReachable)() = nullptr;
    /// False if the server still has data about the player.
    Task<bool> (*deleteServerData)() = nullptr;
    /// Also signs the player out.
    Task<> (*deleteDeviceData)() = nullptr;
    IGDPRClientAPIAdapter* adapter = nullptr;  // none as long as no server sends players copies of their data
};
