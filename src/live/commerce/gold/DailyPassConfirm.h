#pragma once
#include "engine/core/Ptr.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class CurrencyAmounts;
class FocalObjectView;
class PremiumCurrencyPackDefinition;
class UiLabel;

/// Shows what a card or pass gives, and sells it.
class Component_NGUI_ModalDailyPassConfirm : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void ShowForSubscription(Ptr<PremiumCurrencyPackDefinition> pack);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_ModalDailyPassConfirm>& fields);

private:
    Ref<UiLabel> BodyText, Title, m_price;
    Ref<FocalObjectView> m_card;
    Ref<CurrencyAmounts> m_amounts;
};
