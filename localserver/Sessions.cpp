#include "localserver/Sessions.h"

#include <openssl/sha.h>

#include <nlohmann/json.hpp>

#include "localserver/Call.h"
#include "localserver/ReadJson.h"

namespace localserver {
namespace {
constexpr int64_t k_renewAfter = 3600;   // seconds until a session gets a new token
constexpr int64_t k_oldTokenLasts = 60;  // seconds, after the first use of the new one
}  // namespace

std::string Sessions::SignIn(const std::string& credentials, const Tables& tables) {
    const auto fields = ReadJson(credentials, "E_CRED");
    std::string openId = TextIn(fields, "openid"), secret = TextIn(fields, "token");
    if (openId.empty()) throw Refusal{400, "E_CRED"};

    std::string player = FindPlayer(openId);
    if (player.empty()) {
        m_database.Run("INSERT INTO players (open_id) VALUES (?)", openId);
        int64_t number = m_database.LastId();
        std::string gameId = std::to_string(1000000000 + number);
        player = "u" + std::to_string(number);
        m_database.Run("UPDATE players SET id = ?, info = ?, events = ? WHERE number = ?", player,
                       Blob{NewPlayer(tables, m_now, player, gameId, k_platform, openId)},
                       Blob{std::string()}, number);
    }
    CheckSecret(player, secret);
    End(player);
    return NewToken(player);
}

/// The player's id may be public, but the secret sent at the first sign-in is known only to the player.
void Sessions::CheckSecret(const std::string& player, const std::string& secret) {
    std::string hash(SHA256_DIGEST_LENGTH, 0);
    SHA256(reinterpret_cast<const uint8_t*>(secret.data()), secret.size(),
           reinterpret_cast<uint8_t*>(hash.data()));
    Rows known = m_database.Query("SELECT hash FROM secrets WHERE player = ?", player);
    if (!known.Next())
        m_database.Run("INSERT INTO secrets VALUES (?, ?)", player, Blob{hash});
    else if (known.Text(0) != hash)
        throw Refusal{403, "E_CRED"};
}

std::string Sessions::NewToken(const std::string& player) {
    std::string token = RandomText();
    m_database.Run("INSERT INTO sessions (token, player, since) VALUES (?, ?, ?)", token, player, m_now);
    return token;
}

bool Sessions::IsKnown(const std::string& token) {
    constexpr const char* k_find =
        "SELECT 1 FROM (SELECT token FROM sessions UNION ALL SELECT token FROM cloud_keys) WHERE token = ?";
    return m_database.Query(k_find, token).Next();
}

std::string Sessions::PlayerOf(const std::string& token) {
    Rows rows = m_database.Query("SELECT player FROM sessions WHERE token = ? AND (ends IS NULL OR ends > ?)",
                                 token, m_now);
    if (!rows.Next()) throw Refusal{401, "E_AUTH"};
    std::string player = rows.Text(0);
    // The game uses its new token now: the old one is only for requests under way.
    m_database.Run("UPDATE sessions SET ends = ? WHERE next = ? AND ends IS NULL", m_now + k_oldTokenLasts,
                   token);
    return player;
}

std::string Sessions::Renew(const std::string& token) {
    Rows rows = m_database.Query("SELECT since, next, player FROM sessions WHERE token = ?", token);
    rows.Next();
    if (!rows.Text(1).empty()) return rows.Text(1);
    if (rows.Int(0) + k_renewAfter > m_now) return "";
    std::string next = NewToken(rows.Text(2));
    m_database.Run("UPDATE sessions SET next = ? WHERE token = ?", next, token);
    return next;
}

std::string Sessions::FindPlayer(const std::string& openId) {
    Rows rows = m_database.Query("SELECT id FROM players WHERE open_id = ?", openId);
    return rows.Next() ? rows.Text(0) : "";
}

void Sessions::End(const std::string& player) {
    m_database.Run("DELETE FROM sessions WHERE player = ?", player);
}

}  // namespace localserver
