#include "commerce/offers/Component_NGUI_ManualTimedOffer.h"

#include <utility>

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/Modal_TimedBundle.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/ITimerService.h"
#include "objects/merge/DrawnObject.h"
#include "save/store/IPersistencyService.h"
#include "shop/ShopSaveManager.h"
#include "text/TimeSpans.h"

using Offer = Component_NGUI_ManualTimedOffer;

namespace {
constexpr const char* k_id =
    FCConsts::BUNDLE__BABY_DRAGON_PACK_2;  // id of the bundle, its timer and its product
constexpr const char* k_presented = "did_present_baby_dragon_bundle_2";
constexpr int k_offered = 1, k_isOver = 3;  // stored under the bundle's id

bool CanBegin() {
    constexpr int k_dragonPower = 13;
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(k_id);
    bool isMeantForPlayer =
        FablecrestAppConfig::BABY_DRAGON_PACK_2_ENABLED() || ZoServices::GetDB().GetBool(k_presented);
    return isMeantForPlayer && DrawnObject::Here().TotalDragonPower >= k_dragonPower && pack &&
           pack->updatedWithRemote;
}

/// The offer's timer while it is available. Starts and ends the offer.
Shared<TimerData> FindRunning() {
    IBundleService& bundles = ZoServices::GetBundleService();
    if (!bundles.GetBundle(k_id) || ShopSaveManager::HasPurchasedTimedBundleChest(k_id) ||
        ZoServices::GetDB().GetInt(k_id, k_offered) != k_offered)
        return nullptr;
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(k_id);
    if (!timer && CanBegin()) {
        ZoServices::GetDB().SetInt(k_id, k_offered);
        bundles.StartBundleTimer(k_id, false);
        timer = ZoServices::GetTimerService().GetTimer(k_id);
    }
    if (!timer || !timer->IsCompleted()) return timer;
    ZoServices::GetDB().SetInt(k_id, k_isOver);
    bundles.StopBundleTimer(k_id);
    return nullptr;
}
}  // namespace

void Offer::Init() {
    if (!std::exchange(m_isWatching, true)) Watch().Forget();
}

Task<> Offer::Watch() {
    for (;;) {
        Shared<TimerData> running = FindRunning();
        Show(GetNode(), bool(running));
        if (running) SetText(CountdownLabel, TimeSpans::FormatWithUnits(running->RemainingTime));
        co_await DelayUnscaled(1, Ref<Object>(this));
    }
}

void Offer::OnButtonClicked() {
    if (FindRunning()) Modal_TimedBundle::Show(ZoServices::GetBundleService().GetBundle(k_id));
}

Shared<ModalDialogDefinition> Offer::Due() {
    if (!Game::InAHomeArea() || ZoServices::GetDB().GetBool(k_presented) || !FindRunning()) return {};
    ZoServices::GetDB().SetBool(k_presented, true, true);
    return Modal_TimedBundle::DefinitionFor(ZoServices::GetBundleService().GetBundle(k_id));
}

void Offer::Describe(Fields<Offer>& fields) {
    fields.Require<&Offer::CountdownLabel>().Handler<&Offer::OnButtonClicked>();
}
