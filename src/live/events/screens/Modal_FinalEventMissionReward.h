#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiProgressBar;

/// The combined reward for all goals of the event's level, and how many of them are reached.
class Modal_FinalEventMissionReward : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_FinalEventMissionReward>& fields);

private:
    Ref<Node> ProgressContainer, RewardsCollectedContainer;
    Ref<UiProgressBar> ProgressFill;
    Ref<UiLabel> ProgressLabel;
    Ref<UiGrid> items;
};
