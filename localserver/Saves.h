#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace localserver {

/// The copies of a player's saves. Slot 7 has the newest automatic one, and slot 1 the one with the most
/// progress, so that a device with little play never replaces it. Slots 2 to 5 have the others, the newest
/// first. Slot 6 is for moving to another device. Each upload has its own path, "PLAYER/12.save".
class Saves {
public:
    Saves(Database& database, const std::string& player) : m_database(database), m_player(player) {}

    /// Unix second from which the next upload is accepted.
    int64_t NextTime(bool byHand, int64_t now);
    /// `header` describes the save in JSON; returns JSON with the path.
    std::string Upload(const std::string& header, const std::string& save, int64_t now);
    /// JSON: all slots in order, an empty one with the id 0. Empty if all slots are.
    std::string List();
    struct Stored {
        std::string path, save;
    };
    /// `path` may be empty. A slot holds one save, so the path only has to be the player's.
    Stored Download(int slot, const std::string& path);
    Stored Download(const std::string& path);
    /// The same in the format of the developers' pages: JSON, in which the save is itself a JSON text.
    std::string DownloadForDevelopers(const std::string& path);

private:
    static constexpr int k_bestSlot = 1, k_handSlot = 6, k_newestSlot = 7;
    /// The ids of the saves by slot, 0 for an empty one.
    std::array<int64_t, k_newestSlot + 1> Slots();

    Database& m_database;
    std::string m_player;
};

}  // namespace localserver
