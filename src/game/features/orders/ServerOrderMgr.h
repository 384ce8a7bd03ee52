#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Object.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "server/client/QuickEggOrder.h"

/// What the game and its server must not forget: paid actions that the server hasn't confirmed yet, and the
/// server's rewards that the player has received.
///
/// An order is on disk before its request is sent. Once its effect is in the game it is settled, and leaves
/// the disk in the save that contains the effect. Open orders are reported to the server after a while, or at
/// the next start if the game was killed, and the server then charges nothing for them.
class ServerOrderMgr : public Object {
public:
    struct Statics {
        Map<std::string, QuickEggOrder> QuickEggOrders;  // by id
        List<std::string> ServerRewards;                 // "Server_Reward_" plus the reward's id
        Task<> settling;  // settles what an earlier run left open; afterwards the balances are the server's
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- The life of an order ----
    /// Doesn't open it yet. Its id is never reused, whatever the clock does: the server would mistake the new
    /// order for the old one, which is already paid or refunded.
    static QuickEggOrder Create(const char* type, const std::string& name, int count, int featureId = 0);
    /// False if it couldn't be written: then it must not be sent.
    static Task<bool> Open(QuickEggOrder order);
    /// The same for an order whose price the game has just charged, so that both are in one save.
    static Task<bool> OpenCharged(QuickEggOrder order);
    /// Its effect is in the game, and will be in the next save. False if it was already settled.
    static bool Settle(const std::string& orderId);
    /// Whether there is one of that type whose result is still unknown.
    static bool IsOpen(std::string_view type);
    /// For orders that the server has refused or refunded.
    static void Drop(const std::string& orderId);

    static void SaveOrders();
    /// Reads the saved orders, once the save is loaded.
    static void Load();
    /// For when another save is loaded. The rewards stay.
    static void Clear() { S().QuickEggOrders.Clear(); }
    /// Settles what an earlier run left open, and adopts the server's balances.
    static Task<> QueryUnConsumedOrder();
    /// For cells bought with gems: charges for those that the server opened, and refunds
    /// those it never heard of.
    static Task<> QueryUnlockOrders(List<std::string> orders, int64_t timeStamp);
    /// Confirms that the effect of a quick egg's order is safely stored. False without an answer.
    static Task<bool> CompleteOrders(std::string orderId);
    static void Register();

private:
    static Task<> TakeBack(List<std::string> orders);
    static Task<> TakeBackUnlessSettled(std::string orderId);
};
