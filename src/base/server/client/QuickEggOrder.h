#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Fields.h"

/// A paid action whose price the server charges. It is saved before it is sent, so that nothing is
/// paid twice or for nothing.
struct QuickEggOrder {
    static constexpr const char *k_quickEgg = "MP_QE", *k_addOrb = "MP_ORB", *k_makeOrb = "ORB_MAKE",
                                *k_mergeOrb = "ORB_MERGE", *k_unlockByGold = "UnlockByGold",
                                *k_sortOrb = "ORB_SORT", *k_deeperPool = "MP_UPGRADE",
                                *k_serverReward = "Server_reward";

    std::string OrderId;
    std::string OrderType = k_quickEgg;
    int EggCnt = 0;          // number of items paid for, or the price
    int OrderStatus = 0;     // 1: charged by the game, 4: settled
    int64_t Stamp = 0;       // when it was made, in Unix seconds by the server's clock
    uint16_t FeatureId = 0;  // the magic feature that pays with its time, or the pool's level before

    static void Describe(Fields<QuickEggOrder>& fields) {
        using T = QuickEggOrder;
        fields.Add<&T::OrderId>().Add<&T::OrderType>().Add<&T::EggCnt>();
        fields.Add<&T::OrderStatus>().Add<&T::Stamp>().Add<&T::FeatureId>();
    }
};
