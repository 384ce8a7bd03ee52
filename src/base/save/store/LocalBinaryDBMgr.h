#pragma once
#include <optional>
#include <string>

#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "save/store/MetaInfoSaveData.h"

/// A backup of the whole save for each player of this device, with a summary beside it. It is written some
/// minutes apart, and never over one that is ahead in everything.
class LocalBinaryDBMgr {
public:
    static constexpr int64_t AUTO_SAVE_BIN_COOLDOWN = 300;  // seconds

    static LocalBinaryDBMgr& GetInstance() { return Static<LocalBinaryDBMgr>(); }

    bool CanSave(const std::string& userID, const MetaInfoSaveData& meta);
    /// After `CanSave` for the same player. False, logged, when it isn't on disk.
    static Task<bool> WriteSaveData(std::string userID, MetaInfoSaveData meta, std::string saveData);
    /// On any thread.
    static std::optional<std::string> ReadDataFromBin(const std::string& userID);
    std::optional<MetaInfoSaveData> ReadJsonFromBin(const std::string& userID);
    /// When it was made, in Unix seconds by the game's clock; 0 without one.
    int64_t GetBinWriteTime(const std::string& userID);
    /// A player without a backup gets that of another, who has none from then on.
    static void HandOver(const std::string& fromID, const std::string& toID);
    void DeleteAllFile(const std::string& userID);

    /// The last summary read or written. Given; nothing in the game reads it.
    std::string CurrentJsonMeta;

private:
    std::string _crtUserID;
    std::optional<MetaInfoSaveData> _currentMeta;
    int64_t nextSaveTime = 0;
};
