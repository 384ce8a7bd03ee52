#include "commerce/Billing.h"

#include <algorithm>
#include <vector>

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/ShopSaveManager.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"

namespace {
struct Delivery {
    std::string prefix;
    void (*deliver)(const std::string& storeId);
};
std::vector<Delivery>& Deliveries() {
    static auto* deliveries = new std::vector<Delivery>;
    return *deliveries;
}
}  // namespace

std::string Billing::LocalizedCost(const std::string&) {
    return Localization::Get("Misc/Store_Free");
}
void Billing::AddDelivery(std::string storeIdPrefix, void (*deliver)(const std::string& storeId)) {
    Deliveries().push_back({std::move(storeIdPrefix), deliver});
}
void Billing::TryMakePurchase(const std::string& storeId) {
    auto delivery = std::ranges::find_if(
        Deliveries(), [&](const Delivery& each) { return storeId.starts_with(each.prefix); });
    if (delivery == Deliveries().end()) return LogError("the store has no product " + storeId);
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(storeId);
    if (pack && ShopSaveManager::SecondsToWait(*pack) > 0) return;  // as if the player had cancelled
    // It counts in the save that has what is delivered.
    if (pack) ShopSaveManager::PurchaseMade(*pack);
    delivery->deliver(storeId);
}
