#pragma once
#include <string>
#include <vector>

/// The folders of the game: what it ships with, and what the player makes.
struct Places {
    static const std::string& Package();  // read only
    static const std::string& Data();
    static void SetPackage(std::string folder);
    /// Folders searched before the package; for what tests bring along.
    static const std::vector<std::string>& Overlays();
    static void AddOverlay(std::string folder);
    /// Makes the folder, readable by the player alone.
    static void SetData(std::string folder);
    /// The storage card: another place for copies of what the player makes. Empty without one.
    static const std::string& Card();
    static void SetCard(std::string folder);
};
