// Chests that belong to an offer: what they hold depends on whether it was bought, or has ended.
#include "commerce/IBundleService.h"
#include "commerce/ShopSaveManager.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/ITimerService.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/PickUps.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/IPersistencyService.h"
#include "services/AnalyticsTypes.h"
#include "services/ZoAnalyticsHelper.h"

namespace {
using Chest = Ref<DrawnObject>;
using BundleData = IBundleService::BundleData;
constexpr const char* k_starterPack = "starter_pack_bundle";

/// Its objects take the place of what the chest held.
void Fill(const Chest& chest, const BundleData& offer) {
    LootBundle& loot = *chest->CustomLootBundle();
    loot.Clear();
    for (const BundleItem& item : offer.BundleItems)
        if (item.Type == BundleItemType::IN_GAME_ITEM || item.Type == BundleItemType::MONSTER)
            loot.AddLoot(item.BundleItemID);
}

void CreditMoneyOf(const BundleData& offer, Vector2 place) {
    for (const BundleItem& item : offer.BundleItems) {
        if (item.Type == BundleItemType::GEM)
            Currencies::Credit(CurrencyID::Premium, item.Amount, EnumEconEarnType::STARTER_PACK);
        else if (item.Type == BundleItemType::STONE)
            CreditOrPutDown(CurrencyID::Stone, item.Amount, place);
        else if (item.Type == BundleItemType::COIN)
            CreditOrPutDown(CurrencyID::Emblems, item.Amount, place);
    }
}

/// A bought one opens. One whose offer has ended leaves a little something.
bool Open(Chest chest, const std::string& id, bool isBought) {
    const IBundleService& offers = ZoServices::GetBundleService();
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(id);
    if (!isBought && timer && timer->Status != EnumTimerStatus::EXPIRED) {
        bool isStarterPack = id == k_starterPack;
        ZoAnalyticsHelper::SendTimedBundleEvent(isStarterPack ? "starter_pack" : "timed_bundle", "click",
                                                isStarterPack ? "starter_pack" : id, timer->RemainingTime);
        return false;
    }
    Ptr<const BundleData> offer = offers.GetBundle(isBought ? id : "starter_pack_expired_bundle");
    if (!offer) return false;
    Fill(chest, *offer);
    if (isBought) chest->AssignedBundleID = id;
    chest->GetComponent<Component_OnTapBehavior>()->DropLoot_UseLootOrbs();
    Vector2 place = chest->Position2D();
    chest->DestroyDrawnObject();  // before the money: it must not be opened twice
    if (isBought) CreditMoneyOf(*offer, place);
    return true;
}

/// On the cells as far as there is room, the rest in a bubble. Then the starter pack is on offer for a day.
bool OpenGoldChest(Chest chest, CallDetails) {
    if (chest->HasCustomLoot()) {
        auto taps = chest->GetComponent<Component_OnTapBehavior>();
        taps->DropLoot_NotInOrbs();
        if (chest->HasCustomLoot()) taps->DropLoot_UseLootOrbs();
        ZoServices::GetDB().SetInt(k_starterPack, 1);
        ZoServices::GetBundleService().StartBundleTimer(k_starterPack, true);
    }
    ZoAnalyticsHelper::SendStoreFunnelEvent("starter_pack", "starterPackClicked", chest->Definition,
                                            int64_t(chest->m_guid), "camp");
    chest->DestroyDrawnObject();
    return true;
}

// ---- The time that an offer is still there, over its chest ----

struct Offer {
    std::string timer, chest;  // their ids

    void Report(const char* step, double secondsLeft) const {
        ZoAnalyticsHelper::SendTimedBundleEvent(
            timer.starts_with("starter_pack") ? "starter_pack" : "timed_bundle", step, chest, secondsLeft);
    }
    bool IsBought() const {
        return timer.starts_with("starter_pack") ? ShopSaveManager::S().DidPurchaseStarterPack
                                                 : ShopSaveManager::HasPurchasedTimedBundleChest(timer);
    }
    /// The first chest of an offer listens for all of them, also when it is gone.
    void ListenForItsEnd(const Shared<TimerData>& running) const {
        ITimerService& timers = ZoServices::GetTimerService();
        if (timers.HasListener(timer)) return;
        auto hear = [offer = *this](std::string id, double, double left, EnumTimerStatus status) {
            if (status != EnumTimerStatus::EXPIRED) return;
            ZoServices::GetDB().SetInt(id, int(status));
            offer.Report("expired", left);
            LogInfo(">>>>>>>>>>>>> StopBundleTimer > " + id);
            ZoServices::GetTimerService().StopTimer(id);
        };
        timers.AddListener(timer, {running.Get(), hear});
    }
};

/// Without a timer it is full, and says nothing.
void ShowTimeLeft(const Chest& chest, Shared<TimerData> timer) {
    auto meter = chest->AttachProgressBar("NGUI_InWorld_TimedownMeter");
    auto view = meter ? meter->ProgressBar->GetComponentInChildren<ProgressMeter_TimeDown>(true) : nullptr;
    if (!view || !timer) return;
    meter->CallOnUpdate({meter, [=](Ref<UiProgressBar>, Ref<UiLabel>) {
                             view->m_duration = float(timer->Duration);
                             view->m_secondsLeft = timer->IsCompleted() ? -1 : float(timer->RemainingTime);
                         }});
}

bool CreateTimedBundle(const Chest& chest, const Offer& offer) {
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(offer.timer);
    if (timer && timer->Status == EnumTimerStatus::STARTED) {
        offer.ListenForItsEnd(timer);
        offer.Report("visible", timer->RemainingTime);
        ShowTimeLeft(chest, timer);
    } else if (!timer || !offer.IsBought()) {
        ShowTimeLeft(chest, nullptr);
    }
    return true;
}
}  // namespace

void RegisterOfferChests() {
    CustomCalls::Register("Created_TimeBundleChest", [](Chest chest, CallDetails) {
        const std::string& id = chest->Definition->PrefabName;
        return CreateTimedBundle(chest, {LowerCase(id), id});
    });
    CustomCalls::Register("Created_GoldVault_SetCustomLootContents", [](Chest chest, CallDetails) {
        return CreateTimedBundle(chest, {k_starterPack, "starter_pack"});
    });
    CustomCalls::Register("Created_GoldChest_SetCustomLootContents", [](Chest chest, CallDetails) {
        if (chest->LoadedFromSave) return false;  // it has them
        Ptr<const BundleData> offer =
            ZoServices::GetBundleService().GetBundle("starter_pack_goldchest_bundle");
        if (offer) Fill(chest, *offer);
        return bool(offer);
    });
    CustomCalls::Register("CustomCall_StarterPackGoldChestOpen", &OpenGoldChest);
    CustomCalls::Register("CustomCall_StarterPackDialogOpen", [](Chest chest, CallDetails) {
        return Open(chest, k_starterPack, ShopSaveManager::S().DidPurchaseStarterPack);
    });
    CustomCalls::Register("CustomCall_TimedBundleDialogOpen", [](Chest chest, CallDetails) {
        std::string id = LowerCase(chest->Definition->PrefabName);
        return Open(chest, id, ShopSaveManager::HasPurchasedTimedBundleChest(id));
    });
}
