#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "save/records/ShopRecords.h"
#include "server/client/EventChargerOrder.h"
#include "server/client/QuickEggOrder.h"
#include "server/client/ShopOrder.h"

class PremiumCurrencyPackDefinition;

/// What the shops remember of the player. It is saved with the player's record.
struct ShopSaveManager {
    using Ids = std::vector<std::string>;
    std::array<bool, 7> PremiumLands{};  // of the camp
    bool DidPurchaseStarterPack = false;
    Ids PlayerActivatedUnlocks;  // rows of the catalogues that needed stars
    Ids HardCoinIDsPurchased;    // products that were bought before
    // Offers.
    Ids EventTimedOffersPurchased, PurchasedTimedBundleChests, PurchasedProgressionDupes;
    std::vector<SaveData_ShopLimitedItem> ShopLimitedItems;
    std::vector<SaveData_TimedShopEntry> SmartTimedShopEntries;  // what Zozi has with him
    // By the save id of a product: when it was bought last, in Unix seconds, and how often. What the server
    // sells is counted there, and told at the sign-in.
    Map<std::string, uint64_t> IapBuyTime, BonusShopBuyTime;
    Map<std::string, int64_t> ShopBuyCnt, BonusShopBuyCnt;
    // Payments.
    Ids UncheckedOrders;                         // of the device's store; they are never forgotten
    Ids DeliveredReceipt;                        // what the server has yet to hear of
    Map<std::string, std::string> IapIndicator;  // store id to the product that is paid for as that one
    // Orders by id: sent to the server, and not completed.
    Map<std::string, ShopOrder> EventShopOrder;
    // The same of older games, which only go on from save to save, and those of a file of their own.
    Map<std::string, ::QuickEggOrder> QuickEggOrder;
    Map<std::string, ::EventChargerOrder> EventChargerOrder;

    static ShopSaveManager& S() { return Static<ShopSaveManager>(); }
    static bool Has(const Ids& ids, const std::string& id) { return std::ranges::count(ids, id) > 0; }
    /// Whether it wasn't there.
    static bool AddOnce(Ids& ids, const std::string& id) {
        if (Has(ids, id)) return false;
        ids.push_back(id);
        return true;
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
    static void HardCoinPurchaseMade(const PremiumCurrencyPackDefinition& pack);
    static bool HardCoinEverPurchased(const PremiumCurrencyPackDefinition& pack);
    /// The first purchase may.
    static bool BringsTwiceTheGems(const PremiumCurrencyPackDefinition& pack);
    /// It is sold only once, and the player has it.
    static bool HasForGood(const PremiumCurrencyPackDefinition& pack);
    static void SavePurchaseTimeStamp(const std::string& saveId);
    static void SavePurchaseTimeStamp_Server(const std::string& saveId);
    // 0 for what was never bought.
    static int64_t GetShopPurchaseCnt(const std::string& saveId, bool isOfServer = false);
    static uint64_t GetPurchaseTimeStamp(const std::string& saveId, bool isOfServer = false);
    /// Until it can be bought again.
    static double SecondsToWait(const PremiumCurrencyPackDefinition& pack);
    /// For developers: as if the product had been bought so much later.
    static void Debug_ChangeIapTimeStamp(const std::string& cindleId, int seconds);
    /// Takes over what the server said at the sign-in.
    static void InitServerData();

    // ---- A payment, from its start to its end. All but `DeliverOrder` save at once ----
    /// Remembers which product is paid for, when several share one in the store.
    static void PreparePayForPack(const PremiumCurrencyPackDefinition& pack);
    static void AddIapIndicator(const std::string& storeId, const std::string& cindleId);
    static void PayComplete(const std::string& storeId);
    /// What is to be delivered for that product of the store; none for one that the game no longer has.
    static Ptr<PremiumCurrencyPackDefinition> GetPremiumPackFromMasterPack(
        Ptr<PremiumCurrencyPackDefinition> pack);
    static bool HasDeliveredOrder(const std::string& receiptId) {
        return Has(S().DeliveredReceipt, receiptId);
    }
    /// Called in the frame in which the goods come, so that they are saved together.
    static void DeliverOrder(const std::string& receiptId) { S().DeliveredReceipt.push_back(receiptId); }
    static void RemoveCompletedOrder(const std::string& receiptId);

    /// Who bought with a clock that ran ahead waits no longer than usual. Only the true time tells that from
    /// a device that is behind.
    static void ForgetTimesAhead();
    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
    static void SaveEventChargerOrder();  // in their own file
};
