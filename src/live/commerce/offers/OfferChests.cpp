#include "commerce/offers/OfferChests.h"

#include "board/grid/Board.h"
#include "commerce/IBundleService.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/offers/Modal_TimedBundle.h"
#include "core/game/Game.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/ITimerService.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "loot/PickUps.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"

namespace {
using Chest = Ref<DrawnObject>;
using BundleData = IBundleService::BundleData;
constexpr const char* k_starterPack = FCConsts::BUNDLE__STARTER_PACK__ID;
constexpr const char* k_openSound = "SFX_OpenChest_HighLevel";

/// Replaces the chest's contents with the offer's objects, as far as the game knows them.
void Fill(const Chest& chest, const BundleData& offer) {
    LootBundle& loot = *chest->CustomLootBundle();
    loot.Clear();
    for (const BundleItem& item : offer.BundleItems)
        if ((item.Type == BundleItemType::IN_GAME_ITEM || item.Type == BundleItemType::MONSTER) &&
            MatchObjectDefinition::Find(item.BundleItemID))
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

void Report(const std::string& id, const char* step, double secondsLeft) {
    bool isStarterPack = id.starts_with("starter_pack");
    ZoAnalyticsHelper::SendTimedBundleEvent(isStarterPack ? "starter_pack" : "timed_bundle", step,
                                            isStarterPack ? "starter_pack" : id, secondsLeft);
}

/// Opens a bought chest. If its offer has ended, it leaves a little something.
bool Open(Chest chest, const std::string& id, bool isBought) {
    const IBundleService& offers = ZoServices::GetBundleService();
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(id);
    if (!isBought && timer && timer->Status != EnumTimerStatus::EXPIRED) {
        Modal_TimedBundle::Show(offers.GetBundle(id));
        if (id == k_starterPack)
            for (const char* step : {FCConsts::STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED,
                                     FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN})
                ZoAnalyticsHelper::SendStoreFunnelIAPEvent(
                    FCConsts::STORE_TYPE__STARTER_PACK, step,
                    PremiumCurrencyPackDefinition::Find(FCConsts::BUNDLE__STARTER_PACK__PREMIUM_PACK_ID),
                    "camp");
        Report(id, "click", timer->RemainingTime);
        return false;
    }
    IBundleService::Bundle offer =
        offers.GetBundle(isBought ? id : FCConsts::BUNDLE__STARTER_PACK_EXPIRED__ID);
    if (!offer) return false;
    Fill(chest, *offer);
    if (isBought) chest->AssignedBundleID = id;
    if (chest->HasCustomLoot()) chest->GetComponent<Component_OnTapBehavior>()->DropLoot_UseLootOrbs();
    Vector2 place = chest->Position2D();
    AudioManager::PlayAt(k_openSound, chest->GetNode());
    chest->DestroyDrawnObject();  // before the money drops, so that it can't be opened twice
    if (isBought) CreditMoneyOf(*offer, place);
    return true;
}

constexpr const char* k_starterChest = "Starter_Chest";

/// Noted in the player's record, which may move to another device.
void NoteStarterChest() {
    if (ShopSaveManager::GetShopPurchaseCnt(k_starterChest) == 0)
        ShopSaveManager::SavePurchaseTimeStamp(k_starterChest);
}

/// Onto cells as far as there is room, the rest in a bubble. Then offers the starter pack for a day.
bool OpenGoldChest(Chest chest, CallDetails) {
    if (chest->HasCustomLoot()) {
        auto taps = chest->GetComponent<Component_OnTapBehavior>();
        taps->DropLoot_NotInOrbs();
        if (chest->HasCustomLoot()) taps->DropLoot_UseLootOrbs();
        ZoServices::GetDB().SetInt(k_starterPack, 1);
        ZoServices::GetBundleService().StartBundleTimer(k_starterPack, true);
    }
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(
        FCConsts::STORE_TYPE__STARTER_PACK, FCConsts::STORE_FUNNEL_EVENT_TYPE__STARTER_PACK_CLICKED,
        PremiumCurrencyPackDefinition::Find(FCConsts::BUNDLE__STARTER_PACK__PREMIUM_PACK_ID), "camp");
    NoteStarterChest();
    AudioManager::PlayAt(k_openSound, chest->GetNode());
    chest->DestroyDrawnObject();
    return true;
}

bool IsBought(const std::string& id) {
    return id == k_starterPack ? ShopSaveManager::S().DidPurchaseStarterPack
                               : ShopSaveManager::HasPurchasedTimedBundleChest(id);
}

/// The map has this chest under fog. Camps that cleared that fog earlier get it now, in the same place.
void PutDownStarterChest() {
    constexpr const char* k_isThere = "FEN_STARTER_CHEST_IS_THERE";  // where older versions noted it
    IPersistencyService& store = ZoServices::GetDB();
    Ref<Board> board = Board::Instance();
    if (!board || ShopSaveManager::GetShopPurchaseCnt(k_starterChest) > 0) return;
    if (store.GetBool(k_isThere, false)) return NoteStarterChest();
    for (int x = 0; x < board->m_mapData.Width(); ++x)
        for (int y = 0; y < board->m_mapData.Height(); ++y) {
            Ptr<TiledTile> tile = board->m_mapData.Tile(MapTileLayerID::Entities, x, y);
            if (!tile || tile->PrefabName() != k_starterChest || board->m_fogMap.FoggedAt(x, y)) continue;
            const auto* there =
                DrawnObject::Here().DrawnObjectLists.TryGetValue(MatchObjectDefinition::Find(k_starterChest));
            bool isKnown = (there && !there->IsEmpty()) || IsBought(k_starterPack) ||
                           store.GetInt(k_starterPack, 0) != 0;
            if (!isKnown)
                DrawnObject::CreateInFreeCell(k_starterChest, {.searchCenter = Board::MapGridToWorld(
                                                                   float(x) + 0.5f, float(y) + 0.5f)});
            ZoSaveLoad::SaveLevel(Game::S().CurrentLevel, SyncType::Asynchronous).Forget();
            NoteStarterChest();
            ZoSaveLoad::SavePlayerData();
            return;
        }
}

// ---- The offer's remaining time, shown over its chest ----

/// Without a timer the offer has ended.
void ShowTimeLeft(const Chest& chest, Shared<TimerData> timer) {
    auto meter = chest->AttachProgressBar("NGUI_InWorld_TimedownMeter");
    auto view = meter ? meter->ProgressBar->GetComponentInChildren<ProgressMeter_TimeDown>(true) : nullptr;
    if (!view) return;
    meter->CallOnUpdate({meter, [=](Ref<UiProgressBar>, Ref<UiLabel>) {
                             bool isOver = !timer || timer->IsCompleted();
                             view->m_duration = isOver ? 0 : float(timer->Duration);
                             view->m_secondsLeft = isOver ? -1 : float(timer->RemainingTime);
                         }});
}

bool CreateTimedBundle(const Chest& chest, const std::string& id) {
    Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(id);
    bool isRunning = timer && timer->Status == EnumTimerStatus::STARTED;
    if (isRunning) {
        OfferChests::ListenForItsEnd(id);
        Report(id, "visible", timer->RemainingTime);
    }
    if (isRunning || !IsBought(id)) ShowTimeLeft(chest, timer);
    return true;
}
}  // namespace

void OfferChests::ListenForItsEnd(const std::string& bundleId) {
    ITimerService& timers = ZoServices::GetTimerService();
    Shared<TimerData> running = timers.GetTimer(bundleId);
    if (!running || timers.HasListener(bundleId)) return;
    timers.AddListener(bundleId,
                       {running.Get(), [](std::string id, double, double left, EnumTimerStatus status) {
                            if (status != EnumTimerStatus::EXPIRED) return;
                            ZoServices::GetDB().SetInt(id, int(status));
                            Report(id, "expired", left);
                            LogInfo(">>>>>>>>>>>>> StopBundleTimer > " + id);
                            ZoServices::GetTimerService().StopTimer(id);
                        }});
}

void OfferChests::Bought(const std::string& bundleId) {
    bool isStarterPack = bundleId == k_starterPack;
    if (isStarterPack) {
        ShopSaveManager::S().DidPurchaseStarterPack = true;
    } else {
        ShopSaveManager::AddOnce(ShopSaveManager::S().PurchasedTimedBundleChests, bundleId);
        ZoServices::GetDB().SetInt(bundleId, 2);
        Shared<TimerData> timer = ZoServices::GetTimerService().GetTimer(bundleId);
        Report(bundleId, "purchase_success", timer ? timer->RemainingTime : 0);
    }
    ZoServices::GetBundleService().StopBundleTimer(bundleId);
    auto* chests = DrawnObject::Here().CategoryObjects.TryGetValue(
        isStarterPack ? CategoryID::StarterBundle_1 : CategoryID::TreasureChests);
    if (!chests) return;
    for (const Chest& chest : List(*chests)) {
        if (!isStarterPack && LowerCase(chest->Definition->PrefabName) != bundleId) continue;
        chest->TryRemoveLock(true);
        chest->DetachProgressBar();
    }
}

void OfferChests::Register() {
    SceneScript::At(SceneMoment::CampLoaded, &PutDownStarterChest);
    CustomCalls::Register("Created_TimeBundleChest", [](Chest chest, CallDetails) {
        return CreateTimedBundle(chest, LowerCase(chest->Definition->PrefabName));
    });
    CustomCalls::Register("Created_GoldVault_SetCustomLootContents",
                          [](Chest chest, CallDetails) { return CreateTimedBundle(chest, k_starterPack); });
    CustomCalls::Register("Created_GoldChest_SetCustomLootContents", [](Chest chest, CallDetails) {
        if (chest->LoadedFromSave) return false;  // a loaded chest has its contents
        IBundleService::Bundle offer =
            ZoServices::GetBundleService().GetBundle(FCConsts::BUNDLE__STARTER_PACK_GOLDCHEST__ID);
        if (offer) Fill(chest, *offer);
        return bool(offer);
    });
    CustomCalls::Register("CustomCall_StarterPackGoldChestOpen", &OpenGoldChest);
    CustomCalls::Register("CustomCall_StarterPackDialogOpen", [](Chest chest, CallDetails) {
        return Open(chest, k_starterPack, IsBought(k_starterPack));
    });
    CustomCalls::Register("CustomCall_TimedBundleDialogOpen", [](Chest chest, CallDetails) {
        std::string id = LowerCase(chest->Definition->PrefabName);
        return Open(chest, id, IsBought(id));
    });
}
