#pragma once
#include <string>
#include <string_view>

/// Helpers for the older parts of the game.
struct ZoUtils {
    /// Compares versions such as "1.10" and "1.9": negative, 0 or positive. Empty means the running game's
    /// version. Throws `FormatError` for anything else.
    static int CompareAppVersions(std::string_view a, std::string_view b);
    /// Opens the game's page in the store. Desktops have none, so this only logs it.
    static void OpenFablecrestStorePage();
    /// "59.9"; empty until the counter exists.
    static std::string GetFramesPerSecond();
    static void CreateFPSCounter();
    /// A dragon's name and some letters, at most 20 characters.
    static std::string GenerateRandomPlayerName();
};
