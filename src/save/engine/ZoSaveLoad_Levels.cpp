// When and how the level that is played is saved.
#include "core/game/Game.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"

namespace {
void AddLevel(SaveFiles& files, const Level& level) {
    files.trees.Set(ZoSaveLoad::GetLevelFileName(level.ID), records::Export(level.GetSaveDataObject()));
    files.trees.Set(ZoSaveLoad::GetLevelStatsFileName(level.ID), records::Export(level.Data.Stats()));
}
}  // namespace

void ZoSaveLoad::AutoSaveLevel() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level) return;
    LogInfo("[Save] 自动保存 关卡 " + level->ID + "...");
    SaveFiles files;
    AddLevel(files, *level);
    if (Game::InHomeCampArea()) AddLazySaveDataIfDirty(files);
    Save(std::move(files));
}

void ZoSaveLoad::SaveLevel(const Level& level, SyncType syncType) {
    LogInfo("[Save] Saving level " + level.ID + ".");
    SaveFiles files = GetEssentialSaveObjects(false);
    AddLevel(files, level);
    if (Game::InHomeCampArea()) AddLazySaveDataIfDirty(files);
    Save(std::move(files), syncType);
}
