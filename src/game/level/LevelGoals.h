#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "level/Goal.h"

/// The goals of one level, each in its role: a star, a link of a chain, the lock of a fog, the price of land
/// or of another level. They are made when somebody first asks for them, and keep their progress while the
/// player is elsewhere.
class LevelGoals : public Object {
public:
    explicit LevelGoals(const LevelData& level);

    static LevelGoals& Of(const LevelData& level);
    // The saves tell something else now.
    static void Forget(const std::string& levelID);
    static void ForgetAll();

    /// Misplaced ones are reported and have no role.
    void Add(GoalData data);
    /// To the end of its chain.
    void AddChainGoal(Shared<Goal> goal);

    Map<std::string, Shared<Goal>> AllGoalsIDMap;  // in the order of the table
    List<Shared<Goal>> ActiveStarGoals;            // of a level all, of chains the next of each
    Map<GoalChainID, List<Shared<Goal>>> ChainGoals;
    List<Shared<Goal>> plusMapGoals;  // given; nothing in the game reads it
    Map<FogGroupID, Shared<Goal>> FogGoals;
    Map<std::string, Shared<Goal>> UnlockLevelGoals;
    Shared<Goal> TestGoal;  // takes a place among the open ones as soon as these change

    // ---- Questions ----
    Shared<Goal> GetGoal(const std::string& goalID) const { return AllGoalsIDMap.Get(goalID); }
    List<Shared<Goal>> GetGoalChain(GoalChainID chain) const { return ChainGoals.Get(chain); }
    /// All that can be worked on at some time, also the chain that gives no stars.
    List<Shared<Goal>> AllStarGoals() const;
    bool HasUncompletedGoals(GoalChainID chain) const;
    int GoalChainTotalCount() const;
    int GoalsCompleteInAllChains() const;
    int MaxStars() const { return m_hasChains ? GoalChainTotalCount() : ActiveStarGoals.Count(); }
    int GetNumStarGoalsComplete() const;

    // ---- In the course of play ----
    /// In a level with chains, the first open goal of each is the one to work on.
    void TryUpdateActiveGoalSetIfChainsExist();
    /// They begin anew, but what was paid for other levels stays paid. Those that bring their reward at once
    /// do so a single time, unless `withAutoComplete`.
    void Reset(bool withAutoComplete);

    std::vector<SaveData_Goal> GetSaveDataObject() const;
    /// Goals that the save doesn't know begin anew.
    void InitFromSaveData(const std::vector<SaveData_Goal>& records);

private:
    const std::string m_levelID;
    const bool m_hasChains;
};
