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

/// The file was saved, but can't be read. Whoever asks for it must not begin it anew: its next save would
/// replace it.
struct DamagedSave : Error {
    using Error::Error;
};

/// Save files by id, ready to be written: trees, and the few that are bytes.
struct SaveFiles {
    using File = std::variant<ZoSyncObject, std::string>;
    void Set(const std::string& fileId, File file);

    Map<std::string, ZoSyncObject> trees;
    Map<std::string, std::string> bytes;
};

/// A record that is saved with the others only when it changed.
struct ILazySaveData {
    virtual ~ILazySaveData() = default;
    virtual bool IsDirty() const = 0;
    virtual SaveFiles::File GetSaveData() = 0;
    /// A save with it is on disk. The game's records don't ask: what has changed once goes with every save,
    /// as one that was begun may be given up for a newer one.
    virtual void OnSaveComplete() {}
};

/// The hub between the game's records and their save files.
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
        List<std::string> keptFiles;  // that the game couldn't take over
        Map<std::string, ILazySaveData*> _lazySaveDatas;
        /// The files of their own, in which all is kept while the database can't be used.
        std::optional<ZoLocalSaveManager> localManager;
        bool NeedLogSaveResult = false;  // the next good save is told to the developers
        /// The file of a record that is not in the store, set by those who keep these files; none without
        /// such a file.
        std::optional<std::string> (*LoadBinaryData)(const std::string& fileId) = nullptr;
        int saveCount = 0;             // of this run
        std::optional<Task<>> backup;  // the last that was begun
    };
    static Statics& S() { return Static<Statics>(); }

    /// Changes the files in memory at once; Synchronous also writes them inside the call. After a good write
    /// come the local backup and `GameEventFlushComplete`. False when they were refused, or, without the
    /// database, not all written.
    static bool Save(SaveFiles files, SyncType syncType = SyncType::Asynchronous);
    template <records::Record T>
    static bool Save(const T& record, const std::string& fileId, SyncType syncType = SyncType::Asynchronous) {
        SaveFiles files;
        files.trees.Set(fileId, records::Export(record));
        return Save(std::move(files), syncType);
    }
    /// Notes among the preferences that something is done, once all that was saved before is on disk.
    static Task<> MarkOnceSaved(std::string key);
    /// How an essential file is made. Registered by its owner, for the process.
    using Maker = ZoSyncObject (*)();
    static void RegisterEssential(const char* fileId, Maker maker);
    static Maker MakerOf(const std::string& fileId);  // null without an owner
    /// Makes the file of a record as it was, on any thread.
    using LateFile = std::function<ZoSyncObject()>;
    using LateFiles = Map<std::string, LateFile>;
    /// For an essential file that can be large: none while it is small.
    static void RegisterLarge(const char* fileId, LateFile (*record)());
    /// With the lazy ones that changed. With `late`, the large ones are left to the caller.
    static SaveFiles GetEssentialSaveObjects(LateFiles* late = nullptr);
    static void AddLazySaveDataIfDirty(SaveFiles& files);

    static bool HasGameData(const std::string& fileId);
    // Whether these statistics were ever saved.
    static bool HasLevelStats(const std::string& levelId);
    static bool HasHomeStats();
    /// Those of a new player when there are none.
    static SaveData_HomeStats LoadHomeStats();
    /// True once the file is gone from the disk, too.
    static Task<bool> ClearGameData(std::string fileId);
    /// It goes from the disk with the next save.
    static void ClearGameDataAsync(const std::string& fileId);
    /// With what the level's features keep. Its statistics stay.
    static Task<bool> ClearLevelData(std::string levelId);
    static Task<bool> ClearLevelFeatureData(std::string levelId, std::string featureId) {
        return ClearGameData(levelId + "_" + featureId);
    }
    static bool HasDbFile();
    /// What the present save is worth.
    static MetaInfoSaveData GetMetaInfoSaveData();
    static void SetNeedLogSaveResult() { S().NeedLogSaveResult = true; }

    /// Another save in the place of the present one: all its files and none of the old ones, on disk before
    /// the game reads them. False when that failed: then all is as it was. The old database stays beside the
    /// new one as "fc_db.db.replaced".
    static Task<bool> LoadDataFromZoKeyValueParis(std::vector<ZoKeyValuePair> files);
    static bool IsGZipped(std::string_view bytes) { return bytes.starts_with("\x1f\x8b"); }

    static std::string GetLevelFileName(const std::string& levelId) { return levelId; }
    static std::string GetLevelStatsFileName(const std::string& levelId) { return levelId + "_stats"; }
    static std::string GetCampStatsFileName(const std::string&) { return HOME_STATS; }

    /// The record of a file; none when it was never saved. Throws `DamagedSave` for one that can't be read.
    ///
    /// A record describes its fields, or has `static T ImportBin(std::string_view)` when its file is bytes.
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
            if (!bytes) return T();
            std::optional<T> record = Deserialize<T>(*bytes);
            if (!record) throw DamagedSave("the save file " + fileId + " is damaged");
            return record;
        }
    }

    /// Gives a record to the part of the game that holds it; none when it was never saved. Should that fail,
    /// the file stays as it is while the game runs: what is there now would take its place.
    template <class T>
    static void Restore(const std::string& fileId, void (*take)(const std::optional<T>&)) {
        if (!S().keptFiles.Contains(fileId)) S().keptFiles.Add(fileId);
        take(Load<T>(fileId));
        S().keptFiles.Remove(fileId);
    }

    /// For what can begin anew without a great loss: a damaged file counts as never saved. A copy of what it
    /// was stays beside the saves.
    template <class T>
    static std::optional<T> LoadIfSound(const std::string& fileId) {
        try {
            return Load<T>(fileId);
        } catch (const DamagedSave& error) {
            LogError(error.what());
            return {};
        }
    }

    /// None, with the reason logged, for bytes that are no such record.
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

    /// Whether the file is bytes instead of a tree.
    static bool IsBinary(std::string_view fileId) { return fileId == "ServerOrders"; }
    static std::string GetBase64FromBin(std::string_view bytes);
    /// None for a text that holds no bytes.
    static std::optional<std::string> GetSaveDataBinFromBase64(std::string_view text);
    /// The change that saves a file as it was stored; none for a damaged one. On any thread.
    static std::optional<SyncAction> ReadStoredFile(const ZoKeyValuePair& file);

    // ---- In the game: save/engine/ZoSaveLoad_Levels.cpp ----

    // What the player has, as it is now. While a level is played, they are saved together: a thing is either
    // on the board or in the wallet.
    static void SaveEssentials();
    static void SavePlayerData();
    /// The level that is played. A worker makes the file of a large one, which is saved some frames later.
    static void AutoSaveLevel();
    /// At once, also the camp; with Asynchronous, the answer tells that it is on disk.
    static Task<bool> SaveLevel(Shared<Level> level, SyncType syncType);
    /// The same for whatever is played now, if anything is.
    static Task<bool> SavePlayedLevel();
    /// All that the player has, wherever he is. True when it is on disk.
    static Task<bool> SaveAll();
    /// The visit is over, and counted, or the level was reset: what the player has is saved, and the level's
    /// save is gone with the same write.
    static void SaveOutcome(Level& level);
    /// Even the camp's. A copy of all saves stays beside them.
    static void ForceDeleteCorruptedFile(const std::string& levelId);

    // For developers.
    static void SaveForDev(SaveFiles files) { Save(std::move(files)); }
    /// The player, the level that is played, and its statistics.
    static void TestSaveLevelAdv();

    // ---- In the game: save/slots/ZoSaveLoad_Transfer.cpp ----

    /// Puts a packed save in the place of the present one, once the player has seen what it is worth, and
    /// agreed.
    static Task<bool> LoadDataFromServer(std::string data);
    /// Sends the present save to the place from which another device fetches it.
    static void UploadTransformSaveData(Ref<IProgressPanel> progress);
    static void DownloadTransformSaveData(Ref<IProgressPanel> progress);
    /// One that was fetched can be fetched again.
    static void ForgetTransfers();
    /// The present save as if it lay in a slot.
    static AutoSaveDataList_DTO GetCurrentDataFromMeta();

    // ---- In the game: save/cloud/ZoSaveLoad_Cloud.cpp ----

    // The cloud follows the game, while it may: see `ZoCloudSaveManager::CanSave`. It always
    // gets the whole save. The callbacks hear whether it is there.

    /// These files have changed.
    static void CloudSave(const std::vector<std::string>& fileIds, Callback<void(bool)> callback = {});
    /// What still waits, also from an earlier run.
    static void CloudSavePending(Callback<void(bool)> callback = {});
    static void CloudSaveAll(Callback<void(bool)> callback = {});
    /// Takes over what an older cloud sent, a text with all files. False, with all as it was, when one of
    /// them can't be read.
    static Task<bool> ReplaceLocalBinarySaveFilesWithCloudData(std::string cloudJson);

private:
    static void OnFlushed(const std::vector<std::string>& fileIds, bool isWritten);
};
