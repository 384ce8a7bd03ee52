#pragma once
#include <string>
#include <vector>

#include "commerce/purchases/QuickStore.h"
#include "server/client/ShopRecords.h"

/// Can intervene before each payment. Most shops that the game comes from need none.
class StorePlugin : public Object {
public:
    /// False if the player changed their mind.
    virtual Task<bool> BeforePurchase(Ref<BaseStoreProvider>) { co_return true; }
};

/// Asks how the player wants to pay.
class TapTapPlugin : public StorePlugin {
public:
    Task<bool> BeforePurchase(Ref<BaseStoreProvider> provider) override;
};

/// Asks the game's server for paid but undelivered orders, and delivers them one by one.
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
