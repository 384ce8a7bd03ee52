#pragma once
#include <memory>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Task.h"

class SQLiteHelper;

ENUM(SQLiteCheckResult, Normal, Invalid_ButFix, Invalid_CantFix, Invalid_NoSync)

/// Keeps the save database sound: the files beside it are "DB.sync", a copy of older versions, and "DB.ok",
/// the newest copy that passed every check.
struct DatabaseCheck {
    /// Empty for a sound file: SQLite's own check, the table, and each row's form.
    static std::string FindFault(const std::string& path);
    /// Whether a row's text can be what the row's name says.
    static bool IsRowSound(const std::string& file, const std::string& data);
    /// A damaged or missing database is replaced by the first sound copy. Runs on a worker; nobody may have
    /// it open.
    static Task<SQLiteCheckResult> TryCheckAndFixDB(std::string path);
    /// Copies an open database, and keeps the copy as the newest good one if it passes every check. Runs on a
    /// worker.
    static Task<bool> BackUp(std::shared_ptr<SQLiteHelper> database);
    static std::string BackupOf(const std::string& path) { return path + ".ok"; }
};
