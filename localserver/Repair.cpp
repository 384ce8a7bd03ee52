#include "localserver/Repair.h"

#include <sys/stat.h>

#include <cstdio>
#include <filesystem>
#include <vector>

#include "localserver/Database.h"

namespace localserver {
namespace {
/// Returns what is damaged; empty if nothing is.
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

void MakeEmpty(const std::string& file, const char* schema) {
    std::filesystem::remove(file);
    Database(file).Script(schema);
}

/// Fails without the players or their secrets: then nobody, or anybody, could own the rest.
void CopySoundTables(const std::string& damaged, const std::string& to) {
    Database database(to);
    database.Run("ATTACH ? AS old", damaged);
    std::vector<std::string> tables;
    Rows names = database.Query(
        "SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
    while (names.Next()) tables.push_back(names.Text(0));
    for (const std::string& table : tables) {
        try {
            database.Run(("INSERT OR IGNORE INTO main." + table + " SELECT * FROM old." + table).c_str());
        } catch (const DamagedDatabase&) {
            if (table == "players" || table == "secrets") throw;
        }
    }
}

void Rescue(const std::string& damaged, const std::string& to, const char* schema) {
    MakeEmpty(to, schema);
    try {
        CopySoundTables(damaged, to);
    } catch (const DamagedDatabase&) {
        MakeEmpty(to, schema);
    }
}
}  // namespace

bool CopyFile(const std::string& from, const std::string& to) {
    std::error_code problem, ignored;
    const std::string begun = to + ".new";
    std::filesystem::copy_file(from, begun, std::filesystem::copy_options::overwrite_existing, problem);
    if (!problem) std::filesystem::remove(to + "-journal", problem);  // or it would change the new file
    if (!problem) std::filesystem::rename(begun, to, problem);
    if (problem) std::filesystem::remove(begun, ignored);
    return !problem;
}

std::optional<int64_t> Repair(const std::string& file, const char* schema) {
    const std::string copy = CopyOf(file), repaired = file + ".repaired";
    std::error_code missing;
    bool isGone = std::filesystem::file_size(file, missing) == 0 || missing;
    std::string damage = isGone ? "it is gone" : DamageOf(file);
    if (damage.empty()) return {};
    bool hasCopy = std::filesystem::exists(copy) && DamageOf(copy).empty();
    if (isGone && !hasCopy) return {};
    struct stat state {};
    int64_t time = hasCopy && stat(copy.c_str(), &state) == 0 ? state.st_mtime : 0;
    fprintf(stderr, "local server, %s: %s; %s\n", file.c_str(), damage.c_str(),
            hasCopy ? "its copy is used" : "unreadable data is reset");
    if (!hasCopy)
        Rescue(file, repaired, schema);
    else if (!CopyFile(copy, repaired))
        throw std::runtime_error("there is no room for " + file);
    if (!isGone) std::filesystem::rename(file, file + ".damaged");
    std::filesystem::remove(file + "-journal");  // it belongs to the old file
    std::filesystem::rename(repaired, file);
    return time;
}

}  // namespace localserver
