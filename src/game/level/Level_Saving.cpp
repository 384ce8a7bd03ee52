// Converting a level to its save, and back.
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "level/CampRepairs.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelCompanionRecords.h"
#include "save/records/ProgressRecords.h"

namespace {
bool IsWon(const SaveData_Level& save) {
    return save.m_levelComplete || save.m_rewardsSavedToFile;
}
bool IsUnfinished(const std::string& id, const SaveData_Level& save) {
    return Level::IsHomeLevel(id) || (!IsWon(save) && save.m_levelStatus >= 0 && save.m_timeRemaining != 0);
}

std::optional<SaveData_Level> LoadSave(const std::string& id) {
    if (!Game::S().IsPlayingGame) return {};  // no saves are open
    std::string file = ZoSaveLoad::GetLevelFileName(id);
    return Level::IsHomeLevel(id) ? ZoSaveLoad::Load<SaveData_Level>(file)
                                  : ZoSaveLoad::LoadIfSound<SaveData_Level>(file);
}
/// A save from another map doesn't fit this one. For a won level, only the win still counts.
bool CanBeTakenUp(const std::string& id, const SaveData_Level& save) {
    return IsWon(save) ||
           (IsUnfinished(id, save) && save.m_mapVersion == Level::GetMostCurrentMapVersionNumber(id));
}
}  // namespace

// ---- Questions about saves ----

bool Level::LevelSaveFileExists(const std::string& id) {
    if (IsHomeLevel(id)) return Game::S().IsPlayingGame && ZoSaveLoad::HasGameData(id);
    std::optional<SaveData_Level> save = LoadSave(id);
    return save && IsUnfinished(id, *save);
}

std::shared_ptr<const SaveData_Level> Level::LoadSaveFileWithID(const std::string& id) {
    std::optional<SaveData_Level> save = LoadSave(id);
    return save ? std::make_shared<const SaveData_Level>(*std::move(save)) : nullptr;
}

int Level::GetSaveFileMapVersion_IfSaveExists(const std::string& id) {
    if (!Game::S().IsPlayingGame) return -1;
    auto save = ZoSaveLoad::LoadIfSound<SaveData_LevelVersion>(ZoSaveLoad::GetLevelFileName(id));
    return save ? save->version : -1;
}
int Level::GetMostCurrentMapVersionNumber(const std::string& id) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(id);
    return level ? level->MapVersion : 0;
}
bool Level::IsSaveFileMapVersionCurrent(const std::string& id) {
    std::optional<SaveData_Level> save = LoadSave(id);
    return save && CanBeTakenUp(id, *save);
}

void Level::DeleteSaveFileAndBackup(const std::string& id) {
    ZoSaveLoad::ClearLevelData(id).Forget();
}

// ---- Into a record ----

SaveData_Level Level::GetSaveDataObject() const {
    if (!Data.Saves()) ReportFault("Requesting Save Data Object for level that does not save: " + ID);
    SaveData_Level save = m_kept ? *m_kept : SaveData_Level();
    save.m_mapVersion = Data.MapVersion;
    save.m_currentPoints = Points;
    save.m_totalPoints = TotalPoints;
    save.m_boardData = Board::Instance()->GetSaveDataObject();
    save.m_drawnObjectsData = DrawnObject::GetSaveDataForAllDrawnObjects();
    save.m_goals = Data.Goals().GetSaveDataObject();
    if (Ref<CameraManager> camera = CameraManager::Instance())
        save.m_cameraData = camera->GetSaveDataObject();
    save.m_playTimeData = SaveData_Timer{.m_timeLeft = PlayerTime, .m_originalTime = PlayerTime};
    save.m_rewardsSavedToFile = RewardsSavedToFile;
    save.m_levelComplete = LevelComplete;
    save.m_levelStatus = LevelStatus;
    save.MOriginItemID = LevelOrigin;
    if (EnemyDirector::Exists()) save.m_enemyDirector = EnemyDirector::Instance()->GetSaveDataObject();
    if (ZoChallengeLevelController::IsRunning()) ZoChallengeLevelController::Instance()->SavePart(save);
    return save;
}

