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

/// The source of a credit, for the logs.
struct CreditSource {
    Ref<DrawnObject> object;
    Ptr<MatchObjectDefinition> definition;
    std::string product;  // of the store
};
/// What a payment was for.
struct ChargePurpose {
    Ptr<MatchObjectDefinition> definition;
    int64_t itemIID = -1;
    std::string objectName, objectFID;  // for things without a definition
    std::string level;                  // if it isn't the current one
};

/// The player's wallet. Coins, stone, energy, lives and boosters have a cap, and what doesn't fit is returned
/// to the caller. Gems and currencies kept by the server have none.
///
/// Paying takes two steps: `CanAfford`, then `Charge`, which never refuses. If a player can't afford a price
/// in gems, `ShowNotEnoughPremiumCurrency` tells them.
class Currencies {
public:
    static constexpr Color Color_CurrencyText{1, 0.929f, 0.353f, 1},
        Color_CurrencyTextUnaffordable{1, 0.075f, 0.129f, 1};

    struct Statics {
        Statics();
        Map<CurrencyID, int> CurrencyAmounts;  // for all counted currencies
        Map<CurrencyID, int> CurrencyCaps;     // without temporary additions
        int EnergyAdditional = 0;              // additional energy cap from month cards
        int k_energyEveryNSeconds = 0;
        std::optional<TimeStamp> s_nextEnergyTime;                        // when the next point comes
        Observable<int> ReactiveSteam, ReactiveEggStorage, ReactiveOrbs;  // mirror the amounts, for views
        bool loaded = false;
        Event<> ShopPips;  // for the shops: other things may be affordable now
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
    /// None if no view follows the currency.
    static Ptr<Observable<int>> GetCurrencyReactive(CurrencyID currency);
    /// The object that represents the currency in menus, and the term for its name; empty if it has none.
    static const char* CurrencyIconPrefab(CurrencyID currency);
    static const char* CurrencyName(CurrencyID currency);
    /// Its picture next to a price.
    static const char* CurrencyIconSprite(CurrencyID currency);

    // ---- Earning and spending ----
    /// Returns the amount that didn't fit.
    static int Credit(CurrencyID currency, int delta);
    static int Credit(CurrencyID currency, int delta, EnumEconEarnType type, const CreditSource& source = {});
    static void Charge(CurrencyID currency, int delta);
    static void Charge(CurrencyID currency, int delta, EnumEconSpendType type,
                       const ChargePurpose& purpose = {});
    /// Sets it directly: for saves and for the server's answers.
    static void SetCurrencyAmount(CurrencyID currency, int newAmount, bool allowOverflowOfCap = true);
    static void UpdateCurrenciesFromServer(const ServerBalances& balances);
    static void UpdateMoneyFromServer(const ServerBalances& balances);  // silver and copper only

    // ---- Caps ----
    static void UpdateCurrencyCap(CurrencyID currency, int delta, bool decreaseCurrencyIfCapSinksBelowIt);
    static void MakeSureCapIsAtLeast(CurrencyID currency, int cap);
    static void DEBUG_CheatCapTo(CurrencyID currency, int cap);

    // ---- Energy (Currencies_Energy.cpp) ----
    /// Credits the points that are due.
    static void UpdateEnergyFromAppointment();
    /// To the cap, or to the one that includes month cards, as the player chose.
    static int CostToRefillEnergy();
    static int CostToRefillEnergyMax();  // always the latter
    static bool CanRefillEnergy();
    static void ShowRefillEnergyDialog();
    /// Lives no longer come back.
    static void UpdateLifeFromAppointment();
    /// For players who can't enter a level.
    static void ShowNotEnoughEnergyDialog();

    // ---- Beginning and saving ----
    /// Call it once, after the tables are loaded.
    static void Init();
    static void SetNewGameData();
    /// Gives the starting amount again, as far as there is room.
    static void SetNewGameData_IndividualCurrency(CurrencyID currency);
    // The wallet's part of the player's record, without currencies kept by the server.
    static void SavePart(SaveData_PlayerData& record);
    static void LoadPart(const SaveData_PlayerData& record);

    // ---- Views ----
    static void ShowNotEnoughPremiumCurrency(bool openUberShopAfterComplete = false,
                                             bool openCRMOfferAfterComplete = false);
    static void UpdateShopPips();
    /// In the camp, the shops' buttons remind players whose stores are full.
    static void UpdateShopBanners();
    /// Splits an amount into objects by their values, largest first. The remainder is dropped.
    static List<std::string> GetCurrencyRewards(const Map<int, ObjectName>& currencyToPrefabDict,
                                                int targetCurrency);

private:
    static int UpdateCurrencyAmount(CurrencyID currency, int64_t delta, bool isNewGame);
    static void Store(CurrencyID currency, int amount);
};
