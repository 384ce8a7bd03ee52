#include "commerce/offers/ModalEventTimedOffer.h"

#include "commerce/Billing.h"
#include "commerce/ModalConfirmPurchaseDefinition.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/GiftPacks.h"
#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "events/live/Modal_FinalEventMissionReward_Item.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/popups/PopupManager.h"

using View = Component_NGUI_ModalEventTimedOffer;

ServerTimedOfferDefinition::ServerTimedOfferDefinition(ServerTimedBundleMgr::Bundle bundle,
                                                       Shared<GiftItem> gift)
    : ModalDialogDefinition("ModalTimedOffer"), BundleDefinition(std::move(bundle)), giftItem(gift) {}

void View::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_offer = definition.As<ServerTimedOfferDefinition>();
    const ServerBundleDefinition& bundle = *m_offer->BundleDefinition;
    FillRows<Modal_FinalEventMissionReward_Item>(
        RewardContainer, "ModalEventReward_Item", bundle.RewardItems,
        [](Modal_FinalEventMissionReward_Item& row, const ZoEventRewardItem& item) { row.SetItem(item); });
    SetText(PriceLabel, Billing::LocalizedCost(bundle.IapId));
    SetText(DiscountLabel, Format(ScriptLocalization::Script::Discount_Off(), bundle.DiscountOff));
}

void View::Update() {
    if (m_offer) SetText(TimeLeft, TimeSpans::Format(m_offer->BundleDefinition->SecondsLeft()));
}

void View::Purchase() {
    if (!Game::CanMakePurchase()) return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    auto offer = std::exchange(m_offer, nullptr);  // a second tap buys nothing more
    if (!offer) return;
    CloseButtonPressed();
    if (offer->giftItem) return GiftPackMgr::BuyGiftPack(*offer->giftItem);
    if (auto pack = PremiumCurrencyPackDefinition::Find(offer->BundleDefinition->IapId))
        pack->TryMakePurchaseNotFromShop();
}

void View::Describe(Fields<Component_NGUI_ModalEventTimedOffer>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("RewardContainer", &View::RewardContainer).Require("TimeLeft", &View::TimeLeft);
    fields.Require("PriceLabel", &View::PriceLabel).Require("DiscountLabel", &View::DiscountLabel);
    fields.Handler("Purchase", &View::Purchase);
}
