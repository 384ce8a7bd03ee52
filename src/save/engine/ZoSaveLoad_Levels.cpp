// When and how the level that is played is saved.
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "engine/core/Waits.h"
#include "engine/text/DateTime.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/store/SyncDataFromDB.h"

namespace {
constexpr size_t k_large = 40;  // objects, from which on a level is saved by a worker

void AddStats(SaveFiles& files, const Level& level) {
    files.trees.Set(ZoSaveLoad::GetLevelStatsFileName(level.ID), records::Export(level.Data.Stats()));
}

/// All files tell of one moment: what left the board is in the others, and only there.
Task<> AutoSave(Shared<Level> level) {
    SaveFiles files;
    for (int begun = -1; begun != ZoSaveLoad::S().saveCount;) {  // again when something newer was saved
        begun = ZoSaveLoad::S().saveCount;
        files = {};
        if (auto player = ZoSaveLoad::MakerOf(ZoSaveLoad::PLAYER))
            files.trees.Set(ZoSaveLoad::PLAYER, player());
        AddStats(files, *level);
        GameEventLevelSave::Fire(files);
        if (Game::InHomeCampArea()) ZoSaveLoad::AddLazySaveDataIfDirty(files);
        auto record = std::make_shared<const SaveData_Level>(level->GetSaveDataObject());
        if (record->m_drawnObjectsData.size() <= k_large) {
            files.trees.Set(ZoSaveLoad::GetLevelFileName(level->ID), records::Export(*record));
            break;
        }
        // In a statement of its own: the worker, not a frame, lets go of the record.
        Task<ZoSyncObject> exported =
            RunOnWorker([record = std::move(record)] { return records::Export(*record); });
        files.trees.Set(ZoSaveLoad::GetLevelFileName(level->ID), co_await exported);
        if (Game::S().CurrentLevel != level) co_return LogInfo("关卡结束,取消存储");
    }
    ZoSaveLoad::Save(std::move(files));
}
}  // namespace

void ZoSaveLoad::AutoSaveLevel() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level) return;
    LogInfo("[Save] 自动保存 关卡 " + level->ID + "...");
    AutoSave(level).Forget();
}

void ZoSaveLoad::SaveLevel(const Level& level, SyncType syncType) {
    LogInfo("[Save] Saving level " + level.ID + ".");
    SaveFiles files = GetEssentialSaveObjects(false);
    AddStats(files, level);
    files.trees.Set(GetLevelFileName(level.ID), records::Export(level.GetSaveDataObject()));
    if (Game::InHomeCampArea())
        AddLazySaveDataIfDirty(files);
    else
        GameEventLevelSave::Fire(files);
    Save(std::move(files), syncType);
}

MetaInfoSaveData ZoSaveLoad::GetMetaInfoSaveData() {
    MetaInfoSaveData summary;
    for (const char* fileId : {HOME_STATS, PLAYER})
        SyncDataFromDB::AddToSummary(summary, fileId, ZoSyncManager::Instance()->GetGameState(fileId));
    summary.Stars = Level::TotalStarsEarned();
    summary.UnixDate = DateTime::UtcNow().ToUnixSeconds();
    return summary;
}
