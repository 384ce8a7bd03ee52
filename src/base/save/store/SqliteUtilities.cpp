#include "save/store/SqliteUtilities.h"

#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "save/store/SQLiteHelper.h"

std::string SqliteUtilities::GetDBPath(const std::string& dbName) {
    std::string path = Files::Join(Places::Data(), dbName + ".db");
    return S().HookConnectString ? S().HookConnectString(path, dbName) : path;
}

void SqliteUtilities::DeleteDatabaseFile(const std::string& dbName) {
    std::string path = GetDBPath(dbName);
    if (!Files::Exists(path)) return LogInfo("[SQLITE] database file does not exist: " + path);
    if (!SROptions::S().TestSyncBug)
        Files::Delete(path + ".sync");  // first, or it would replace the missing database
    SQLiteHelper::DeleteFile(path);
    LogWarning("[SQLITE] deleted database file: " + path);
}
