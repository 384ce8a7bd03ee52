#pragma once
#include <optional>

#include "data/CurrencyID.h"
#include "data/TableNames.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "foundation/TimeStamp.h"

class DrawnObject;
class MatchObjectDefinition;
enum class EnumEconEarnType : int;
enum class EnumEconSpendType : int;
struct SaveData_PlayerData;
struct ServerBalances;

/// What a credit came from, for the logs.
struct CreditSource {
    Ref<DrawnObject> object;
    Ptr<MatchObjectDefinition> definition;
    std::string product;  // of the store
};
/// What was paid for.
struct ChargePurpose {
    Ptr<MatchObjectDefinition> definition;
    int64_t itemIID = -1;
    std::string objectName, objectFID;  // of what has no definition
    std::string level;                  // if it isn't the present one
};

/// The player's wallet. Coins, stone, energy, lives and boosters have a cap, and what doesn't fit comes back
/// to whoever credits it. Of gems and of what the server holds there is always room for more.
///
/// A price is paid in two steps: `CanAfford`, then `Charge`, which never refuses. Who can't afford a price in
/// gems sees `ShowNotEnoughPremiumCurrency`.
class Currencies {
public:
    static constexpr Color Color_CurrencyText{1, 0.929f, 0.353f, 1},
        Color_CurrencyTextUnaffordable{1, 0.075f, 0.129f, 1};

    struct Statics {
        Statics();
        Map<CurrencyID, int> CurrencyAmounts;  // of all currencies that are counted
        Map<CurrencyID, int> CurrencyCaps;     // without what is added for a time
        int EnergyAdditional = 0;              // more room for energy, by month cards
        int k_energyEveryNSeconds = 0;
        std::optional<TimeStamp> s_nextEnergyTime;                        // when the next point comes
        Observable<int> ReactiveSteam, ReactiveEggStorage, ReactiveOrbs;  // follow the amounts, for views
        bool loaded = false;

        // What the shops do, set by them.
        Event<> ShopPips;  // something else may be affordable now
        Callback<void(bool fromShop, bool fromOffer)> ShowPremiumMenu;
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- Questions ----
    static int GetCurrencyAmount(CurrencyID currency);
    static int GetCurrencyCap(CurrencyID currency);
    static bool IsServerCurrency(CurrencyID currency);
    static bool IsFull(CurrencyID currency);
    static int GetNumOfLeftToFill(CurrencyID currency);
    static int LifeDepleted() {
        return GetCurrencyCap(CurrencyID::Life) - GetCurrencyAmount(CurrencyID::Life);
    }
    static bool CanAfford(CurrencyID currency, int cost);
    /// None for currencies that no view follows.
    static Ptr<Observable<int>> GetCurrencyReactive(CurrencyID currency);
    /// The object that stands for the currency in menus, and the term of its name; empty without one.
    static const char* CurrencyIconPrefab(CurrencyID currency);
    /// The picture of it beside a price.
    static const char* CurrencyIconSprite(CurrencyID currency);
    static const char* CurrencyName(CurrencyID currency);

    // ---- Earning and spending ----
    /// Answers how much found no room.
    static int Credit(CurrencyID currency, int delta);
    static int Credit(CurrencyID currency, int delta, EnumEconEarnType type, const CreditSource& source = {});
    static void Charge(CurrencyID currency, int delta);
    static void Charge(CurrencyID currency, int delta, EnumEconSpendType type,
                       const ChargePurpose& purpose = {});
    /// Outright: for saves and for what the server says.
    static void SetCurrencyAmount(CurrencyID currency, int newAmount, bool allowOverflowOfCap = true);
    static void UpdateCurrenciesFromServer(const ServerBalances& balances);
    static void UpdateMoneyFromServer(const ServerBalances& balances);  // silver and copper only

    // ---- Caps ----
    static void UpdateCurrencyCap(CurrencyID currency, int delta, bool decreaseCurrencyIfCapSinksBelowIt);
    static void MakeSureCapIsAtLeast(CurrencyID currency, int cap);
    static void DEBUG_CheatCapTo(CurrencyID currency, int cap);

    // ---- Energy (Currencies_Energy.cpp) ----
    /// Credits the points that are due by now.
    static void UpdateEnergyFromAppointment();
    /// To the cap, or to the one with all that month cards add, as the player chose.
    static int CostToRefillEnergy();
    static int CostToRefillEnergyMax();  // the latter, whatever he chose
    static bool CanRefillEnergy();
    static void ShowRefillEnergyDialog();
    /// Lives come back no more.
    static void UpdateLifeFromAppointment();
    /// For who can't enter a level.
    static void ShowNotEnoughEnergyDialog();

    // ---- Beginning and saving ----
    /// Once, after the tables.
    static void Init();
    static void SetNewGameData();
    /// Once more what a new player has of it, as far as there is room.
    static void SetNewGameData_IndividualCurrency(CurrencyID currency);
    // The wallet's part of the player's record; what the server holds isn't in it.
    static void SavePart(SaveData_PlayerData& record);
    static void LoadPart(const SaveData_PlayerData& record);

    // ---- Views ----
    static void ShowNotEnoughPremiumCurrency(bool openUberShopAfterComplete = false,
                                             bool openCRMOfferAfterComplete = false);
    static void UpdateShopPips();
    /// The shops' buttons remind a player in the camp whose stores are full.
    static void UpdateShopBanners();
    /// Splits an amount into objects, given by what each is worth; the largest first. A rest is dropped.
    static List<std::string> GetCurrencyRewards(const Map<int, ObjectName>& currencyToPrefabDict,
                                                int targetCurrency);

private:
    static int UpdateCurrencyAmount(CurrencyID currency, int64_t delta, bool isNewGame);
    static void Store(CurrencyID currency, int amount);
};
