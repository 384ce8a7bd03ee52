#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "save/records/TakeHomeRecords.h"

struct RewardData;
enum class CreateReason : int;

/// Rewards that wait until the player enters the camp or an event's level, and the deletion of all saves.
/// Each save of the player's record includes the waiting rewards. So code that gives a reward must, in the
/// same frame, note here or on the board what it was for, and save.
struct SaveLoad {
    struct Statics {
        Event<> ChangedBringHome;
    };
    static Statics& S() { return Static<Statics>(); }
    static void Register();
    static const SaveData_BringHome& LoadBringHomeData();
    static SaveData_DrawnObject AddItemToSavedBringHomeRewards(const std::string& objectName,
                                                               BringHomeType bringType, CreateReason reason);
    static void AddItemToSavedBringHomeRewards(const SaveData_DrawnObject& object);
    static void AddPrefabToSavedBringHomeRewards(const std::string& objectName);
    static void AddItemRewardToEventLevel(const List<RewardData>& rewards, const std::string& eventId);
    /// Removes one reward for each old one; adds the new ones for the camp.
    static void ReplaceBringHomeRewards(const SaveData_BringHome& old, const SaveData_BringHome& present);

    /// Asks first.
    static void DELETE_ALL_SAVES();
    /// The game continues as a new one.
    static void DELETE_ALL_SAVES_CONFIRMED();

private:
    static Task<> AskToDeleteAll();
};
