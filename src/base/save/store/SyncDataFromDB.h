#pragma once
#include <memory>
#include <optional>

#include "engine/core/Task.h"
#include "save/store/MetaInfoSaveData.h"
#include "save/store/SaveDataConvert.h"

class SQLiteHelper;
class ZoSyncObject;
struct SaveOwner;

/// Turns a save blob into a database file of the store's form, in the place of another, which stays beside it
/// as "PATH.replaced".
struct SaveSyncDataToDBFile {
    /// False, with the old file as it was, for a blob that can't be read. Nobody may have the file open.
    static Task<bool> Save(std::string path, std::string saveData);
    /// The same with a finished database. It throws for a damaged one.
    static void Install(const std::string& fresh, const std::string& path);
    /// Deletes the copies of a player's old save: they must not come back in the place of a new one.
    static void DropCopies(const std::string& path, const SaveOwner& player);
};

/// Looks into a save, a database file or its rows, and says what it is worth.
class SyncDataFromDB {
public:
    explicit SyncDataFromDB(std::string path);
    explicit SyncDataFromDB(std::vector<ZoKeyValuePair> pairs);
    ~SyncDataFromDB();

    /// None, with the reason in `QueryErrorMsg`, without a database.
    const std::optional<std::vector<ZoKeyValuePair>>& GetData();
    /// Writes more rows into the database; those that are no trees are passed over. Answers how many.
    int AddPatch(const std::vector<ZoKeyValuePair>& patch);
    void DisConnect();

    const MetaInfoSaveData& Summary() const { return m_summary; }
    /// What the player's record or the camp's statistics tell; other files tell nothing.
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
