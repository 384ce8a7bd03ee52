#pragma once
#include <string>
#include <vector>

#include "commerce/purchases/QuickStore.h"
#include "server/client/ShopRecords.h"

/// Has a say before each payment. Most shops that the game comes from need none.
class StorePlugin : public Object {
public:
    /// False when the player thought better of it.
    virtual Task<bool> BeforePurchase(Ref<BaseStoreProvider>) { co_return true; }
};

/// Asks how the player wants to pay.
class TapTapPlugin : public StorePlugin {
public:
    Task<bool> BeforePurchase(Ref<BaseStoreProvider> provider) override;
};

/// Asks the game's server for paid orders that were never delivered, and delivers them one after another.
class ReIssueByGamePlugin : public Object {
public:
    explicit ReIssueByGamePlugin(Ref<BaseStoreProvider> provider) : storeProvider(provider) {}
    void ObtainOwnedPurchases() { RestoreTransactions().Forget(); }
    Task<RestoreResult> RestoreTransactions();
    void OnPurchaseFinished(const std::string& transactionId);

private:
    void TriggerNextOrder();

    Ref<BaseStoreProvider> storeProvider;
    std::vector<PurchaseOrderInfo> undeliveredOrders;
};
