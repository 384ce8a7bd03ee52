#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"
#include "engine/text/DateTime.h"

class PremiumCurrencyPackDefinition;
struct MonthCard;
struct SaveData_Shop;

/// Gives gems once a day for some days. The player has at most one of his own, which is saved with his record
/// and goes by the device's clock. His month cards are such passes too; those are kept by the server.
struct DailyPass {
    int GemsPerDay = 0, TotalDaysStartedWith = 0, DaysCollected = 0, DaysLeftToCollect = 0;
    DateTime CreationTime, LastCollectedTime, LastUpdatedTime, EndTime;  // UTC
    std::string CindleID;                                                // the product
    bool IsServerPass = false;
    List<std::string> collected;  // of a server's pass: the days, as `GetTodayForCollected` names them

    static std::optional<DailyPass>& Instance();  // the player's own

    DailyPass() = default;
    explicit DailyPass(const PremiumCurrencyPackDefinition& product);
    explicit DailyPass(const MonthCard& card);
    /// Of a month card: by the calendar, which goes on while the game is open.
    void CountDaysLeft();

    // ---- Delivery ----
    /// A product that runs for some days and is no month card. A pass that runs already gets its days on top.
    static void NewDailyPassPurchased(const PremiumCurrencyPackDefinition& pack);
    /// A month card.
    static void NewDailyPassPurchasedAdv(const PremiumCurrencyPackDefinition& pack);
    /// The server's gift of a pass. False without a product for it.
    static bool GiveDailyGemPackFromServer(const PremiumCurrencyPackDefinition* pack);

    // ---- Its gifts ----
    static std::string GetTodayForCollected();
    int DaysMissed() const { return TotalDaysStartedWith - DaysCollected - DaysLeftToCollect; }
    bool CollectedToday() const;
    bool HasGemsToCollectToday() const { return !CollectedToday() && DaysLeftToCollect > 0; }
    /// Whether there were any. The caller saves.
    bool TryGiveTodaysGems();
    /// Of the player's own pass; who has none is told so.
    static void ShowDailyGemsCollectedDialogAndTryGiveGems();
    /// Thanks for gems that were bought, at once or for a month. The pass that runs then gives today's.
    static void ShowGemsAwardedPopup(int gems, bool is30DayOffer);

    static void SavePart(SaveData_Shop& saved);
    static void LoadPart(const SaveData_Shop& saved);
    static void AddConsoleCommands();

private:
    static void AddPass(const PremiumCurrencyPackDefinition& pack);
    void UpdateMissedDays();
};
