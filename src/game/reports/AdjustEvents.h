#pragma once
#include <string>

/// Reports each milestone to the analytics once in a player's life.
struct AdjustEvents {
    static void OnLaunch();
    /// Call it after counting the purchase.
    static void OnPurchase();
    static void OnLevelComplete(const std::string& levelId);
    static void OnHomeUnlock();
    static void OnChestOpenedWithGem();
};
