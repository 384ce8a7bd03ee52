#include "localserver/Support.h"

#include "localserver/Call.h"
#include "localserver/Share.h"

namespace localserver {
namespace {
constexpr int64_t k_pauseBetween = 4 * 3600;    // seconds
constexpr int64_t k_kept = 12;                  // number of saves, and of report parts
constexpr const char* k_cloud = "%/fc_bin.db";  // the player's cloud save, if it is stored here
}  // namespace

std::string Support::Check(int64_t now) {
    // Later times were stored before the clock was set back.
    Rows rows = m_database.Query("SELECT MAX(time) FROM support WHERE player = ? AND isSave AND time <= ?",
                                 m_player, now);
    int64_t last = rows.Next() ? rows.Int(0) : 0;
    return last + k_pauseBetween <= now ? "true," : "false," + std::to_string(last);
}

void Support::Keep(const std::string& name, const std::string& bytes, bool isSave, int64_t now) {
    if (name.size() > share::k_longestName) throw Refusal{413, "E_FULL"};
    m_database.Run("INSERT INTO support (player, time, isSave, name, bytes) VALUES (?, ?, ?, ?, ?)", m_player,
                   now, int64_t(isSave), name, Blob{bytes});
    m_database.Run(
        "DELETE FROM support WHERE player = ?1 AND isSave = ?2 AND id NOT IN"
        " (SELECT id FROM support WHERE player = ?1 AND isSave = ?2 ORDER BY id DESC LIMIT ?3)"
        " AND id IS NOT (SELECT MAX(id) FROM support WHERE player = ?1 AND isSave AND name LIKE ?4)",
        m_player, int64_t(isSave), k_kept, std::string(k_cloud));
    share::CheckFiles(m_database, m_player);
}

std::string Support::Save(const std::string& name) {
    Rows rows = m_database.Query(
        "SELECT bytes FROM support WHERE player = ?1 AND isSave AND ?2 IN ('', name) ORDER BY id DESC LIMIT "
        "1",
        m_player, name);
    if (!rows.Next()) throw Refusal{404, "E0"};
    return rows.Text(0);
}

}  // namespace localserver
