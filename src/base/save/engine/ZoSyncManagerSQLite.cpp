#include "save/engine/ZoSyncManagerSQLite.h"

#include <sqlite3.h>

#include <filesystem>

#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/DateTime.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/RecordCodec.h"
#include "save/records/WorldMapRecord.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/ReplaceTask.h"
#include "save/store/RowSums.h"
#include "save/store/SqliteUtilities.h"
#include "save/store/StorageCard.h"

namespace {
constexpr double k_reconnectAfter = 5, k_developersDelay = 5;

std::string OrNull(const std::string& text) {
    return text.empty() ? "null" : text;
}
}  // namespace

ZoSyncManagerSQLite::ZoSyncManagerSQLite() = default;
ZoSyncManagerSQLite::~ZoSyncManagerSQLite() = default;

namespace {
/// The game goes on if this fails: the next load tries again.
void GiveId(SQLiteHelper& database) {
    if (database.Status() != SQLiteDBStatus::Opened) return;
    try {
        RowChanges id;
        SaveId::Renew(id);
        database.Write(id);
    } catch (const DatabaseError& error) {
        LogError("a save can't be given an id: " + std::string(error.what()));
    }
}
}  // namespace

void ZoSyncManagerSQLite::DoStart() {
    std::string path = SqliteUtilities::GetDBPath(DB_NAME);
    Files::MakeFolder(Files::FolderOf(path));
    bool isNew = !Files::Exists(path);
    Use(std::make_shared<SQLiteHelper>(path, true), {});
    if (isNew) GiveId(*_database);
    if (_database->Status() == SQLiteDBStatus::Opened) return;
    LogError("Failed to open database!");
    ThrowInternalError("DB_OPEN_FAILED", "Failed to open the database" + _database->InvalidMessage());
}

void ZoSyncManagerSQLite::Use(std::shared_ptr<SQLiteHelper> database, RowChanges rest) {
    _database = std::move(database);
    m_writer = Make<ReplaceTask>(_database, std::move(rest));
    m_writer->Written.Add({this, [this] { DatabaseCheck::OnWritten(_database); }});
}

void ZoSyncManagerSQLite::DoReconnect() {
    LogWarning("[ZoSyncManager] Reconnecting to database...");
    if (!m_isReconnecting) ReconnectDBTask(false).Forget();
}

namespace {
struct Reopened {
    std::shared_ptr<SQLiteHelper> database;  // none if it can't be opened yet
    bool isOther = false;                    // a different save is there now
};

bool IsDamaged(SQLiteHelper& database) {
    try {
        database.Query();
        return false;
    } catch (const DatabaseError& error) {
        return error.IsFileLost();
    }
}

/// Opens the file of an open database again. If it was lost, restores it first.
Reopened Reopen(SQLiteHelper& old, bool wasFileLost) {
    try {
        std::unique_lock<std::recursive_timed_mutex> lock;
        if (wasFileLost) {
            if (!old.PutBack()) {
                StorageCard::Disown(old.DBPath());  // the card may have what the player has just played
                return {.isOther = true};
            }
            // A thread that closes the database deletes or replaces the file next, so it must wait for this.
            lock = old.Lock();
            if (old.Status() == SQLiteDBStatus::Closed) return {};
            DatabaseCheck::CheckAndFix(old.DBPath());
        }
        // Never creates the file, or the game would go on saving into an empty one.
        auto fresh = std::make_shared<SQLiteHelper>(old.DBPath(), false);
        // If it was deleted again, the next attempt puts it back, unless there is nothing left to put back.
        if (wasFileLost && !Files::Exists(old.DBPath()) && !IsDamaged(old)) return {};
        return {fresh};
    } catch (const Error& error) {  // perhaps locked by the old connection
        LogError("the save database can't be opened again: " + std::string(error.what()));
        return {};
    }
}
}  // namespace

