#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "server/client/ServerBalances.h"

namespace pb {
class DBMagicPool;
}

/// The magic pool as the server knows it.
struct MagicPool {
    int max_energy_level = 0;  // the pool's level, which limits its energy
    int current_energy = 0;    // seconds of a feature
    int active_feature = -1;   // -1: none runs
    int64_t expiration = 0;    // Unix second at which the feature ends
    int remain = 0;            // seconds until then
    int time_tier = 0;         // how long the feature was started for

    static MagicPool Of(const pb::DBMagicPool& pool, int remain);
    /// The time left is by the game's own idea of the server's clock.
    static MagicPool Of(const pb::DBMagicPool& pool);
};

/// What a purchase of energy came to.
struct MPQueryResult {
    std::optional<MagicPool> Result;
    int Silver = 0;         // what the player has left
    std::string ErrorCode;  // empty when it went well
};

/// What became of a feature that was started, used or paid for.
struct MagicPoolAction {
    std::optional<MagicPool> Result;
    std::string ErrorCode;  // empty when it went well
    std::string Ticket;     // of the use, to be spent with `ConsumeUseFeatureTicket`
    std::optional<ServerBalances> Currencies;
};
