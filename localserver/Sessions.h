#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace localserver {

struct Tables;
constexpr const char* k_platform = "Halyard";  // where players sign in

/// The signed-in players, by the token that comes with each request. Only one device can play at a time.
class Sessions {
public:
    Sessions(Database& database, int64_t now) : m_database(database), m_now(now) {}

    /// Takes JSON with the player's id and secret on the sign-in platform; creates the player if the id is
    /// new. Ends older sessions. Returns the token.
    std::string SignIn(const std::string& credentials, const Tables& tables);
    /// Whether the token exists, for the game or for the cloud storage; it may have expired.
    bool IsKnown(const std::string& token);
    /// Refuses a token without a session.
    std::string PlayerOf(const std::string& token);
    /// A new token for an old session, the same until the game uses it; otherwise empty.
    std::string Renew(const std::string& token);
    /// By the player's id on the sign-in platform; empty if there is none.
    std::string FindPlayer(const std::string& openId);
    void End(const std::string& player);

private:
    void CheckSecret(const std::string& player, const std::string& secret);
    std::string NewToken(const std::string& player);

    Database& m_database;
    int64_t m_now;
};

}  // namespace localserver
