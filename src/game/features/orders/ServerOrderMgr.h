#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Object.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "server/client/QuickEggOrder.h"

/// What must not be forgotten between the game and its server: paid actions that the server has yet to
/// confirm, and rewards of the server that the player has had.
///
/// An order is on disk before its request goes out. Once its effect is there it is settled, and leaves the
/// disk in the save that brings the effect. What stays open is told to the server after a while, or, when the
/// game was killed, at the next start: it takes nothing for it.
class ServerOrderMgr : public Object {
public:
    struct Statics {
        Map<std::string, QuickEggOrder> QuickEggOrders;  // by their id
        List<std::string> ServerRewards;                 // "Server_Reward_" and the reward's id
        Task<> settling;  // of what an earlier run left open; from its end on the balances are the server's
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- The life of an order ----
    /// Not yet open. Its id never comes again, whatever the clock does: the server would take the new order
    /// for the old one, which is paid, or was taken back.
    static QuickEggOrder Create(const char* type, const std::string& name, int count, int featureId = 0);
    /// False when it couldn't be written: then it must not be sent.
    static Task<bool> Open(QuickEggOrder order);
    /// The same for one whose price the game has just charged: both are in one save.
    static Task<bool> OpenCharged(QuickEggOrder order);
    /// Its effect is in the game, and will be in the next save. False when that was so before.
    static bool Settle(const std::string& orderId);
    /// Whether there is one of that type whose effect isn't known yet.
    static bool IsOpen(std::string_view type);
    /// The server refused it, or gave back its price.
    static void Drop(const std::string& orderId);

    static void SaveOrders();
    /// Takes over what was saved; once the save is there.
    static void Load();
    /// Another save comes. The rewards stay.
    static void Clear() { S().QuickEggOrders.Clear(); }
    /// Settles what an earlier run left open, and takes the server's word on the balances.
    static Task<> QueryUnConsumedOrder();
    /// Of cells that are paid with gems: charges for those that the server opened, and pays back what it
    /// never heard of.
    static Task<> QueryUnlockOrders(List<std::string> orders, int64_t timeStamp);
    /// The effect of a quick egg's order is safe. False without an answer.
    static Task<bool> CompleteOrders(std::string orderId);
    static void Register();

private:
    static Task<> TakeBack(List<std::string> orders);
    static Task<> TakeBackUnlessSettled(std::string orderId);
};
