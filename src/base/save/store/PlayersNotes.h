#pragma once
#include <string>

/// The device's small values (`ZoServices::GetDB`) that concern one player, such as a gift that they have
/// received. While somebody else plays on this device, they are stored under their player's name.
struct PlayersNotes {
    /// Treats all keys with this beginning as such notes.
    static void Add(std::string beginning);
    /// Switches to the notes of the player who plays now.
    static void ChangeTo(const std::string& player);
    /// Whether the key belongs to a note of another player.
    static bool IsWaiting(const std::string& key);
};
