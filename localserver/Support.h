#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace localserver {

/// What player support has about a player: error reports, and the saves that their game sent.
/// Only the newest are kept.
class Support {
public:
    Support(Database& database, const std::string& player) : m_database(database), m_player(player) {}

    /// Whether a save is wanted: "true,", or "false," and when the last one came.
    std::string Check(int64_t now);
    void Keep(const std::string& name, const std::string& bytes, bool isSave, int64_t now);
    /// Returns the save with that name, or the newest one.
    std::string Save(const std::string& name);

private:
    Database& m_database;
    std::string m_player;
};

}  // namespace localserver
