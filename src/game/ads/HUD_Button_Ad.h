#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"

class Component_NGUI_DrawnObjectIcon;

/// Decides when to offer the player a film for an egg. Never so far: all films have their own places.
struct AdManager {
    static constexpr int k_hoursBetweenAds = 24, k_daysTimeoutFromSpendToAd = 14,
                         k_daysTimeoutFromGameStart = 8;

    static bool Ready() { return false; }
    static bool MeetsCriteriaForShowingAd() { return false; }
    static void TryShowRewardedAd(const std::string& /*reward*/, const std::string& /*otherReward*/) {}
};

/// Offers a film for an egg. Shares its place with other buttons.
class HUD_Button_Ad : public Component {
public:
    static bool WantsToShow() { return AdManager::MeetsCriteriaForShowingAd(); }
    static Ref<Node> AdButtonObj();  // none if the screen doesn't have one

    void Start() override;
    void RefreshButtonRewardIcon();
    void Event_Pressed();
    void Event_TriggerAd();
    static void Describe(Fields<HUD_Button_Ad>& fields);

private:
    std::string RandomReward() const;

    std::vector<std::string> m_rewards;  // templates of eggs
    std::string m_reward;                // for the current offer
    Ref<Component_NGUI_DrawnObjectIcon> m_drawnButtonIcon;
};
