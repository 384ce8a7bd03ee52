#include "level/GoalManager.h"

#include <fmt/format.h>
#include <algorithm>

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "foundation/logging/LoggerManager.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"

namespace {
using Goals = List<Shared<Goal>>;
using G = GameActionTypeID;

struct Lock {
    int s_progressAllowedLock = 0;  // below 0, goals don't progress
};

Ref<Level> Current() {
    return Game::S().CurrentLevel;
}

Goals OpenGoals(const Goals& goals, GameActionTypeID type) {
    Goals open;
    for (const Shared<Goal>& goal : goals)
        if (!goal->Complete() && goal->GoalType() == type) open.Add(goal);
    return open;
}
Goals OpenStarGoals(GameActionTypeID type) {
    return OpenGoals(GoalManager::StarGoals(), type);
}

bool ProgressAllowed() {
    return Current() && Static<Lock>().s_progressAllowedLock >= 0 && Current()->AllowGoalProgress();
}

/// Tells the operators about events, in which a lost step costs the player a prize.
void CheckEventGoalsAndUpload(const std::string& functionName) {
    if (!Game::InAnEventArea()) return;
    LoggerManager::Logger().Error("EventGoalsProgressNotAllowed-" + functionName +
                                      ", gameStatus:" + EnumText(Game::S().GameState) +
                                      ", currentLevel:True, goalInfo:" + Current()->GoalProgressInfo() +
                                      ", starGoals:" + std::to_string(GoalManager::StarGoals().Count()),
                                  LoggerManager::NetWorkGoalID);
}
bool ProgressAllowedOrTell(const std::string& functionName) {
    if (ProgressAllowed()) return true;
    CheckEventGoalsAndUpload(functionName);
    return false;
}

void SatisfyOnce(const Goals& goals) {
    for (const Shared<Goal>& goal : goals) goal->SatisfyOnce();
}

// ---- Game actions ----

void Count(const Shared<Goal>& goal, int actionCount) {
    for (int i = 0; i < actionCount; ++i) goal->SatisfyOnce();
}
void PrefabBasedGoalAction(G action, Ref<DrawnObject> target, int actionCount) {
    if (!ProgressAllowedOrTell("PrefabBasedGoalAction+" + EnumText(action))) return;
    for (const Shared<Goal>& goal : OpenStarGoals(action))
        if (goal->Data.ObjectTargetPrefabName == target->Definition->PrefabName) Count(goal, actionCount);
}
void CategoryBasedGoalAction(G action, Ref<DrawnObject> target, int actionCount) {
    if (!ProgressAllowedOrTell("CategoryBasedGoalAction+" + EnumText(action))) return;
    for (const Shared<Goal>& goal : OpenStarGoals(action)) {
        CategoryID category = goal->Data.ObjectTargetCategory;
        if (category == CategoryID::ANY || (category != CategoryID::NONE && target->HasCategory(category)))
            Count(goal, actionCount);
    }
}

// ---- What the player owns ----

// The camp's dragons also count while they sleep in their homes, and aren't objects on the board.
bool IsDragonOfCamp(Ptr<MatchObjectDefinition> kind) {
    return Game::InAHomeArea() && kind && kind->IsAMonsterDef();
}
int CountAsleep(CategoryID category) {
    if (!Game::InAHomeArea()) return 0;
    int count = 0;
    for (const auto& dragon : Monster::S().InActiveMonsters)
        count += dragon.value.Definition && dragon.value.Definition->HasCategory(category);
    return count;
}

/// Excludes those on dead land and key shapes.
int CountUsable(const List<Ref<DrawnObject>>& objects) {
    return int(std::ranges::count_if(objects.Items(), [](const Ref<DrawnObject>& object) {
        return object && !object->Dead() && !object->IsIcon && object->State() != MatchStateID::Keyhole;
    }));
}
void CountKind(const Shared<Goal>& goal) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(goal->Data.ObjectTargetPrefabName);
    if (IsDragonOfCamp(kind))
        goal->SetSatisfactionCount(OwnedMonsterManager::GetMonsterCount(kind->PrefabName));
    else if (const auto* objects = DrawnObject::Here().DrawnObjectLists.TryGetValue(kind))
        goal->SetSatisfactionCount(CountUsable(*objects));
}
/// False if there never was such a thing.
bool CountCategory(const Shared<Goal>& goal) {
    const auto* objects = DrawnObject::Here().CategoryObjects.TryGetValue(goal->Data.ObjectTargetCategory);
    if (objects)
        goal->SetSatisfactionCount(CountUsable(*objects) + CountAsleep(goal->Data.ObjectTargetCategory));
    return objects;
}

