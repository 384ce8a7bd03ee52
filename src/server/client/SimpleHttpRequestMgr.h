#pragma once
#include <optional>
#include <string>

#include "engine/core/Task.h"

/// Newer translations than the stored ones, if there are any.
struct I2Update {
    std::optional<std::string> payload;
    std::string version;
};

/// The plain requests to the game's server that are no messages.
struct SimpleHttpRequestMgr {
    /// Never fails: without an answer there is no update.
    static Task<I2Update> CheckI2Update(std::string gameVersion, std::string storedVersion);
};
