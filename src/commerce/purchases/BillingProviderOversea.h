#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "engine/platform/Purchasing.h"

class PremiumCurrencyPackDefinition;

ENUM(BillingFailureId, NotInitialize, Error, ProductNotAvailable, Failed)

/// A payment that is not delivered now.
struct RecipeErrorException : Error {
    RecipeErrorException(std::string message, PurchaseFailureReason reason = PurchaseFailureReason::Unknown,
                         bool needConsume = false)
        : Error(std::move(message)), Reason(reason), NeedConsume(needConsume) {}
    PurchaseFailureReason Reason;
    bool NeedConsume;  // it never will be: the store may forget it
};

/// What is sold, and how a payment becomes goods: the game's server checks it, the goods are handed out and
/// saved, and the server hears of that.
class BillingProviderOversea : public Object {
public:
    using Pack = Ptr<PremiumCurrencyPackDefinition>;

    /// What the store shall sell: all products whose store ids begin like this.
    std::vector<StoreProduct> GetConfiguration(const std::string& ItemIdPrefix);

    /// The product that is paid for when the player buys this one; none when the store doesn't have it.
    Pack PrepareBuy(Pack pack) const;
    /// False when the start could not be saved.
    Task<bool> StartPurchase(Pack pack);
    void OnBillingFailed(BillingFailureId failure, Pack pack, const std::string& message) const;
    /// The last start has failed. An earlier payment for the same product of the store may still be open;
    /// else, after an unknown failure, this one.
    void ForgetPurchase(const std::string& storeId, bool isUnknown);

    /// True when the payment can be closed, false when something is missing that may come yet. Throws
    /// `RecipeErrorException` for one that is refused.
    Task<bool> VerifyPurchase(StoreItem paid);
    static Pack QueryPremiumPackByProduct(const StoreItem& product);

private:
    Map<std::string, Pack> storeIapMap;  // by store id
    std::optional<std::string> m_indicatorBefore;
};