void HaveHealedLandTotal() {
    if (!Board::Exists()) return;
    for (const Shared<Goal>& goal : OpenStarGoals(G::HaveHealedLand))
        goal->SetSatisfactionCount(Board::Instance()->LivingCells.Count());
    Goals needDeadLand;
    for (G type : {G::HealLandCell, G::HealAllLand, G::HealDeadLandWithMatch, G::MatchOnDeadLand})
        needDeadLand.AddRange(OpenStarGoals(type));
    // There is no dead land left for them. In events, some must still wait for their turn.
    if (!needDeadLand.IsEmpty() && Board::Instance()->IsAllLandHealed_ExcludingFoggedPremium())
        for (const Shared<Goal>& goal : needDeadLand)
            goal->UIIndex() < 0 ? goal->SetSatisfactionCount(goal->TimesToComplete) : goal->Skip();
}

bool AsksForDragonPower(G type) {
    return type == G::DragonPower || type == G::DragonPowerPlus || PremiumLandID(type) > 0;
}
}  // namespace

void GoalManager::Init() {
    GameActionHandler::S().OnAction.Add(&PrefabBasedGoalAction);
    GameActionHandler::S().OnAction.Add(&CategoryBasedGoalAction);
}

void GoalManager::DisableGoalProgression() {
    --Static<Lock>().s_progressAllowedLock;
    LogWarning("禁用Goal");
}
void GoalManager::EnableGoalProgression() {
    ++Static<Lock>().s_progressAllowedLock;
    LogWarning("启用Goal");
    ScoreUpdated();
}
int GoalManager::QueryProgressAllowedLock() {
    return Static<Lock>().s_progressAllowedLock;
}
void GoalManager::ResetProgressAllowedLock() {
    Static<Lock>().s_progressAllowedLock = 0;
}

// ---- Things that aren't game actions ----

void GoalManager::HealLandCell() {
    if (!ProgressAllowedOrTell("HealLandCell")) return;
    SatisfyOnce(OpenStarGoals(G::HealLandCell));
    HaveHealedLandTotal();
}
void GoalManager::AllLandHealed() {
    if (!ProgressAllowedOrTell("AllLandHealed")) return;
    if (Current()->m_state == LevelStateID::Playing) SatisfyOnce(OpenStarGoals(G::HealAllLand));
}
void GoalManager::MatchOnDeadLand(Ref<DrawnObject> object) {
    if (!ProgressAllowed()) return;
    SatisfyOnce(OpenStarGoals(G::HealDeadLandWithMatch));
    PrefabBasedGoalAction(G::MatchOnDeadLand, object, 1);
    CategoryBasedGoalAction(G::MatchOnDeadLand, object, 1);
}
void GoalManager::ZomblinKilled() {
    if (ProgressAllowed()) SatisfyOnce(OpenStarGoals(G::KillZomblins));
}

void GoalManager::HaveObjects(Ref<DrawnObject> newObject) {
    if (!ProgressAllowed()) return;
    if (newObject->Definition->PrefabName == Current()->Data.LevelCompletionPrefabNeeded)
        Current()->AskForWin();
    for (const Shared<Goal>& goal : OpenStarGoals(G::Have)) {
        if (goal->Data.ObjectTargetPrefabName == newObject->Definition->PrefabName) CountKind(goal);
        CategoryID category = goal->Data.ObjectTargetCategory;
        if (category != CategoryID::NONE && newObject->HasCategory(category) && !CountCategory(goal))
            ReportFault("Checking goal " + goal->Data.GoalID + " for targetCategory " + EnumText(category) +
                        " which the new object " + newObject->ToString() +
                        " has, but DrawnObject.CateogryObjects doesn't have a list of those "
                        "category objects!");
    }
}
void GoalManager::HomeLoaded_RefreshHaveObjectGoals() {
    if (!Current() || !Current()->AllowGoalProgress()) return;
    for (const Shared<Goal>& goal : OpenStarGoals(G::Have))
        if (goal->Data.ObjectTargetCategory == CategoryID::NONE)
            CountKind(goal);
        else
            CountCategory(goal);
}

