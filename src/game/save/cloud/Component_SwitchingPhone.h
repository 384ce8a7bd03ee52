#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_SaveDataItem;

/// Sends the player's save to another device, or fetches one from there.
class Component_SwitchingPhone : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_SwitchingPhone>& fields);

private:
    Task<> Init();
    void UploadSaveData();

    Ref<Component_SaveDataItem> BestSaveData, TransformSaveData, CurrentSaveData;
};
