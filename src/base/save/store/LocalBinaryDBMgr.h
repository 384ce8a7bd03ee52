#pragma once
#include <optional>
#include <string>

#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "save/store/MetaInfoSaveData.h"

/// A backup of the whole save for each player of this device, with a summary next to it. There are some
/// minutes between backups, and none replaces one that is ahead in everything.
class LocalBinaryDBMgr {
public:
    static constexpr int64_t AUTO_SAVE_BIN_COOLDOWN = 300;  // seconds

    static LocalBinaryDBMgr& GetInstance() { return Static<LocalBinaryDBMgr>(); }

    bool CanSave(const std::string& userID, const MetaInfoSaveData& meta);
    /// Call it after `CanSave` for the same player. False, logged, if the backup isn't on disk.
    static Task<bool> WriteSaveData(std::string userID, MetaInfoSaveData meta, std::string saveData);
    /// On any thread.
    static std::optional<std::string> ReadDataFromBin(const std::string& userID);
    std::optional<MetaInfoSaveData> ReadJsonFromBin(const std::string& userID);
    /// When the backup was made, in Unix seconds by the device's clock; 0 if there is none.
    int64_t GetBinWriteTime(const std::string& userID);
    /// Gives a player without a backup that of another player, who then has none.
    static void HandOver(const std::string& fromID, const std::string& toID);
    void DeleteAllFile(const std::string& userID);

    /// The last summary read or written. Given; nothing in the game reads it.
    std::string CurrentJsonMeta;

private:
    std::string _crtUserID;
    std::optional<MetaInfoSaveData> _currentMeta;
    int64_t nextSaveTime = 0;
};
