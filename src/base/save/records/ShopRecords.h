#pragma once
#include "engine/text/DateTime.h"
#include "save/records/RecordCodec.h"

// How the shops are saved. Offers name an object by its template.

/// A pass that gives gems each day, or a month card.
struct SaveData_DailyPass {
    static constexpr int Format = 3;
    int GemsPerDay = 0, TotalDaysStartedWith = 0, DaysCollected = 0, DaysLeftToCollect = 0;
    DateTime CreationTime, LastCollectedTime, LastUpdatedTime, EndTime;  // UTC
    std::string StoreProductId;

    void Describe(auto& a) {
        bool isUtc = a.Version(Format, {-1}) > 0 || !a.isTree;
        a.Try(
            [&] {
                a(GemsPerDay, {0});
                a(TotalDaysStartedWith, {1});
                a(DaysCollected, {2});
                a(DaysLeftToCollect, {3});
                DescribeTime(a, CreationTime, {.key = 4, .asText = true}, isUtc);
                DescribeTime(a, LastCollectedTime, {.key = 5, .asText = true}, isUtc);
                if (a.isReader) LastUpdatedTime = LastCollectedTime;
                DescribeTime(a, LastUpdatedTime, {.key = 6, .since = 2, .asText = true, .orZero = true},
                             isUtc);
                if (a.isReader && a.isTree) EndTime = DateTime::UtcNow();
                DescribeTime(a, EndTime, {.key = 7, .since = 3, .asText = true}, true);
                a(StoreProductId, {.key = 8, .since = 3});
            },
            [&](const std::exception& error, int) { BeginAnew(error); });
    }

private:
    void BeginAnew(const std::exception& error);
    static void DescribeTime(auto& a, DateTime& time, Saved at, bool isUtc) {
        int64_t ticks = time.Ticks();
        a(ticks, at);
        if (a.isReader) time = TimeOf(ticks, isUtc);
    }
    /// Invalid dates become the start of the calendar.
    static DateTime TimeOf(int64_t ticks, bool isUtc);
};

/// A slot of the timed shop.
struct SaveData_TimedShopEntry {
    static constexpr int Format = 1;
    std::string m_timedShopId, m_prefabId;
    int m_saleLimit = 0, m_timesPurchased = 0;

    std::string LocalId() const { return m_timedShopId; }
    void Describe(auto& a) {
        a(m_timedShopId, {0});
        a(m_prefabId, {1});
        a(m_saleLimit, {2});
        a(m_timesPurchased, {3});
    }
};

/// How often a limited thing was bought.
struct SaveData_ShopLimitedItem {
    static constexpr int Format = 1;
    std::string m_prefabId;
    int m_totalPurchased = 0;

    std::string LocalId() const { return m_prefabId; }
    void Describe(auto& a) {
        a(m_prefabId, {0});
        a(m_totalPurchased, {1});
    }
};

/// A known gift, and its buyer.
struct SaveData_GiftMetaInfo {
    static constexpr int Format = 1;
    std::string GiftId;
    int64_t buyer = 0;

    std::string LocalId() const { return GiftId; }
    void Describe(auto& a) {
        a(GiftId, {0});
        a(buyer, {1});
    }
};

/// A gift pack that was offered to the player.
struct SaveData_GiftPack {
    static constexpr int Format = 1;
    std::string GiftId;
    int64_t GiftUID = 0;
    bool purchased = false;

    std::string LocalId() const { return std::to_string(GiftUID); }
    void Describe(auto& a) {
        a(GiftId, {0});
        a(GiftUID, {1});
        a(purchased, {2});
    }
};

/// Permanent price increases in the shops.
struct SaveData_PermaCostIncs {
    static constexpr int Format = 1;
    Map<std::string, int> PermaIncrements;  // by the tag in the shop

    void Describe(auto& a) { a(PermaIncrements, {0}); }
};

