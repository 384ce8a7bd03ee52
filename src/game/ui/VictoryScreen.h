#pragma once
#include <vector>

#include "foundation/Singleton.h"

class Component_NGUI_UITransition;
class FocalObjectView;
class UiLabel;

ENUM(WinStampTierID, NONE, Good, Great, Epic)

/// What drops onto the thread once a level is won: the headline, stars, time and points, on the level's
/// command. Without a screen, nothing is shown or waits for a tap.
class VictoryScreen : public Singleton<VictoryScreen> {
public:
    static constexpr int k_stars = 3;

    void ShowHeadline();
    void BeginStars();
    /// Shakes and makes noise if it was earned.
    void SlamStar(int star, bool isEarned, bool isLast);
    void BeginScore(int highScore, float seconds);
    void SetScore(int score);
    void Stamp(WinStampTierID tier);
    void ShowNewHighScore();
    /// Shows that a tap continues.
    void AwaitTap();
    void Hide();

    static void Describe(Fields<VictoryScreen>& fields);

private:
    Ref<Component_NGUI_UITransition> Headline_LevelCompleteBanner, Win_AllScoreContainer;
    Ref<FocalObjectView> m_wonObject;
    Ref<Node> Win_Star_Container;
    std::vector<Ref<Node>> m_makesRoom;  // hidden for the headline
    std::vector<Ref<Node>> Win_Stars_Empty, Win_Stars_Full;
    Ref<UiLabel> Win_Label_SpeedBonusMultiplier;
    Ref<UiLabel> Win_Label_Time, Win_Label_YourScore, Win_Label_HighScore, m_stampText;
    Ref<Node> Win_PlayerScoreQualityStamp, Win_NewHighScoreStamp, m_best, m_goOn;
};
