#pragma once
#include <string>

#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;
class UiToggle;

/// Buys cells with storage points: the next one, or as many as the player can afford.
class Component_NGUI_EggStorageConfirm : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    void Refresh();
    void Confirm();
    static void Describe(Fields<Component_NGUI_EggStorageConfirm>& fields);

private:
    Ref<UiToggle> Toggle;
    Ref<UiLabel> Body, StoragePoint;
    int _batchSize = 1;
};

/// Options: what the storage asks about, and whether the dragon book uses its contents.
class Component_NGUI_EggStorageSetting : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    static void Describe(Fields<Component_NGUI_EggStorageSetting>& fields);

private:
    Ref<UiToggle> MergeInDragonBook, ExitConfirm, LocateConfirm;
};

/// Stores many eggs at once while the magic lasts, each for one minute of it.
class Component_NGUI_ESAutoSelect : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Refresh();
    void Confirm();
    static void Describe(Fields<Component_NGUI_ESAutoSelect>& fields);

private:
    Task<> CloseLater();

    Ref<UiToggle> SelectAll;
    Ref<UiLabel> Label_Body, Label_InGround, Lable_StorageRemind;
    int _finalNum = 0;
};

/// Over the boat while the magic is active: the switch for storing eggs by taps, and the way to store many.
class Component_NGUI_ESQuickAction : public Component {
public:
    void Start() override;
    void OnToggle(bool isOn);
    static void Describe(Fields<Component_NGUI_ESQuickAction>& fields);

private:
    Ref<UiToggle> _toggle;
    Ref<Component> btn;
};
