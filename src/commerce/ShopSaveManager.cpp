#include "commerce/ShopSaveManager.h"

#include "ui/GuiManager.h"

void ShopSaveManager::NewUnlockActivated(const std::string& saveId) {
    if (DidPlayerActivateUnlock(saveId))
        return GuiManager::ErrorMessage("ShopSaveManager already contains " + saveId +
                                        " in its PlayerAcivatedUnlocks list, but you're trying to add it again.");
    S().PlayerActivatedUnlocks.push_back(saveId);
}

int ShopSaveManager::LimitedPurchases(const std::string& key) {
    auto item = std::ranges::find(S().ShopLimitedItems, key, &SaveData_ShopLimitedItem::m_prefabId);
    return item == S().ShopLimitedItems.end() ? 0 : item->m_totalPurchased;
}
void ShopSaveManager::CountLimitedPurchase(const std::string& key) {
    auto& items = S().ShopLimitedItems;
    auto item = std::ranges::find(items, key, &SaveData_ShopLimitedItem::m_prefabId);
    if (item == items.end()) item = items.insert(item, {key, 0});
    ++item->m_totalPurchased;
}
