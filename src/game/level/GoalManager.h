#pragma once
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Shared.h"

class DrawnObject;
class Goal;
class LevelData;
struct GoalData;
enum class GameActionTypeID : int;

/// Counts what happens on the board towards the current level's goals. Anything that happens while progress
/// is off, such as during a load, is lost.
struct GoalManager {
    /// From now on, goals are told about all game actions.
    static void Init();
    // In pairs; they can be nested.
    static void DisableGoalProgression();
    static void EnableGoalProgression();
    static int QueryProgressAllowedLock();
    static void ResetProgressAllowedLock();

    // ---- Things that aren't game actions ----
    static void HealLandCell();
    static void AllLandHealed();
    static void MatchOnDeadLand(Ref<DrawnObject> object);
    static void ZomblinKilled();
    /// There is one more of its kind, or one counts again.
    static void HaveObjects(Ref<DrawnObject> newObject);
    static void DragonPowerChanged();
    static void ScoreUpdated();
    /// Recounts everything that goals ask the player to own.
    static void HomeLoaded_RefreshHaveObjectGoals();
    /// For when other goals are open, or the land has changed.
    static void RefreshActiveGoals();
    /// Wins the level if there is enough of what it needs.
    static void CheckForLevelCompletion();
    /// How much of that there is, not counting dead land.
    static int CountToWin();

    // ---- For others ----
    /// All goals of the current level that may progress. A copy, as reaching a goal may change the list.
    static List<Shared<Goal>> StarGoals();
    static void ResetLevelGoals(const LevelData& level);
    static void ResetCurrentGoals();
    /// For showing the goals of a level that isn't being played.
    static void InitActiveGoalsWithSaveFileData(const std::string& levelID);
    /// Of the camp's lands for sale, 1 to 7; none if the tables don't have it.
    static Shared<Goal> GetPremiumLandGoal(int land);
    /// Everything in the tables, read from their old format.
    static std::vector<GoalData> LoadGoals_DEBUG();
    /// Whether that position has a star.
    static bool VerifyGoalIndex(int goalIndex);
};
