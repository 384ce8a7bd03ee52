#include "save/store/SyncDataFromDB.h"

#include <algorithm>
#include <climits>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/SQLiteHelper.h"
#include "save/store/ZoLocalSaveManager.h"

namespace {
void Add(RowChanges& rows, const std::string& key, const std::string& text) {
    rows.emplace(key, [text] { return text; });  // existing rows stay
}
}  // namespace

Task<bool> SaveSyncDataToDBFile::Save(std::string path, std::string saveData) {
    auto pairs = SaveDataConvert::ConvertDBFromBytes(saveData);
    if (!pairs) co_return false;
    RowChanges rows;
    for (ZoKeyValuePair& pair : *pairs)
        if (pair.key != SaveId::k_row) Add(rows, pair.key, pair.value);
    int64_t now = DateTime::UtcNow().ToUnixMilliseconds();
    Add(rows, "__timeStamp", std::to_string(now / 1000));
    Add(rows, "__timeStampLong", std::to_string(now));
    std::optional<SaveOwner> player = ZoSyncManagerSQLite::Player();
    if (player) player->AddTo(rows);
    co_await RunOnWorker([=] {
        if (player && !player->Claim(path))
            throw InvalidOperation("this save belongs to another player: " + path);
        std::string fresh = path + ".tmp";
        Files::MakeFolder(Files::FolderOf(path));
        SQLiteHelper::DeleteFile(fresh);
        SQLiteHelper database(fresh, true);
        database.Write(rows);
        if (std::string id = SaveId::Of(path); !id.empty())  // it stays the same save
            database.Write({{SaveId::k_row, [&] { return id; }}});
        database.Close();
        Install(fresh, path);
    });
    co_return true;
}

void SaveSyncDataToDBFile::Install(const std::string& fresh, const std::string& path) {
    if (std::string fault = DatabaseCheck::CheckDB(fresh); !fault.empty()) throw FormatError(fault);
    bool isDamaged = Files::Exists(path) && !DatabaseCheck::CheckDB(path).empty();
    if (Files::Exists(path) && !isDamaged)
        SQLiteHelper(path, false).CopyTo(path + ZoSyncManagerSQLite::k_replaced);
    SQLiteHelper::Install(fresh, path, isDamaged);
}

void SaveSyncDataToDBFile::DropCopies(const std::string& path, const SaveOwner& player) {
    Files::Delete(path + ".sync");
    DatabaseCheck::DeleteBackUpFile(path);
    ZoLocalSaveManager(Files::NameOf(Files::FolderOf(path))).DeleteAllBinaryFiles();
    LocalBinaryDBMgr::GetInstance().DeleteAllFile(player.BackupName());
}

SyncDataFromDB::SyncDataFromDB(std::string path) : db_path(std::move(path)) {
    if (Files::Exists(db_path)) database = std::make_unique<SQLiteHelper>(db_path, false);
}
SyncDataFromDB::SyncDataFromDB(std::vector<ZoKeyValuePair> pairs) : datas(std::move(pairs)) {
    Analyse();
}
SyncDataFromDB::~SyncDataFromDB() = default;

const std::optional<std::vector<ZoKeyValuePair>>& SyncDataFromDB::GetData() {
    if (datas) return datas;
    if (!database) {
        errorMsg = "数据库未初始化!";
        return datas;
    }
    datas = ZoSyncManagerSQLite::QueryAllDataToKeyValuePairs(*database);
    if (datas)
        Analyse();
    else
        errorMsg = "未连接数据库";
    return datas;
}

/// Reads the few numbers by their record keys.
void SyncDataFromDB::AddToSummary(MetaInfoSaveData& summary, std::string_view fileId,
                                  const ZoSyncObject& file) {
    auto number = [&](int key) { return int(std::clamp<int64_t>(file.GetLong(key), INT_MIN, INT_MAX)); };
    if (fileId == ZoSaveLoad::HOME_STATS) {
        summary.DragonPower = number(0);
        summary.Tiled = number(2);
    } else if (fileId == ZoSaveLoad::PLAYER) {
        summary.GemCap = number(4);
        summary.StoneCap = number(5);
        summary.Gem = number(8);
        summary.Stone = number(9);
        summary.Leaf = number(10);
        summary.Level = number(79);
    }
}

void SyncDataFromDB::Analyse() {
    m_summary = {};
    for (const ZoKeyValuePair& file : *datas) {
        if (file.key == "__timeStamp") m_summary.UnixDate = TryParse<int64_t>(file.value).value_or(0);
        if (file.key == "__timeStampLong") UnixTimeStampLong = TryParse<int64_t>(file.value).value_or(0);
        if (file.key != ZoSaveLoad::HOME_STATS && file.key != ZoSaveLoad::PLAYER) continue;
        if (std::optional<ZoSyncObject> tree = ZoSyncObject::ReadFromJson(file.value))
            AddToSummary(m_summary, file.key, *tree);
        else
            LogError("SyncDataFromDB_" + db_path + "_AnalyticGameData:error" + file.key);
    }
}

int SyncDataFromDB::AddPatch(const std::vector<ZoKeyValuePair>& patch) {
    if (!database || database->Status() != SQLiteDBStatus::Opened) return 0;
    RowChanges rows;
    for (const ZoKeyValuePair& row : patch) {
        if (row.key.empty() || row.value.empty()) continue;
        if (ZoSyncObject::ReadFromJson(row.value))
            Add(rows, row.key, row.value);
        else
            LogError("Ignore SyncDataFromDB_" + db_path + "_AddPatch[" + row.key + "=" + row.value +
                     "]error:");
    }
    database->Write(rows);
    datas.reset();
    return int(rows.size());
}

void SyncDataFromDB::DisConnect() {
    datas.reset();
    if (database) database->Close();
    database = nullptr;
    m_summary = {};
}