Task<> ZoSyncManagerSQLite::ReconnectDBTask(const bool wasFileLost) {
    m_isReconnecting = true;
    const std::shared_ptr<SQLiteHelper> old = _database;
    auto isOver = [&] { return _database != old || old->Status() == SQLiteDBStatus::Closed; };
    while (!isOver()) {
        auto [fresh, isOther] = co_await RunOnWorker([=] { return Reopen(*old, wasFileLost); });
        if (isOver()) break;
        if (isOther) {
            ThrowInternalError("DB_REPLACED", "Another program has replaced the database");
            break;
        }
        if (fresh && fresh->Status() == SQLiteDBStatus::Opened) {
            // The old connection may hang forever; it closes when its worker releases it.
            RowChanges rest = m_writer->SetInvalidAndGetData();
            if (wasFileLost) rest.merge(AllFiles());  // an older copy may have replaced it
            Use(fresh, std::move(rest));
            m_isConnected = true;
            if (!IsConnected()) Flush(SyncType::Synchronous, {});  // saving has ended: write the rest
            break;
        }
        if (fresh)
            ThrowInternalError("DB_CNX_FAILED", "Failed to reconnect to database:" + fresh->InvalidMessage() +
                                                    " , status:" + EnumText(fresh->Status()));
        co_await DelayUnscaled(k_reconnectAfter);
        // Its folder may be gone, too. The data folder around it isn't made again: without the login there,
        // nobody could open the new file.
        std::error_code ignored;
        if (wasFileLost && !isOver())
            std::filesystem::create_directory(Files::FolderOf(old->DBPath()), ignored);
    }
    m_isReconnecting = false;
}

ZoSyncManager::Answer ZoSyncManagerSQLite::MakeRows(const std::vector<SyncAction>& changes,
                                                    RowChanges& rows) {
    for (const SyncAction& change : changes) {
        if (change.FileId.empty() || DatabaseCheck::IsReserved(change.FileId)) {
            LogError("[ZoSyncManager DoActionSaveAsync] Found empty data in database?? key = [" +
                     OrNull(change.FileId) + "] value = [" + change.Tree.WriteToJson() + "] ");
        } else if (change.ServerActionType == SyncCommandType::clear_file) {
            rows[change.FileId] = nullptr;
        } else if (change.Bytes) {
            rows[change.FileId] = [bytes = *change.Bytes] { return ZoSaveLoad::GetBase64FromBin(bytes); };
        } else {
            rows[change.FileId] = [tree = change.Tree] { return tree.WriteToJson(); };
        }
    }
    for (const auto& [file, text] : rows) {
        if (text || !IsFileProtected(file)) continue;
        Answer refusal{Answer::Error, "CLEARFILE_DENIED", "tried to clear a protected file: " + file};
        std::erase_if(rows, [](const auto& row) { return !row.second; });
        return refusal;
    }
    return {};
}

RowChanges ZoSyncManagerSQLite::AllFiles() const {
    RowChanges rows;
    for (const auto& file : m_gameState.GetFileData())
        if (!file.value.IsEmpty())
            rows[file.key] = [tree = file.value] { return tree.WriteToJson(); };
        else if (!IsFileProtected(file.key))
            rows[file.key] = nullptr;
    for (const auto& file : m_gameState.GetFileDataBin())
        rows[file.key] = [bytes = file.value] { return ZoSaveLoad::GetBase64FromBin(bytes); };
    return rows;
}

void ZoSyncManagerSQLite::AddOwnRows(RowChanges& rows) {
    if (rows.empty()) return;
    if (auto player = Player()) player->AddTo(rows);
    // Each save has a later time, even if the clock goes back. With an older one the local backup would win,
    // and with the same one `SQLiteHelper` wouldn't notice a backup that is copied over the open save.
    m_lastStamp = std::max(m_lastStamp + 1, DateTime::UtcNow().ToUnixMilliseconds());
    rows["__timeStamp"] = [stamp = m_lastStamp] { return std::to_string((stamp + 500) / 1000); };
    rows["__timeStampLong"] = [stamp = m_lastStamp] { return std::to_string(stamp); };
}

namespace {
void PretendFullDisk() {
    if (GameDebugHelper::S().isDebugMode && SROptions::S().TestSQLiteException_IO_NO_SPACE)
        throw DatabaseError(SQLITE_FULL, "No space left on device");
}
}  // namespace

Task<ZoSyncManager::Answer> ZoSyncManagerSQLite::ExecuteSyncCommand(std::vector<SyncAction> changes) {
    RowChanges rows;
    const bool isReset = m_writer->ExecutingTooLong();
    if (isReset) {
        LogError("[ZoSyncManager SaveSync] 同步时间过长,重置Task!");
        CrashReports::Log(m_writer->ToString());
        CrashReports::Custom("DBExecutingTooLong", m_writer->ToString(), "");
        rows = AllFiles();  // to be safe, write them again once a connection answers
        DoReconnect();
    }
    Answer answer = MakeRows(changes, rows);
    AddOwnRows(rows);
    try {
        co_await m_writer->Replace(rows);
        PretendFullDisk();
        if (isReset) LogError("[ZoSyncManager SaveSync] 重置task!成功,num:" + std::to_string(rows.size()));
    } catch (...) {
        if (isReset)
            CrashReports::Custom("DBResetFailed", "[ZoSyncManager SaveSync] 重置task!失败,num:0", "");
        ReportFailure(answer);
    }
    co_return answer;
}

