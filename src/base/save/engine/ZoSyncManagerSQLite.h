#pragma once
#include <set>

#include "save/engine/ZoSyncManager.h"
#include "save/store/SaveOwner.h"

class ReplaceTask;

/// Keeps the save files as rows of a SQLite database, a file's id beside its text. Rows of its own say
/// whose save it is, and its time.
class ZoSyncManagerSQLite : public ZoSyncManager {
public:
    static constexpr const char* DB_NAME = "fc_db";
    static constexpr const char* DB_NAME_b = "fc_db_repair";
    static constexpr const char* k_replaced = ".replaced";  // the database before another save was taken over

    /// The player's local backup, from which a damaged database is built anew.
    struct Backup {
        std::vector<ZoKeyValuePair> files;
        int64_t unixDate = 0;  // when it was made; 0 when that is unknown
    };
    struct Statics {
        bool inRepired = false;  // the database can't be trusted: `CheckAndRepairDB` has work
        // Who plays, while somebody is signed in. Set by the accounts.
        std::optional<SaveOwner> (*player)() = nullptr;
        // Set by the local backup. The time is in Unix seconds by the game's clock, 0 when there is none.
        std::optional<Backup> (*readBackup)() = nullptr;
        int64_t (*backupTime)() = nullptr;
    };
    static Statics& S() { return Static<Statics>(); }
    static std::optional<SaveOwner> Player() { return S().player ? S().player() : std::nullopt; }

    ZoSyncManagerSQLite();
    ~ZoSyncManagerSQLite() override;

    /// Also for a player without saves, who gets a first file.
    Task<bool> LoadGameState() override;
    void ClearAllData() override;
    /// With every copy beside the database: the player wants nothing to stay on this device.
    void ClearAllDataAndDelete();
    void DeleteBackUpFile() override;
    /// Of all that is on disk, beside the database. It takes the place of an earlier one with that ending.
    static void KeepCopy(const std::string& ending);
    /// The ids of all files. It reads the whole database.
    std::set<std::string> StoredFiles();
    /// Whether nothing was ever saved.
    bool IsEmpty() { return StoredFiles().empty(); }
    /// The present save becomes, or is again, the one with this id. Answers its old one.
    Task<std::string> SetSaveId(std::string id);

    // At the start, in this order: the login checks; the game's data load repairs, then loads.
    /// Whether the database is whole and no older than the local backup.
    static Task<bool> CommonCheck();
    /// Puts a mark in the place of a database that can't even be opened, so that the next start repairs it if
    /// this one doesn't come to it. The old file stays beside it.
    static Task<bool> MarkInRepair();
    /// Builds the database anew from the local backup, if it has to be. Without a backup all stays as it is.
    static Task<> CheckAndRepairDB();

    /// The rows of a database with the table of saves; none when it isn't open.
    static std::optional<std::vector<ZoKeyValuePair>> QueryAllDataToKeyValuePairs(SQLiteHelper& database);

    // For developers.
    /// Writes every row to the log.
    void QueryAllData() const;
    /// The same, also when the saves are not open: then of that file.
    static void DEBUG_QueryPlayerDatabase(const std::string& path);
    const std::shared_ptr<SQLiteHelper>& Connection() const { return _database; }
    // A slow disk, and one that hangs.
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
    Task<> ReconnectDBTask();
    void Use(std::shared_ptr<SQLiteHelper> database, RowChanges rest);
    void Close();
    /// A refusal, after which nothing is deleted; what was saved with it is written all the same.
    Answer MakeRows(const std::vector<SyncAction>& changes, RowChanges& rows);
    void AddOwnRows(RowChanges& rows);
    void ReportFailure(Answer& answer);
    Task<bool> LoadNewUserGameState();

    std::shared_ptr<SQLiteHelper> _database;
    Shared<ReplaceTask> m_writer;
    int64_t m_lastStamp = 0;  // milliseconds
    bool m_isReconnecting = false;
};
