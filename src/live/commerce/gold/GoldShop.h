#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_GoldShopScrollView;
class UiToggle;

/// The shop for gems and copper. One half has month cards and the store's products, the
/// other has goods for copper.
class GoldShop_Component : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnToggleRecharge(bool isOn);
    void OnToggleGoldShop(bool isOn);
    static void Describe(Fields<GoldShop_Component>& fields);

private:
    Shared<ModalDialogDefinition> m_visit;  // reused, so that it looks the same after a question
    Ref<Node> Recharge, GoldShop;
    Ref<UiToggle> m_rechargeTab;
    Ref<Component_GoldShopScrollView> m_products, m_goods;  // for nothing, and for copper
};

/// A button that opens the shop. Shows a lock while the player has switched purchases off.
class Component_NGUI_PremiumPurchaseButton : public Component {
public:
    void OnEnable() override;
    void PurchaseButtonPressed();
    void RefillEnergyButtonPressed();  // for the same button next to the chalices
    /// Updates all of these buttons when purchases are switched on or off.
    static void UpdateStatusForCurrentNoPurchaseMode();
    static void Describe(Fields<Component_NGUI_PremiumPurchaseButton>& fields);

private:
    Ref<Node> m_purchaseLockIcon;
};

/// Opens the shop from the world map, for experienced players.
class Component_NGUI_WorldPremiumShortcut : public Component {
public:
    static constexpr int k_LEVEL_STARS_TO_UNLOCK = 30;

    void Awake() override;
    void Pressed();
    static void Describe(Fields<Component_NGUI_WorldPremiumShortcut>& fields);
};

struct Component_NGUI_PremiumCurrencyMenu {
    static void TriggerMenu(bool isRevealedFromShop, bool isRevealedFromCRMOffer);
    /// Shows the goods of the limited shop.
    static void TriggerLimitShop();
};

/// Opens the daily gifts. Shares its place with other buttons.
class Component_NGUI_DailyPassHudButton : public Component {
public:
    static Ref<Node> DailyPassButtonObj();  // the one on the current screen
    void Pressed();
    static void Describe(Fields<Component_NGUI_DailyPassHudButton>& fields);
};