struct SaveData_Shop {
    static constexpr int Format = 22;
    std::vector<std::string> UnlocksActivatedByPlayer;
    std::vector<std::string> HardCoinIDsPurchased;  // of the packs that are only sold once
    std::optional<SaveData_DailyPass> m_dailyPass;
    std::vector<SaveData_DailyPass> m_monthCard;
    bool DidPurchaseStarterPack = false;
    bool DidPurchasePremiumLand = false, DidPurchasePremiumLand2 = false, DidPurchasePremiumLand3 = false,
         DidPurchasePremiumLand4 = false, DidPurchasePremiumLand5 = false, DidPurchasePremiumLand6 = false,
         DidPurchasePremiumLand7 = false;
    std::vector<std::string> EventTimedOffersPurchased, PurchasedTimedBundleChests, PurchasedProgressionDupes;
    std::vector<SaveData_TimedShopEntry> SmartTimedShopEntries;
    std::vector<SaveData_ShopLimitedItem> ShopLimitedItems;
    std::vector<SaveData_GiftMetaInfo> GiftRecords;
    std::vector<SaveData_GiftPack> GiftItems;
    std::vector<std::string> m_waitDeliverGifts;  // paid for, but not delivered yet

    // For purchases with real money.
    std::vector<std::string> unCheckedOrders, m_deliveredReceipt;
    /// JSON like the next two. Empty in older records: see `GetIndicatorFromDB`.
    std::string m_iapIndicator;
    std::string m_iapBuyTime = "{}", m_shopBuyCnt = "{}";

    // Orders not yet confirmed by the server, as JSON.
    std::string m_eventShopOrders, m_quickEggOrders;
    std::string m_eventOfferKey;

    /// The indicator of players whose records don't have it yet; otherwise empty.
    static std::string GetIndicatorFromDB();

    void Describe(auto& a) {
        a(UnlocksActivatedByPlayer, {0});
        a(HardCoinIDsPurchased, {.key = 1, .since = 2});
        a(m_dailyPass, {.key = 2, .since = 3});
        a(DidPurchasePremiumLand, {.key = 3, .since = 4});
        a(DidPurchaseStarterPack, {.key = 4, .since = 5});
        a(EventTimedOffersPurchased, {.key = 5, .since = 6});
        a(PurchasedTimedBundleChests, {.key = 6, .since = 7});
        a(PurchasedProgressionDupes, {.key = 7, .since = 8});
        a(SmartTimedShopEntries, {.key = 8, .since = 9, .byId = true, .unlessEmpty = true});
        a(DidPurchasePremiumLand2, {.key = 9, .since = 10});
        a(DidPurchasePremiumLand3, {.key = 10, .since = 10});
        a(ShopLimitedItems, {.key = 11, .since = 11, .byId = true, .unlessEmpty = true});
        a(DidPurchasePremiumLand4, {.key = 12, .since = 12});
        a(DidPurchasePremiumLand5, {.key = 13, .since = 12});
        a(DidPurchasePremiumLand6, {.key = 14, .since = 12});
        a(DidPurchasePremiumLand7, {.key = 15, .since = 12});
        a(GiftRecords, {.key = 16, .since = 13, .byId = true, .unlessEmpty = true});
        a(GiftItems, {.key = 17, .since = 13, .byId = true, .unlessEmpty = true});
        a(unCheckedOrders, {.key = 18, .since = 14});
        a(m_iapIndicator, {.key = 19, .since = 15, .unlessEmpty = true});
        a(m_deliveredReceipt, {.key = 20, .since = 16});
        a(m_monthCard, {.key = 21, .since = 17, .unlessEmpty = true});
        a(m_iapBuyTime, {.key = 22, .since = 18});
        a(m_shopBuyCnt, {.key = 23, .since = 18});
        a(m_waitDeliverGifts, {.key = 24, .since = 19});
        a(m_eventShopOrders, {.key = 25, .since = 20});
        a(m_quickEggOrders, {.key = 26, .since = 21});
        a(m_eventOfferKey, {.key = 27, .since = 22});
    }
};

/// How often each thing was bought, by its displayed name. Its file is "PurchaseHistory".
struct SaveData_PurchaseHistory {
    static constexpr int Format = 0;
    Map<std::string, int> PurchasedItems;

    void Describe(auto& a) { a(PurchasedItems, {.key = 0, .unlessEmpty = true}); }
};
