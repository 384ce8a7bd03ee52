// What is remembered about products sold for money.
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "core/events/GameEvents.h"
#include "foundation/logging/LoggerManager.h"
#include "shop/ShopSaveManager.h"

using Shop = ShopSaveManager;

void Shop::HardCoinPurchaseMade(const PremiumCurrencyPackDefinition& pack) {
    AddOnce(S().HardCoinIDsPurchased, pack.SaveID);
}
bool Shop::HardCoinEverPurchased(const PremiumCurrencyPackDefinition& pack) {
    return Has(S().HardCoinIDsPurchased, pack.SaveID);
}

void Shop::PreparePayForPack(const PremiumCurrencyPackDefinition& pack) {
    const std::string &storeId = pack.GooglePlayProductID, *old = S().IapIndicator.Find(storeId);
    if (!pack.IsSlave) return PayComplete(storeId);
    if (old && *old == pack.CindleID) return;
    if (old)
        LoggerManager::GetLogger<Shop>().Warning("错误,当前iapid" + storeId + "有对应关系(旧)[" + *old +
                                                 "]-被(新)[" + pack.CindleID + "]替代");
    AddIapIndicator(storeId, pack.CindleID);
}
Ptr<PremiumCurrencyPackDefinition> Shop::GetPremiumPackFromMasterPack(
    Ptr<PremiumCurrencyPackDefinition> pack) {
    const std::string* bought = S().IapIndicator.Find(pack->GooglePlayProductID);
    return bought ? PremiumCurrencyPackDefinition::Find(*bought) : pack;
}

namespace {
/// False if it was never bought.
bool ChangeTime(Map<std::string, uint64_t>& times, const std::string& saveId, int seconds) {
    uint64_t* time = times.Find(saveId);
    if (time) *time = uint64_t(std::max<int64_t>(int64_t(*time) + seconds, 0));
    return time;
}
}  // namespace

void Shop::Debug_ChangeIapTimeStamp(const std::string& cindleId, int seconds) {
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(cindleId);
    if (pack && ChangeTime(S().IapBuyTime, pack->SaveID, seconds)) GameEventPremium::Fire(pack);
    for (const Ptr<GoldShopDefinition>& goods : GoldShopDefinition::Definitions()) {
        if (goods->CindleID != cindleId || !ChangeTime(S().IapBuyTime, goods->SaveID, seconds)) continue;
        ChangeTime(S().BonusShopBuyTime, goods->SaveID, seconds);  // the shop shows this one
        GameEventGoldShopDefinition::Fire(goods);
    }
}
