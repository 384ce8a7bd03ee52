#include "commerce/Register.h"

#include "commerce/Component_NGUI_ModalConfirmPurchase.h"
#include "commerce/PurchaseHistoryManager.h"
#include "commerce/ShopSaveManager.h"
#include "commerce/shop/BuildMenu.h"
#include "commerce/shop/ShopMenu.h"
#include "commerce/shop/UberShop.h"
#include "commerce/zozi/TimedShop.h"
#include "core/game/SavedParts.h"
#include "save/records/PlayerRecord.h"

namespace {
constexpr auto k_bought = [](auto& saved, auto copy) {
    auto& shop = saved.m_shopSaveData;
    std::array<bool, 7>& lands = ShopSaveManager::S().PremiumLands;
    copy(shop.DidPurchasePremiumLand, lands[0]);
    copy(shop.DidPurchasePremiumLand2, lands[1]);
    copy(shop.DidPurchasePremiumLand3, lands[2]);
    copy(shop.DidPurchasePremiumLand4, lands[3]);
    copy(shop.DidPurchasePremiumLand5, lands[4]);
    copy(shop.DidPurchasePremiumLand6, lands[5]);
    copy(shop.DidPurchasePremiumLand7, lands[6]);
    copy(shop.DidPurchaseStarterPack, ShopSaveManager::S().DidPurchaseStarterPack);
    copy(shop.PurchasedTimedBundleChests, ShopSaveManager::S().PurchasedTimedBundleChests);
    copy(shop.UnlocksActivatedByPlayer, ShopSaveManager::S().PlayerActivatedUnlocks);
    copy(shop.ShopLimitedItems, ShopSaveManager::S().ShopLimitedItems);
    copy(shop.SmartTimedShopEntries, ShopSaveManager::S().SmartTimedShopEntries);
};
}  // namespace

void RegisterCommerce() {
    RegisterComponent<Component_NGUI_ModalConfirmPurchase>();
    SavedParts<SaveData_PurchaseHistory>::Register(LoadScriptID::LoadPurchaseHistory,
                                                   ZoSaveLoad::PURCHASE_HISTORY);
    SavedParts<SaveData_PurchaseHistory>::AddPairs([](auto& saved, auto copy) {
        copy(saved.PurchasedItems, PurchaseHistoryManager::S().PurchaseHistory);
    });
    SavedParts<SaveData_PlayerData>::AddPairs(k_bought);
    RegisterComponent<Component_NGUI_UberShop>();
    RegisterComponent<Component_NGUI_UberShop_Tab>();
    RegisterComponent<Component_NGUI_ShopButton>();
    Component_NGUI_ShopMenu::Register();
    Component_NGUI_BuildMenu::Register();
    Component_NGUI_TimedShopMenu::Register();
}
