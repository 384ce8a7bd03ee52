#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "engine/core/Static.h"
#include "save/records/ShopRecords.h"

/// What the player has bought for good.
struct ShopSaveManager {
    std::array<bool, 7> PremiumLands{};  // of the camp
    bool DidPurchaseStarterPack = false;
    std::vector<std::string> PurchasedTimedBundleChests;  // offers
    std::vector<std::string> PlayerActivatedUnlocks;      // rows of the catalogues that needed stars
    std::vector<SaveData_ShopLimitedItem> ShopLimitedItems;
    std::vector<SaveData_TimedShopEntry> SmartTimedShopEntries;  // what Zozi has with him

    static ShopSaveManager& S() { return Static<ShopSaveManager>(); }
    static bool DidPurchasePremiumLand(int land) {  // 1 to 7
        return land >= 1 && land <= 7 && S().PremiumLands[size_t(land - 1)];
    }
    static bool HasPurchasedTimedBundleChest(const std::string& id) {
        return std::ranges::count(S().PurchasedTimedBundleChests, id) > 0;
    }
    static bool DidPlayerActivateUnlock(const std::string& saveId) {
        return std::ranges::count(S().PlayerActivatedUnlocks, saveId) > 0;
    }
    static void NewUnlockActivated(const std::string& saveId);

    // How often something limited was bought.
    static int LimitedPurchases(const std::string& key);
    static void CountLimitedPurchase(const std::string& key);
};
