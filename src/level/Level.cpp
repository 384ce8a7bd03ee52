#include "level/Level.h"

#include <algorithm>
#include <climits>

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/ConfigMgr.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Log.h"
#include "level/GoalManager.h"
#include "level/LevelGoals.h"
#include "save/records/LevelRecords.h"
#include "ui/GuiManager.h"

List<std::string> Level::GetAdditiveMapResourceNames(const std::string& name) {
    if (name != Globals::k_homeLevelID) return {};
    return {"Levels/Level_Home - Add PL2", "Levels/Level_Home - Add SnailA", "Levels/Level_Home - Add PL8",
            "Levels/Level_Home - Add PL9"};
}

bool Level::IsHomeLevel() const {
    return ID == Globals::k_homeLevelID;
}

void Level::UpdatePointsCount(int points) {
    Points = int(std::clamp<int64_t>(int64_t(Points) + points, 0, INT_MAX));
    if (points > 0) TotalPoints += uint64_t(points);
    GoalManager::ScoreUpdated();
}

Shared<Level> Level::Load(const std::string& name) {
    std::string resource = "Levels/" + name;
    try {
        MapData map(ExcelTextDatabase::GetGameConf(resource), GetAdditiveMapResourceNames(name));
        auto level = Make<Level>();
        level->ID = name;
        if (const LevelData* data = ConfigMgr::Instance()->GetLevels().Get(name)) level->Data = *data;
        level->Data.LevelID = name;
        level->Data.ReportGaps();
        Game::S().CurrentLevel = level;
        level->LoadSaveFileIntoMemoryIfExists();
        level->RestoreGoals();  // the fog asks for them
        Board::Instance()->LoadNewBoard(level, std::move(map));
        level->InitWithSaveFileData();
        level->Data.Goals().TryUpdateActiveGoalSetIfChainsExist();
        level->LoadComplete = true;
        level->m_state = LevelStateID::Playing;
        GoalManager::RefreshActiveGoals();
        return level;
    } catch (const std::exception& error) {
        LogError("Error trying to load xml Level file: " + resource + " " + error.what());
        GuiManager::ErrorMessage(error, "Error trying to load xml Level file: " + resource);
        return nullptr;
    }
}
