#include "commerce/ShopSaveManager.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "foundation/ITimerService.h"
#include "ui/GuiManager.h"

using Shop = ShopSaveManager;

void Shop::NewUnlockActivated(const std::string& saveId) {
    if (DidPlayerActivateUnlock(saveId))
        return GuiManager::ErrorMessage(
            "ShopSaveManager already contains " + saveId +
            " in its PlayerAcivatedUnlocks list, but you're trying to add it again.");
    S().PlayerActivatedUnlocks.push_back(saveId);
}

int Shop::LimitedPurchases(const std::string& key) {
    auto item = std::ranges::find(S().ShopLimitedItems, key, &SaveData_ShopLimitedItem::m_prefabId);
    return item == S().ShopLimitedItems.end() ? 0 : item->m_totalPurchased;
}
void Shop::CountLimitedPurchase(const std::string& key) {
    auto& items = S().ShopLimitedItems;
    auto item = std::ranges::find(items, key, &SaveData_ShopLimitedItem::m_prefabId);
    if (item == items.end()) item = items.insert(item, {key, 0});
    ++item->m_totalPurchased;
}

// ---- What the store sells ----

void Shop::PurchaseMade(const PremiumCurrencyPackDefinition& pack) {
    if (pack.ProductType == ProductType::NonConsumable) AddOnce(S().HardCoinIDsPurchased, pack.SaveID);
    SavePurchaseTimeStamp(pack.SaveID);
}
void Shop::SavePurchaseTimeStamp(const std::string& saveId) {
    S().IapBuyTime.Set(saveId, uint64_t(ZoServices::GetTimerService().UtcNowStamp()));
    ++S().ShopBuyCnt.GetOrAdd(saveId);
}
double Shop::SecondsToWait(const PremiumCurrencyPackDefinition& pack) {
    const uint64_t* last = S().IapBuyTime.Find(pack.SaveID);
    if (!last) return 0;
    double passed = double(ZoServices::GetTimerService().UtcNowStamp()) - double(*last);
    return std::clamp(double(pack.CoolDown) - passed, 0.0, double(pack.CoolDown));
}

// ---- Saving ----

void Shop::SavePart(SaveData_Shop& saved) {
    saved.m_iapBuyTime = ToJson(S().IapBuyTime).Text();
    saved.m_shopBuyCnt = ToJson(S().ShopBuyCnt).Text();
}
void Shop::LoadPart(const SaveData_Shop& saved) {
    using Times = Map<std::string, uint64_t>;
    using Counts = Map<std::string, int64_t>;
    S().IapBuyTime = FromJsonText<Times>(saved.m_iapBuyTime).value_or(Times());
    S().ShopBuyCnt = FromJsonText<Counts>(saved.m_shopBuyCnt).value_or(Counts());
}
