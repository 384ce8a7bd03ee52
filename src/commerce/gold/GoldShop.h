#pragma once
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// The shop for gems and copper. One half has month cards and what the store sells, the other what costs
/// copper.
class GoldShop_Component : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void OnToggleRecharge(bool isOn);
    void OnToggleGoldShop(bool isOn);
    static void Describe(Fields<GoldShop_Component>& fields);

private:
    Ref<Node> Recharge, GoldShop;
};

/// A button that leads there.
class Component_NGUI_PremiumPurchaseButton : public Component {
public:
    void PurchaseButtonPressed();
    static void Describe(Fields<Component_NGUI_PremiumPurchaseButton>& fields);
};

struct Component_NGUI_PremiumCurrencyMenu {
    static void TriggerMenu(bool isRevealedFromShop, bool isRevealedFromCRMOffer);
};

/// Leads to the gifts of the day. It shares its place with other buttons.
class Component_NGUI_DailyPassHudButton : public Component {
public:
    static Ref<Node> DailyPassButtonObj();  // that of the screen that is open
    void Pressed();
    static void Describe(Fields<Component_NGUI_DailyPassHudButton>& fields);
};
