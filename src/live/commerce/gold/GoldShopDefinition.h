#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "data/CurrencyID.h"
#include "engine/core/Shared.h"

class ModalDialogDefinition;
enum class EnumEconEarnType : int;

ENUM(GoldShopType, None, Currency, Item, Pack)
/// The currencies in the shops' tables.
ENUM(GoldShopCurrency, None, Gold, Silver, Gem, Stone, Copper, EventBonus)

/// Something sold for the game's currencies: a row of the table "DataGoldShop", sold by the server for
/// copper, or of the event shop's table, "DataEventShop".
class GoldShopDefinition {
public:
    std::string CindleID;  // its key
    std::string SaveID;    // identifies it to the server, and in the purchase records
    TermName ItemName;
    int Cost = 0;
    GoldShopCurrency CostCurrencyType = GoldShopCurrency::Copper;
    GoldShopType Type{};
    GoldShopCurrency Currency{};  // the currency that it gives
    int NumberOfCurrency = 0;     // of the currency, or of the object
    ObjectName Prefabs;           // the object
    std::vector<BundleItem> BundleItems;
    int LimitNumber = 0;    // how often it can be bought; 0 for no limit
    uint64_t CoolDown = 0;  // seconds between two purchases
    ObjectName Discovery;   // what the player must have discovered first
    TemplateName IconPrefab;
    int SortMain = 0, SortTag = 0, UIColor = 0;
    ShopTag GoldShopTag{};
    bool IsInEventShop = false;
    ::LevelName LevelName;  // the only event that sells it, if any

    using Rows = List<Ptr<GoldShopDefinition>>;
    static void LoadDefinitions();
    static void LoadDefinitionsForEvent();
    static const Rows& Definitions();
    static const Rows& EventDefinitions();
    static Ptr<GoldShopDefinition> FindOfEvent(const std::string& cindleId);
    static void Register();

    /// The player has discovered what it requires and, for goods of the limited shop, that shop has it.
    bool CanShowInShop() const;
    bool CanPay() const;
    /// The wallet's currency for one in the tables; none for event points.
    static CurrencyID WalletOf(GoldShopCurrency currency);

    /// Asks first, then delivers it.
    void TryMakePurchase();
    /// The purchase question, in a currency of the player's wallet.
    Shared<ModalDialogDefinition> Question() const;
    /// Only currencies kept by the game itself: the server credits silver and copper.
    void GiveCurrency(EnumEconEarnType reason) const;
    /// What the server has sold but the player didn't get. Needs the loaded record.
    static void DeliverOwed();
};
