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
/// The currencies of the shops' tables.
ENUM(GoldShopCurrency, None, Gold, Silver, Gem, Stone, Copper, EventBonus)

/// Something that is sold for currencies of the game: a row of the table "DataGoldShop", whose prices are in
/// copper and which the server sells, or of the event's shop, "DataEventShop".
class GoldShopDefinition {
public:
    std::string CindleID;  // its key
    std::string SaveID;    // under which the server knows it, and its purchases are remembered
    TermName ItemName;
    int Cost = 0;
    GoldShopCurrency CostCurrencyType = GoldShopCurrency::Copper;
    GoldShopType Type{};
    GoldShopCurrency Currency{};  // that it gives
    int NumberOfCurrency = 0;     // of the currency, or of the object
    ObjectName Prefabs;           // the object
    std::vector<BundleItem> BundleItems;
    int LimitNumber = 0;    // how often it can be bought; 0 is always
    uint64_t CoolDown = 0;  // seconds between two purchases
    ObjectName Discovery;   // what must be known before it is shown
    TemplateName IconPrefab;
    int SortMain = 0, SortTag = 0, UIColor = 0;
    ShopTag GoldShopTag{};
    bool IsInEventShop = false;
    ::LevelName LevelName;  // of the only event that sells it

    using Rows = List<Ptr<GoldShopDefinition>>;
    static void LoadDefinitions();
    static void LoadDefinitionsForEvent();
    static const Rows& Definitions();
    static const Rows& EventDefinitions();
    static Ptr<GoldShopDefinition> FindOfEvent(const std::string& cindleId);
    static void Register();

    /// The player knows what it asks for, and the limited shop has it, should it belong there.
    bool CanShowInShop() const;
    bool CanPay() const;
    /// The player's wallet for a currency of the tables; none for an event's points.
    static CurrencyID WalletOf(GoldShopCurrency currency);

    /// Asks first, then has it delivered.
    void TryMakePurchase();
    /// Whether the player pays its price, in a currency of his wallet.
    Shared<ModalDialogDefinition> Question() const;
    /// What the game itself keeps: the server credits silver and copper.
    void GiveCurrency(EnumEconEarnType reason) const;
    /// What the server has sold, but the player didn't get. Once his record is loaded; the caller saves.
    static void DeliverOwed();
    /// Where the device notes what a player has had by then; his number follows.
    static constexpr const char* k_note = "BonusShop_";
};
