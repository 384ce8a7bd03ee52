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
/// Each reward is on disk with the next write, together with all else that is saved in the same frame:
/// whoever gives one marks it as given there.
struct SaveLoad {
    struct Statics {
        Event<> ChangedBringHome;
    };
    static Statics& S() { return Static<Statics>(); }
    static SaveData_BringHome LoadBringHomeData();
    static SaveData_DrawnObject AddItemToSavedBringHomeRewards(const std::string& objectName,
                                                               BringHomeType bringType, CreateReason reason);
    static void AddItemToSavedBringHomeRewards(const SaveData_DrawnObject& object);
    static void AddPrefabToSavedBringHomeRewards(const std::string& objectName);
    static void AddItemRewardToEventLevel(const List<RewardData>& rewards, const std::string& eventId);
    /// Whether one was added in this frame: its price must not be saved later.
    static bool HasAddedNow();

    /// Asks first.
    static void DELETE_ALL_SAVES();
    /// The game goes on as a new one.
    static void DELETE_ALL_SAVES_CONFIRMED();

private:
    static Task<> AskToDeleteAll();
};
