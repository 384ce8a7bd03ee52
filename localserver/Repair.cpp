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

/// False when the players are lost, or what tells them from strangers.
bool CopySoundTables(Database& database, const std::string& damaged) {
    database.Run("ATTACH ? AS old", damaged);
    std::vector<std::string> tables;
    Rows names = database.Query(
        "SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'"
        " ORDER BY name != 'players'");
    while (names.Next()) tables.push_back(names.Text(0));
    bool areSafe = true;
    for (const std::string& table : tables) {
        try {
            database.Run(("INSERT OR IGNORE INTO main." + table + " SELECT * FROM old." + table).c_str());
        } catch (const DamagedDatabase&) {
            if (table == "players") return false;  // nobody could own the rest
            if (table == "secrets") areSafe = false;
        }
    }
    return areSafe;
}

bool TryCopySoundTables(const std::string& to, const char* schema, const std::string& damaged) {
    std::filesystem::remove(to);
    try {
        Database database(to);
        database.Script(schema);
        return CopySoundTables(database, damaged);
    } catch (const DamagedDatabase&) {
        return false;  // nothing can be read
    }
}

/// Whole or not at all: there may be no room for it.
void CopyFile(const std::string& from, const std::string& to) {
    std::error_code problem, ignored;
    const std::string begun = to + ".new";
    std::filesystem::copy_file(from, begun, std::filesystem::copy_options::overwrite_existing, problem);
    if (!problem) std::filesystem::rename(begun, to, problem);
    if (problem) std::filesystem::remove(begun, ignored);
}
}  // namespace

void Repair(const std::string& file, const char* schema) {
    const std::string sound = file + ".ok", repaired = file + ".repaired";
    std::error_code missing;
    bool isGone = std::filesystem::file_size(file, missing) == 0 || missing;
    bool hasCopy = std::filesystem::exists(sound) && DamageOf(sound).empty();
    if (isGone && !hasCopy) return;
    std::string damage = isGone ? "it is gone" : DamageOf(file);
    if (!damage.empty()) {
        fprintf(stderr, "local server, %s: %s; what can't be read begins anew\n", file.c_str(),
                damage.c_str());
        bool isRead = !isGone && TryCopySoundTables(repaired, schema, file);
        if (!isGone) std::filesystem::rename(file, file + ".damaged");
        std::filesystem::remove(file + "-journal");  // which was for that one
        if (!isRead && hasCopy) CopyFile(sound, repaired);
        std::filesystem::rename(repaired, file);
    }
    CopyFile(file, sound);
}

}  // namespace localserver
