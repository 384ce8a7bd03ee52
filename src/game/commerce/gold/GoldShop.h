#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_GoldShopScrollView;
class UiToggle;

/// The shop for gems and copper. One half has month cards and what the store sells, the other what costs
/// copper.
class GoldShop_Component : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnToggleRecharge(bool isOn);
    void OnToggleGoldShop(bool isOn);
    static void Describe(Fields<GoldShop_Component>& fields);

private:
    Shared<ModalDialogDefinition> m_visit;  // it comes back from below questions as it was
    Ref<Node> Recharge, GoldShop;
    Ref<UiToggle> m_rechargeTab;
    Ref<Component_GoldShopScrollView> m_products, m_goods;  // for nothing, and for copper
};

/// A button that leads there. It has a lock while the player has switched purchases off.
class Component_NGUI_PremiumPurchaseButton : public Component {
public:
    void OnEnable() override;
    void PurchaseButtonPressed();
    void RefillEnergyButtonPressed();  // of its twin beside the chalices
    /// On all of them, after the switch.
    static void UpdateStatusForCurrentNoPurchaseMode();
    static void Describe(Fields<Component_NGUI_PremiumPurchaseButton>& fields);

private:
    Ref<Node> m_purchaseLockIcon;
};

/// Leads there from the world map, for players who know their way around.
class Component_NGUI_WorldPremiumShortcut : public Component {
public:
    static constexpr int k_LEVEL_STARS_TO_UNLOCK = 30;

    void Awake() override;
    void Pressed();
    static void Describe(Fields<Component_NGUI_WorldPremiumShortcut>& fields);
};

struct Component_NGUI_PremiumCurrencyMenu {
    static void TriggerMenu(bool isRevealedFromShop, bool isRevealedFromCRMOffer);
    /// With the goods of the limited shop.
    static void TriggerLimitShop();
};

/// Leads to the gifts of the day. It shares its place with other buttons.
class Component_NGUI_DailyPassHudButton : public Component {
public:
    static Ref<Node> DailyPassButtonObj();  // that of the screen that is open
    void Pressed();
    static void Describe(Fields<Component_NGUI_DailyPassHudButton>& fields);
};
