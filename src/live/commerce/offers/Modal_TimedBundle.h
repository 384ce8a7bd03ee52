#pragma once
#include "commerce/IBundleService.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiSprite;

/// Shows an offer's contents, remaining time, and price in gems or money.
class Modal_TimedBundle : public Component_NGUI_ModalDialog_ThreeButton {
public:
    using BundleData = IBundleService::BundleData;
    /// Does nothing without a bundle, or for an empty one.
    static void Show(const IBundleService::Bundle& bundle);
    static Shared<ModalDialogDefinition> DefinitionFor(const IBundleService::Bundle& bundle);
    /// In the camp everything comes in a chest, elsewhere it waits for the camp. The caller saves. False,
    /// giving nothing, if the game knows none of the bundle's contents.
    static bool AwardBundleContents(const BundleData& bundle);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnPurchase();
    static void Describe(Fields<Modal_TimedBundle>& fields);

private:
    static void PurchaseAndCreditTimedBundle(const BundleData& bundle);

    Ref<UiGrid> m_items;
    Ref<UiLabel> Discount, timer, timerLabelCustom, buttonLabel;  // the custom one has the time in a sentence
    Ref<UiSprite> m_figure, m_button;
    Ref<Node> m_drawnCurrencyIcon;
    IBundleService::Bundle m_bundle;
};
