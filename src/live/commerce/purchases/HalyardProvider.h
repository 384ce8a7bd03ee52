#pragma once
#include <optional>

#include "commerce/purchases/QuickStore.h"
#include "platform/sdk/HalyardRecords.h"

struct IHalyardCombine;

/// Sells through the device's SDK.
class HalyardProvider : public BaseStoreProvider {
public:
    HalyardProvider();

    void RetrieveProducts(std::vector<StoreProduct> products) override;
    void Purchase(Ptr<PremiumCurrencyPackDefinition> pack, const StoreOffer& offer) override;
    void ObtainOwnedPurchases() override;
    void ConsumeOwnedPurchase(const std::string& itemId, const QuickReceipt& receipt) override;
    Task<RestoreResult> RestoreTransactions() override;
    void Success(const PaymentResult& payment, ProductPack pack) override;
    void Failed(const PaymentResult& payment, ProductPack pack, const std::string& reason) override;
    void Cancel(const PaymentResult& payment, ProductPack pack) override;
    void Finish(const StoreProduct& product, const std::string& transactionId) override;
    std::string GetChannelId() override;
    bool UseGameLostOrderSystem() override;
    void SetLostOrderMode(bool on) override { _lostModeOn = on; }

private:
    void ListenToPayments();
    void TakeProducts(std::vector<ProductInfo> products);
    Task<> Deliver(PayCompleteInfo payment);
    void Fail(PurchaseFailureReason reason, std::string message, bool mayBePaid = false);

    IHalyardCombine& instance;
    const bool _queryFromStore;  // whether the SDK knows the products
    int checkOwnedCount;         // how often it may still ask for open payments
    TaskSource<RestoreResult> m_restored;
    bool _lostModeOn = false;
    Ptr<PremiumCurrencyPackDefinition> CurrentPayed;
    Map<std::string, std::string> transactionIdDict;  // open payments, with what the SDK says about each
    Map<std::string, std::string> QudaoIdDict;        // from the SDK's product names to the game's
};
