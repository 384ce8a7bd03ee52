#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_SaveDataItem;

/// From here the player's save goes to another device, or comes from one.
class Component_SwitchingPhone : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_SwitchingPhone>& fields);

private:
    Task<> Init();
    void UploadSaveData();

    Ref<Component_SaveDataItem> BestSaveData, TransformSaveData, CurrentSaveData;
};
