#include "localserver/Repair.h"

#include <cstdio>
#include <filesystem>
#include <vector>

#include "localserver/Database.h"

namespace localserver {
namespace {
/// Empty for none.
std::string DamageOf(const std::string& file) {
    try {
        Database database(file);
        Rows check = database.Query("PRAGMA integrity_check(1)");
        check.Next();
        return check.Text(0) == "ok" ? "" : check.Text(0);
    } catch (const DamagedDatabase& error) {
        return error.what();
    }
}

void CopySoundTables(Database& database, const std::string& damaged) {
    database.Run("ATTACH ? AS old", damaged);
    std::vector<std::string> tables;
    Rows names = database.Query(
        "SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'"
        " ORDER BY name != 'players'");
    while (names.Next()) tables.push_back(names.Text(0));
    for (const std::string& table : tables) {
        try {
            database.Run(("INSERT OR IGNORE INTO main." + table + " SELECT * FROM old." + table).c_str());
        } catch (const DamagedDatabase&) {
            if (table == "players") return;  // nobody could own the rest
        }
    }
}
}  // namespace

void Repair(const std::string& file, const char* schema) {
    std::string damage = DamageOf(file), repaired = file + ".new";
    if (damage.empty()) return;
    fprintf(stderr, "local server, %s: %s; what can't be read begins anew\n", file.c_str(), damage.c_str());
    std::filesystem::remove(repaired);
    try {
        Database database(repaired);
        database.Script(schema);
        CopySoundTables(database, file);
    } catch (const DamagedDatabase&) {
        // Nothing can be read.
    }
    std::filesystem::rename(file, file + ".damaged");
    std::filesystem::rename(repaired, file);
}

}  // namespace localserver
