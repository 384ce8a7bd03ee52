#pragma once
#include <string>

#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "server/client/ShopOrder.h"

class GoldShopDefinition;
class ZoEventDefinition;

/// Sells what the present event's shop has. The server takes the price and keeps the order open until the
/// game says whether the goods came, so that a crash on the way loses nothing: what was paid and never
/// arrived comes at the next start.
struct EventShopMgr {
    /// False while an order of something limited is under way.
    static bool CloudByItem(const std::string& id, bool limit);
    /// Asks first.
    static void TryMakePurchase(Ptr<GoldShopDefinition> goods);
    static Task<> Purchase(std::string id, bool limitItem);
    /// The event has come again: what was sold in earlier runs counts no more.
    static void SellAnew(const ZoEventDefinition& event);
    /// After a sign-in: brings the orders of earlier runs to their end.
    static Task<> SettleOrders();

private:
    /// Goods, price and order are on disk together before the server forgets it.
    static Task<> Deliver(ShopOrder order, bool isCounted);
    static bool DeliverOrder(const ShopOrder& order, bool isCounted);
    /// What the server keeps, it has taken already.
    static bool CheckCost(const GoldShopDefinition& goods);
    static Task<> CompleteOrder(ShopOrder order, bool complete);
};
