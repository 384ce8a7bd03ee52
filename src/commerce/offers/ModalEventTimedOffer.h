#pragma once
#include "commerce/offers/ServerTimedOfferDefinition.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;

/// What is in a timed offer, what it costs, and how long it is there.
class Component_NGUI_ModalEventTimedOffer : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void Purchase();
    static void Describe(Fields<Component_NGUI_ModalEventTimedOffer>& fields);

private:
    Ref<UiGrid> RewardContainer;
    Ref<UiLabel> TimeLeft, PriceLabel, DiscountLabel;
    Shared<ServerTimedOfferDefinition> m_offer;
};
