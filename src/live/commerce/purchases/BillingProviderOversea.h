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

/// A payment that can't be delivered now.
struct RecipeErrorException : Error {
    RecipeErrorException(std::string message, PurchaseFailureReason reason = PurchaseFailureReason::Unknown,
                         bool needConsume = false)
        : Error(std::move(message)), Reason(reason), NeedConsume(needConsume) {}
    PurchaseFailureReason Reason;
    bool NeedConsume;  // it never can be: the store may forget it
};

/// What the game's server is told about a payment.
struct PaymentProof {
    std::string platformId, token;
    int retries = 0;  // how often to ask again if the server doesn't know the payment yet
};

/// Knows the products, and turns payments into goods: the game's server checks a payment, the goods are
/// delivered and saved, and the server is told.
class BillingProviderOversea : public Object {
public:
    using Pack = Ptr<PremiumCurrencyPackDefinition>;

    /// What the store should sell: all products whose store ids have this prefix.
    std::vector<StoreProduct> GetConfiguration(const std::string& ItemIdPrefix);

    /// The product that is really paid for when the player buys this one; none if the store doesn't have it.
    Pack PrepareBuy(Pack pack) const;
    /// False if the start couldn't be saved.
    Task<bool> StartPurchase(Pack pack);
    void OnBillingFailed(BillingFailureId failure, Pack pack, const std::string& message) const;
    /// The last start has failed, if it was for this product. An earlier payment for the same store product
    /// may still be open, or else this one, if it may have been paid.
    void ForgetPurchase(const std::string& storeId, bool mayBePaid);

    /// True if the payment can be closed, false if something is missing that may still come. Throws
    /// `RecipeErrorException` if it is refused.
    Task<bool> VerifyPurchase(StoreItem paid);
    /// Reads the receipt, whose format depends on the store. Throws if it can't be read.
    static PaymentProof ProofOf(const StoreItem& paid);
    /// The second half, once the server knows the payment. Returns the same.
    Task<bool> ProcessDeliverProduct(BillingData data);
    static Pack QueryPremiumPackByProduct(const StoreItem& product);

private:
    Pack PackToDeliver(const BillingData& data) const;

    Map<std::string, Pack> storeIapMap;  // by store id
    std::string m_started;               // store id of the last start
    std::optional<std::string> m_indicatorBefore;
};
