#pragma once
#include <string>

#include "engine/core/List.h"
#include "foundation/Singleton.h"

class Component_CurrencyBar;
class Component_FogArea;
class Component_NGUI_UITransition;
class DrawnObject;
class Goal;
class UiLabel;
enum class CurrencyID : int;

/// The screen over a level: where its parts are, and what it shows when something happens on the board.
class InLevel_UIEventHandler : public Singleton<InLevel_UIEventHandler> {
public:
    static constexpr float k_zoomAtStart = 7;

    // ---- Its parts, set by the scene ----
    Ref<Node> hudContainer;       // all that `HideHomeUI` hides
    List<Ref<Node>> HomeButtons;  // that only a camp has
    Ref<Node> Obj_NormalLevel_ExitButton;
    Ref<UiLabel> ScoreLabel, ScoreLabel_PointsAmount;
    Ref<Node> Obj_PointsArea;
    Ref<UiLabel> StarTally_Label;
    Ref<UiLabel> HeadlineGeneric_Label;
    Ref<Component_NGUI_UITransition> HeadlineGeneric_Transitioner;
    Ref<Component_CurrencyBar> Bar_Coins, Bar_Stone, Bar_Premium, Bar_Energy;
    Ref<Node> ScorePointsFlyTarget;
    // Beside the shops' buttons, for those whose stores are full.
    Ref<Component_NGUI_UITransition> Obj_EggButtonSpendBannerTransitioner,
        Obj_BuildButtonSpendBannerTransitioner;
    Ref<Component_NGUI_UITransition> CloudDungeon_LockInfoPanel_Transitioner;

    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    static void Describe(Fields<InLevel_UIEventHandler>& fields);

    // ---- The level's way ----
    /// The board stands.
    void CurrentLevelReady();
    /// The victory needs the room.
    void HideNonLevelWinUI();
    void HideHomeUI();
    void ShowHomeUI();

    // ---- Buttons ----
    /// The points to spend, or all that were ever earned.
    void ClickPoint();
    void ResetLevelCamera();
    void ExitLevelClicked();

    // Without a screen nothing is shown.
    /// A headline on the thread, for a moment.
    static void ShowBanner(const std::string& text);
    /// Coins and stone have one.
    static void ShowSpendBanner(CurrencyID currency);
    /// What lifts the fog, and how much of it is done.
    static void TryShowFogGoalInfoPanel(Ref<Component_FogArea> area);
    /// That the fog waits for a key.
    static void ShowCloudDungeonLockPanel();

    // ---- Goals (InLevel_UIEventHandler_Goals.cpp) ----
    static void GoalProgressedButNotComplete(Ref<Goal> goal);
    /// The star is shown after the delay, then its reward drops and the chain's next goal opens.
    static void CompleteGoal(Ref<Goal> goal, float delay);

private:
    void UpdatePoint();
    void SetHomeUIVisible(bool isVisible);
    void OnPotentialMatch(Ref<DrawnObject> object, int count);
    void OnClearMatch(Ref<DrawnObject> object);
};
