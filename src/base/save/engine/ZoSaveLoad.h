#pragma once
#include <array>
#include <functional>
#include <variant>

#include "engine/core/Log.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/engine/ZoSyncManager.h"
#include "save/records/RecordCodec.h"
#include "save/store/MetaInfoSaveData.h"
#include "save/store/ZoLocalSaveManager.h"

class Level;
struct AutoSaveDataList_DTO;
struct IProgressPanel;
struct SaveData_HomeStats;

/// The file was saved, but can't be read. The caller must not start over: the next save would replace it.
struct DamagedSave : Error {
    using Error::Error;
};

/// Save files by id, ready to be written: trees, and a few binary ones.
struct SaveFiles {
    using File = std::variant<ZoSyncObject, std::string>;
    void Set(const std::string& fileId, File file);

    Map<std::string, ZoSyncObject> trees;
    Map<std::string, std::string> bytes;
};

/// A record that is saved with the others only if it has changed.
struct ILazySaveData {
    virtual ~ILazySaveData() = default;
    virtual bool IsDirty() const = 0;
    virtual SaveFiles::File GetSaveData() = 0;
    /// Called when a save that includes it is on disk. The game's records don't use this: once changed, they
    /// are part of every save, as a save in progress may be abandoned for a newer one.
    virtual void OnSaveComplete() {}
};

/// Connects the game's records with their save files.
struct ZoSaveLoad {
    static constexpr const char *PLAYER = "_playerData", *SETTINGS = "_Settings",
                                *MONSTERS = "_ownedMonsters", *OBJECT_STATES = "_ObjectDefState",
                                *METRICS = "_InnerMetrics", *TUTORIAL = "Tutorial", *EGG_BANK = "EggBank",
                                *PURCHASE_HISTORY = "PurchaseHistory", *WORLD_MAP = "_WorldMap",
                                *HOME_STATS = "_homeStats", *BRING_HOME = "_BringHome",
                                *DRAGON_BOOK = "DragonBook";

    /// The records that are saved with every scene, in this order.
    static constexpr std::array essentialFiles{MONSTERS, PLAYER,   TUTORIAL, OBJECT_STATES,
                                               METRICS,  SETTINGS, EGG_BANK, PURCHASE_HISTORY};

    struct Statics {
        List<std::string> keptFiles;  // the game couldn't load these
        Map<std::string, ILazySaveData*> _lazySaveDatas;
        /// The single files that keep everything while the database can't be used.
        std::optional<ZoLocalSaveManager> localManager;
        bool NeedLogSaveResult = false;  // report the next successful save to the developers
        /// Reads a record's file that isn't in the store; set by the code that keeps these files. None if
        /// there is no such file.
        std::optional<std::string> (*LoadBinaryData)(const std::string& fileId) = nullptr;
        int saveCount = 0;             // in this run
        std::optional<Task<>> backup;  // the last one started
    };
    static Statics& S() { return Static<Statics>(); }

    /// Changes the files in memory at once; Synchronous also writes them before it returns. A successful
    /// write is followed by the local backup and `GameEventFlushComplete`. False if they were refused or,
    /// without the database, not all written.
    static bool Save(SaveFiles files, SyncType syncType = SyncType::Asynchronous);
    template <records::Record T>
    static bool Save(const T& record, const std::string& fileId, SyncType syncType = SyncType::Asynchronous) {
        SaveFiles files;
        files.trees.Set(fileId, records::Export(record));
        return Save(std::move(files), syncType);
    }
    /// Marks something as done in the preferences, once everything saved before is on disk.
    static Task<> MarkOnceSaved(std::string key);
    /// Creates an essential file. Registered by its owner; permanent.
    using Maker = ZoSyncObject (*)();
    static void RegisterEssential(const char* fileId, Maker maker);
    static Maker MakerOf(const std::string& fileId);  // null if it has no owner
    /// Creates a record's file from a copy of its state, on any thread.
    using LateFile = std::function<ZoSyncObject()>;
    using LateFiles = Map<std::string, LateFile>;
    /// For an essential file that can be large: `record` gives none while it is small.
    static void RegisterLarge(const char* fileId, LateFile (*record)());
    /// Includes changed lazy ones. With `late`, large ones are left to the caller.
    static SaveFiles GetEssentialSaveObjects(LateFiles* late = nullptr);
    static void AddLazySaveDataIfDirty(SaveFiles& files);

