#pragma once
#include <cstdint>
#include <string>

#include "localserver/Database.h"

namespace localserver {

struct Tables;
constexpr const char* k_platform = "Halyard";  // where players sign in

/// Who is signed in, by the token that comes with each of his requests. One device plays at a time.
class Sessions {
public:
    Sessions(Database& database, int64_t now) : m_database(database), m_now(now) {}

    /// JSON with the player's id and secret on the sign-in platform; makes him when the id is new. Older
    /// sessions end. Answers the token.
    std::string SignIn(const std::string& credentials, const Tables& tables);
    /// Whether somebody has this token, for the game or for the cloud's storage.
    bool IsKnown(const std::string& token);
    /// Refuses a token without a session.
    std::string PlayerOf(const std::string& token);
    /// A new token for an old session, the same until the game uses it; else nothing.
    std::string Renew(const std::string& token);
    /// By his id on the sign-in platform; empty for nobody.
    std::string FindPlayer(const std::string& openId);
    void End(const std::string& player);

private:
    void CheckSecret(const std::string& player, const std::string& secret);
    std::string NewToken(const std::string& player);

    Database& m_database;
    int64_t m_now;
};

}  // namespace localserver
