#pragma once
#include "engine/core/Ref.h"

class Component_FogArea;
class Goal;

/// What the interface over a level shows when something happens on the board.
struct InLevel_UIEventHandler {
    /// What lifts the fog, and how much of it is done.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// That the fog waits for a key.
    static void ShowCloudDungeonLockPanel(Ref<Component_FogArea> area);

    // ---- Goals (InLevel_UIEventHandler_Goals.cpp) ----
    static void GoalProgressedButNotComplete(Ref<Goal> goal);
    /// The star is shown after the delay, then its reward drops and the chain's next goal opens.
    static void CompleteGoal(Ref<Goal> goal, float delay);
};
