// When and how the current level is saved. Things that have left the board, for the wallet, a home or a
// store, are in other files, and only there: so each save writes all files, from the same moment.
#include <utility>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "engine/core/Frame.h"
#include "engine/core/Waits.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/ProgressRecords.h"

namespace {
constexpr size_t k_large = 40;  // number of objects from which a worker builds the level's file
constexpr int k_patience = 3;   // how often it restarts because something newer was saved

/// None if nothing is being played that has a save.
Shared<Level> PlayedLevel() {
    const Game::Statics& game = Game::S();
    bool isPlayed = game.IsPlayingGame && game.GameState == GameStateID::InLevel;
    bool hasSave = game.CurrentLevel && game.CurrentLevel->Data.Saves();
    return isPlayed && hasSave ? game.CurrentLevel : nullptr;
}

/// Leaves out the rewards that are now on the board. Those that have arrived since keep waiting.
void AddRewardsLeft(SaveFiles& files, const Level& level, bool isAutoSave) {
    const SaveData_BringHome& dropped = *level.DroppedRewards;
    if (dropped.IsEmpty()) return;
    SaveData_BringHome waiting = SaveLoad::LoadBringHomeData();
    waiting.Clean(dropped);
    files.trees.Set(ZoSaveLoad::BRING_HOME, records::Export(waiting));
    LoggerManager::Logger().Debug(!level.Data.IsAHomeArea ? "准备保存,带到活动关卡的气泡存档"
                                  : isAutoSave            ? "准备保存,带回家的气泡存档"
                                                          : "SaveCamp,保存气泡信息",
                                  LoggerManager::NetWorkEventID);
    ZoSaveLoad::SetNeedLogSaveResult();
}

SaveFiles FilesBeside(const Level& level, bool isAutoSave = false, ZoSaveLoad::LateFiles* late = nullptr) {
    StartNewComponents();  // only started objects are on the board
    SaveFiles files = ZoSaveLoad::GetEssentialSaveObjects(late);
    files.trees.Set(ZoSaveLoad::GetLevelStatsFileName(level.ID), records::Export(level.Data.Stats()));
    if (level.Data.IsAHomeArea)
        files.trees.Set(ZoSaveLoad::HOME_STATS, records::Export(level.GetHomeStatsSaveDataObject()));
    AddRewardsLeft(files, level, isAutoSave);
    GameEventLevelSave::Fire(files);
    return files;
}

bool SaveWith(Level& level, SaveFiles files, SyncType syncType) {
    if (!ZoSaveLoad::Save(std::move(files), syncType)) return false;
    SaveData_BringHome dropped = std::exchange(*level.DroppedRewards, {});
    if (!dropped.IsEmpty()) SaveLoad::ReplaceBringHomeRewards(dropped, {});
    return true;
}

Task<> AutoSave(Shared<Level> level) {
    for (int tries = 0;; ++tries) {
        int begun = ZoSaveLoad::S().saveCount;
        bool isAtOnce = tries == k_patience || !FablecrestAppConfig::AUTO_SAVE_OPTIMISATION() ||
                        SROptions::S().UseOldSaveLevel;
        ZoSaveLoad::LateFiles late;
        SaveFiles files = FilesBeside(*level, true, isAtOnce ? nullptr : &late);
        auto record = std::make_shared<const SaveData_Level>(level->GetSaveDataObject());
        std::string levelFile = ZoSaveLoad::GetLevelFileName(level->ID);
        if (isAtOnce || record->m_drawnObjectsData.size() <= k_large)
            files.trees.Set(levelFile, records::Export(*record));
        else
            late.Set(levelFile, [record = std::move(record)] { return records::Export(*record); });
        if (!late.IsEmpty()) {
            // A separate statement, so that the worker frees the records, not a frame.
            Task<Map<std::string, ZoSyncObject>> making = RunOnWorker([late = std::move(late)] {
                Map<std::string, ZoSyncObject> trees;
                for (const auto& file : late) trees.Set(file.key, file.value());
                return trees;
            });
            for (const auto& file : co_await making) files.trees.Set(file.key, file.value);
        }
        if (PlayedLevel() != level || Game::S().DeleteCurrentLevel) co_return LogInfo("关卡结束,取消存储");
        if (ZoSaveLoad::S().saveCount != begun) continue;  // something newer has been saved
        SaveWith(*level, std::move(files), SyncType::Asynchronous);
        co_return;
    }
}
}  // namespace

