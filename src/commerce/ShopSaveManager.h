#pragma once
#include <array>

#include "engine/core/Static.h"

/// What the player has bought for good.
struct ShopSaveManager {
    std::array<bool, 7> PremiumLands{};  // of the camp

    static ShopSaveManager& S() { return Static<ShopSaveManager>(); }
    static bool DidPurchasePremiumLand(int land) {  // 1 to 7
        return land >= 1 && land <= 7 && S().PremiumLands[size_t(land - 1)];
    }
};
