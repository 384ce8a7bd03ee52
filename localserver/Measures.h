#pragma once
#include <string>

#include "localserver/Database.h"

namespace localserver {

/// Receives the game's reports: purchases, and play events, of which only the newest are kept. Anybody may
/// send them; they don't say who is playing.
class Measures {
public:
    static constexpr const char* k_route = "/measures/";

    explicit Measures(Database& database) : m_database(database) {}
    std::string Answer(const std::string& path, const std::string& body);
    /// How many events have that name and, unless the key is empty, that value.
    int64_t Count(const std::string& event, const std::string& key, const std::string& value);

private:
    Database& m_database;
};

}  // namespace localserver
