#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "features/QuickEggOrder.h"

/// What must not be forgotten between the game and its server: paid actions that the server has yet to
/// confirm, and rewards of the server that the player has had.
struct ServerOrderMgr {
    struct Statics {
        Map<std::string, QuickEggOrder> QuickEggOrders;  // by their id
        List<std::string> ServerRewards;                 // "Server_Reward_" and the reward's id
    };
    static Statics& S() { return Static<Statics>(); }

    static void SaveOrders();
    /// Takes over what was saved; once the save is there.
    static void Load();
};
