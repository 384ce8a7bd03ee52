#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/text/DateTime.h"

class PremiumCurrencyPackDefinition;
struct MonthCard;
struct SaveData_Shop;

/// Gives gems once a day for some days. The player has at most one of these, saved with the player's record
/// and following the device's clock. Month cards are such passes too, but the server keeps them.
struct DailyPass {
    int GemsPerDay = 0, TotalDaysStartedWith = 0, DaysCollected = 0, DaysLeftToCollect = 0;
    DateTime CreationTime, LastCollectedTime, LastUpdatedTime, EndTime;  // UTC
    std::string CindleID;                                                // the product
    bool IsServerPass = false;
    List<std::string> collected;  // a server's pass: the days, as `GetTodayForCollected` names them

    static std::optional<DailyPass>& Instance();  // the player's own

    DailyPass() = default;
    explicit DailyPass(const PremiumCurrencyPackDefinition& product);
    explicit DailyPass(const MonthCard& card);
    /// For month cards: goes by the calendar, which also advances while the game is open.
    void CountDaysLeft();

    // ---- Delivery ----
    /// For a product that runs for some days and isn't a month card. A running pass is extended.
    static void NewDailyPassPurchased(const PremiumCurrencyPackDefinition& pack);
    /// For a month card.
    static void NewDailyPassPurchasedAdv(const PremiumCurrencyPackDefinition& pack);
    /// For a pass given by the server. False without a product for it.
    static bool GiveDailyGemPackFromServer(const PremiumCurrencyPackDefinition* pack);

    // ---- Its gifts ----
    static std::string GetTodayForCollected();
    int DaysMissed() const { return TotalDaysStartedWith - DaysCollected - DaysLeftToCollect; }
    bool CollectedToday() const;
    bool HasGemsToCollectToday() const { return !CollectedToday() && DaysLeftToCollect > 0; }
    /// True if there were any. The caller saves.
    bool TryGiveTodaysGems();
    /// For the player's own pass. Without one, says so.
    static void ShowDailyGemsCollectedDialogAndTryGiveGems();
    /// Thanks for gems that were bought, at once or for a month. In the latter case, also gives today's gems
    /// of the running pass.
    static void ShowGemsAwardedPopup(int gems, bool is30DayOffer);

    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
    static void AddConsoleCommands();

private:
    static void AddPass(const PremiumCurrencyPackDefinition& pack);
    void UpdateMissedDays();
};
