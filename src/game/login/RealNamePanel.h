#pragma once
#include "engine/ui/UiInput.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// Asks who the player is, for a device that watches over the young. The device alone learns and judges it.
class RealNamePanel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Event_OkayPressed();
    static void Describe(Fields<RealNamePanel>& fields);

private:
    Ref<UiInput> Name, Number;
};
