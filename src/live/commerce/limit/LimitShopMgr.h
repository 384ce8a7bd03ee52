#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Observable.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"

class PremiumCurrencyPackDefinition;

/// What the server sells for a limited time: one of each product per group.
struct ServerLimitShopGroup {
    std::string ShopId;
    int64_t StartStamp = 0, FinishStamp = 0;  // Unix seconds
    std::vector<std::string> ShopData;        // the products
    static void Describe(Fields<ServerLimitShopGroup>& fields);
};

/// Opens and closes the limited shop by the server's clock. Starts looking for one when first used.
class LimitShopMgr : public Object {
public:
    Observable<bool> Start;        // whether it is open
    Observable<int64_t> CoolDown;  // seconds until it closes

    static LimitShopMgr& Instance() { return Static<LimitShopMgr>(); }
    LimitShopMgr();

    bool HasShop(const std::string& cindleId) const;
    /// Also true if there is no such shop.
    bool DidPurchasedServerPack(const std::string& cindleId) const;
    /// Completes once this is recorded.
    Task<> PurchaseServerComplete(std::string cindleId);
    /// Makes everything in the current group available again.
    void DEBUG_ClearTestBuyRecord();

private:
    Task<> Run();
    Task<> Request();
    std::string KeyOf(const std::string& cindleId) const { return m_group->ShopId + "_" + cindleId; }

    Task<> m_request;
    std::optional<ServerLimitShopGroup> m_group;
    double m_nextRequest = 0;  // by the game's clock
};