    static bool HasGameData(const std::string& fileId);
    // Whether these statistics were ever saved.
    static bool HasLevelStats(const std::string& levelId);
    static bool HasHomeStats();
    /// Those of a new player if there are none.
    static SaveData_HomeStats LoadHomeStats();
    /// True once the file is also deleted from the disk.
    static Task<bool> ClearGameData(std::string fileId);
    /// It is deleted from the disk with the next save.
    static void ClearGameDataAsync(const std::string& fileId);
    /// Includes the data of the level's features, but not its statistics.
    static Task<bool> ClearLevelData(std::string levelId);
    static Task<bool> ClearLevelFeatureData(std::string levelId, std::string featureId) {
        return ClearGameData(levelId + "_" + featureId);
    }
    static bool HasDbFile();
    /// The value of the current save.
    static MetaInfoSaveData GetMetaInfoSaveData();
    static void SetNeedLogSaveResult() { S().NeedLogSaveResult = true; }

    /// Replaces the current save with another one: all its files and none of the old ones, on disk before the
    /// game reads them. If this fails, changes nothing and returns false. The old database is kept beside the
    /// new one as "fc_db.db.replaced".
    static Task<bool> LoadDataFromZoKeyValueParis(std::vector<ZoKeyValuePair> files);
    static bool IsGZipped(std::string_view bytes) { return bytes.starts_with("\x1f\x8b"); }

    static std::string GetLevelFileName(const std::string& levelId) { return levelId; }
    static std::string GetLevelStatsFileName(const std::string& levelId) { return levelId + "_stats"; }
    static std::string GetCampStatsFileName(const std::string&) { return HOME_STATS; }

    /// The record in a file; none if it was never saved. Throws `DamagedSave` if it can't be read.
    ///
    /// A record describes its fields, or if its file is binary, has `static T ImportBin(std::string_view)`.
    template <class T>
    static std::optional<T> Load(const std::string& fileId) {
        if (!ZoSyncManager::IsEnabled() || !ZoSyncManager::Instance()) {
            std::optional<std::string> bytes = S().LoadBinaryData ? S().LoadBinaryData(fileId) : std::nullopt;
            if (!bytes) return {};
            std::optional<T> record = Deserialize<T>(*bytes);
            if (record) return record;
            if (S().localManager) S().localManager->KeepDamaged(fileId);
            throw DamagedSave("[Save] Error while deserializing " + fileId + ".");
        }
        auto manager = ZoSyncManager::Instance();
        if (manager->IsDamaged(fileId)) throw DamagedSave("the save file " + fileId + " is damaged");
        if constexpr (records::Record<T>) {
            ZoSyncObject tree = manager->GetGameState(fileId);
            if (tree.IsEmpty()) return {};
            std::optional<T> record(std::in_place);
            try {
                records::Import(*record, tree);
            } catch (const FormatError& error) {
                throw DamagedSave("the save file " + fileId + " is damaged: " + error.what());
            }
            return record;
        } else {
            std::optional<std::string> bytes = manager->GetGameStatBin(fileId);
            if (!bytes) return {};
            std::optional<T> record = Deserialize<T>(*bytes);
            if (!record) throw DamagedSave("the save file " + fileId + " is damaged");
            return record;
        }
    }

    /// Passes a record to the part of the game that holds it; none if it was never saved. If that fails, the
    /// file isn't changed while the game runs: otherwise the current state would replace it.
    template <class T>
    static void Restore(const std::string& fileId, void (*take)(const std::optional<T>&)) {
        if (!S().keptFiles.Contains(fileId)) S().keptFiles.Add(fileId);
        take(Load<T>(fileId));
        S().keptFiles.Remove(fileId);
    }

