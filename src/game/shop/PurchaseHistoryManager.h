#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// How often the player has bought each thing with the game's currencies, by its displayed name.
struct PurchaseHistoryManager {
    Map<std::string, int> PurchaseHistory;

    static PurchaseHistoryManager& S() { return Static<PurchaseHistoryManager>(); }
    static int GetPurchaseCount(const std::string& name) {
        const int* count = S().PurchaseHistory.Find(name);
        return count ? *count : 0;
    }
    static void IncPurchaseCount(const std::string& name) { ++S().PurchaseHistory.GetOrAdd(name); }
};
