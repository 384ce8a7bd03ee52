#pragma once
#include "engine/core/Task.h"

struct IGDPRClientAPIAdapter;

/// What the data policy needs of parts of the game that come up long after it.
struct DataPolicyPeers {
    bool (*isServerReachable)() = nullptr;
    /// False when the server still has something of the player.
    Task<bool> (*deleteServerData)() = nullptr;
    /// Signs the player out, too.
    Task<> (*deleteDeviceData)() = nullptr;
    IGDPRClientAPIAdapter* adapter = nullptr;  // none while no server sends players copies of their data
};
