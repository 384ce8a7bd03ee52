#pragma once
#include "engine/ui/UiInput.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// Asks who the player is, for devices that protect minors. Only the device receives and checks the answer.
class RealNamePanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Event_OkayPressed();
    static void Describe(Fields<RealNamePanel>& fields);

private:
    Ref<UiInput> Name, Number;
};
