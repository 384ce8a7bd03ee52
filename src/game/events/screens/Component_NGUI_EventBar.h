#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/motion/Tweens.h"
#include "events/live/ZoEventDefinition.h"
#include "foundation/Singleton.h"

class UiLabel;
class UiProgressBar;
class UiSprite;

/// How far the player is in the present event: the points of this tier, a mark for each tier, and the next
/// reward.
class Component_NGUI_EventBar : public Singleton<Component_NGUI_EventBar> {
public:
    void Awake() override;
    void OnEnable() override;
    static void Describe(Fields<Component_NGUI_EventBar>& fields);

    /// Its currency's picture, and a mark for each of its tiers.
    void SetEventCurrencyIcon(const ZoEventDefinition& event);
    void ShowProgress(const ZoEventProgress& progress);
    /// There are new points. The bar fills, and stops for each reward that it reaches. Without a bar, the
    /// rewards are only highlighted.
    static void ShowIncrease();

private:
    void AnimateIncrease();
    void ShowStep(float position);
    bool TellReward(const std::string& rewardId);  // false for one that nobody knows
    float PositionOf(const ZoEventProgress& progress) const;
    void ShowPosition(float position);
    void SetReward(const std::string& rewardId);
    void SetOverallRewardProgress(int tiersReached);
    void SetCurrentRewardProgress(int points, int size, float fraction);
    Task<> WatchConnection();

    Ref<UiLabel> progressLabel;
    Ref<UiProgressBar> uiSlider;
    List<Ref<UiSprite>> progressIndicators;  // as many as an event may have; its last is the great one
    Ref<UiSprite> resourceIcon, nextReward;
    Ref<Node> offlineIcon;
    std::string indicator_circle_unfilled_name, indicator_circle_filled_name, indicator_star_unfilled_name,
        indicator_star_filled_name;
    std::vector<ZoEventRewardTier> m_tiers;
    float m_position = 0;  // what it shows: tiers, and the part of the next one
    TweenHandle m_increase;
    bool m_isTelling = false;  // of a reward
};
