#pragma once
#include "engine/ui/UiLabel.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class DrawnObject;
class FocalObjectView;

/// What an object will leave when its time is up, and a film that makes something else of it at once.
class ShowDieLootDefinition : public ModalDialogDefinition {
public:
    explicit ShowDieLootDefinition(Ref<DrawnObject> object)
        : ModalDialogDefinition("ModalDialogCNnewyearSurpriseB_3"), Object_(object) {}
    const Ref<DrawnObject> Object_;
};

class Component_NGUI_Convert2DieLoot : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnWatchVideo();
    static void Describe(Fields<Component_NGUI_Convert2DieLoot>& fields);
    /// The death loot becomes another member of the object's chain.
    static void ConvertRandom(Ref<DrawnObject> object);

private:
    Ref<FocalObjectView> MainIcon, ConvertIcon;
    Ref<UiLabel> MainObjName, ConvertObjName;
    Ref<DrawnObject> _drawnObject;
};

/// The panel over an object that shows its time, and opens the popup.
struct DieLootPanel {
    static bool Toggle(Ref<DrawnObject> object);
};
