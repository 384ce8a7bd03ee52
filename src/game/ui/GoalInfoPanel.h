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

/// What a goal of the level asks for and brings, beside its tag: at most one at a time. Also what wins the
/// level.
class GoalInfoPanel : public Singleton<GoalInfoPanel>, public IFollowsLanguage {
public:
    static constexpr int k_none = -1, k_toWin = -2;

    /// Who plays on has read it.
    void Update() override;
    /// Opens the panel of a place, or closes it if it is the open one.
    void Toggle(int slot);
    void Hide();
    bool IsOpen() const { return m_activeGoalInfoPanel != k_none; }
    /// The goal has changed.
    static void Refresh(const Goal& goal);
    void ShowLanguage() override;

    void Goal1_InfoPanelToggle() { Toggle(0); }
    void Goal2_InfoPanelToggle() { Toggle(1); }
    void Goal3_InfoPanelToggle() { Toggle(2); }
    void ToWinGoal_InfoPanelToggle();
    void OnRaziButtonTapped();
    /// Shows what wins the level while the pointer is there. A tap lets it stay.
    void PointAtToWin(bool isOver);
    void OnNextQuestClick();
    void SkipQuest();

    static void Describe(Fields<GoalInfoPanel>& fields);

private:
    void Fill();
    void FillToWin();
    Ref<Node> WhoTellsWhatWins() const;
    void ShowObject(const std::string& prefabName);
    /// Its last row is what the goal brings; without one it is lower.
    void ShowReward(bool isShown);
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

/// On that tag: pointing at it is enough to read it.
class Component_ToWinStar : public Component {
public:
    static void Describe(Fields<Component_ToWinStar>& fields);

private:
    void OnHover(bool isOver);
};

/// The tag of what wins the level, with how much of it there is.
class Component_ToWinTag : public Component {
public:
    void Update() override;
    static void Describe(Fields<Component_ToWinTag>& fields);

private:
    Ref<class UiSprite> m_thing;
    Ref<Node> m_rays;       // once the level is won
    Vector2 m_roomForRays;  // the tag moves so far then, off the screen's edge
    Ref<UiLabel> m_label_count;
    int m_shown = -1;
};
