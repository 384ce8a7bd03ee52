#pragma once
#include <set>

#include "save/engine/ZoSyncManager.h"
#include "save/store/SaveOwner.h"

class ReplaceTask;

/// Keeps the save files as rows in a SQLite database, with id and text. Separate rows contain the
/// save's owner and time.
class ZoSyncManagerSQLite : public ZoSyncManager {
public:
    static constexpr const char* DB_NAME = "fc_db";
    static constexpr const char* DB_NAME_b = "fc_db_repair";
    static constexpr const char* k_replaced = ".replaced";  // the database before another save was loaded

    /// The player's local backup, used to rebuild a damaged database.
    struct Backup {
        std::vector<ZoKeyValuePair> files;
        int64_t unixDate = 0;  // when it was made; 0 if unknown
    };
    struct Statics {
        bool inRepired = false;  // the database can't be trusted, and `CheckAndRepairDB` must repair it
        // The current player, while somebody is signed in. Set by the accounts.
        std::optional<SaveOwner> (*player)() = nullptr;
        // Set by the local backup. The time is in Unix seconds by the device's clock, 0 if there is none.
        std::optional<Backup> (*readBackup)() = nullptr;
        int64_t (*backupTime)() = nullptr;
    };
    static Statics& S() { return Static<Statics>(); }
    static std::optional<SaveOwner> Player() { return S().player ? S().player() : std::nullopt; }

    ZoSyncManagerSQLite();
    ~ZoSyncManagerSQLite() override;

    /// Also works for a player without saves, who gets a first file.
    Task<bool> LoadGameState() override;
    void ClearAllData() override;
    /// Includes every copy beside the database, so that nothing of the player's stays on this device. Leaves
    /// the database empty and closed.
    void ClearAllDataAndDelete();
    void DeleteBackUpFile() override;
    /// Copies everything that is on disk, beside the database. Replaces an earlier copy with that ending.
    static void KeepCopy(const std::string& ending);
    /// The ids of all files. Reads the whole database.
    std::set<std::string> StoredFiles();
    /// Whether nothing was ever saved.
    bool IsEmpty() { return StoredFiles().empty(); }
    /// Gives the current save this id, and returns the old one.
    Task<std::string> SetSaveId(std::string id);

    // At the start, in this order: the login checks; the game's data load repairs, then loads.
    /// Whether the database is intact and no older than the local backup.
    static Task<bool> CommonCheck();
    /// Replaces a database that can't even be opened with a mark, so that the next start repairs it if this
    /// one doesn't. The old file is kept beside it.
    static Task<bool> MarkInRepair();
    /// Rebuilds the database from the local backup, if necessary. Without a backup, only puts back the file
    /// that a mark has replaced.
    static Task<> CheckAndRepairDB();

    /// The rows of a database that has the table of saves; none if it isn't open.
    static std::optional<std::vector<ZoKeyValuePair>> QueryAllDataToKeyValuePairs(SQLiteHelper& database);

    // For developers.
    /// Writes every row to the log.
    void QueryAllData() const;
    /// The same, but if the saves aren't open, for that file.
    static void DEBUG_QueryPlayerDatabase(const std::string& path);
    const std::shared_ptr<SQLiteHelper>& Connection() const { return _database; }
    // Simulates a slow disk, or one that hangs.
    void SetDelay();
    void UnSetDelay();
    void Debug_SetExecuting();

protected:
    void DoStart() override;
    void DoReconnect() override;
    Task<Answer> ExecuteSyncCommand(std::vector<SyncAction> changes) override;
    Answer ExecuteSyncCommandNow(std::vector<SyncAction> changes) override;
    bool HasUnwritten() const override;

private:
    /// If the file was lost, restores it first.
    Task<> ReconnectDBTask(bool wasFileLost);
    void Use(std::shared_ptr<SQLiteHelper> database, RowChanges rest);
    void Close();
    /// Refuses to clear a protected file: then deletes nothing, but still writes what was saved with it.
    Answer MakeRows(const std::vector<SyncAction>& changes, RowChanges& rows);
    /// Returns changes that write every file as it is in memory, and delete those that the game has deleted.
    RowChanges AllFiles() const;
    void AddOwnRows(RowChanges& rows);
    void ReportFailure(Answer& answer);
    Task<bool> LoadNewUserGameState();

    std::shared_ptr<SQLiteHelper> _database;
    Shared<ReplaceTask> m_writer;
    int64_t m_lastStamp = 0;  // milliseconds
    bool m_isReconnecting = false;
};
