#include "commerce/offers/ModalEventTimedOffer.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "commerce/offers/GiftPacks.h"
#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "events/live/Modal_FinalEventMissionReward_Item.h"
#include "events/live/ZoEventManager.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

using View = Component_NGUI_ModalEventTimedOffer;
namespace Texts = ScriptLocalization::Script;

ServerTimedOfferDefinition::ServerTimedOfferDefinition(ServerTimedBundleMgr::Bundle bundle,
                                                       Shared<GiftItem> gift)
    : ModalDialogDefinition("ModalTimedOffer"), BundleDefinition(std::move(bundle)), giftItem(gift) {}

void View::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_offer = definition.As<ServerTimedOfferDefinition>();
    currentEventDefinition = m_offer ? nullptr : ZoEventManager::S().eventDefinition;
    if (m_offer) {
        const ServerBundleDefinition& bundle = *m_offer->BundleDefinition;
        Init(bundle.RewardItems, bundle.IapId, bundle.DiscountOff);
    } else if (currentEventDefinition) {
        const ZoEventDefinition& event = *currentEventDefinition;
        ZoTimedEventOfferManager::SetCurrentOfferShown(event.GetEventName(), true);
        Init(event.GetEventOfferItems(), event.GetEventOfferKey(), "45%");
    }
}

void View::Init(const std::vector<ZoEventRewardItem>& items, const std::string& iapId,
                const std::string& discount) {
    offerKey = iapId;
    invalid = false;
    FillRows<Modal_FinalEventMissionReward_Item>(
        RewardContainer, "ModalEventReward_Item", items,
        [this](Modal_FinalEventMissionReward_Item& row, const ZoEventRewardItem& item) {
            row.SetItem(item);
            invalid |= row.IsInvalid();
        });
    SetText(PriceLabel, Billing::LocalizedCost(offerKey));
    SetText(DiscountLabel, Format(Texts::Discount_Off(), discount));
    ::Show(DiscountLabel->GetNode()->Parent(), !Billing::IsFree(offerKey));
}

void View::Update() {
    if (m_offer)
        SetText(TimeLeft, TimeSpans::Format(m_offer->BundleDefinition->SecondsLeft()));
    else if (currentEventDefinition && currentEventDefinition->GetEventState() == EventState::Live)
        SetText(TimeLeft, TimeSpans::Format(double(currentEventDefinition->GetTimeUntilEventEnds())));
    else if (m_definition)
        CloseButtonPressed();
}

void View::Purchase() {
    if (!Game::CanMakePurchase()) return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    if (invalid)
        return PopupManager::Show(ModalGeneric1ButtonDefinition::Create(
            Texts::Dialog_Purchase_Error(),
            Format(Texts::Dialog_Update_NewVersion_Text(), Texts::Dialog_Update_NewVersion_GoogleStore())));
    std::string chosen = std::exchange(offerKey, "");  // a second tap must not buy another one
    if (chosen.empty()) return;
    CloseButtonPressed();
    if (m_offer && m_offer->giftItem) return GiftPackMgr::BuyGiftPack(*m_offer->giftItem);
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(chosen);
    if (!pack) return;
    const std::string& picture = m_offer ? m_offer->BundleDefinition->PrefabName
                                         : currentEventDefinition->zoEventCustomData().offerPrefabName;
    if (!picture.empty()) pack->IconPrefab = TemplateName(picture.c_str());
    pack->TryMakePurchase(ZoEventRewardItem::NamesOf(m_offer ? m_offer->BundleDefinition->RewardItems
                                                             : currentEventDefinition->GetEventOfferItems()),
                          {}, false);
}

void View::Describe(Fields<Component_NGUI_ModalEventTimedOffer>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&View::RewardContainer>().Require<&View::TimeLeft>();
    fields.Require<&View::PriceLabel>().Require<&View::DiscountLabel>();
    fields.Handler<&View::Purchase>();
}
