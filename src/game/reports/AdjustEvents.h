#pragma once
#include <string>

/// Tells the analytics once in a player's life of each milestone.
struct AdjustEvents {
    static void OnLaunch();
    /// After it was counted.
    static void OnPurchase();
    static void OnLevelComplete(const std::string& levelId);
    static void OnHomeUnlock();
    static void OnChestOpenedWithGem();
};
