#include "shop/ShopSaveManager.h"

#include "account/AuthMgr.h"
#include "core/app/Faults.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "foundation/ITimerService.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/EventRecords.h"

using Shop = ShopSaveManager;

void Shop::NewUnlockActivated(const std::string& saveId) {
    if (DidPlayerActivateUnlock(saveId))
        return ReportFault("ShopSaveManager already contains " + saveId +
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

// ---- Products of the store ----

namespace {
void Count(Map<std::string, uint64_t>& times, Map<std::string, int64_t>& counts, const std::string& saveId) {
    times.Set(saveId, uint64_t(ZoServices::Now()));
    ++counts.GetOrAdd(saveId);
}
}  // namespace

void Shop::SavePurchaseTimeStamp(const std::string& saveId) {
    Count(S().IapBuyTime, S().ShopBuyCnt, saveId);
}
void Shop::SavePurchaseTimeStamp_Server(const std::string& saveId) {
    Count(S().BonusShopBuyTime, S().BonusShopBuyCnt, saveId);
}
int64_t Shop::GetShopPurchaseCnt(const std::string& saveId, bool isOfServer) {
    return (isOfServer ? S().BonusShopBuyCnt : S().ShopBuyCnt).Get(saveId);
}
uint64_t Shop::GetPurchaseTimeStamp(const std::string& saveId, bool isOfServer) {
    return (isOfServer ? S().BonusShopBuyTime : S().IapBuyTime).Get(saveId);
}

void Shop::InitServerData() {
    S().BonusShopBuyTime.Clear();
    S().BonusShopBuyCnt.Clear();
    const UserInfo* user = AuthMgr::Instance().GetGameAccount().GetUserInfo();
    if (!user) return;
    int64_t now = ZoServices::Now();
    for (const auto& [id, time] : user->ShopStatus.time)
        if (time <= now) S().BonusShopBuyTime.Set(id, uint64_t(time));  // otherwise the clock was set back
    S().BonusShopBuyCnt = user->ShopStatus.count;
}

// ---- A payment ----

void Shop::AddIapIndicator(const std::string& storeId, const std::string& cindleId) {
    S().IapIndicator.Set(storeId, cindleId);
    ZoSaveLoad::SavePlayerData();
}
void Shop::PayComplete(const std::string& storeId) {
    if (S().IapIndicator.Remove(storeId)) ZoSaveLoad::SavePlayerData();
}
void Shop::RemoveCompletedOrder(const std::string& receiptId) {
    auto& receipts = S().DeliveredReceipt;
    auto receipt = std::ranges::find(receipts, receiptId);
    if (receipt != receipts.end()) receipts.erase(receipt);
    ZoSaveLoad::SavePlayerData();
}

// ---- Saving ----

namespace {
/// Unreadable values are treated as missing.
template <class T>
void Read(const std::string& text, T& value) {
    value = FromJsonText<T>(text).value_or(T());
}

template <class Order>
void ReadOrders(const std::string& text, Map<std::string, Order>& byId) {
    std::vector<Order> orders;
    Read(text, orders);
    byId.Clear();
    for (const Order& order : orders) byId.Set(order.OrderId, order);
}
template <class Order>
std::string TextOf(const Map<std::string, Order>& byId) {
    std::vector<Order> orders;
    for (const auto& [id, order] : byId) orders.push_back(order);
    return orders.empty() ? "" : ToJson(orders).Text();
}
}  // namespace

void Shop::ForgetTimesAhead() {
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    if (!clock || clock->IsRemoteTimeDirty()) return;
    auto now = uint64_t(ZoServices::Now());
    for (const auto& [id, time] : S().IapBuyTime)
        if (time > now) S().IapBuyTime.At(id) = now;
}

void Shop::SavePart(SaveData_Shop& saved) {
    saved.m_iapIndicator = ToJson(S().IapIndicator).Text();
    saved.m_iapBuyTime = ToJson(S().IapBuyTime).Text();
    saved.m_shopBuyCnt = ToJson(S().ShopBuyCnt).Text();
    saved.m_eventShopOrders = TextOf(S().EventShopOrder);
    saved.m_quickEggOrders = TextOf(S().QuickEggOrder);
}
void Shop::LoadPart(const SaveData_Shop& saved) {
    Read(saved.m_iapIndicator.empty() ? SaveData_Shop::GetIndicatorFromDB() : saved.m_iapIndicator,
         S().IapIndicator);
    Read(saved.m_iapBuyTime, S().IapBuyTime);
    ForgetTimesAhead();
    Read(saved.m_shopBuyCnt, S().ShopBuyCnt);
    ReadOrders(saved.m_eventShopOrders, S().EventShopOrder);
    ReadOrders(saved.m_quickEggOrders, S().QuickEggOrder);
    auto charges = ZoSaveLoad::LoadIfSound<SaveData_EventCharger>(SaveData_EventCharger::FileId);
    ReadOrders(charges ? charges->m_orders : "", S().EventChargerOrder);
}
void Shop::SaveEventChargerOrder() {
    ZoSaveLoad::Save(SaveData_EventCharger{TextOf(S().EventChargerOrder)}, SaveData_EventCharger::FileId);
}
