#pragma once
#include <memory>
#include <optional>

#include "engine/core/Task.h"
#include "save/store/MetaInfoSaveData.h"
#include "save/store/SaveDataConvert.h"

class SQLiteHelper;
class ZoSyncObject;
struct SaveOwner;

/// Converts a save blob to a database file in the store's form. The file that it replaces stays next to
/// it as "PATH.replaced".
struct SaveSyncDataToDBFile {
    /// False if the blob can't be read; the old file then stays as it was. Nobody may have the file open.
    static Task<bool> Save(std::string path, std::string saveData);
    /// The same with a finished database. Throws if it is damaged.
    static void Install(const std::string& fresh, const std::string& path);
    /// Deletes the copies of a player's old save, so that they can't come back and replace a new one.
    static void DropCopies(const std::string& path, const SaveOwner& player);
};

/// Reads a save, a database file or its rows, and summarises its progress.
class SyncDataFromDB {
public:
    explicit SyncDataFromDB(std::string path);
    explicit SyncDataFromDB(std::vector<ZoKeyValuePair> pairs);
    ~SyncDataFromDB();

    /// None without a database; the reason is in `QueryErrorMsg`.
    const std::optional<std::vector<ZoKeyValuePair>>& GetData();
    /// Writes more rows into the database, except those that aren't trees. Returns how many were written.
    int AddPatch(const std::vector<ZoKeyValuePair>& patch);
    void DisConnect();

    const MetaInfoSaveData& Summary() const { return m_summary; }
    /// Adds what the player's record or the camp's statistics contain; other files add nothing.
    static void AddToSummary(MetaInfoSaveData& summary, std::string_view fileId, const ZoSyncObject& file);
    int64_t GetTimeStamp() const { return m_summary.UnixDate; }  // in Unix seconds
    int64_t UnixTimeStampLong = 0;                               // in milliseconds
    const std::string& QueryErrorMsg() const { return errorMsg; }

private:
    void Analyse();

    std::string db_path;
    std::unique_ptr<SQLiteHelper> database;
    std::optional<std::vector<ZoKeyValuePair>> datas;
    MetaInfoSaveData m_summary;
    std::string errorMsg;
};
