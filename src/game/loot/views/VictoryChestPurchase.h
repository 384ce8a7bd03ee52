#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class FocalObjectView;
class UiLabel;
class UiProgressBar;

/// Asks whether to open one of the room's chests at once, for gems.
class VictoryChestPurchaseDefinition : public ModalDialogDefinition {
public:
    explicit VictoryChestPurchaseDefinition(int chestIndex)
        : ModalDialogDefinition("ModalVictoryChestPurchase"), chestIndex(chestIndex) {}

    int chestIndex;
};

/// Its time continues in the meantime. When that is up, there is nothing left to pay.
class Component_NGUI_ModalVictoryChest_PurchaseConfirmationItem
    : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void ButtonPressed();
    static void Describe(Fields<Component_NGUI_ModalVictoryChest_PurchaseConfirmationItem>& fields);

private:
    void SetChest();
    void ShowTime();

    int chestIndex = 0;
    bool m_isReady = false;  // as currently displayed
    Ref<FocalObjectView> drawnObjectIcon;
    Ref<UiLabel> labelName, labelReadyIn, labelProgress, labelGemCost;
    Ref<UiProgressBar> slider;
    Ref<Node> buttonBuy, buttonCollect;
};
