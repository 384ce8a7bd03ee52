#include "commerce/Register.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/ShopSaveManager.h"
#include "commerce/event/Register.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/gold/Register.h"
#include "commerce/limit/LimitShopViews.h"
#include "commerce/offers/GiftPacks.h"
#include "commerce/offers/Register.h"
#include "commerce/premium/NoPurchaseMode.h"
#include "commerce/premium/PremiumLand.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "commerce/purchases/RestorePurchases.h"
#include "commerce/shop/BuildMenu.h"
#include "commerce/shop/CRMOfferMenu.h"
#include "commerce/shop/LegendaryItemsShowcase.h"
#include "commerce/shop/ShopMenu.h"
#include "commerce/shop/UberShop.h"
#include "commerce/zozi/TimedShop.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "engine/core/Log.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"
#include "rewards/RewardActions.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PlayersNotes.h"

namespace {
constexpr auto k_bought = [](auto& saved, auto copy) {
    auto& shop = saved.m_shopSaveData;
    ShopSaveManager& now = ShopSaveManager::S();
    copy(shop.DidPurchasePremiumLand, now.PremiumLands[0]);
    copy(shop.DidPurchasePremiumLand2, now.PremiumLands[1]);
    copy(shop.DidPurchasePremiumLand3, now.PremiumLands[2]);
    copy(shop.DidPurchasePremiumLand4, now.PremiumLands[3]);
    copy(shop.DidPurchasePremiumLand5, now.PremiumLands[4]);
    copy(shop.DidPurchasePremiumLand6, now.PremiumLands[5]);
    copy(shop.DidPurchasePremiumLand7, now.PremiumLands[6]);
    copy(shop.DidPurchaseStarterPack, now.DidPurchaseStarterPack);
    copy(shop.UnlocksActivatedByPlayer, now.PlayerActivatedUnlocks);
    copy(shop.HardCoinIDsPurchased, now.HardCoinIDsPurchased);
    copy(shop.EventTimedOffersPurchased, now.EventTimedOffersPurchased);
    copy(shop.PurchasedTimedBundleChests, now.PurchasedTimedBundleChests);
    copy(shop.PurchasedProgressionDupes, now.PurchasedProgressionDupes);
    copy(shop.ShopLimitedItems, now.ShopLimitedItems);
    copy(shop.SmartTimedShopEntries, now.SmartTimedShopEntries);
    copy(shop.unCheckedOrders, now.UncheckedOrders);
    copy(shop.m_deliveredReceipt, now.DeliveredReceipt);
};

/// False if it was never bought.
bool ChangeTime(Map<std::string, uint64_t>& times, const std::string& saveId, int seconds) {
    uint64_t* time = times.Find(saveId);
    if (time) *time = uint64_t(std::max<int64_t>(int64_t(*time) + seconds, 0));
    return time;
}
/// Pretends that the product was bought that much later.
void Debug_ChangeIapTimeStamp(const std::string& cindleId, int seconds) {
    ShopSaveManager& shop = ShopSaveManager::S();
    auto pack = PremiumCurrencyPackDefinition::Find(cindleId);
    if (pack && ChangeTime(shop.IapBuyTime, pack->SaveID, seconds)) GameEventPremium::Fire(pack);
    for (const Ptr<GoldShopDefinition>& goods : GoldShopDefinition::Definitions()) {
        if (goods->CindleID != cindleId || !ChangeTime(shop.IapBuyTime, goods->SaveID, seconds)) continue;
        ChangeTime(shop.BonusShopBuyTime, goods->SaveID, seconds);  // the shop shows this one
        GameEventGoldShopDefinition::Fire(goods);
    }
}

/// For developers: makes one-time purchases available again.
void AddConsoleCommands() {
    using Words = const std::vector<std::string>&;
    Console::AddCommand("Shop_ResetOneTimePurchases",
                        [](Words) { ShopSaveManager::S().HardCoinIDsPurchased.clear(); });
    Console::AddCommand("Shop_ResetUnlocks",
                        [](Words) { ShopSaveManager::S().PlayerActivatedUnlocks.clear(); });
    Console::AddCommand("Shop_ResetTimedShop", [](Words) {
        ShopSaveManager::S().SmartTimedShopEntries.clear();
        ZoSaveLoad::SavePlayerData();
        LogWarning("[Orvelle] DEBUG -- reset timed shop entries");
    });
    Console::AddCommand("ChangeIapTimeStamp",
                        [](Words words) { Debug_ChangeIapTimeStamp(words.at(0), Parse<int>(words.at(1))); });
    // TestPurchase [STORE-ID]: buys the product "tiny", or the one with that store id.
    Console::AddCommand("TestPurchase", [](Words words) {
        auto pack = words.empty() ? PremiumCurrencyPackDefinition::Find("tiny")
                                  : PremiumCurrencyPackDefinition::GetDefinitions(words[0]);
        if (!pack) return ReportFault("there is no product " + (words.empty() ? "tiny" : words[0]));
        Billing::TryMakePurchase(pack->CindleID);
    });
    // buy ID: skips the game's question, but not that of the device's store.
    Console::AddCommand("buy", [](Words words) { Billing::TryMakePurchase(words.at(0)); });
}
}  // namespace

void RegisterCommerce() {
    AddPurchaseOptions();
    SavedParts<SaveData_PlayerData>::AddPairs(k_bought);
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { ShopSaveManager::SavePart(saved.m_shopSaveData); },
        [](const SaveData_PlayerData& saved) { ShopSaveManager::LoadPart(saved.m_shopSaveData); });
    GameEventRemoteTimeUpdate::Listen(&ShopSaveManager::ForgetTimesAhead);
    AddConsoleCommands();

    PremiumCurrencyPackDefinition::Register();
    LoadScript::Read(LoadScriptID::Billing, &GiftPackDefinition::LoadPredefinedBundles);
    LoadScript::Read(LoadScriptID::Billing, &Billing::Initialize);
    RegisterComponent<RestorePurchases>();
    RewardActions::S().GivePremiumLand = &ProductDeliverManager::GivePremiumLand;
    RegisterComponent<Component_LimitShopLabel>();
    RegisterComponent<Component_LimitShopButton>();
    RegisterComponent<Component_NGUI_PremiumLand>();
    RegisterComponent<Modal_NoPurchaseModeEntry>();
    RegisterComponent<Modal_NoPurchaseModeToggle>();
    RegisterComponent<Component_NGUI_UberShop>();
    RegisterComponent<LegendaryItemsShowcase>();
    PlayersNotes::Add(LegendaryItemsShowcase::k_wasShown);
    RegisterComponent<Component_NGUI_UberShop_Tab>();
    RegisterComponent<Component_NGUI_ShopButton>();
    Component_NGUI_ShopMenu::Register();
    Component_NGUI_CRMOfferMenu::Register();
    Component_NGUI_BuildMenu::Register();
    Component_NGUI_TimedShopMenu::Register();
    for (SceneMoment moment : {SceneMoment::CampLoaded, SceneMoment::MapBegun})
        SceneScript::At(moment, [] { Billing::ObtainOwnedPurchasesSoon().Forget(); });
    SceneScript::At(SceneMoment::LevelBegun, &Billing::CheckOrder);
    RegisterOffers();
    RegisterGoldShop();
    RegisterEventShop();
}
