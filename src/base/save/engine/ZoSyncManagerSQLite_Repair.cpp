// Whether the save database can be trusted, and how it is rebuilt.
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "popups/RestoreNotice.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/RowSums.h"
#include "save/store/SqliteUtilities.h"

namespace {
constexpr SQLiteHelper::Table k_storage_b{"storage_b", "BLOB"};
constexpr int64_t k_backupMayLead = 300;  // seconds

/// Whether nothing was ever saved in it.
bool IsUnused(const SQLiteHelper::Rows& rows) {
    return std::ranges::all_of(rows, [](const auto& row) { return row.first == SaveId::k_row; });
}

/// Whether the database holds nothing but the mark of a repair.
bool IsMarked(SQLiteHelper& database) {
    if (database.Status() != SQLiteDBStatus::Opened) return database.InvalidMessage() == "ok";
    return database.HasTable(k_storage_b.name) && IsUnused(database.Query());
}

bool IsSound(const std::string& path, int64_t backupTime) {
    SQLiteHelper database(path, false);
    if (database.Status() != SQLiteDBStatus::Opened || IsMarked(database)) return false;
    int files = 0;
    int64_t time = 0;
    bool isSound = true;
    SQLiteHelper::Rows rows = database.Query();
    for (const auto& [file, data] : rows) {
        if (!DatabaseCheck::Check(file, data)) {
            bool isEmpty = file.empty() || data.empty();
            LogError((isEmpty ? "检测到存档问题 db:" : "检测到存档转换Json问题 db:") + path + " , file:[" +
                     (file.empty() ? "null" : file) + "] , data:[" + (data.empty() ? "null" : data) + "]");
            isSound = false;
        }
        if (!DatabaseCheck::IsReserved(file)) ++files;
        if (file == "__timeStamp") time = TryParse<int64_t>(data).value_or(0);
    }
    if (std::string damaged = RowSums::FindDamaged(database); !damaged.empty()) {
        LogError("检测到存档问题 db:" + path + " , file:[" + damaged + "]");
        isSound = false;
    }
    if (!isSound || (files == 0 && !IsUnused(rows))) {
        LogError("common check 存档发生错误");
        return false;
    }
    if (backupTime - time < k_backupMayLead) return true;
    LogError("common check 本地存档时间更新" + std::to_string(backupTime) + "," + std::to_string(time));
    return false;
}

/// Builds a complete, checked database of these files next to the old one.
void Build(const std::string& path, const std::vector<ZoKeyValuePair>& files, const std::string& id) {
    SQLiteHelper::DeleteFile(path);
    SQLiteHelper database(path, true);
    RowChanges rows;
    for (const ZoKeyValuePair& file : files) rows[file.key] = [&file] { return file.value; };
    if (!id.empty()) rows[SaveId::k_row] = [&id] { return id; };
    database.Write(rows);
    database.Close();
    if (std::string fault = DatabaseCheck::CheckDB(path); !fault.empty()) throw FormatError(fault);
}
struct Replacement {
    std::string path;  // empty if there is nothing better than the current file
    bool keepOld = true;
    int64_t time = 0;  // when it was saved
};
Replacement FindReplacement(const std::string& path,
                            const std::optional<ZoSyncManagerSQLite::Backup>& backup) {
    SQLiteHelper present(path, false);
    bool isMarked = IsMarked(present);
    if (backup && !backup->files.empty()) {
        Build(path + ".new", backup->files, SaveId::Of(isMarked ? path + ".damaged" : path));
        std::string date = "无";
        if (backup->unixDate)
            date = DateTime::FromUnixSeconds(backup->unixDate).ToLocal().Text("yyyy-MM-dd_HH:mm:ss");
        LogError("使用本地LocalBinaryDB:" + std::to_string(backup->files.size()) +
                 "恢复,可能会有5分钟左右的回档, 时间戳:" + date);
        return {path + ".new", !isMarked, backup->unixDate};
    }
    // The file that the mark replaced may still be readable in part.
    if (!isMarked || !Files::Exists(path + ".damaged")) return {};
    SQLiteHelper(path + ".damaged", false).Close();  // finishes what its journal says was interrupted
    return {path + ".damaged", false, DatabaseCheck::TimeOf(path + ".damaged")};
}
}  // namespace

Task<bool> ZoSyncManagerSQLite::CommonCheck() {
    int64_t backupTime = S().backupTime ? S().backupTime() : 0;
    return RunOnWorker([path = SqliteUtilities::GetDBPath(DB_NAME), backupTime] {
        try {
            return IsSound(path, backupTime);
        } catch (const DatabaseLocked&) {
            throw;
        } catch (const DatabaseError& error) {
            LogError(error.what());
            return false;
        }
    });
}

Task<bool> ZoSyncManagerSQLite::MarkInRepair() {
    std::string path = SqliteUtilities::GetDBPath(DB_NAME), mark = SqliteUtilities::GetDBPath(DB_NAME_b);
    bool isMarked = co_await RunOnWorker([=] {
        try {
            SQLiteHelper::DeleteFile(mark);
            SQLiteHelper marker(mark, true, k_storage_b);
            marker.Write({{"InRepaired", [] { return std::string(1, '\0'); }}});
            marker.Close();
            SQLiteHelper old(path, false);
            bool keepOld = !IsMarked(old);
            old.Close();
            SQLiteHelper::Install(mark, path, keepOld);
            return true;
        } catch (const Error& error) {
            LogError(error.what());
            return false;
        }
    });
    if (isMarked) {
        LogError("创建待修复信息");
        S().inRepired = true;
    }
    co_return isMarked;
}

Task<> ZoSyncManagerSQLite::CheckAndRepairDB() {
    if (!S().inRepired) co_return;
    LogError("CheckAndRepairDB InRepaired");
    std::optional<Backup> backup = S().readBackup ? S().readBackup() : std::nullopt;
    std::string path = SqliteUtilities::GetDBPath(DB_NAME);
    Replacement replacement;
    try {
        replacement = co_await RunOnWorker([=] { return FindReplacement(path, backup); });
    } catch (...) {
        LogError("the save database can't be rebuilt: " + CurrentErrorText());
    }
    if (replacement.path.empty()) co_return;

    auto store = Instance().As<ZoSyncManagerSQLite>();
    try {
        if (store) {
            store->ClearGameState();
            store->Close();
        }
        SQLiteHelper::Install(replacement.path, path, replacement.keepOld);
        S().inRepired = false;  // a later load in this run must not go back to the backup again
        RestoreNotice::AddSave(replacement.time);
    } catch (...) {
        LogError("the save database can't be replaced: " + CurrentErrorText());
    }
    if (store) store->Start();  // with whatever is there now
}
