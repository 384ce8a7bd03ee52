#pragma once
#include <string>

#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

class FocalObjectView;
class UiLabel;

/// A reward that the player took twice: the second one appears from behind the first.
class ChallengeDoubledDefinition : public ModalDialogDefinition {
public:
    explicit ChallengeDoubledDefinition(std::string reward);
    const std::string Reward;
};

class Component_NGUI_ChallengeVictory : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ChallengeVictory>& fields);

private:
    Ref<FocalObjectView> DrawnObjectIcon, DoubledDrawnObjectIcon;
    Ref<UiLabel> RewardDescription;
    Ref<Node> DoubleParticleLocator;
};
