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

/// What the shops remember about the player, saved with the player's record.
struct ShopSaveManager {
    using Ids = std::vector<std::string>;
    std::array<bool, 7> PremiumLands{};  // lands of the camp
    bool DidPurchaseStarterPack = false;
    Ids PlayerActivatedUnlocks;  // unlocked rows of the catalogues
    Ids HardCoinIDsPurchased;    // products that were bought before
    // Offers.
    Ids EventTimedOffersPurchased, PurchasedTimedBundleChests, PurchasedProgressionDupes;
    std::vector<SaveData_ShopLimitedItem> ShopLimitedItems;
    std::vector<SaveData_TimedShopEntry> SmartTimedShopEntries;  // Zozi's current offers
    // By a product's save id: when it was last bought, in Unix seconds, and how often. Purchases from the
    // server are counted there, and reported at the sign-in.
    Map<std::string, uint64_t> IapBuyTime, BonusShopBuyTime;
    Map<std::string, int64_t> ShopBuyCnt, BonusShopBuyCnt;
    // Payments.
    Ids UncheckedOrders;                         // of the device's store; never deleted
    Ids DeliveredReceipt;                        // not yet reported to the server
    Map<std::string, std::string> IapIndicator;  // store id -> the product that is really being bought
    // Orders by id, sent to the server but not completed.
    Map<std::string, ShopOrder> EventShopOrder;
    // Orders of older games: some are only passed on from save to save, others have a file of their own.
    Map<std::string, ::QuickEggOrder> QuickEggOrder;
    Map<std::string, ::EventChargerOrder> EventChargerOrder;

    static ShopSaveManager& S() { return Static<ShopSaveManager>(); }
    static bool Has(const Ids& ids, const std::string& id) { return std::ranges::count(ids, id) > 0; }
    /// True if it wasn't there yet.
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

    // How often a limited product was bought.
    static int LimitedPurchases(const std::string& key);
    static void CountLimitedPurchase(const std::string& key);

    // ---- What the store sells ----
    static void SavePurchaseTimeStamp(const std::string& saveId);
    static void SavePurchaseTimeStamp_Server(const std::string& saveId);
    // 0 if it was never bought.
    static int64_t GetShopPurchaseCnt(const std::string& saveId, bool isOfServer = false);
    static uint64_t GetPurchaseTimeStamp(const std::string& saveId, bool isOfServer = false);
    /// Applies what the server said at the sign-in.
    static void InitServerData();

    // ---- A payment, from its start to its end. All but `DeliverOrder` save at once ----
    /// Records that paying for that product of the store now pays for this one of the game.
    static void AddIapIndicator(const std::string& storeId, const std::string& cindleId);
    static void PayComplete(const std::string& storeId);
    static bool HasDeliveredOrder(const std::string& receiptId) {
        return Has(S().DeliveredReceipt, receiptId);
    }
    /// Call it in the frame in which the goods arrive, so that both are saved together.
    static void DeliverOrder(const std::string& receiptId) { S().DeliveredReceipt.push_back(receiptId); }
    static void RemoveCompletedOrder(const std::string& receiptId);

    /// Purchases made while the clock was ahead must not delay the next ones too long. Only the true time can
    /// tell this from a clock that is behind.
    static void ForgetTimesAhead();
    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
    static void SaveEventChargerOrder();  // saved to their own file

    // ---- Products sold for money, on the floor above: commerce/ShopSaveManager_Products.cpp ----
    static void HardCoinPurchaseMade(const PremiumCurrencyPackDefinition& pack);
    static bool HardCoinEverPurchased(const PremiumCurrencyPackDefinition& pack);
    /// Call it when a payment starts: records which product it is for, if several share one in the store.
    static void PreparePayForPack(const PremiumCurrencyPackDefinition& pack);
    /// What to deliver for that product of the store; none if it no longer exists in the game.
    static Ptr<PremiumCurrencyPackDefinition> GetPremiumPackFromMasterPack(
        Ptr<PremiumCurrencyPackDefinition> pack);
    /// For developers: pretends that the product was bought that much later.
    static void Debug_ChangeIapTimeStamp(const std::string& cindleId, int seconds);
};
