#pragma once
#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/SqliteUtilities.h"
#include "tests/RunUntil.h"

/// The store as the game creates it at the start.
inline Shared<ZoSyncManagerSQLite> StartStore() {
    auto store = Make<ZoSyncManagerSQLite>();
    ZoSyncManager::SetEnabled(true);
    ZoSyncManager::CreateInstance(store);
    return store;
}

inline std::string DatabasePath() {
    return SqliteUtilities::GetDBPath(ZoSyncManagerSQLite::DB_NAME);
}

/// What another reader finds in a database.
inline std::map<std::string, std::string> RowsOf(const std::string& path) {
    SQLiteHelper database(path, false);
    SQLiteHelper::Rows rows = database.Query();
    return {rows.begin(), rows.end()};
}

inline ZoSyncObject TreeOf(int value) {
    ZoSyncObject tree;
    tree.SetValue(0, value);
    return tree;
}
inline void SaveFile(const std::string& file, int value) {
    ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Asynchronous,
                                                      SyncAction_ReplaceFile(file, TreeOf(value)));
}
inline bool FlushSync() {
    static bool isWritten;
    isWritten = false;
    ZoSyncManager::Instance()->Flush(
        SyncType::Synchronous, +[](bool written) { isWritten = written; });
    return isWritten;
}
