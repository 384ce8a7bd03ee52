#pragma once
#include "commerce/offers/ServerTimedOfferDefinition.h"
#include "events/live/ZoEventDefinition.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiLabel;

/// Shows a timed offer's contents, price and remaining time. Without a `ServerTimedOfferDefinition`, it is
/// that of the current event.
class Component_NGUI_ModalEventTimedOffer : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void Purchase();
    static void Describe(Fields<Component_NGUI_ModalEventTimedOffer>& fields);

private:
    void Init(const std::vector<ZoEventRewardItem>& items, const std::string& iapId,
              const std::string& discount);

    Ref<UiGrid> RewardContainer;
    Ref<UiLabel> TimeLeft, PriceLabel, DiscountLabel;
    // One of these is set.
    Shared<ServerTimedOfferDefinition> m_offer;
    Shared<ZoEventDefinition> currentEventDefinition;
    std::string offerKey;  // of the store's product; cleared once it is bought
    bool invalid = false;  // this build doesn't know all of its contents
};