void GoalManager::DragonPowerChanged() {
    if (!ProgressAllowed()) return;
    for (const auto& [group, goal] : Current()->Data.Goals().FogGoals)
        if (!goal->Complete() && AsksForDragonPower(goal->GoalType()))
            goal->SetSatisfactionCount(DrawnObject::Here().TotalDragonPower);
}
void GoalManager::ScoreUpdated() {
    if (!ProgressAllowed()) return;
    for (const Shared<Goal>& goal : OpenStarGoals(G::Score)) goal->SetSatisfactionCount(Current()->Points);
}

void GoalManager::RefreshActiveGoals() {
    if (!Current() || !Current()->AllowGoalProgress()) return;
    HaveHealedLandTotal();
    // In events a goal can be reached before its turn, and the last visit's reward may still be due.
    for (const Shared<Goal>& goal : StarGoals()) goal->TryCheckComplete();
}

int GoalManager::CountToWin() {
    if (!Current() || !Current()->Data.HasWinCondition()) return 0;
    const auto* objects = DrawnObject::Here().DrawnObjectLists.TryGetValue(
        MatchObjectDefinition::Find(Current()->Data.LevelCompletionPrefabNeeded));
    return objects ? CountUsable(*objects) : 0;
}
void GoalManager::CheckForLevelCompletion() {
    if (!ProgressAllowed() || CountToWin() < std::max(Current()->Data.LevelCompletionPrefabCount, 1)) return;
    Game::LevelCompleted();
    if (NGUI_TomeTipDialog::IsAnyShowing()) NGUI_TomeTipDialog::Instance()->Close();
}

// ---- For others ----

/// In an event, all chains progress at once.
List<Shared<Goal>> GoalManager::StarGoals() {
    if (!Current()) return {};
    const LevelGoals& goals = Current()->Data.Goals();
    return Game::InAnEventArea() ? goals.AllStarGoals() : goals.ActiveStarGoals;
}
void GoalManager::ResetLevelGoals(const LevelData& level) {
    level.Goals().Reset(true);
}
void GoalManager::ResetCurrentGoals() {
    if (Current()) Current()->Data.Goals().Reset(false);
}

void GoalManager::InitActiveGoalsWithSaveFileData(const std::string& levelID) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelID);
    bool isPlayed = Current() && Current()->ID == levelID;  // then the save is older
    if (!level || isPlayed || !level->Goals().ActiveStarGoals.IsEmpty()) return;
    if (auto save = Level::LoadSaveFileWithID(levelID)) level->Goals().InitFromSaveData(save->m_goals);
    level->Goals().TryUpdateActiveGoalSetIfChainsExist();
}

Shared<Goal> GoalManager::GetPremiumLandGoal(int land) {
    const LevelData* camp = ConfigMgr::Instance()->GetLevels().Get(Globals::k_homeLevelID);
    if (!camp || land < 1) return nullptr;
    for (const auto& [group, goal] : camp->Goals().FogGoals)
        if (PremiumLandID(goal->GoalType()) == land) return goal;
    return nullptr;
}

std::vector<GoalData> GoalManager::LoadGoals_DEBUG() {
    std::vector<GoalData> goals;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kGoals))
        goals.push_back(ReadRow<GoalData>(row));
    return goals;
}

bool GoalManager::VerifyGoalIndex(int goalIndex) {
    Ref<InLevel_UIEventHandler> screen =
        InLevel_UIEventHandler::Exists() ? InLevel_UIEventHandler::Instance() : nullptr;
    if (screen && goalIndex >= screen->GoalButtons_Empty.Count()) {
        ReportFault(fmt::format(
            "Trying to set data for goals in the UI, but the UI arrays in InLevel_UIEventHandler do not "
            "contain objects for this many goals. Trying to acess element index: {}, but highest valid index "
            "is: {}",
            goalIndex, screen->GoalButtons_Empty.Count() - 1));
        return false;
    }
    int stars = Current() ? Current()->Data.Goals().ActiveStarGoals.Count() : 0;
    if (goalIndex >= 0 && goalIndex < stars) return true;
    if (!Game::InAnEventArea())
        ReportFault(
            "Trying to set data for goals in the UI, but the index is out of bounds for the number of star "
            "goals that are active. Index: " +
            std::to_string(goalIndex));
    return false;
}
