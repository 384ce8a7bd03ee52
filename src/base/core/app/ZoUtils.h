#pragma once
#include <string>
#include <string_view>

/// What the older parts of the game share.
struct ZoUtils {
    /// Negative, 0 or positive, as versions such as "1.10" and "1.9" compare. An empty one is the running
    /// game's. Throws `FormatError` for a text that is no version.
    static int CompareAppVersions(std::string_view a, std::string_view b);
    /// The game's page in the store; a desktop has none, so it is only logged.
    static void OpenFablecrestStorePage();
    /// "59.9"; empty until the counter was made.
    static std::string GetFramesPerSecond();
    static void CreateFPSCounter();
    /// The name of a dragon and some letters, 20 characters at most.
    static std::string GenerateRandomPlayerName();
};
