#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace localserver {

/// What those who help players have of one: reports of what went wrong, and the saves that his game sent. Of
/// both only the newest are kept.
class Support {
public:
    Support(Database& database, const std::string& player) : m_database(database), m_player(player) {}

    /// Whether a save is wanted: "true,", or "false," and when the last one came.
    std::string Check(int64_t now);
    void Keep(const std::string& name, const std::string& bytes, bool isSave, int64_t now);
    /// The newest one, or that of a name.
    std::string Save(const std::string& name);

private:
    Database& m_database;
    std::string m_player;
};

}  // namespace localserver
