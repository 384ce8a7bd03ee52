#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "server/client/ServerBalances.h"

namespace pb {
class DBMagicPool;
}

/// The magic pool as the server describes it.
struct MagicPool {
    int max_energy_level = 0;  // the pool's level, which limits its energy
    int current_energy = 0;    // in seconds of a feature
    int active_feature = -1;   // -1 if none runs
    int64_t expiration = 0;    // Unix second at which the feature ends
    int remain = 0;            // seconds until it ends; always 0 at the sign-in
    int time_tier = 0;         // how long the feature was started for

    static MagicPool Of(const pb::DBMagicPool& pool, int remain);
    /// The time left is based on the game's estimate of the server's clock.
    static MagicPool Of(const pb::DBMagicPool& pool);
};

/// The result of buying energy.
struct MPQueryResult {
    std::optional<MagicPool> Result;
    int Silver = 0;         // what the player has left
    std::string ErrorCode;  // empty on success
};

/// The result of starting, using or paying for a feature.
struct MagicPoolAction {
    std::optional<MagicPool> Result;
    std::string ErrorCode;  // empty on success
    std::string Ticket;     // of this use, to be spent with `ConsumeUseFeatureTicket`
    std::optional<ServerBalances> Currencies;
};
