#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"
#include "foundation/Ranges.h"
#include "save/records/EventRecords.h"

class DrawnObject;
class MatchObjectDefinition;

/// An errand that Zozi may ask for: a row of the table "Data_DailyQuests".
struct DailyQuestData {
    std::string questId;
    RangeI levelRange;  // of won levels
    int weight = 0;
    ObjectName requestedItemId;
    RangeI requestItemCount;
    LootTableName rewardLootID, bonusLootID;
    int rewardItemCount = 0, bonusItemCount = 0;
    float bonusChance = 0;  // 0 to 1

    static void Describe(Fields<DailyQuestData>& fields);
};

/// Zozi's boat lies at the camp's shore and asks for a few things. Who brings them gets a rucksack, and once
/// a day there is another errand and other cargo in his shop.
struct DailyQuestManager {
    static constexpr int DAILY_QUEST_CAMP_ENTRY_REQUIREMENT = 2;
    static constexpr const char* k_ship = "Zozi_Ship";

    struct Statics {
        List<DailyQuestData> quests;  // in the table's order
        SaveData_DailyQuest quest;    // as it is saved
    };
    static Statics& S() { return Static<Statics>(); }
    static const SaveData_DailyQuest& Quest() { return S().quest; }

    static void LoadQuestData();
    /// The camp was loaded.
    static void OnEnterCamp();
    /// Who leaves the game open over night finds the next errand, too. One that he has begun stays until he
    /// enters the camp.
    static void RenewInCamp();
    /// The same for who waits in Zozi's shop. Answers whether he came with other things.
    static bool TryRenew();

    // ---- Questions ----
    static bool IsEnabled() { return Quest().isEnabled; }
    static bool HasQuest() { return Quest().hasActiveQuest; }
    static bool IsCompleted() { return GetRemainingItemCount() <= 0; }
    static int GetRemainingItemCount() { return Quest().requestedItemCount - Quest().collectedItemCount; }
    static int GetCountOfRequestedItemAvailableInCamp();  // no more than he still wants
    static bool ShouldShowCollectItemsButton();
    static std::string GetQuestText();
    static Ptr<MatchObjectDefinition> GetRequestedItemDefinition();
    static Ptr<MatchObjectDefinition> GetRewardItemDefinition();
    static int GetBonusChance();  // percent
    static DateTime GetNextRefreshTime();
    static double GetTimeRemaining();  // seconds; negative once the next errand waits
    static Ref<DrawnObject> GetShip();

    // ---- What the player does ----
    static void OnTap();
    static void OnQuestPopupOpen();
    static void CollectAvailableItemsFromCamp();
    /// The reward comes onto the board.
    static void CompleteQuest();

    // ---- For developers ----
    static std::string GetQuestInfo();
    static void DEBUG_NEXTDQ();  // the wait is over
    static void DEBUG_CreateDailyQuestItems();

    static void Register();
};
