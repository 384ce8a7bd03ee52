#pragma once
#include <string>

#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "server/client/ShopOrder.h"

class GoldShopDefinition;
class ZoEventDefinition;

/// Sells the current event shop's goods. The server takes the price and keeps the order open until the game
/// confirms delivery, so that a crash in between loses nothing: goods that were paid for but never arrived
/// come at the next start.
struct EventShopMgr {
    /// False while an order of a limited item is under way.
    static bool CloudByItem(const std::string& id, bool limit);
    /// Asks the player first.
    static void TryMakePurchase(Ptr<GoldShopDefinition> goods);
    static Task<> Purchase(std::string id, bool limitItem);
    /// For when the event returns: sales of earlier runs no longer count.
    static void SellAnew(const ZoEventDefinition& event);
    /// After a sign-in: completes the orders of earlier runs.
    static Task<> SettleOrders();

private:
    /// Goods, price and order are all on disk before the server forgets the order.
    static Task<> Deliver(ShopOrder order, bool isCounted);
    static bool DeliverOrder(const ShopOrder& order, bool isCounted);
    /// The server has already taken currencies that it keeps.
    static bool CheckCost(const GoldShopDefinition& goods);
    static Task<> CompleteOrder(ShopOrder order, bool complete);
};
