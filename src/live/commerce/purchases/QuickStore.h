#pragma once
#include <string>
#include <vector>

#include "account/IChannel.h"
#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "engine/platform/Purchasing.h"

class QuickStore;
class ReIssueByGamePlugin;
class StorePlugin;

/// A payment as the game's own store reports it.
struct QuickReceipt {
    std::string payOrderId, orderId, itemId;
    std::string transactionId;  // the id of one of the two orders
    std::string channel;        // the shop that the game came from
    std::string token;          // {"productId", "purchaseToken"} of the device's SDK

    static void Describe(Fields<QuickReceipt>& fields) {
        using T = QuickReceipt;
        fields.Add<&T::payOrderId>().Add<&T::orderId>().Add<&T::itemId>();
        fields.Add<&T::transactionId>().Add<&T::channel>().Add<&T::token>();
    }
};

ENUM(PayMode, Normal, Wechat, AliPay)

/// The result of the store's search for open payments.
struct RestoreResult {
    bool success = false;
    std::string message;
};

/// Takes the money for the store. It tells the store the result of each request, and reports payments that a
/// shop has taken itself.
class BaseStoreProvider : public Object, public IPayResultListener {
public:
    virtual void Init(Ref<QuickStore> store) { _store = store; }
    virtual void RetrieveProducts(std::vector<StoreProduct> products) = 0;
    virtual void Purchase(Ptr<PremiumCurrencyPackDefinition> pack, const StoreOffer& offer) = 0;
    /// Requests paid but undelivered orders again.
    virtual void ObtainOwnedPurchases() {}
    /// The same at the player's request. Completes once they are reported.
    virtual Task<RestoreResult> RestoreTransactions();
    /// Delivers one of these that the game's server knows.
    virtual void ConsumeOwnedPurchase(const std::string& itemId, const QuickReceipt& receipt) = 0;
    void Finish(const StoreProduct&, const std::string&) override {}
    virtual std::string GetChannelId() = 0;
    /// Whether the game's server keeps undelivered orders.
    virtual bool UseGameLostOrderSystem() { return false; }
    virtual void SetLostOrderMode(bool) {}
    void SetPayMode(PayMode mode) { _payMode = mode; }

protected:
    /// What the game's own tables say about products.
    static std::vector<StoreOffer> GetProductsByExcel(const std::vector<StoreProduct>& products);

    Ref<QuickStore> _store;
    PayMode _payMode = PayMode::Normal;
};

/// The store "MainLand", which the game brings itself.
class QuickStore : public PaymentStore, public IPayResultListener {
public:
    QuickStore();
    ~QuickStore() override;

    void Initialize(Ref<Purchasing> purchasing) override;
    void RetrieveProducts(const std::vector<StoreProduct>& products) override;
    void Purchase(const StoreProduct& product, const std::string& payload) override;
    void FinishTransaction(const StoreProduct& product, const std::string& transactionId) override;

    void ObtainOwnedPurchases();
    Task<RestoreResult> RestoreTransactions();
    void SetLostOrderMode(bool on) { _provider->SetLostOrderMode(on); }

    // Such a payment names its own product.
    void Success(const PaymentResult& payment, ProductPack) override;
    void Failed(const PaymentResult& payment, ProductPack, const std::string& reason) override;
    void Cancel(const PaymentResult& payment, ProductPack) override;
    void Finish(const StoreProduct& product, const std::string& transactionId) override;

    // For the provider.
    void SetUpFailed(StoreSetupFailure reason, const std::string& message) {
        _callback->OnSetupFailed(reason, message);
    }
    void OnProductsRetrieved(const std::vector<StoreOffer>& offers);
    void OnPurchaseSucceeded(const std::string& storeId, const std::string& receipt,
                             const std::string& transactionId) {
        _callback->OnPurchaseSucceeded(storeId, receipt, transactionId);
    }
    void OnPurchaseFailed(const PurchaseFailure& failure) { _callback->OnPurchaseFailed(failure); }

private:
    /// The product; none if it doesn't exist, which is reported as a failure.
    ProductPack FindSold(const std::string& id);
    Task<> Pay(Ptr<PremiumCurrencyPackDefinition> pack, std::string storeId);

    Ref<Purchasing> _callback;
    Shared<BaseStoreProvider> _provider;
    Shared<StorePlugin> _storePlugin;
    Shared<ReIssueByGamePlugin> _ReIssuePlugin;             // none if the provider itself knows its orders
    Map<std::string, StoreOffer> _productDescriptionsDict;  // by store id
};
