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

/// Where the shops list a product.
ENUM(ShopTag, Func = 0, ChaoZhi = 1, TeHui = 2, XianShi = 4, YouZhi = 8, MonthCard = 16, ZhengQi = 32)

/// A product sold for money: a row of the table "DataCatalogDragonGems" or "DataGold".
class PremiumCurrencyPackDefinition {
public:
    std::string CindleID;                             // its key
    std::string SaveID;                               // the key of its purchase records
    std::string GooglePlayProductID, AppleProductID;  // the stores' names for it
    std::string QUDAO_ID;                             // its id on the product server of the device's SDK
    TermName ItemName;
    TemplateName IconPrefab, ParticlesOnGotGemsDialog;
    float Cost = 0;    // in yuan
    int Price_CN = 0;  // the same in whole yuan, from the older table; given; nothing in the game reads it
    ::ProductType ProductType{};

    int NumberOfGems = 0, NumberOfSliver = 0, NumberOfCopper = 0;  // gems per day, for a month card
    int GoldenGear = 0, SilverGear = 0, CopperGear = 0;
    std::vector<BundleItem> BundleItems;

    int SubscriptionDays = 0;
    std::array<int, 3> DailyRewards{};  // of a month card: gems, silver, extra room for chalices
    bool FirstDouble = false;           // the first purchase gives double gems
    int FirstSilverNumber = 0;
    uint64_t CoolDown = 0;  // seconds

    ShopTag _ShopTag = ShopTag::Func;
    int SortMain = 0, SortTag = 0, UIColor = 0, ValueStamp = 0;
    std::string ValueStampText, SizzleTextLocKey, DebugAnalyticsStoreItemName;
    bool LimitToOne = false, IsCurrencyPack = false;
    std::vector<std::string> Tags;
    bool NewPack = false;  // from the newer table
    bool _IsSoldOut = false;
    CallName Condition;  // only shown while this behaviour allows it; empty for always
    std::vector<std::string> ConditionParams;
    bool CheckCondition() const;

    /// As shown to players.
    std::string Name() const;
    /// The same in the purchase question: an object from the older table is called by its own name.
    std::string NameInQuestion() const;

    // From the store, once it has answered.
    std::string LocalizedCost = "???";
    std::string LocalizedProductName = "???";  // given; nothing in the game reads it
    bool updatedWithRemote = false, IsFree = false;

    /// Unknown to the store: it is paid for as another product, whose store id it has.
    bool IsSlave = false;

    // ---- Buying ----
    /// Possible for the first purchase only.
    bool BringsTwiceTheGems() const;
    /// Whether it is sold only once, and the player has it.
    bool IsOwned() const;
    /// How long until it can be bought again.
    double SecondsToWait() const;
    /// Whether it would fill something that is already full. Tells the player.
    bool IsForNothing() const;
    /// Asks the player first, and then returns to the shop that they came from.
    void TryMakePurchase() const { TryMakePurchase("", {}, true); }
    void TryMakePurchaseNotFromShop() const { TryMakePurchase("", {}, false); }
    /// With a callback, that one gets the answer, and nothing is bought.
    void TryMakePurchase(std::string body, Callback<void(bool)> callback, bool fromShop) const;

    // ---- All of them ----
    static void LoadDefinitions();
    static void LoadNewDefinitions();
    static void Register();
    static const List<Ptr<PremiumCurrencyPackDefinition>>& Definitions();
    /// None for an unknown product.
    static Ptr<PremiumCurrencyPackDefinition> Find(const std::string& cindleId);
    /// The first one with this name in the store.
    static Ptr<PremiumCurrencyPackDefinition> GetDefinitions(const std::string& storeId);
    /// Those no longer available come last.
    static List<Ptr<PremiumCurrencyPackDefinition>> GetAllNewMonthCard();
    /// Lands 1 to 3, or one of those added later.
    static Ptr<PremiumCurrencyPackDefinition> GetPremiumLand(int land);
    /// A separate product at the price of another one. None if that one is missing.
    static Ptr<PremiumCurrencyPackDefinition> AddNewDefinitionFromInstance(const std::string& targetId,
                                                                           const std::string& newId);
    /// Updates prices and names from the store.
    static void UpdateWithRemoteStoreData(const std::vector<StoreItem>& products);

    // ---- What it is. Test for lands 1 to 3 before the others: "2b" isn't a number ----
    bool IsPremiumLand() const { return CindleID == "premium_land"; }
    bool IsPremiumLand2() const {
        return CindleID == "premium_land_2a" || CindleID == "premium_land_2b" ||
               CindleID == "premium_land_2c";
    }
    bool IsPremiumLand3() const { return CindleID == "premium_land_3"; }
    bool IsPremiumLandAdd() const { return CindleID.starts_with("premium_land_"); }
    /// Its number among the camp's lands, from 1; 0 for anything else.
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
    /// "Gold", "Silver" or "Copper" for packs with steam, eggs or bubbles, which look like it; or empty.
    std::string GearKind() const;
    /// The template of its ticket.
    std::string FramePrefabId() const;
};
