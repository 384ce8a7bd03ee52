#pragma once
#include <cstdint>
#include <string>

/// What the device tells the player while the game is minimised: the window demands attention,
/// and its title says why.
struct Reminders {
    /// The moment is in seconds since 1970.
    static void Add(std::string text, int64_t moment);
    /// Call it when the player returns.
    static void Clear();
    /// Called regularly while the game is paused.
    static void TellDue();
};
