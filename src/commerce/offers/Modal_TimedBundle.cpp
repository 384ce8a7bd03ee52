#include "commerce/offers/Modal_TimedBundle.h"

#include <algorithm>

#include "commerce/Billing.h"
#include "commerce/ModalConfirmPurchaseDefinition.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/OfferChests.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FablecrestAppConfig.h"
#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/Modal_FinalEventMissionReward_Item.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/ITimerService.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "services/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/popups/PopupManager.h"

namespace Texts = ScriptLocalization::Script;

namespace {
struct TimedBundleDefinition : ModalDialogDefinition {
    explicit TimedBundleDefinition(const IBundleService::BundleData& bundle)
        : ModalDialogDefinition("ModalTimedBundle"), Bundle(&bundle) {}
    Ptr<const IBundleService::BundleData> Bundle;
};

/// Each kind once, with its count, as far as the game knows it.
Map<std::string, int> KindsIn(const IBundleService::BundleData& bundle) {
    Map<std::string, int> kinds;
    for (const BundleItem& item : bundle.BundleItems)
        if (MatchObjectDefinition::Find(item.BundleItemID))
            kinds.GetOrAdd(item.BundleItemID) += std::max(item.Amount, 1);
    return kinds;
}

/// The server's setting makes all of them dearer.
int GetPremiumCostForTimedBundle(const IBundleService::BundleData& bundle) {
    return bundle.GemCost + 100 * std::max(FablecrestAppConfig::PREMIUM_TIMED_BUNDLE_CHESTS_STATE() - 1, 0);
}
/// The product behind a bundle that is sold for money.
std::string ProductOf(const IBundleService::BundleData& bundle) {
    return bundle.ID == "starter_pack_bundle" ? "starter_pack" : bundle.ID;
}
}  // namespace

void Modal_TimedBundle::Show(const BundleData& bundle) {
    if (!bundle.BundleItems.empty()) PopupManager::Show(Make<TimedBundleDefinition>(bundle));
}

void Modal_TimedBundle::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_bundle = definition.As<TimedBundleDefinition>()->Bundle;
    FillRows<Modal_FinalEventMissionReward_Item>(
        m_items, "ModalEventReward_Item", KindsIn(*m_bundle),
        [](Modal_FinalEventMissionReward_Item& row, const auto& kind) { row.SetItem(kind.key, kind.value); });
    SetText(Discount, Format(Texts::Discount_Off(), "85%"));
    bool isForGems = m_bundle->PurchaseType == BundlePurchaseType::GEM;
    ::Show(m_drawnCurrencyIcon, isForGems);
    SetSprite(m_button, isForGems ? "interface/button_orange" : "interface/button_green");
    SetText(buttonLabel, isForGems ? GlobalHelpers::FormatWithCommas(GetPremiumCostForTimedBundle(*m_bundle))
                                   : Billing::LocalizedCost(ProductOf(*m_bundle)));
}

void Modal_TimedBundle::Update() {
    if (!m_bundle) return;
    if (Shared<TimerData> left = ZoServices::GetTimerService().GetTimer(m_bundle->ID))
        SetText(timer, TimeSpans::FormatToTheSecond(left->RemainingTime));
}

void Modal_TimedBundle::OnPurchase() {
    if (!Game::CanMakePurchase()) return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    Ptr<const BundleData> bundle = std::exchange(m_bundle, nullptr);  // a second tap buys nothing more
    if (!bundle) return;
    CloseButtonPressed();
    if (bundle->PurchaseType == BundlePurchaseType::GEM)
        PurchaseAndCreditTimedBundle(*bundle);
    else if (auto pack = PremiumCurrencyPackDefinition::Find(ProductOf(*bundle)))
        pack->TryMakePurchaseNotFromShop();
}

void Modal_TimedBundle::PurchaseAndCreditTimedBundle(const BundleData& bundle) {
    int cost = GetPremiumCostForTimedBundle(bundle);
    if (!Currencies::CanAfford(CurrencyID::Premium, cost)) {
        Shared<TimerData> left = ZoServices::GetTimerService().GetTimer(bundle.ID);
        ZoAnalyticsHelper::SendTimedBundleEvent("timed_bundle", "purchase_fail", bundle.ID,
                                                left ? left->RemainingTime : 0);
        return Currencies::ShowNotEnoughPremiumCurrency();
    }
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::BUY_BUNDLE, {.objectName = bundle.ID});
    OfferChests::Bought(bundle.ID);
    ZoSaveLoad::SavePlayerData();
}

void Modal_TimedBundle::Describe(Fields<Modal_TimedBundle>& fields) {
    using T = Modal_TimedBundle;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Items", &T::m_items).Require<&T::Discount>().Require<&T::timer>();
    fields.Add("Button", &T::m_button).Require<&T::buttonLabel>().Add<&T::m_drawnCurrencyIcon>();
    fields.Handler<&T::OnPurchase>();
}
