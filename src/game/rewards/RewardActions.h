#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "server/client/RewardData.h"

/// Puts the objects into a loot bubble that flies from the game's reward position into view; the camera
/// follows.
void DeliverItems(List<RewardData> items);

/// What the server's rewards and commands do to the game. Each part of the game sets its own when it starts.
/// A reward whose action isn't set stays with the server, until a game comes that has it.
struct RewardActions {
    RewardActions();
    Callback<void(List<RewardData>)> GiveItems;
    /// They wait in the event's level to be brought home.
    Callback<void(List<RewardData>, std::string eventId)> GiveEventItems;
    /// Of the camp, 1 to 7: marks it as bought, completes its goal and lifts its fog, as far as these are
    /// there.
    Callback<void(int land)> GivePremiumLand;
    /// Adds the pack "Google_MonCard" to the month-card pass; false when there is no such pack.
    Callback<bool()> GiveMonthCard;

    Callback<void(int chainNumber, int stars)> UnlockUntil;
    Callback<void(std::string levelId, int stars)> SetLevelStar;
    Callback<void(std::string levelId)> ResetLevel;

    Callback<void()> LogoutAccount;
    /// Goes back to the save on the storage card. The result is a `CardResult`.
    Callback<void(Callback<void(int)> result)> MigrateFromSdCard;
    /// Shows what the player's local backup holds, and restores it when the player agrees.
    Callback<void()> RestoreLocalBackup;
    /// The same with a save that the server keeps, by its path. Gives the reason when it doesn't come.
    Callback<Task<std::optional<std::string>>(std::string path, double seconds)> RestoreServerSave;

    static RewardActions& S() { return Static<RewardActions>(); }
};
