#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "engine/platform/Purchasing.h"

class PremiumCurrencyPackDefinition;
struct BillingData;

ENUM(BillingFailureId, NotInitialize, Error, ProductNotAvailable, Failed)

/// A payment that is not delivered now.
struct RecipeErrorException : Error {
    RecipeErrorException(std::string message, PurchaseFailureReason reason = PurchaseFailureReason::Unknown,
                         bool needConsume = false)
        : Error(std::move(message)), Reason(reason), NeedConsume(needConsume) {}
    PurchaseFailureReason Reason;
    bool NeedConsume;  // it never will be: the store may forget it
};

/// What the game's server gets to see of a payment.
struct PaymentProof {
    std::string platformId, token;
    int retries = 0;  // while the server hasn't heard of the payment itself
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
    /// The last start has failed, if it was for this one. An earlier payment for the same product of the
    /// store may still be open; else this one, if it may be paid.
    void ForgetPurchase(const std::string& storeId, bool mayBePaid);

    /// True when the payment can be closed, false when something is missing that may come yet. Throws
    /// `RecipeErrorException` for one that is refused.
    Task<bool> VerifyPurchase(StoreItem paid);
    /// From the receipt, which each store writes in its own way. Throws for one that can't be read.
    static PaymentProof ProofOf(const StoreItem& paid);
    /// The second half: the server knows the payment. True as above.
    Task<bool> ProcessDeliverProduct(BillingData data);
    static Pack QueryPremiumPackByProduct(const StoreItem& product);

private:
    Pack PackToDeliver(const BillingData& data) const;

    Map<std::string, Pack> storeIapMap;  // by store id
    std::string m_started;               // store id of the last start
    std::optional<std::string> m_indicatorBefore;
};
