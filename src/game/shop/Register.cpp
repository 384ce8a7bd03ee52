#include "shop/Register.h"

#include "core/events/GameEvents.h"
#include "core/game/SavedParts.h"
#include "engine/core/Log.h"
#include "engine/script/Console.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PlayersNotes.h"
#include "shop/BuildMenu.h"
#include "shop/CRMOfferMenu.h"
#include "shop/LegendaryItemsShowcase.h"
#include "shop/PurchaseHistoryManager.h"
#include "shop/ShopMenu.h"
#include "shop/ShopSaveManager.h"
#include "shop/UberShop.h"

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
}
}  // namespace

void RegisterShop() {
    SavedParts<SaveData_PurchaseHistory>::Register(LoadScriptID::LoadPurchaseHistory,
                                                   ZoSaveLoad::PURCHASE_HISTORY);
    SavedParts<SaveData_PurchaseHistory>::AddPairs([](auto& saved, auto copy) {
        copy(saved.PurchasedItems, PurchaseHistoryManager::S().PurchaseHistory);
    });
    SavedParts<SaveData_PlayerData>::AddPairs(k_bought);
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { ShopSaveManager::SavePart(saved.m_shopSaveData); },
        [](const SaveData_PlayerData& saved) { ShopSaveManager::LoadPart(saved.m_shopSaveData); });
    GameEventRemoteTimeUpdate::Listen(&ShopSaveManager::ForgetTimesAhead);
    AddConsoleCommands();
    RegisterComponent<Component_NGUI_UberShop>();
    RegisterComponent<LegendaryItemsShowcase>();
    PlayersNotes::Add(LegendaryItemsShowcase::k_wasShown);
    RegisterComponent<Component_NGUI_UberShop_Tab>();
    RegisterComponent<Component_NGUI_ShopButton>();
    Component_NGUI_ShopMenu::Register();
    Component_NGUI_CRMOfferMenu::Register();
    Component_NGUI_BuildMenu::Register();
}
