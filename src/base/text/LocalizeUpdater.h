#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Task.h"

/// Corrected and new translations between releases: the server has an update for each version of the game.
/// The newest is stored with the player's data and applied over the packaged texts at each start.
struct LocalizeUpdater {
    /// Asks the server and then shows the newest texts, without anyone waiting for it.
    static void CheckUpdateAndLoad(std::string version) { Update(std::move(version)).Forget(); }

    struct Stored {
        std::string version;  // version of the update
        std::string payload;
    };
    /// None if the file is missing or damaged.
    static std::optional<Stored> LoadNativeI2File(const std::string& gameVersion);
    static void SaveI2Byte(const std::string& gameVersion, const Stored& update);
    static std::string I2FilePath(const std::string& gameVersion);

    /// A table of comma-separated text for each category of terms; none if the bytes are damaged.
    using Tables = std::vector<std::pair<std::string, std::string>>;
    static std::optional<Tables> ReadPayload(const std::string& payload);

private:
    static Task<> Update(std::string version);
};
