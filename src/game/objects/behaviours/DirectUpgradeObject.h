#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_NGUI_DrawnObjectIcon;
class DrawnObject;
class MatchObjectDefinition;

/// Lets the player buy the next thing in the object's chain for gems. A tap shows the button with the price.
class DirectUpgradeObject : public Component {
public:
    static constexpr float k_upgradeSeconds = 5;

    void Start() override;
    void OnDestroy() override { HideButton(); }
    void ToggleButton();
    void OnUpgradeClicked();
    static void Describe(Fields<DirectUpgradeObject>& fields);

private:
    int Price() const;
    void HideButton();
    void Confirmed();
    Task<> Upgrade(Ptr<MatchObjectDefinition> next);

    bool direct = false;  // at once, without the temple's effect
    bool isTempleUpgrading = false;
    Ref<Node> m_directUpgradeUI;
};

/// The button over it.
class Component_NGUI_DirectUpgrade : public Component {
public:
    void Init(int cost);
    static void Describe(Fields<Component_NGUI_DirectUpgrade>& fields);

private:
    Ref<UiLabel> UpgradeCost;
};

/// Shows what it becomes, and what that will spawn.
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
    Ref<Component_NGUI_DrawnObjectIcon> FromItem, ToItem, BonusItem;
    Ref<UiLabel> FromDescription, ToDescription, BonusDescription, UpgradeCostLabel;
};
