#pragma once
#include <cstdint>
#include <string>

/// What the device tells the player while the game is minimised: the window asks for a look, and its title
/// says why.
struct Reminders {
    /// The moment is in seconds since 1970.
    static void Add(std::string text, int64_t moment);
    /// The player is back.
    static void Clear();
    /// For whoever waits with the game while it stands still.
    static void TellDue();
};
