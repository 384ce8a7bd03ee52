#pragma once
#include <string>

/// Those of the device's small values (`ZoServices::GetDB`) that tell of one player, such as a gift that he
/// has had. While somebody else plays on this device, they wait under his name.
struct PlayersNotes {
    /// All keys that begin like this are such notes.
    static void Add(std::string beginning);
    /// Who plays now finds his own.
    static void ChangeTo(const std::string& player);
    /// Whether the key is that of a note of somebody else.
    static bool IsWaiting(const std::string& key);
};
