#pragma once
#include "engine/core/Component.h"
#include "loot/eggbank/ZoDecisionEggManager.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Ticket;
class UiLabel;
class UiSprite;

/// One of the three things that a decision egg offers.
class Component_DecisionEggSelection : public Component {
public:
    void UpdateItem();
    void OnSelectionUpdated();
    void OnClick();
    static void Describe(Fields<Component_DecisionEggSelection>& fields);

private:
    EggContentSlot Slot = EggContentSlot::Decision1;
    Ref<Node> SpinningRays, SelectionBackground;
    Ref<Ticket> m_ticket;
    Ref<UiSprite> ItemIcon;
    Ref<UiLabel> Title, Rarity;
};

/// Asks the player to choose one, now or later.
class Modal_DecisionEgg : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Open(Ref<ZoEggBankItemDefinition> egg);

    void Awake() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnConfirmClick();
    static void Describe(Fields<Modal_DecisionEgg>& fields);

private:
    void OnSelectionUpdated();

    std::vector<Ref<Component_DecisionEggSelection>> m_choices;
    Ref<Node> OkayButton;
};
