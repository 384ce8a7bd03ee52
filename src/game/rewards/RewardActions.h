#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "server/client/RewardData.h"

/// Puts the objects into a loot bubble that flies into view from the game's reward position;
/// the camera follows it.
void DeliverItems(List<RewardData> items);

/// How the server's rewards and commands affect the game. Each part of the game sets its own actions at
/// startup. A reward without an action stays on the server until a version has it.
struct RewardActions {
    RewardActions();
    Callback<void(List<RewardData>)> GiveItems;
    /// They wait in the event's level to be taken home.
    Callback<void(List<RewardData>, std::string eventId)> GiveEventItems;
    /// For the camp's lands 1 to 7: marks one as bought, completes its goal and lifts its fog,
    /// as far as these exist.
    Callback<void(int land)> GivePremiumLand;
    /// Adds the pack "Google_MonCard" to the month-card pass; false if there is no such pack.
    Callback<bool()> GiveMonthCard;

    Callback<void(int chainNumber, int stars)> UnlockUntil;
    Callback<void(std::string levelId, int stars)> SetLevelStar;
    Callback<void(std::string levelId)> ResetLevel;

    Callback<void()> LogoutAccount;
    /// Restores the save on the storage card. The result is a `CardResult`.
    Callback<void(Callback<void(int)> result)> MigrateFromSdCard;
    /// Shows the contents of the player's local backup, and restores it if the player agrees.
    Callback<void()> RestoreLocalBackup;
    /// The same with a save on the server, given by its path. Returns the reason if it can't be fetched.
    Callback<Task<std::optional<std::string>>(std::string path, double seconds)> RestoreServerSave;

    static RewardActions& S() { return Static<RewardActions>(); }
};
