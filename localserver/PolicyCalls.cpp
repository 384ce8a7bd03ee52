#include <filesystem>
#include <vector>

#include "localserver/Call.h"
#include "localserver/CloudCalls.h"

namespace localserver {

void ForgetPlayer(Database& database, const std::string& player) {
    database.Script("PRAGMA secure_delete = ON");  // also overwrites the deleted bytes in the file
    // A used receipt must not work again, whoever sends it. It contains nothing about the player.
    database.Run("UPDATE purchases SET player = '' WHERE player = ?", player);
    CloudStorage(database, 0).Forget(player);
    Rows tables = database.Query(
        "SELECT tables.name FROM sqlite_master tables, pragma_table_info(tables.name) columns"
        " WHERE tables.type = 'table' AND columns.name = 'player'");
    std::vector<std::string> his;
    while (tables.Next()) his.push_back(tables.Text(0));
    for (const std::string& table : his)
        database.Run(("DELETE FROM " + table + " WHERE player = ?").c_str(), player);
    database.Run("DELETE FROM players WHERE id = ?", player);
    // The file that a repair set aside. The copy is updated automatically.
    Rows file = database.Query("SELECT file FROM pragma_database_list WHERE name = 'main'");
    if (!file.Next()) return;
    std::filesystem::remove(file.Text(0) + ".damaged");
}

}  // namespace localserver
