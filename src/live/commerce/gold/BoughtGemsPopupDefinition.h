#pragma once
#include "engine/core/Ptr.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class CurrencyAmounts;
class FocalObjectView;
class PremiumCurrencyPackDefinition;
class UiLabel;
class UiWidget;

/// Asks whether to buy a product, or shows what was bought.
class BoughtGemsPopupDefinition : public ModalDialogDefinition {
public:
    using Pack = Ptr<const PremiumCurrencyPackDefinition>;
    /// The question, with an optional text instead of the product's name.
    static Shared<BoughtGemsPopupDefinition> Ask(Pack pack, std::string body = {});
    /// For a delivered product; with `firstDouble`, it gave double gems.
    static Shared<BoughtGemsPopupDefinition> Tell(Pack pack, bool firstDouble);

    BoughtGemsPopupDefinition(std::string_view prefabName, Pack pack)
        : ModalDialogDefinition(prefabName), Defintion(pack) {}
    Pack Defintion;
    bool FirstDouble = false;
    std::string Body;
};

/// Shows the product and everything that it gives.
class Component_NGUI_ModalBoughtGems : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    void Event_Hide();
    static void Describe(Fields<Component_NGUI_ModalBoughtGems>& fields);

private:
    Ref<UiLabel> BodyText, m_price;
    Ref<CurrencyAmounts> m_amounts;
    Ref<FocalObjectView> IconContainer;
    Ref<UiWidget> WidgetToCreateParticlesOver;
};
