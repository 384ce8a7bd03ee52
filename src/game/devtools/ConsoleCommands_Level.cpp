// Commands for levels: the current one, and what the saves say about the others.
#include <algorithm>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "foundation/logging/LoggerManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/ZoSaveLoad.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

// ---- Levels in the saves ----

void ConsoleCommands::ResetLevel(std::string levelID) {
    LoggerManager::Logger().Info("(后台奖励)重置关卡" + levelID, LoggerManager::NetWorkEventID);
    if (levelID == Globals::k_homeLevelID) return ClearHome();  // everything else refuses to change the camp
    const Shared<Level>& level = Game::S().CurrentLevel;
    bool isPlayed = level && level->ID == levelID;
    // Otherwise its next save would bring it back.
    if (isPlayed && !level->Data.IsAHomeArea) Game::S().DeleteCurrentLevel = true;
    if (!isPlayed) LevelGoals::Forget(levelID);
    ZoSaveLoad::ClearLevelData(levelID).Forget();
}

namespace {
SaveData_LevelStats StatsOfWonLevel(int stars) {
    return {.m_timesWon = 1,
            .m_maxStarsAchieved = stars,
            .m_highScore = 100,
            .m_bestTime = 60,
            .m_timesWonSinceLastReward = 1};
}
void AddStats(SaveFiles& files, const NecessaryLevelData& level) {
    files.trees.Set(ZoSaveLoad::GetLevelStatsFileName(level.LevelID), records::Export(level.Stats));
}
/// Updates the player's stars, and what they open in the shop, at once.
void SaveStats(SaveFiles files) {
    ZoSaveLoad::Save(std::move(files));
    LevelDataManager::ReTallyNumStarsEarned();
}
void SaveStats(const NecessaryLevelData& level) {
    SaveFiles files;
    AddStats(files, level);
    SaveStats(std::move(files));
}
}  // namespace

void ConsoleCommands::SetLevelStar(std::string levelID, int stars) {
    if (!ZoSaveLoad::HasLevelStats(levelID)) return;
    NecessaryLevelData& level = NecessaryLevelData::Of(levelID);
    level.Stats.m_maxStarsAchieved = stars;
    SaveStats(level);
}

bool ConsoleCommands::UnlockLevel(const std::string& levelID, int stars) {
    if (ZoSaveLoad::HasLevelStats(levelID)) return false;
    NecessaryLevelData& level = NecessaryLevelData::Of(levelID);
    level.Stats = StatsOfWonLevel(stars);
    SaveStats(level);
    return true;
}

namespace {
template <class F>
void WinLevels(const SaveData_LevelStats& won, F isMeant) {
    SaveFiles files;
    for (auto&& [id, level] : NecessaryLevelData::S().NecessaryLevelDataDictionary) {
        if (level.EverCompleted() || !isMeant(level)) continue;
        level.Stats = won;
        AddStats(files, level);
    }
    SaveStats(std::move(files));
    ConsoleCommands::UpdateWorldLocations();
}
}  // namespace
void ConsoleCommands::UnlockUntil(int chainNumber, int stars) {
    WinLevels(StatsOfWonLevel(stars), [&](const NecessaryLevelData& level) {
        bool hasNumber = level.LevelChainNumber > 0;  // camps and events have none
        return hasNumber && level.LevelChainNumber <= chainNumber;
    });
}
void ConsoleCommands::WinAllLevels(int stars) {
    SaveData_LevelStats won = StatsOfWonLevel(stars);
    won.m_bestTime = 5;  // good enough for every reward
    WinLevels(won, [](const NecessaryLevelData& level) {
        bool isOnAMap = level.StartsVisible || !level.Parents.empty();  // events aren't on any
        return isOnAMap && level.LevelID != Globals::k_homeLevelID;
    });
}

void ConsoleCommands::UpdateWorldLocations() {
    if (WorldMapManager::Exists()) Game::Request_LoadWorldMap();
}

