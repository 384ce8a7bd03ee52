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

/// Counts what happens on the board towards the goals of the level that is played. What comes while they may
/// not progress, as during a load, is lost.
struct GoalManager {
    /// From now on, goals hear of all game actions.
    static void Init();
    // In pairs; they can be nested.
    static void DisableGoalProgression();
    static void EnableGoalProgression();
    static int QueryProgressAllowedLock();
    static void ResetProgressAllowedLock();

    // ---- What no game action tells ----
    static void HealLandCell();
    static void AllLandHealed();
    static void MatchOnDeadLand(Ref<DrawnObject> object);
    static void ZomblinKilled();
    /// There is one more of its kind, or one that counts again.
    static void HaveObjects(Ref<DrawnObject> newObject);
    static void DragonPowerChanged();
    static void ScoreUpdated();
    /// All that the player is to have is counted anew.
    static void HomeLoaded_RefreshHaveObjectGoals();
    /// Other goals are open now, or the land is another.
    static void RefreshActiveGoals();
    /// Wins the level if there is enough of what it asks for.
    static void CheckForLevelCompletion();
    /// How much of that there is: what lies on dead land doesn't count.
    static int CountToWin();

    // ---- For others ----
    /// Of the level that is played, all that may progress. A copy: goals that are reached may change the
    /// list.
    static List<Shared<Goal>> StarGoals();
    static void ResetLevelGoals(const LevelData& level);
    static void ResetCurrentGoals();
    /// For those who show the goals of a level that isn't played.
    static void InitActiveGoalsWithSaveFileData(const std::string& levelID);
    /// Of the camp's lands for sale, 1 to 7; none for one that the tables lack.
    static Shared<Goal> GetPremiumLandGoal(int land);
    /// All that the tables have, read from their old form.
    static std::vector<GoalData> LoadGoals_DEBUG();
    /// Whether a star stands there.
    static bool VerifyGoalIndex(int goalIndex);
};
