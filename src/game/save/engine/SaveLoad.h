#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "save/records/TakeHomeRecords.h"

struct RewardData;
enum class CreateReason : int;

/// Rewards that wait until the player comes to the camp, or into an event's level, and the end of all saves.
/// Each save of the player's record takes along what waits. So whoever gives a reward, in the same frame
/// notes there or on the board what it was for, and saves.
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
    /// One goes for each of the old; the new ones are for the camp.
    static void ReplaceBringHomeRewards(const SaveData_BringHome& old, const SaveData_BringHome& present);

    /// Asks first.
    static void DELETE_ALL_SAVES();
    /// The game goes on as a new one.
    static void DELETE_ALL_SAVES_CONFIRMED();

private:
    static Task<> AskToDeleteAll();
};
