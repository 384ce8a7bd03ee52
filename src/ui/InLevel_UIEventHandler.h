#pragma once
#include "foundation/Singleton.h"

class Component_CurrencyBar;
class Component_FogArea;
class Component_NGUI_UITransition;
class Goal;
enum class CurrencyID : int;

/// The screen over a level: where its parts are, and what it shows when something happens on the board.
class InLevel_UIEventHandler : public Singleton<InLevel_UIEventHandler> {
public:
    Ref<Component_CurrencyBar> Bar_Coins, Bar_Stone, Bar_Premium, Bar_Energy;
    Ref<Node> ScorePointsFlyTarget;
    // Beside the shops' buttons, for those whose stores are full.
    Ref<Component_NGUI_UITransition> Obj_EggButtonSpendBannerTransitioner,
        Obj_BuildButtonSpendBannerTransitioner;

    static void Describe(Fields<InLevel_UIEventHandler>& fields);

    // Without a screen nothing is shown.
    /// Coins and stone have one.
    static void ShowSpendBanner(CurrencyID currency);
    /// What lifts the fog, and how much of it is done.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// That the fog waits for a key.
    static void ShowCloudDungeonLockPanel(Ref<Component_FogArea> area);

    // ---- Goals (InLevel_UIEventHandler_Goals.cpp) ----
    static void GoalProgressedButNotComplete(Ref<Goal> goal);
    /// The star is shown after the delay, then its reward drops and the chain's next goal opens.
    static void CompleteGoal(Ref<Goal> goal, float delay);
};
