#pragma once
#include "engine/ui/UiButton.h"
#include "ui/ModalDialogPlain.h"

/// Asks for a price in a currency of the game. The player can't confirm what they can't afford, except for
/// gems and copper: there they are told after trying.
class Component_NGUI_ModalConfirmPurchase : public Component_NGUI_ModalDialog1ButtonPlain {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void PayButtonPressed();
    static void Describe(Fields<Component_NGUI_ModalConfirmPurchase>& fields);

private:
    Ref<UiLabel> m_costLabel;
    Ref<FocalObjectView> m_drawnCurrencyIcon;
    Ref<Node> m_freeBadge;
    Ref<UiButton> m_confirmButton;
};
