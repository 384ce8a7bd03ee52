#pragma once
#include "commerce/IBundleService.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiSprite;

/// What is in the chest of an offer, how long it can be had, and its price in gems or money.
class Modal_TimedBundle : public Component_NGUI_ModalDialog_ThreeButton {
public:
    using BundleData = IBundleService::BundleData;
    static void Show(const BundleData& bundle);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnPurchase();
    static void Describe(Fields<Modal_TimedBundle>& fields);

private:
    static void PurchaseAndCreditTimedBundle(const BundleData& bundle);

    Ref<UiGrid> m_items;
    Ref<UiLabel> Discount, timer, buttonLabel;
    Ref<UiSprite> m_button;
    Ref<Node> m_drawnCurrencyIcon;
    Ptr<const BundleData> m_bundle;
};