ZoSyncManager::Answer ZoSyncManagerSQLite::ExecuteSyncCommandNow(std::vector<SyncAction> changes) {
    RowChanges rows;
    Answer answer = MakeRows(changes, rows);
    AddOwnRows(rows);
    try {
        m_writer->ReplaceSync(rows);
        PretendFullDisk();
        LoggerManager::GetLogger<ZoSyncManager>().Debug("[ZoSyncManager SaveSync] Complete!");
    } catch (...) {
        ReportFailure(answer);
    }
    return answer;
}

bool ZoSyncManagerSQLite::HasUnwritten() const {
    return m_writer && m_writer->HasUnwritten();
}

/// Called while the exception is being handled.
void ZoSyncManagerSQLite::ReportFailure(Answer& answer) {
    std::string text = CurrentErrorText();
    CrashReports::Exception(std::current_exception(), "saving");
    LogError("[ZoSyncManager DoActionSaveAsync] " + text);
    if (answer.returnCode == Answer::Success) answer = {Answer::NotWritten, "SAVE_FAILED", text};
    try {
        throw;
    } catch (const DatabaseError& error) {
        if (error.IsFileLost() && !m_isReconnecting) ReconnectDBTask(true).Forget();
        if (!error.IsDiskFull()) return;
        answer.code = k_diskFull;
        std::string notice = Localization::Get("Script/NoSpaceLeftOnDevice");
        ToastMgr::Toast(notice.empty() ? "没有足够的磁盘空间保存存档!" : notice);
    } catch (...) {
        // already reported above
    }
}

namespace {
struct LoadedFiles {
    ZoSyncAction action{SyncType::Offline};
    std::vector<std::string> damaged;
    int64_t stamp = 0;
};

LoadedFiles ReadFiles(SQLiteHelper& database) {
    LoadedFiles loaded;
    bool hasId = false;
    for (const auto& [file, data] : database.Query()) {
        hasId |= file == SaveId::k_row;
        if (file == "__timeStampLong") loaded.stamp = TryParse<int64_t>(data).value_or(0);
        if (DatabaseCheck::IsReserved(file)) continue;
        std::optional<SyncAction> change = ZoSaveLoad::ReadStoredFile({file, data});
        if (change && !file.empty()) {
            loaded.action.Add(*std::move(change));
        } else {
            LogError("[ZoSyncManager] Found empty data in database?? key = " + OrNull(file) +
                     " value = " + OrNull(data) + " ");
            loaded.damaged.push_back(file);
        }
    }
    if (!hasId) GiveId(database);
    return loaded;
}

/// No copy could replace a text that was damaged on disk: the player goes on with what is there, and it is
/// backed up again. It becomes a save of its own, as the storage card may have a better one.
void GoOnWith(SQLiteHelper& database) {
    std::string path = database.DBPath(), copy = path + ".ok";
    if (!DatabaseCheck::IsEmpty(copy) && DatabaseCheck::CheckDB(copy).empty()) return;  // for the next start
    database.CopyTo(path + ".damaged");
    RowChanges rows;
    for (const auto& [file, data] : database.Query()) rows[file] = [data] { return data; };
    SaveId::Renew(rows);
    database.Write(rows);
}
}  // namespace

Task<bool> ZoSyncManagerSQLite::LoadGameState() {
    if (!_database) co_return false;
    Task<LoadedFiles> reading = RunOnWorker([database = _database] {
        LoadedFiles files = ReadFiles(*database);
        // The only copy of a file that is unreadable now must outlive the next save of that file.
        if (!files.damaged.empty())
            database->CopyTo(database->DBPath() + ".damaged");
        else if (!RowSums::FindDamaged(*database).empty())
            GoOnWith(*database);
        return files;
    });
    LoadedFiles loaded = co_await reading;
    m_lastStamp = std::max(m_lastStamp, loaded.stamp);
    if (loaded.action.Payload.empty() && loaded.damaged.empty()) {
        LogWarning("[ZoSyncManager] LOAD GAME STATE: no data found in database! Is this a new user?");
        co_return co_await LoadNewUserGameState();
    }
    {
        Unprotected scope;  // these files replace everything in memory
        ApplyActionToGameState(std::move(loaded.action));
    }
    // The last save before the end of a game has no copy yet.
    if (loaded.damaged.empty()) DatabaseCheck::OnWritten(_database);
    for (const std::string& file : loaded.damaged) m_damagedFiles.Set(file, true);
    for (const char* file : {"Level_Home", "_ownedMonsters"})
        if (!GameStateHasData(file))
            LogWarning(std::string("Protected file is empty after loading the game state: ") + file);
    co_return co_await FlushAsync();
}

