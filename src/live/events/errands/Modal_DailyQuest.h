#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;
class UiProgressBar;
class UiSprite;

/// Shows what Zozi asks for, and what he gives.
class Modal_DailyQuest : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr const char* k_template = "ModalDailyQuest";

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    /// The dialog closes to show things flying to the boat.
    void Give();
    void CollectReward();
    static void Describe(Fields<Modal_DailyQuest>& fields);

private:
    Ref<UiLabel> m_text, m_help, m_timeLeft, m_progress, m_bonusChance;
    Ref<UiLabel> m_requestedName, m_requestedCount, m_rewardName, m_rewardCount;
    Ref<UiSprite> m_requested, m_reward;
    Ref<UiProgressBar> m_fill;
    Ref<Node> m_giveButton, m_collectButton, m_time;
};
