#pragma once
#include <string>

/// The two folders of the game: what it ships with, and what the player makes.
struct Places {
    static const std::string& Package();  // read only
    static const std::string& Data();
    static void SetPackage(std::string folder);
    /// Makes the folder, readable by the player alone.
    static void SetData(std::string folder);
};
