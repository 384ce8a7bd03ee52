#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class DrawnObject;
class FocalObjectView;
class MatchObjectDefinition;

/// Lets the player pay gems for the next thing of the object's chain. A tap shows the button with the price.
class DirectUpgradeObject : public Component {
public:
    static constexpr float k_upgradeSeconds = 5;

    void OnDestroy() override;
    void ToggleButton();
    void OnUpgradeClicked();
    static void Describe(Fields<DirectUpgradeObject>& fields);

private:
    int Price() const;
    void Confirmed();
    Task<> Upgrade(Ptr<MatchObjectDefinition> next);

    bool direct = false;  // at once, without the temple's effect
    bool isTempleUpgrading = false;
    Ref<Node> m_directUpgradeUI;
};

/// What it becomes, and what that will bring forth.
class UpgradeConfirmDefinition : public ModalDialogDefinition {
public:
    UpgradeConfirmDefinition() : ModalDialogDefinition("ModalUpgradeConfirm") {}
    Ptr<MatchObjectDefinition> From, To, Bonus;
    int BonusQuantity = 0, Cost = 0;
};
class Component_NGUI_ModalUpgradeConfirm : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalUpgradeConfirm>& fields);

private:
    Ref<FocalObjectView> FromItem, ToItem, BonusItem;
    Ref<UiLabel> FromDescription, ToDescription, BonusDescription, UpgradeCostLabel;
};