SaveData_HomeStats Level::GetHomeStatsSaveDataObject() const {
    if (!Data.IsAHomeArea) {
        ReportFault("Trying to save Home Stats, but this isn't a home level.");
        return {};
    }
    SaveData_HomeStats stats = ZoSaveLoad::LoadHomeStats();
    Board::LandHealth land = Board::Instance()->SetLandHealthStats();
    stats.m_dragonPower = DrawnObject::Here().TotalDragonPower;
    stats.m_unhealedLand = land.unhealed;
    stats.m_healedLand = land.healed;
    stats.m_fogTilesLeft = land.fogged;
    stats.m_runningScore = Points;
    auto [first, second, third] = Monster::SetBestDragons();
    stats.m_bestDragon1 = first;
    stats.m_bestDragon2 = second;
    stats.m_bestDragon3 = third;
    stats.m_starsEarned = Data.Goals().GoalsCompleteInAllChains();
    return stats;
}

// ---- Out of a record ----

namespace {
void FindOffersAndGifts(const std::vector<SaveData_DrawnObject>& objects) {
    for (const SaveData_DrawnObject& object : objects) {
        if (object.m_prefabName.starts_with("ProgressionDupe_Case_"))
            Level::S().ProgressionDupeIdList.Add(object.m_guid);
        if (object.m_giftItemId > 0) Level::S().GiftIdList.Add(object.m_giftItemId);
        FindOffersAndGifts(object.m_customLootData.m_instanceLoot);
    }
}
}  // namespace

/// Continues an unfinished visit, and a won one, so that the win is counted. All others start over.
void Level::LoadSaveFileIntoMemoryIfExists(const MapData& map) {
    SaveData_Level::S().CurrentLoadedData = nullptr;
    std::optional<SaveData_Level> save = LoadSave(ID);
    if (!save) return;
    if (!Data.IsAHomeArea && !CanBeTakenUp(ID, *save)) return DeleteSaveFileAndBackup(ID);
    if (IsHomeLevel()) {
        CampRepairs::Run(*save, map);
        FindOffersAndGifts(save->m_drawnObjectsData);
    }
    SaveData_Level::S().CurrentLoadedData = std::make_shared<const SaveData_Level>(*std::move(save));
}

void Level::RestoreGoals() {
    if (const auto& save = SaveData_Level::S().CurrentLoadedData)
        Data.Goals().InitFromSaveData(save->m_goals);
    else
        GoalManager::ResetCurrentGoals();
}

void Level::InitWithSaveFileData() {
    auto save = std::move(SaveData_Level::S().CurrentLoadedData);
    if (!save) return;
    Points = save->m_currentPoints;
    TotalPoints = save->m_totalPoints;
    if (Ref<CameraManager> camera = CameraManager::Instance(); camera && save->m_cameraData) {
        camera->InitFromSaveData(*save->m_cameraData);
        camera->ComeCloseToLand(IsHomeLevel() ? CameraManager::k_zoomWidest_InOpenedCamp
                                              : CameraManager::k_zoomWidest_InLevel);
    }
    if (save->m_playTimeData) PlayerTime = save->m_playTimeData->m_timeLeft;
    RewardsSavedToFile = save->m_rewardsSavedToFile;
    LevelComplete = m_isVictoryRepeated = save->m_levelComplete;
    LevelStatus = save->m_levelStatus;
    LevelOrigin = save->MOriginItemID;

    if (save->m_enemyDirector && EnemyDirector::Exists())
        EnemyDirector::Instance()->InitFromSaveData(*save->m_enemyDirector);

    auto kept = std::make_shared<SaveData_Level>();
    kept->m_assetMapVersion = save->m_assetMapVersion;
    if (Data.IsChallenge && ZoChallengeLevelController::Exists())
        ZoChallengeLevelController::Instance()->LoadPart(*save);
    m_kept = kept;
}
