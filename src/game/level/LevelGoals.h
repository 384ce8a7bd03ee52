#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "level/Goal.h"

/// The goals of one level, each in its role: a star, a link in a chain, the lock of a fog, the price of land
/// or of another level. Created when first needed, they keep their progress while the player is elsewhere.
class LevelGoals : public Object {
public:
    explicit LevelGoals(const LevelData& level);

    static LevelGoals& Of(const LevelData& level);
    // For when the saves have changed.
    static void Forget(const std::string& levelID);
    static void ForgetAll();

    /// Misplaced ones are reported and get no role.
    void Add(GoalData data);
    /// Adds it to the end of its chain.
    void AddChainGoal(Shared<Goal> goal);

    Map<std::string, Shared<Goal>> AllGoalsIDMap;  // in the order of the table
    List<Shared<Goal>> ActiveStarGoals;            // in levels all; with chains, the next one of each
    Map<GoalChainID, List<Shared<Goal>>> ChainGoals;
    List<Shared<Goal>> plusMapGoals;  // given; nothing in the game reads it
    Map<FogGroupID, Shared<Goal>> FogGoals;
    Map<std::string, Shared<Goal>> UnlockLevelGoals;
    Shared<Goal> TestGoal;  // takes a place among the open ones when these next change

    // ---- Questions ----
    Shared<Goal> GetGoal(const std::string& goalID) const { return AllGoalsIDMap.Get(goalID); }
    List<Shared<Goal>> GetGoalChain(GoalChainID chain) const { return ChainGoals.Get(chain); }
    /// All goals that can be worked on at some time, including the chain that gives no stars.
    List<Shared<Goal>> AllStarGoals() const;
    bool HasUncompletedGoals(GoalChainID chain) const;
    int GoalChainTotalCount() const;
    int GoalsCompleteInAllChains() const;
    int MaxStars() const { return m_hasChains ? GoalChainTotalCount() : ActiveStarGoals.Count(); }
    int GetNumStarGoalsComplete() const;

    // ---- During play ----
    /// In a level with chains, the first open goal of each chain is the one to work on.
    void TryUpdateActiveGoalSetIfChainsExist();
    /// They start over, but what was paid for other levels stays paid. Those that bring their reward at once
    /// only do so one time, unless `withAutoComplete`.
    void Reset(bool withAutoComplete);

    std::vector<SaveData_Goal> GetSaveDataObject() const;
    /// Goals missing from the save start over.
    void InitFromSaveData(const std::vector<SaveData_Goal>& records);

private:
    const std::string m_levelID;
    const bool m_hasChains;
};
