// A level as its save, and back.
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/ConfigMgr.h"
#include "engine/core/Time.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"

namespace {
bool IsUnfinished(const std::string& id, const SaveData_Level& save) {
    return id == Globals::k_homeLevelID || (!save.m_levelComplete && !save.m_rewardsSavedToFile &&
                                            save.m_levelStatus >= 0 && save.m_timeRemaining != 0);
}
}  // namespace

bool Level::LevelSaveFileExists(const std::string& id) {
    auto save = LoadSaveFileWithID(id);
    return save && IsUnfinished(id, *save);
}

std::shared_ptr<const SaveData_Level> Level::LoadSaveFileWithID(const std::string& id) {
    if (!Game::S().IsPlayingGame) return nullptr;  // nobody's saves are open
    std::string file = ZoSaveLoad::GetLevelFileName(id);
    auto save = id == Globals::k_homeLevelID ? ZoSaveLoad::Load<SaveData_Level>(file)
                                             : ZoSaveLoad::LoadIfSound<SaveData_Level>(file);
    return save ? std::make_shared<const SaveData_Level>(std::move(*save)) : nullptr;
}

bool Level::IsSaveFileMapVersionCurrent(const std::string& id) {
    auto save = LoadSaveFileWithID(id);
    const LevelData* data = ConfigMgr::Instance()->GetLevels().Get(id);
    return save && data && save->m_mapVersion == data->MapVersion;
}

void Level::Update() {
    m_secondsSinceSave += Time::Delta();
    if (m_secondsSinceSave <= S().autoSaveInterval) return;
    m_secondsSinceSave = 0;
    if (Game::S().IsPlayingGame && Data.Saves()) ZoSaveLoad::AutoSaveLevel();
}

void Level::DeleteSaveFileAndBackup(const std::string& id) {
    ZoSaveLoad::ClearLevelData(id).Forget();
}

SaveData_Level Level::GetSaveDataObject() const {
    SaveData_Level save;
    save.m_mapVersion = Data.MapVersion;
    save.m_currentPoints = Points;
    save.m_totalPoints = TotalPoints;
    save.m_boardData = Board::Instance()->GetSaveDataObject();
    save.m_drawnObjectsData = DrawnObject::GetSaveDataForAllDrawnObjects();
    save.m_goals = Data.Goals().GetSaveDataObject();
    if (Ref<CameraManager> camera = CameraManager::Instance())
        save.m_cameraData = camera->GetSaveDataObject();
    save.m_levelComplete = m_state == LevelStateID::Complete;
    save.m_levelStatus = m_state == LevelStateID::Defeat ? -1 : 0;
    return save;
}

void Level::LoadSaveFileIntoMemoryIfExists() {
    auto save = LoadSaveFileWithID(ID);
    if (save && !IsUnfinished(ID, *save)) {
        DeleteSaveFileAndBackup(ID);
        save = nullptr;
    }
    SaveData_Level::S().CurrentLoadedData = save;
    if (save && Data.IsAHomeArea) GameEventLoadHomeSaveData::Fire();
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
    if (save->m_cameraData && CameraManager::Instance())
        CameraManager::Instance()->InitFromSaveData(*save->m_cameraData);
}
