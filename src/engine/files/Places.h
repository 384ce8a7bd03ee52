#pragma once
#include <string>
#include <vector>

/// The game's folders: what is shipped with it, and what the player creates.
struct Places {
    static const std::string& Package();  // read only
    static const std::string& Data();
    static void SetPackage(std::string folder);
    /// Folders searched before the package; for files that tests bring along.
    static const std::vector<std::string>& Overlays();
    static void AddOverlay(std::string folder);
    /// Creates the folder, readable only by the player.
    static void SetData(std::string folder);
    /// The storage card: another place for copies of the player's files. Empty if there is none.
    static const std::string& Card();
    static void SetCard(std::string folder);
};
