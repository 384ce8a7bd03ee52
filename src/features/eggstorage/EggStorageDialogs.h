#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiSprite;
class UiToggle;

/// Buys cells with storage points: the next one, or as many as there are and the player can pay.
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

/// What the storage asks, and whether the dragon book knows what is in it.
class Component_NGUI_EggStorageSetting : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    static void Describe(Fields<Component_NGUI_EggStorageSetting>& fields);

private:
    Ref<UiToggle> MergeInDragonBook, ExitConfirm, LocateConfirm;
};

/// Stores many eggs at once, as long as the magic lasts: a minute each.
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

/// Over the boat while the magic is at work: whether taps store eggs, and the way to store many.
class Component_NGUI_ESQuickAction : public Component {
public:
    void Start() override;
    void OnToggle(bool isOn);
    static void Describe(Fields<Component_NGUI_ESQuickAction>& fields);

private:
    Ref<UiToggle> _toggle;
    Ref<Component> btn;
};

/// Which family is looked for.
class EggStorageLocateDialogDefinition : public ModalDialogDefinition {
public:
    explicit EggStorageLocateDialogDefinition(Callback<void(std::string)> onClick)
        : ModalDialogDefinition("ModalDragonBook_HeadImage"), onClickAction(std::move(onClick)) {}
    Callback<void(std::string)> onClickAction;  // with the chain
};

/// The head of a family; one that isn't in the storage is a mere shape.
class Component_EggStorageHead : public Component {
public:
    void ShowHead(const std::string& chain, const std::string& picture);
    void OnTap();
    static void Describe(Fields<Component_EggStorageHead>& fields);

private:
    std::string m_chain;
    Ref<UiSprite> Sprite;
};
class Component_EggStorageHeads : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Choose(const std::string& chain);
    static void Describe(Fields<Component_EggStorageHeads>& fields);

private:
    Ref<UiGrid> Heads;
};