void ConsoleCommands::WinNextLevel() {
    const std::string failure = " ==> DEBUG ==> Failed to auto-win level";
    if (!WorldMapManager::Exists() || !WorldMap_UIEventHandler::Exists())
        return LogWarning(failure + ": world map does not exist.");
    std::string id = WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->ShownLevel();
    const auto& highest = MapLocationMgr::Ins().HighestUnlockLevel;
    if (id.empty() && highest) id = highest->ActiveLevelID();
    if (id.empty()) return LogWarning(failure + ": couldn't choose a level!");
    NecessaryLevelData* level = NecessaryLevelData::S().NecessaryLevelDataDictionary.Find(id);
    if (!level) return LogWarning(failure + " " + id + ": level data not found!");
    if (level->EverCompleted()) return LogWarning(failure + " " + id + ": level was already completed!");
    LogInfo(" ==> DEBUG ==> auto-win selected level: " + id);
    Game::S().m_levelIDJustCompletedForFirstTime = id;
    level->Stats.m_timesWon = level->Stats.m_maxStarsAchieved = 1;
    level->Stats.m_bestTime = 1;
    level->Stats.m_highScore = 100;
    SaveStats(*level);
    UpdateWorldLocations();
}

// ---- The current level ----

void ConsoleCommands::Win() {
    if (!Game::InAwayLevel()) return;
    HealAllLand();
    Game::LevelCompleted();
}
void ConsoleCommands::SetTimesWonSinceLastReward(int count) {
    if (Game::InLevelOrHome()) Game::S().CurrentLevel->Data.Stats().m_timesWonSinceLastReward = count;
}
void ConsoleCommands::ResetTimeWin() {
    if (!Game::InLevelOrHome()) return;
    SaveData_LevelStats& stats = Game::S().CurrentLevel->Data.Stats();
    stats.m_timesWon = 0;
    stats.m_bestTime = -1;
}

void ConsoleCommands::SkipQuestFromChain(int index) {
    if (!Game::InLevelOrHome()) return LogInfo("CurrentLevel is null");
    const List<Shared<Goal>>& goals = Game::S().CurrentLevel->Data.Goals().ActiveStarGoals;
    if (index < 0 || index >= goals.Count())
        return LogInfo("goal is null for chain ID: " + std::to_string(index));
    goals[index]->Skip();
}
void ConsoleCommands::DisableGoalProgress() {
    GoalManager::DisableGoalProgression();
}
void ConsoleCommands::EnableGoalProgress() {
    GoalManager::EnableGoalProgression();
}

namespace {
/// A copy, as healed cells leave the board's list.
List<Ref<Cell>> DeadCells() {
    List<Ref<Cell>> cells;
    if (Game::InLevelOrHome())
        for (const Ref<Cell>& cell : Board::Instance()->DeadCells) cells.Add(cell);
    return cells;
}
}  // namespace

void ConsoleCommands::HealAllLand() {
    HealTiles(DeadCells().Count());
}
void ConsoleCommands::HealTiles(int count) {
    const List<Ref<Cell>> cells = DeadCells();
    for (int i = 0; i < std::min(count, cells.Count()); ++i) cells[i]->TryInstantHeal();
}
Task<> ConsoleCommands::HealAllLandEnumerator() {
    constexpr int k_cellsPerFrame = 25;
    const List<Ref<Cell>> cells = DeadCells();
    for (int i = 0; i < cells.Count(); ++i) {
        if (cells[i]) cells[i]->TryInstantHeal();
        if ((i + 1) % k_cellsPerFrame == 0) co_await NextFrame();
    }
}
void ConsoleCommands::KillTiles(int count) {
    if (!Game::InLevelOrHome()) return;
    const auto& living = Board::Instance()->LivingCells;
    for (int i = 0; i < count && !living.IsEmpty(); ++i) Ref<Cell>(living.First())->MakeDead(1);
}

void ConsoleCommands::SetDragonPower(int power) {
    DrawnObject::AddDragonPower(power - DrawnObject::Here().TotalDragonPower);
    GoalManager::DragonPowerChanged();
}
