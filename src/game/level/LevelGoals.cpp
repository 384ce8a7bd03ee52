#include "level/LevelGoals.h"

#include <algorithm>

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/app/SROptions.h"
#include "data/FogGroupID.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/RecordText.h"
#include "save/records/LevelRecords.h"

namespace {
/// In these, each goal is a star.
constexpr GoalChainID k_starChains[] = {GoalChainID::A, GoalChainID::B, GoalChainID::C};

int CountComplete(const List<Shared<Goal>>& goals) {
    return int(
        std::ranges::count_if(goals.Items(), [](const Shared<Goal>& goal) { return goal->Complete(); }));
}

struct Known {
    Map<std::string, Shared<LevelGoals>> levels;
};
}  // namespace

LevelGoals::LevelGoals(const LevelData& level)
    : m_levelID(level.LevelID), m_hasChains(level.IsAHomeArea || level.IsEventLevel()) {}

LevelGoals& LevelGoals::Of(const LevelData& level) {
    auto& levels = Static<Known>().levels;
    if (Shared<LevelGoals>* known = levels.Find(level.LevelID)) return **known;
    Shared<LevelGoals> goals = levels.Set(level.LevelID, Make<LevelGoals>(level));
    if (ConfigMgr::Instance()->IsLoaded())
        if (const std::vector<GoalData>* rows = ConfigMgr::Instance()->GetGoalsByLevelID(level.LevelID))
            for (const GoalData& row : *rows) goals->Add(row);
    return *goals;
}

void LevelGoals::Forget(const std::string& levelID) {
    Static<Known>().levels.Remove(levelID);
}
void LevelGoals::ForgetAll() {
    Static<Known>().levels.Clear();
}

void LevelGoals::Add(GoalData data) {
    auto goal = Make<Goal>(std::move(data));
    const GoalData& row = goal->Data;
    if (AllGoalsIDMap.Contains(row.GoalID))
        ReportFault("填表错误: 2+个任务 在关卡[" + m_levelID + "]中设置了相同的Goal ID " + row.GoalID);
    else
        AllGoalsIDMap.Add(row.GoalID, goal);
    if (DEBUG::S().PrintGoalsOnLoad) LogInfo(goal->Text());
    if (row.ObjectiveType == GameActionTypeID::DragonPowerPlus) plusMapGoals.Add(goal);

    bool isInChain = row.Chain != GoalChainID::NONE;
    if (row.ObjectiveType == GameActionTypeID::UnlockLevel) {
        UnlockLevelGoals.Set(row.GoalID, goal);
    } else if (goal->IsFogGoal()) {
        FogGoals.Set(row.FogGroup, goal);
    } else if (m_hasChains && isInChain) {
        AddChainGoal(goal);
    } else if (m_hasChains) {
        ReportFault("Home Levels require that the normal goals have a Chain ID set.");
    } else if (isInChain) {
        ReportFault(
            "Normal Levels aren't supposed to have goals with Chain IDs set! They are only supposed to "
            "have a max of 3 goals!");
    } else {
        ActiveStarGoals.Add(goal);
    }
}

void LevelGoals::AddChainGoal(Shared<Goal> goal) {
    const GoalData& row = goal->Data;
    if (row.Chain == GoalChainID::NONE)
        return ReportFault("Trying to add a Chain Goal, but the goal does not have a chain set: " +
                           RecordText(row));
    if (!m_hasChains)
        return ReportFault("Trying to add a Chain Goal to a non-home level: " + RecordText(row));
    List<Shared<Goal>>& chain = ChainGoals.GetOrAdd(row.Chain);
    chain.Add(goal);
    goal->ChainQuestNumber = chain.Count();
}

// ---- Questions ----

List<Shared<Goal>> LevelGoals::AllStarGoals() const {
    if (!m_hasChains) return ActiveStarGoals;
    List<Shared<Goal>> all;
    for (GoalChainID chain : {GoalChainID::A, GoalChainID::B, GoalChainID::C, GoalChainID::D})
        all.AddRange(GetGoalChain(chain));
    return all;
}
bool LevelGoals::HasUncompletedGoals(GoalChainID chain) const {
    return CountComplete(GetGoalChain(chain)) < GetGoalChain(chain).Count();
}
int LevelGoals::GoalChainTotalCount() const {
    int count = 0;
    for (GoalChainID chain : k_starChains) count += GetGoalChain(chain).Count();
    return count;
}
int LevelGoals::GoalsCompleteInAllChains() const {
    int count = 0;
    for (GoalChainID chain : k_starChains) count += CountComplete(GetGoalChain(chain));
    return count;
}
int LevelGoals::GetNumStarGoalsComplete() const {
    return m_hasChains ? GoalsCompleteInAllChains() : CountComplete(ActiveStarGoals);
}

// ---- During play ----

void LevelGoals::TryUpdateActiveGoalSetIfChainsExist() {
    if (!m_hasChains) return;
    ActiveStarGoals.Clear();
    for (GoalChainID chain : k_starChains) {
        const List<Shared<Goal>> goals = GetGoalChain(chain);
        auto next =
            std::ranges::find_if(goals.Items(), [](const Shared<Goal>& goal) { return !goal->Complete(); });
        if (next != goals.Items().end()) ActiveStarGoals.Add(*next);
    }
    if (TestGoal && GameDebugHelper::S().isDebugMode) {
        if (!ActiveStarGoals.IsEmpty()) ActiveStarGoals.RemoveAt(0);
        ActiveStarGoals.Add(std::exchange(TestGoal, nullptr));
    }
    GoalManager::HomeLoaded_RefreshHaveObjectGoals();
}

void LevelGoals::Reset(bool withAutoComplete) {
    for (const auto& [id, goal] : AllGoalsIDMap)
        if (!UnlockLevelGoals.Contains(id) && (withAutoComplete || !goal->AutoComplete())) goal->Reset();
}

std::vector<SaveData_Goal> LevelGoals::GetSaveDataObject() const {
    std::vector<SaveData_Goal> records;
    for (const auto& [id, goal] : AllGoalsIDMap) records.push_back(goal->GetSaveDataObject());
    return records;
}

void LevelGoals::InitFromSaveData(const std::vector<SaveData_Goal>& records) {
    Reset(true);
    for (const SaveData_Goal& record : records)
        if (Shared<Goal> goal = GetGoal(record.m_localID)) goal->InitFromSaveData(record);
}
