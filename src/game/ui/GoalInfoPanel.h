#pragma once
#include <string>

#include "engine/core/List.h"
#include "foundation/Singleton.h"
#include "text/IFollowsLanguage.h"

class FocalObjectView;
class Goal;
class UiAnchor;
class UiLabel;
class UiProgressBar;

/// Shows what one of the level's goals asks for and brings, beside its tag. Also shows what wins the level.
class GoalInfoPanel : public Singleton<GoalInfoPanel>, public IFollowsLanguage {
public:
    static constexpr int k_none = -1, k_toWin = -2;

    /// Closes it when the player goes on playing. Until then, its count follows the board.
    void Update() override;
    /// Opens the panel of that goal, or closes it if it is open.
    void Toggle(int slot);
    void Hide();
    bool IsOpen() const { return m_activeGoalInfoPanel != k_none; }
    /// Call it when the goal has changed.
    static void Refresh(const Goal& goal);
    void ShowLanguage() override;

    void Goal1_InfoPanelToggle() { Toggle(0); }
    void Goal2_InfoPanelToggle() { Toggle(1); }
    void Goal3_InfoPanelToggle() { Toggle(2); }
    void ToWinGoal_InfoPanelToggle();
    void OnRaziButtonTapped();
    /// Shows what wins the level while the pointer is there. A tap keeps it open.
    void PointAtToWin(bool isOver);
    void OnNextQuestClick();
    void SkipQuest();

    static void Describe(Fields<GoalInfoPanel>& fields);

private:
    void Fill();
    void FillToWin();
    Ref<Node> WhoTellsWhatWins() const;
    void ShowObject(const std::string& prefabName);
    /// Its last row is the goal's reward; without one, the panel is shorter.
    void ShowReward(bool isShown);
    void ShowCount(int count, int needed);
    Ref<Goal> Current() const;

    int m_activeGoalInfoPanel = k_none;
    bool m_isOnlyPointedAt = false;
    Ref<UiAnchor> m_anchor;  // holds the panel at the tag that it is about
    Ref<Node> m_winTag;
    List<Ref<Node>> m_tags;
    Ref<Node> m_panel, m_rows, m_nextGoalButton, m_skipPanel, m_rewardContainer, m_completeStamp;
    Ref<UiLabel> m_title, m_text, m_help, m_count, m_rewardName, m_skipCost;
    Ref<UiProgressBar> m_share;
    Ref<FocalObjectView> m_icon, m_rewardIcon;
};

/// On that tag: pointing at it shows the panel.
class Component_ToWinStar : public Component {
public:
    static void Describe(Fields<Component_ToWinStar>& fields);

private:
    void OnHover(bool isOver);
};

/// The tag for what wins the level, with the current count.
class Component_ToWinTag : public Component {
public:
    void Update() override;
    static void Describe(Fields<Component_ToWinTag>& fields);

private:
    Ref<class UiSprite> m_thing;
    Ref<Node> m_rays;       // shown once the level is won
    Vector2 m_roomForRays;  // how far the tag then moves away from the screen's edge
    Ref<UiLabel> m_label_count;
    int m_shown = -1;
};
