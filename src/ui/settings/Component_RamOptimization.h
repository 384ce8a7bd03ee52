#pragma once
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiToggle;

/// Lets the player save memory, at the price of smaller pictures from the next start on.
class Component_RamOptimization : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnToggle();
    static void Describe(Fields<Component_RamOptimization>& fields);

private:
    Ref<UiToggle> RamToggle;
};
