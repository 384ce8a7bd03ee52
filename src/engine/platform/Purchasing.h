#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Shared.h"
#include "engine/text/Decimal.h"

ENUM(StoreProductType, Consumable, NonConsumable, Subscription)
ENUM(StoreSetupFailure, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)
ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
     SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

/// Something that the game sells: its own name for it, and the store's.
struct StoreProduct {
    std::string id, storeId;
    StoreProductType type = StoreProductType::Consumable;
};

/// What the store says about a product.
struct StoreOffer {
    std::string storeId, priceText, title, description, currency;
    Decimal price;
};

/// A product as seen by the shop. The receipt is {"Store", "TransactionID", "Payload"} of its last payment.
struct StoreItem {
    StoreProduct product;
    StoreOffer offer;
    bool isAvailable = false;
    std::string transactionId, receipt;
};

struct PurchaseFailure {
    std::string storeId;
    PurchaseFailureReason reason = PurchaseFailureReason::Unknown;
    std::string message;
    bool mayBePaid = false;  // the store's answer to the payment was lost
};

class Purchasing;

/// Is told about payments.
class PurchaseListener {
public:
    virtual ~PurchaseListener() = default;
    virtual void OnInitialized(Purchasing& purchasing) = 0;
    virtual void OnOffersChanged(Purchasing&) {}  // after a refresh
    virtual void OnInitializeFailed(StoreSetupFailure reason, const std::string& message) = 0;
    /// Returns whether everything is done. If not, the payment stays open until `Purchasing::Confirm`.
    virtual bool ProcessPurchase(const StoreItem& item) = 0;
    virtual void OnPurchaseFailed(const StoreItem& item, const PurchaseFailure& failure) = 0;
};

/// A payment provider. It reports to its purchasing object, at once or later, on the main thread.
class PaymentStore : public Object {
public:
    virtual void Initialize(Ref<Purchasing> purchasing) = 0;
    virtual void RetrieveProducts(const std::vector<StoreProduct>& products) = 0;
    virtual void Purchase(const StoreProduct& product, const std::string& payload) = 0;
    virtual void FinishTransaction(const StoreProduct& product, const std::string& transactionId) = 0;
};

/// Connects the game's shops to a store: knows the catalogue, and keeps payments open until the goods are
/// delivered. If the game ends before, the store must report the payment again.
class Purchasing : public Object {
public:
    Purchasing(std::string storeName, Shared<PaymentStore> store, std::vector<StoreProduct> catalogue,
               Ref<PurchaseListener> listener);
    /// Asks the store for the catalogue's products; the listener gets the result.
    void Initialize();
    /// Requests names and prices again, after a change of language.
    void Refresh();

    const std::vector<StoreItem>& Items() const { return m_items; }
    const StoreItem* ById(std::string_view id) const;
    const StoreItem* ByStoreId(std::string_view storeId) const;
    void Buy(std::string_view id, const std::string& payload);
    /// Call it when the goods for this payment have been delivered.
    void Confirm(const StoreItem& paid);
    /// An additional feature of the store; none if it doesn't have it.
    template <class T>
    Ref<T> Extension() const {
        return dynamic_cast<T*>(m_store.Get());
    }

    // Called by the store.
    void OnSetupFailed(StoreSetupFailure reason, const std::string& message);
    void OnProductsRetrieved(const std::vector<StoreOffer>& offers);
    void OnPurchaseSucceeded(const std::string& storeId, const std::string& payload,
                             const std::string& transactionId);
    void OnPurchaseFailed(const PurchaseFailure& failure);

private:
    StoreItem* Find(std::string_view storeId);

    std::string m_storeName;
    Shared<PaymentStore> m_store;
    std::vector<StoreItem> m_items;
    Ref<PurchaseListener> m_listener;
    std::vector<std::string> m_open;  // open transactions
    bool m_isInitialized = false;
};
