#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class DrawnObject;
class UiLabel;
class UiProgressBar;
class UiSprite;

/// Offers the contents of a glass case while its time runs.
class Modal_ProgressionDupeOffer : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Show(Ref<DrawnObject> glassCase);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnPurchase();
    static void Describe(Fields<Modal_ProgressionDupeOffer>& fields);

private:
    Ref<UiSprite> drawnObjectIcon;
    Ref<UiLabel> itemName, description, timer, purchaseButtonLabel;
    Ref<UiProgressBar> slider;
    Ref<DrawnObject> glassCase;
};
