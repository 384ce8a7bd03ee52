#pragma once
#include "engine/ui/UiButton.h"
#include "ui/ModalDialogPlain.h"

/// Asks for a price in a currency of the game. What the player can't pay can't be confirmed; only gems and
/// copper let him try, and tell him then.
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
