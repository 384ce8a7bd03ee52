#include "localserver/CloudCalls.h"

#include "engine/text/Hashes.h"
#include "localserver/Call.h"
#include "localserver/Share.h"

namespace localserver {
namespace {
constexpr int64_t k_keyLasts = 3600, k_leastLeft = 120;  // seconds

std::string KeyText(const std::string& id, const std::string& token, int64_t ends) {
    return R"({"AccessKeyId":")" + id + R"(","SecurityToken":")" + token + R"(","Expiration":")" +
           std::to_string(ends) + "\"}";
}
}  // namespace

/// The game names a player's objects after their id on the sign-in platform.
std::string CloudStorage::FolderOf(const std::string& player) {
    Rows rows = m_database.Query("SELECT open_id FROM players WHERE id = ?", player);
    return rows.Next() ? rows.Text(0) : "";
}

bool CloudStorage::IsIn(const std::string& folder, const std::string& name) {
    size_t end = name.rfind('/');
    return end != name.npos && name.compare(0, end, folder) == 0;
}

std::string CloudStorage::FindKey(const std::string& player) {
    Rows key = m_database.Query(
        "SELECT id, token, ends FROM cloud_keys WHERE player = ? AND ends > ? ORDER BY ends DESC, rowid DESC"
        " LIMIT 1",
        player, m_now + k_leastLeft);
    if (!key.Next()) throw Refusal{402, "E_NOKEY"};
    return KeyText(key.Text(0), key.Text(1), key.Int(2));
}

std::string CloudStorage::MakeKey(const std::string& player) {
    std::string id = RandomText(), token = RandomText();
    m_database.Run("DELETE FROM cloud_keys WHERE ends <= ?", m_now);
    m_database.Run("INSERT INTO cloud_keys VALUES (?, ?, ?, ?)", id, token, player, m_now + k_keyLasts);
    m_database.Run(
        "DELETE FROM cloud_keys WHERE player = ?1 AND rowid NOT IN"
        " (SELECT rowid FROM cloud_keys WHERE player = ?1 ORDER BY rowid DESC LIMIT ?2)",
        player, share::k_keys);
    return KeyText(id, token, m_now + k_keyLasts);
}

std::string CloudStorage::Answer(const Request& request, Response& response, const std::string& body) {
    std::string header = request.Header("Authorization");
    Rows key =
        m_database.Query("SELECT player FROM cloud_keys WHERE id = ? AND 'Bearer ' || token = ? AND ends > ?",
                         request.Header("Key-Id"), header, m_now);
    if (!key.Next()) throw Refusal{403, "E_KEY"};
    std::string bucket = request.path.substr(strlen(k_route)), name = request.Value("name");
    if (!IsIn(FolderOf(key.Text(0)), name)) throw Refusal{404, "E_OBJECT"};
    Rows object = m_database.Query(
        "SELECT bytes, note FROM objects LEFT JOIN object_notes USING (bucket, name) WHERE bucket = ? AND "
        "name = ?",
        bucket, name);
    bool isThere = object.Next();
    if (!request.isPost) {
        if (!isThere) throw Refusal{404, "E_OBJECT"};
        std::string bytes = object.Text(0);
        response.headers.emplace_back("ETag", Sha256Text(bytes));
        response.headers.emplace_back("Note", object.Text(1));
        return request.Value("head").empty() ? bytes : "";
    }
    if (request.HasHeader("If-Match") &&
        request.Header("If-Match") != (isThere ? Sha256Text(object.Text(0)) : "none"))
        throw Refusal{412, "E_CHANGED"};
    m_database.Run("INSERT OR REPLACE INTO objects VALUES (?, ?, ?)", bucket, name, Blob{body});
    m_database.Run("INSERT OR REPLACE INTO object_notes VALUES (?, ?, ?)", bucket, name,
                   request.Header("Note"));
    share::CheckFiles(m_database, key.Text(0));
    response.headers.emplace_back("ETag", Sha256Text(body));
    return "";
}

int64_t CloudStorage::SizeOf(const std::string& player) {
    std::string folder = FolderOf(player);
    int64_t size = 0;
    Rows rows = m_database.Query("SELECT name, length(bytes) FROM objects WHERE name > ? AND name < ?",
                                 folder + '/', folder + char('/' + 1));
    while (rows.Next())
        if (IsIn(folder, rows.Text(0))) size += rows.Int(1) + share::k_leastFile;
    return size;
}

void CloudStorage::Forget(const std::string& player) {
    std::string folder = FolderOf(player);
    std::vector<std::string> names;
    Rows rows = m_database.Query("SELECT name FROM objects UNION SELECT name FROM object_notes");
    while (rows.Next())
        if (IsIn(folder, rows.Text(0))) names.push_back(rows.Text(0));
    for (const std::string& name : names)
        for (const char* sql :
             {"DELETE FROM objects WHERE name = ?", "DELETE FROM object_notes WHERE name = ?"})
            m_database.Run(sql, name);
}

}  // namespace localserver
