#pragma once
#include "commerce/IBundleService.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;
class UiSprite;

/// What is in an offer, how long it can be had, and its price in gems or money.
class Modal_TimedBundle : public Component_NGUI_ModalDialog_ThreeButton {
public:
    using BundleData = IBundleService::BundleData;
    /// Nothing to see without a bundle, or in an empty one.
    static void Show(const IBundleService::Bundle& bundle);
    static Shared<ModalDialogDefinition> DefinitionFor(const IBundleService::Bundle& bundle);
    /// In the camp a chest holds it all, elsewhere it waits for the camp. The caller saves. False, and
    /// nothing is given, when the game knows nothing of what is in the bundle.
    static bool AwardBundleContents(const BundleData& bundle);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnPurchase();
    static void Describe(Fields<Modal_TimedBundle>& fields);

private:
    static void PurchaseAndCreditTimedBundle(const BundleData& bundle);

    Ref<UiGrid> m_items;
    Ref<UiLabel> Discount, timer, timerLabelCustom, buttonLabel;  // the second has its time in a sentence
    Ref<UiSprite> m_figure, m_button;
    Ref<Node> m_drawnCurrencyIcon;
    IBundleService::Bundle m_bundle;
};
