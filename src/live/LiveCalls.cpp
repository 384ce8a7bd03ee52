#include "core/game/LiveCalls.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/GoldShop.h"
#include "commerce/offers/BundleService.h"
#include "commerce/offers/Component_NGUI_ManualTimedOffer.h"
#include "commerce/offers/ServerTimedOffers.h"
#include "commerce/premium/PremiumLand.h"
#include "engine/core/Scene.h"
#include "engine/text/Format.h"
#include "events/live/ZoEventManager.h"
#include "features/magicpool/Component_NGUI_MagicPool.h"
#include "text/ScriptLocalization.h"

using Pack = PremiumCurrencyPackDefinition;
namespace Texts = ScriptLocalization::Script;

namespace {
/// They are off until there is something to sell.
void BeginOfferTabs() {
    for (const auto& tabs : FindComponents<Componet_ServerTimedBundleMgr>(true)) tabs->Init();
    for (const auto& tab : FindComponents<Component_NGUI_ManualTimedOffer>(true)) tab->Init();
}

double SecondsToPoolRefill() {
    auto pack = Pack::Find(Pack::k_poolRefill);
    return pack ? pack->SecondsToWait() : 0;
}

/// The delivery returns to the pool's popup, too.
void BuyForPool(const char* product, const std::string& question) {
    auto pack = Pack::Find(product);
    if (!pack) return;
    pack->TryMakePurchase(Format(question, Billing::LocalizedCost(pack->CindleID)),
                          {&MagicPoolMgr::Instance(),
                           [pack](bool isWanted) {
                               isWanted ? Billing::TryMakePurchase(pack->CindleID)
                                        : Component_NGUI_MagicPool::OpenByCharge();
                           }},
                          false);
}
}  // namespace

void AnswerLiveCalls() {
    LiveCalls::Get() = {
        .MakeBundleService = [] { return ServiceLocator::Of<IBundleService>(Make<BundleService>()); },
        .BeginOfferTabs = &BeginOfferTabs,
        .IsEventStillRunning = &ZoEventManager::IsStillRunning,
        .ShowPremiumMenu = &Component_NGUI_PremiumCurrencyMenu::TriggerMenu,
        .RestorePurchases = &Billing::RestorePurchases,
        .SecondsToPoolRefill = &SecondsToPoolRefill,
        .BuyPoolRefill = [] { BuyForPool(Pack::k_poolRefill, Texts::MP_Purchase_Confirm()); },
        .BuyPoolUpgrade = [] { BuyForPool(Pack::k_poolUpgrade, Texts::MP_Upgrade_Confirm()); },
        .OfferLand = &Component_NGUI_PremiumLand::OnTap,
        .ReportLandGoal = &Component_NGUI_PremiumLand::ReportGoal};
}