    /// For records that can start over without much loss: a damaged file counts as never saved. If its text
    /// can't be read, a copy is kept next to the saves.
    template <class T>
    static std::optional<T> LoadIfSound(const std::string& fileId) {
        try {
            return Load<T>(fileId);
        } catch (const DamagedSave& error) {
            LogError(error.what());
            return {};
        }
    }

    /// None, with the reason logged, if the bytes aren't such a record.
    template <class T>
    static std::optional<T> Deserialize(std::string_view bytes) {
        try {
            if constexpr (records::Record<T>) {
                ZoBinaryReader reader(bytes);
                std::optional<T> record(std::in_place);
                records::Read(*record, reader);
                return record;
            } else {
                return T::ImportBin(bytes);
            }
        } catch (const std::exception&) {
            LogError(CurrentErrorText());
            return {};
        }
    }

    /// Whether the file is binary, not a tree.
    static bool IsBinary(std::string_view fileId) { return fileId == "ServerOrders"; }
    static std::string GetBase64FromBin(std::string_view bytes);
    /// None if the text doesn't contain any bytes.
    static std::optional<std::string> GetSaveDataBinFromBase64(std::string_view text);
    /// The change that saves a file in its stored form; none if it is damaged. Works on any thread.
    static std::optional<SyncAction> ReadStoredFile(const ZoKeyValuePair& file);

    // ---- In the game: save/engine/ZoSaveLoad_Levels.cpp ----

    // These save the player's current state; during a level, together with the level: a thing is either on
    // the board or in the wallet.
    static void SaveEssentials();
    static void SavePlayerData();
    /// Saves the current level. For a large one, a worker creates the file, which is saved some frames later.
    static void AutoSaveLevel();
    /// Saves at once, even the camp; with Asynchronous, the task completes when it is on disk.
    static Task<bool> SaveLevel(Shared<Level> level, SyncType syncType);
    /// The same for the current level, if there is one.
    static Task<bool> SavePlayedLevel();
    /// Saves everything, wherever the player is. True once it is on disk.
    static Task<bool> SaveAll();
    /// For a visit that is over and counted, or a level that was reset: saves the player's state, and deletes
    /// the level's save in the same write. Returns the same as `Save`.
    static bool SaveOutcome(Level& level);
    /// Works even for the camp. A copy of all saves is kept beside them.
    static void ForceDeleteCorruptedFile(const std::string& levelId);

    // For developers.
    static void SaveForDev(SaveFiles files) { Save(std::move(files)); }
    /// The player, the current level, and its statistics.
    static void TestSaveLevelAdv();

    // ---- In the game: save/slots/ZoSaveLoad_Transfer.cpp ----

    /// Replaces the current save with a packed one, if the player agrees after seeing its value.
    static Task<bool> LoadDataFromServer(std::string data);
    /// Sends the current save to where another device can fetch it.
    static void UploadTransformSaveData(Ref<IProgressPanel> progress);
    static void DownloadTransformSaveData(Ref<IProgressPanel> progress);
    /// Lets a save that was already fetched be fetched again.
    static void ForgetTransfers();
    /// The current save in the form of a slot.
    static AutoSaveDataList_DTO GetCurrentDataFromMeta();

    // ---- In the game: save/cloud/ZoSaveLoad_Cloud.cpp ----

    // Lets the cloud follow the game, if allowed: see `ZoCloudSaveManager::CanSave`. It always gets the
    // complete save. The callbacks are told whether it arrived.

    /// Call it when these files have changed.
    static void CloudSave(const std::vector<std::string>& fileIds, Callback<void(bool)> callback = {});
    /// Sends what is still waiting, even from an earlier run.
    static void CloudSavePending(Callback<void(bool)> callback = {});
    static void CloudSaveAll(Callback<void(bool)> callback = {});
    /// Imports the text with all files from an older cloud. If one of them can't be read, changes
    /// nothing and returns false.
    static Task<bool> ReplaceLocalBinarySaveFilesWithCloudData(std::string cloudJson);

private:
    static void OnFlushed(const std::vector<std::string>& fileIds, bool isWritten);
};
