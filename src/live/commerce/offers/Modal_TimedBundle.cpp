#include "commerce/offers/Modal_TimedBundle.h"

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/OfferChests.h"
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/ITimerService.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/views/PromisedThing.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

namespace Texts = ScriptLocalization::Script;

namespace {
struct TimedBundleDefinition : ModalDialogDefinition {
    explicit TimedBundleDefinition(const IBundleService::Bundle& bundle)
        : ModalDialogDefinition(bundle->ID == FCConsts::BUNDLE__BABY_DRAGON_PACK_2 ? "ModalTimedBundle_Babies"
                                                                                   : "ModalTimedBundle"),
          Bundle(bundle) {}
    IBundleService::Bundle Bundle;
};

/// Each kind once, with its count, as far as the game knows it. Gems are counted one by one.
Map<std::string, int> KindsIn(const IBundleService::BundleData& bundle) {
    Map<std::string, int> kinds;
    for (const BundleItem& item : bundle.BundleItems) {
        std::string kind = item.Type == BundleItemType::GEM ? "Premium_1_Root" : item.BundleItemID;
        if (MatchObjectDefinition::Find(kind)) kinds.GetOrAdd(kind) += std::max(item.Amount, 1);
    }
    return kinds;
}

/// The server can raise the price of all of them.
int GetPremiumCostForTimedBundle(const IBundleService::BundleData& bundle) {
    return bundle.GemCost + 100 * std::max(FablecrestAppConfig::PREMIUM_TIMED_BUNDLE_CHESTS_STATE() - 1, 0);
}
/// The product for a bundle that is sold for money.
std::string ProductOf(const IBundleService::BundleData& bundle) {
    return bundle.ID == FCConsts::BUNDLE__STARTER_PACK__ID ? FCConsts::BUNDLE__STARTER_PACK__PREMIUM_PACK_ID
                                                           : bundle.ID;
}

void PutIntoCamp(const List<std::string>& things) {
    Ref<DrawnObject> chest =
        DrawnObject::CreateInFreeCell("Chest_Baby_Dragons", {.particlesPrefab = "ParticleRoot_ShopBuyImpact",
                                                             .shakeCameraVerticalImpact = true,
                                                             .allowLootOrb = false,
                                                             .searchCenter = Vector2()});
    if (!chest)  // there is no such chest, or no room for one
        return ServerTimedBundleMgr::DropRewardsInsideOrb(things, CreateReason::Default);
    for (const std::string& thing : things) chest->CustomLootBundle()->AddLoot(thing);
    AudioManager::Play("SFX_Moon_GachaHit");
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(chest, true);
}
}  // namespace

Shared<ModalDialogDefinition> Modal_TimedBundle::DefinitionFor(const IBundleService::Bundle& bundle) {
    return Make<TimedBundleDefinition>(bundle);
}
void Modal_TimedBundle::Show(const IBundleService::Bundle& bundle) {
    if (bundle && !bundle->BundleItems.empty()) PopupManager::Show(DefinitionFor(bundle));
}

void Modal_TimedBundle::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_bundle = definition.As<TimedBundleDefinition>()->Bundle;
    FillRows<PromisedThing>(m_items, "ModalEventReward_Item", KindsIn(*m_bundle),
                            [](PromisedThing& row, const auto& kind) { row.SetItem(kind.key, kind.value); });
    if (m_figure && MatchObjectDefinition::Find(m_bundle->InGameItemID))
        m_figure->SetSprite(PrefabDB::GetSpriteFromSpriteReference(m_bundle->InGameItemID));
    SetText(Discount, Format(Texts::Discount_Off(), "85%"));
    bool isForGems = m_bundle->PurchaseType == BundlePurchaseType::GEM;
    ::Show(m_drawnCurrencyIcon, isForGems);
    SetSprite(m_button, isForGems ? "interface/button_orange" : "interface/button_green");
    SetText(buttonLabel, isForGems ? GlobalHelpers::FormatWithCommas(GetPremiumCostForTimedBundle(*m_bundle))
                                   : Billing::LocalizedCost(ProductOf(*m_bundle)));
}

void Modal_TimedBundle::Update() {
    if (!m_bundle) return;
    Shared<TimerData> running = ZoServices::GetTimerService().GetTimer(m_bundle->ID);
    if (!running) return;
    std::string left = TimeSpans::FormatToTheSecond(running->RemainingTime);
    SetText(timer, left);
    SetText(timerLabelCustom, Format(Texts::Daily_Quest__Giver_UI_TimeLeft(), left));
}

void Modal_TimedBundle::OnPurchase() {
    if (!Game::CanMakePurchase()) return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    IBundleService::Bundle bundle = std::exchange(m_bundle, nullptr);  // a second tap buys nothing more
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
    if (bundle.ID.starts_with("timedbundlechest_"))
        OfferChests::Bought(bundle.ID);
    else if (!AwardBundleContents(bundle))
        return;
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::BUY_BUNDLE, {.objectName = bundle.ID});
    ZoSaveLoad::SavePlayerData();
}

bool Modal_TimedBundle::AwardBundleContents(const BundleData& bundle) {
    List<std::string> things;
    for (const BundleItem& item : bundle.BundleItems) {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(item.BundleItemID);
        if (!kind) continue;
        things.Add(kind->PrefabName);
        Menu_ItemsDiscovered::TryItemDiscovered(kind);
    }
    if (things.IsEmpty()) return false;
    if (Game::InHomeCampArea() && !Game::S().IsChangingScenes)
        PutIntoCamp(things);
    else
        for (const std::string& thing : things)
            SaveLoad::AddItemToSavedBringHomeRewards(thing, BringHomeType::Level, CreateReason::Default);
    OfferChests::Bought(bundle.ID);
    return true;
}

void Modal_TimedBundle::Describe(Fields<Modal_TimedBundle>& fields) {
    using T = Modal_TimedBundle;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Items", &T::m_items).Add("Figure", &T::m_figure).Add<&T::Discount>();
    fields.Add<&T::timer>().Add<&T::timerLabelCustom>();
    fields.Add("Button", &T::m_button).Require<&T::buttonLabel>().Add<&T::m_drawnCurrencyIcon>();
    fields.Handler<&T::OnPurchase>();
}
