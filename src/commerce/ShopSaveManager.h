#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "save/records/ShopRecords.h"

class PremiumCurrencyPackDefinition;

/// What the shops remember of the player. It is saved with the player's record.
struct ShopSaveManager {
    using Ids = std::vector<std::string>;
    std::array<bool, 7> PremiumLands{};  // of the camp
    bool DidPurchaseStarterPack = false;
    Ids PlayerActivatedUnlocks;  // rows of the catalogues that needed stars
    Ids HardCoinIDsPurchased;    // products that are sold once
    // Offers.
    Ids EventTimedOffersPurchased, PurchasedTimedBundleChests, PurchasedProgressionDupes;
    std::vector<SaveData_ShopLimitedItem> ShopLimitedItems;
    std::vector<SaveData_TimedShopEntry> SmartTimedShopEntries;  // what Zozi has with him
    // By the save id of a product: when it was bought last, in Unix seconds, and how often.
    Map<std::string, uint64_t> IapBuyTime;
    Map<std::string, int64_t> ShopBuyCnt;

    static ShopSaveManager& S() { return Static<ShopSaveManager>(); }
    static bool Has(const Ids& ids, const std::string& id) { return std::ranges::count(ids, id) > 0; }
    static void AddOnce(Ids& ids, const std::string& id) {
        if (!Has(ids, id)) ids.push_back(id);
    }
    static bool DidPurchasePremiumLand(int land) {  // 1 to 7
        return land >= 1 && land <= 7 && S().PremiumLands[size_t(land - 1)];
    }
    static bool HasPurchasedTimedBundleChest(const std::string& id) {
        return Has(S().PurchasedTimedBundleChests, id);
    }
    static bool DidPlayerActivateUnlock(const std::string& saveId) {
        return Has(S().PlayerActivatedUnlocks, saveId);
    }
    static void NewUnlockActivated(const std::string& saveId);

    // How often something limited was bought.
    static int LimitedPurchases(const std::string& key);
    static void CountLimitedPurchase(const std::string& key);

    // ---- What the store sells ----
    static void PurchaseMade(const PremiumCurrencyPackDefinition& pack);
    static void SavePurchaseTimeStamp(const std::string& saveId);
    /// Until it can be bought again.
    static double SecondsToWait(const PremiumCurrencyPackDefinition& pack);

    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
};
