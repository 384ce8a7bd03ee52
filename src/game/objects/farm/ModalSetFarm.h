#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class SetFarmVez_Item;

/// Sends the proposed dragon to a land that shares its area with others: only one of these
/// is worked on at a time.
class ModalSetFarm : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnWork();
    void OnChosen();
    static void Describe(Fields<ModalSetFarm>& fields);

private:
    Ref<SetFarmVez_Item> item;
};
