#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiToggle;

/// Shows both versions of the sell button; the player chooses one.
class Component_TrashButtonPanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void OnEnable() override;
    static void Describe(Fields<Component_TrashButtonPanel>& fields);

private:
    void UseNewSellBtn();
    void UseOldSellBtn();
    void Use(bool isNew);
    void UpdateButton();

    Ref<UiToggle> OldButton, NewButton;
};
