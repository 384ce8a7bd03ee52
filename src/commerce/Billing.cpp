#include "commerce/Billing.h"

#include <vector>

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
    for (const Delivery& delivery : Deliveries())
        if (storeId.starts_with(delivery.prefix)) return delivery.deliver(storeId);
    LogError("the store has no product " + storeId);
}