void ZoSaveLoad::AutoSaveLevel() {
    Shared<Level> level = PlayedLevel();
    if (!level) return;
    if (Game::S().DeleteCurrentLevel) {
        SaveOutcome(*level);
        return;
    }
    LogInfo("[Save] 自动保存 关卡 " + level->ID + "...");
    AutoSave(level).Forget();
}

Task<bool> ZoSaveLoad::SaveLevel(Shared<Level> level, SyncType syncType) {
    LogInfo("[Save] Saving level " + level->ID + ".");
    SaveFiles files = FilesBeside(*level);
    files.trees.Set(GetLevelFileName(level->ID), records::Export(level->GetSaveDataObject()));
    if (!SaveWith(*level, std::move(files), syncType)) co_return false;
    co_return syncType != SyncType::Asynchronous || !ZoSyncManager::IsEnabled() ||
        co_await ZoSyncManager::Instance()->FlushAsync();
}

Task<bool> ZoSaveLoad::SavePlayedLevel() {
    Shared<Level> level = PlayedLevel();
    if (level && !Game::S().DeleteCurrentLevel) co_return co_await SaveLevel(level, SyncType::Asynchronous);
    if (level && !SaveOutcome(*level)) co_return false;
    Ref<ZoSyncManager> store = ZoSyncManager::IsEnabled() ? ZoSyncManager::Instance() : nullptr;
    co_return !store || co_await store->FlushAsync();
}

Task<bool> ZoSaveLoad::SaveAll() {
    if (!PlayedLevel() && !Save(GetEssentialSaveObjects())) co_return false;
    co_return co_await SavePlayedLevel();
}

bool ZoSaveLoad::SaveOutcome(Level& level) {
    bool isSaved = SaveWith(level, FilesBeside(level), SyncType::Asynchronous);
    ClearLevelData(level.ID).Forget();
    return isSaved;
}

void ZoSaveLoad::SaveEssentials() {
    if (PlayedLevel()) return AutoSaveLevel();
    LogInfo("[Save] Saving essentials.");
    Save(GetEssentialSaveObjects());
}
void ZoSaveLoad::SavePlayerData() {
    if (PlayedLevel()) return AutoSaveLevel();
    SaveFiles files;
    if (Maker maker = MakerOf(PLAYER)) files.trees.Set(PLAYER, maker());
    AddLazySaveDataIfDirty(files);
    Save(std::move(files));
}

void ZoSaveLoad::TestSaveLevelAdv() {
    Shared<Level> level = PlayedLevel();
    if (!level) return LogError("[Save] no level is played");
    SaveFiles files;
    if (Maker maker = MakerOf(PLAYER)) files.trees.Set(PLAYER, maker());
    files.trees.Set(GetLevelFileName(level->ID), records::Export(level->GetSaveDataObject()));
    files.trees.Set(GetLevelStatsFileName(level->ID), records::Export(level->Data.Stats()));
    SaveForDev(std::move(files));
}

void ZoSaveLoad::ForceDeleteCorruptedFile(const std::string& levelId) {
    LoggerManager::Logger().Error("ForceDeleteCorruptedFile " + levelId, LoggerManager::NetWorkEventID);
    if (!ZoSyncManager::IsEnabled()) return ClearLevelData(levelId).Forget();
    ZoSyncManager::Instance()->Flush(SyncType::Synchronous, {});
    ZoSyncManagerSQLite::KeepCopy(".corrupted");
    ZoSyncManager::Unprotected scope;
    ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Synchronous, SyncAction_ClearFile(levelId));
}
