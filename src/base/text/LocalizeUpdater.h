#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Task.h"

/// Corrected and new translations between releases: the server has an update for each version of the game.
/// The newest is kept beside the player's data and laid over the packaged texts at each start.
struct LocalizeUpdater {
    /// Asks the server and then shows the newest texts. Nobody waits for it.
    static void CheckUpdateAndLoad(std::string version) { Update(std::move(version)).Forget(); }

    struct Stored {
        std::string version;  // of the update
        std::string payload;
    };
    /// None for a missing or damaged file.
    static std::optional<Stored> LoadNativeI2File(const std::string& gameVersion);
    static void SaveI2Byte(const std::string& gameVersion, const Stored& update);
    static std::string I2FilePath(const std::string& gameVersion);

    /// A table of comma-separated text for each category of terms; none for damaged bytes.
    using Tables = std::vector<std::pair<std::string, std::string>>;
    static std::optional<Tables> ReadPayload(const std::string& payload);

private:
    static Task<> Update(std::string version);
};
