#include <filesystem>
#include <vector>

#include "localserver/Call.h"

namespace localserver {
namespace {
std::vector<std::string> TablesWith(Database& database, const std::string& column) {
    Rows rows = database.Query(
        "SELECT tables.name FROM sqlite_master tables, pragma_table_info(tables.name) columns"
        " WHERE tables.type = 'table' AND columns.name = ?",
        column);
    std::vector<std::string> names;
    while (rows.Next()) names.push_back(rows.Text(0));
    return names;
}
}  // namespace

void ForgetPlayer(Database& database, const std::string& player) {
    Rows account = database.Query("SELECT open_id FROM players WHERE id = ?", player);
    if (!account.Next()) return;
    std::string openId = account.Text(0);
    database.Script("PRAGMA secure_delete = ON");  // its bytes leave the file, too
    // A receipt that was used must not work again, whoever brings it. It says nothing of him.
    database.Run("UPDATE purchases SET player = '' WHERE player = ?", player);
    // What belongs to a player says so by either of his ids; stored files lie in a folder of that name.
    constexpr const char* k_his[][2] = {
        {"player", "player IN (?1, ?2)"},
        {"bucket", "instr(name, ?1 || '/') = 1 OR instr(name, ?2 || '/') = 1"}};
    for (auto [column, isHis] : k_his)
        for (const std::string& table : TablesWith(database, column))
            database.Run(("DELETE FROM " + table + " WHERE " + isHis).c_str(), player, openId);
    database.Run("DELETE FROM players WHERE id = ?", player);
    // What was put aside for a repair, and by one.
    Rows file = database.Query("SELECT file FROM pragma_database_list WHERE name = 'main'");
    if (!file.Next()) return;
    for (const char* copy : {".ok", ".damaged"}) std::filesystem::remove(file.Text(0) + copy);
}

}  // namespace localserver
