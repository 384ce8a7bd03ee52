#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/motion/Tweens.h"
#include "events/live/ZoEventDefinition.h"
#include "foundation/Singleton.h"

class UiLabel;
class UiProgressBar;
class UiSprite;

/// The player's progress in the current event: this tier's points, a mark for each tier, and the next reward.
class Component_NGUI_EventBar : public Singleton<Component_NGUI_EventBar> {
public:
    void Awake() override;
    void OnEnable() override;
    static void Describe(Fields<Component_NGUI_EventBar>& fields);

    /// Shows its currency's picture, and a mark for each tier.
    void SetEventCurrencyIcon(const ZoEventDefinition& event);
    void ShowProgress(const ZoEventProgress& progress);
    /// Where new points fly; none without a bar.
    static Ref<Node> Place() { return Exists() ? Instance()->GetNode() : nullptr; }
    /// For new points. The bar fills, and stops at each reward that it reaches. Without a bar,
    /// rewards are only highlighted.
    static void ShowIncrease();

private:
    void AnimateIncrease();
    void ShowStep(float position);
    bool TellReward(const std::string& rewardId);  // false if it is unknown
    float PositionOf(const ZoEventProgress& progress) const;
    void ShowPosition(float position);
    void SetReward(const std::string& rewardId);
    void SetOverallRewardProgress(int tiersReached);
    void SetCurrentRewardProgress(int points, int size, float fraction);
    Task<> WatchConnection();

    Ref<UiLabel> progressLabel;
    Ref<UiProgressBar> uiSlider;
    List<Ref<UiSprite>> progressIndicators;  // as many as an event can have; the last is for the grand reward
    Ref<UiSprite> resourceIcon, nextReward;
    Ref<Node> offlineIcon;
    std::string indicator_circle_unfilled_name, indicator_circle_filled_name, indicator_star_unfilled_name,
        indicator_star_filled_name;
    std::vector<ZoEventRewardTier> m_tiers;
    float m_position = 0;  // the displayed position: tiers, plus the share of the next one
    TweenHandle m_increase;
    bool m_isTelling = false;  // a reward is being announced
};