Task<bool> ZoSyncManagerSQLite::LoadNewUserGameState() {
    if (GetGameState("_WorldMap").IsEmpty()) {
        ZoSyncObject map = records::Export(SaveData_Map_World::GetNewData());
        map.SetValue(2, ZoSyncObject());  // the levels
        ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceFile("_WorldMap", map));
    }
    return FlushAsync();
}

void ZoSyncManagerSQLite::Close() {
    if (m_writer) m_writer->SetInvalidAndGetData();  // its unwritten changes belong to the old files
    if (_database) _database->Close();
}

void ZoSyncManagerSQLite::ClearAllData() {
    ClearGameState();
    Close();
    SqliteUtilities::DeleteDatabaseFile(DB_NAME);
    Start();
}

void ZoSyncManagerSQLite::ClearAllDataAndDelete() {
    ClearAllData();
    std::string path = SqliteUtilities::GetDBPath(DB_NAME), folder = Files::FolderOf(path);
    for (const std::string& name : Files::List(folder)) {
        bool isCopy =
            name.starts_with(Files::NameOf(path) + ".") || name.starts_with(Files::NameOf(path) + "_");
        if (isCopy) Files::Delete(Files::Join(folder, name));
    }
    Close();  // NFS keeps the folder of an open file
}

void ZoSyncManagerSQLite::DeleteBackUpFile() {
    if (_database) DatabaseCheck::DeleteBackUpFile(_database->DBPath());
}

void ZoSyncManagerSQLite::KeepCopy(const std::string& ending) {
    std::string path = SqliteUtilities::GetDBPath(DB_NAME);
    if (!Files::Exists(path)) return;
    SQLiteHelper::DeleteFile(path + ending);
    SQLiteHelper(path, false).CopyTo(path + ending);
}

std::optional<std::vector<ZoKeyValuePair>> ZoSyncManagerSQLite::QueryAllDataToKeyValuePairs(
    SQLiteHelper& database) {
    if (database.Status() != SQLiteDBStatus::Opened) return {};
    std::vector<ZoKeyValuePair> pairs;
    for (const auto& [file, data] : database.Query()) {
        if (file.empty() || data.empty())
            LogError(database.DBPath() + " Found empty data in database?? , " + OrNull(file) + " , " +
                     OrNull(data));
        else
            pairs.push_back({file, data});
    }
    return pairs;
}

std::set<std::string> ZoSyncManagerSQLite::StoredFiles() {
    std::set<std::string> files;
    if (!_database || _database->Status() != SQLiteDBStatus::Opened) return files;
    for (const auto& row : _database->Query())
        if (!DatabaseCheck::IsReserved(row.first)) files.insert(row.first);
    return files;
}

Task<std::string> ZoSyncManagerSQLite::SetSaveId(std::string id) {
    return RunOnWorker([database = _database, id] {
        std::string old = SaveId::Of(database->DBPath());
        database->Write({{SaveId::k_row, id.empty() ? std::function<std::string()>() : [=] { return id; }}});
        return old;
    });
}

namespace {
void LogRows(const SQLiteHelper::Rows& rows) {
    for (const auto& [file, data] : rows) LogWarning(file + " = " + data);
}
}  // namespace

void ZoSyncManagerSQLite::QueryAllData() const {
    LogWarning("[ZoSyncManager] ====================== QUERY ALL DATA:");
    SQLiteHelper::Rows rows = _database->Query();
    if (rows.empty()) return LogError("[ZoSyncManager] Query failed!");
    LogWarning("[ZoSyncManager] Query result: found " + std::to_string(rows.size()) + " files");
    LogRows(rows);
}

void ZoSyncManagerSQLite::DEBUG_QueryPlayerDatabase(const std::string& path) {
    LogWarning(" ====================== QUERY PLAYER DB:");
    if (auto store = Instance().As<ZoSyncManagerSQLite>(); store && IsEnabled()) return store->QueryAllData();
    SQLiteHelper database(path, false);
    if (database.Status() != SQLiteDBStatus::Opened) return LogError("Failed to open database!");
    SQLiteHelper::Rows rows = database.Query();
    if (rows.empty()) return LogError("Player database is empty!");
    LogWarning("Query result: found " + std::to_string(rows.size()) + " files in database");
    LogRows(rows);
}

void ZoSyncManagerSQLite::SetDelay() {
    m_writer->SetDelayMode(k_developersDelay);
}
void ZoSyncManagerSQLite::UnSetDelay() {
    m_writer->SetDelayMode(0);
}
void ZoSyncManagerSQLite::Debug_SetExecuting() {
    m_writer->Debug_SetExecuting();
}
