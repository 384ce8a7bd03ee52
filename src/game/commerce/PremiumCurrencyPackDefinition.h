#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "commerce/IBundleService.h"
#include "commerce/PaidProduct.h"
#include "data/TableNames.h"
#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"

struct StoreItem;

/// Where the shops show a product.
ENUM(ShopTag, Func = 0, ChaoZhi = 1, TeHui = 2, XianShi = 4, YouZhi = 8, MonthCard = 16, ZhengQi = 32)

/// A product that is sold for money: a row of the table "DataCatalogDragonGems" or "DataGold".
class PremiumCurrencyPackDefinition {
public:
    std::string CindleID;                             // its key
    std::string SaveID;                               // under which its purchases are remembered
    std::string GooglePlayProductID, AppleProductID;  // the stores' names of it
    std::string QUDAO_ID;                             // on the product server of the device's SDK
    TermName ItemName;
    TemplateName IconPrefab, ParticlesOnGotGemsDialog;
    float Cost = 0;    // in yuan
    int Price_CN = 0;  // the same in whole ones, of the older table; given; nothing in the game reads it
    ::ProductType ProductType{};

    int NumberOfGems = 0, NumberOfSliver = 0, NumberOfCopper = 0;  // gems a day, for a month card
    int GoldenGear = 0, SilverGear = 0, CopperGear = 0;
    std::vector<BundleItem> BundleItems;

    int SubscriptionDays = 0;
    std::array<int, 3> DailyRewards{};  // of a month card: gems, silver, how many chalices fit
    bool FirstDouble = false;           // the first purchase gives twice the gems
    int FirstSilverNumber = 0;
    uint64_t CoolDown = 0;  // seconds

    ShopTag _ShopTag = ShopTag::Func;
    int SortMain = 0, SortTag = 0, UIColor = 0, ValueStamp = 0;
    std::string ValueStampText, SizzleTextLocKey, DebugAnalyticsStoreItemName;
    bool LimitToOne = false, IsCurrencyPack = false;
    std::vector<std::string> Tags;
    bool NewPack = false;  // of the newer table
    bool _IsSoldOut = false;
    CallName Condition;  // shown only while this behaviour says so; empty for always
    std::vector<std::string> ConditionParams;
    bool CheckCondition() const;

    /// As players read it.
    std::string Name() const;
    /// The same when he is asked to buy it: a product of the older table that is an object bears its name.
    std::string NameInQuestion() const;

    // As the store says, once it has answered.
    std::string LocalizedCost = "???";
    std::string LocalizedProductName = "???";  // given; nothing in the game reads it
    bool updatedWithRemote = false, IsFree = false;

    /// A product that the store doesn't know: it is paid for as another one, whose store id it has.
    bool IsSlave = false;

    // ---- Buying ----
    /// It would fill what is full. The player is told.
    bool IsForNothing() const;
    /// Asks the player first. Who is in a shop comes back to it.
    void TryMakePurchase() const { TryMakePurchase("", {}, true); }
    void TryMakePurchaseNotFromShop() const { TryMakePurchase("", {}, false); }
    /// With a callback, that one hears the answer, and nothing is bought.
    void TryMakePurchase(std::string body, Callback<void(bool)> callback, bool fromShop) const;

    // ---- All of them ----
    static void LoadDefinitions();
    static void LoadNewDefinitions();
    static void Register();
    static const List<Ptr<PremiumCurrencyPackDefinition>>& Definitions();
    /// None for an unknown product.
    static Ptr<PremiumCurrencyPackDefinition> Find(const std::string& cindleId);
    /// The first that has this name in the store.
    static Ptr<PremiumCurrencyPackDefinition> GetDefinitions(const std::string& storeId);
    /// What cannot be had any more comes last.
    static List<Ptr<PremiumCurrencyPackDefinition>> GetAllNewMonthCard();
    /// Lands 1 to 3, and those that were added later.
    static Ptr<PremiumCurrencyPackDefinition> GetPremiumLand(int land);
    /// A product of its own that costs as much as another one. None when that one is missing.
    static Ptr<PremiumCurrencyPackDefinition> AddNewDefinitionFromInstance(const std::string& targetId,
                                                                           const std::string& newId);
    /// Prices and names, as the store has them now.
    static void UpdateWithRemoteStoreData(const std::vector<StoreItem>& products);

    // ---- What it is. Lands 1 to 3 come before the others: "2b" is no number ----
    bool IsPremiumLand() const { return CindleID == "premium_land"; }
    bool IsPremiumLand2() const {
        return CindleID == "premium_land_2a" || CindleID == "premium_land_2b" ||
               CindleID == "premium_land_2c";
    }
    bool IsPremiumLand3() const { return CindleID == "premium_land_3"; }
    bool IsPremiumLandAdd() const { return CindleID.starts_with("premium_land_"); }
    /// Which of the camp's lands it is, from 1; 0 for anything else.
    int PremiumLandIndex() const;
    bool IsStarterPack() const { return CindleID == "starter_pack"; }
    bool IsGiftPack() const { return CindleID.starts_with("ItemLimit_"); }
    bool IsBabyDragonPack() const { return CindleID == "baby_dragons_1"; }
    bool IsBabyDragonPack2() const { return CindleID == "baby_dragons_2"; }
    bool IsAlarmBonus() const { return CindleID.starts_with("alarm_bonus_"); }
    bool IsEventOffer() const { return CindleID == "event_offer"; }
    bool IsTimedBundle() const { return CindleID.starts_with("timedbundlechest_"); }
    bool IsServerTimedBundle() const { return CindleID.starts_with("timelimit_offer_"); }
    bool IsServerLimitShop() const { return CindleID.starts_with("SL_"); }
    bool IsCRMOffer() const { return CindleID.starts_with("crm_offer"); }
    bool IsCRMPremiumLandOffer() const { return CindleID.starts_with("crm_premium_land_offer"); }
    static constexpr const char *k_poolRefill = "MP_Refill", *k_poolUpgrade = "MP_Upgrade";
    bool IsMagicPoolBundle() const { return CindleID.starts_with("MP_"); }
    bool IsMonthCard() const { return _ShopTag == ShopTag::MonthCard; }
    bool IsSubscription() const { return SubscriptionDays > 0; }
    bool IsGearPack() const { return GoldenGear > 0; }
    bool IsGoldGearPack() const { return IsGearPack() && NumberOfSliver > 0; }
    bool IsSilverGearPack() const { return IsGearPack() && NumberOfSliver < 1 && SilverGear > 0; }
    /// "Gold", "Silver" or "Copper" for a pack with steam, eggs or bubbles, which looks like it; else empty.
    std::string GearKind() const;
    /// The template of its ticket.
    std::string FramePrefabId() const;
};
