#pragma once
#include <string>

#include "assets/TemplateNames.h"
#include "data/TableNames.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"
#include "foundation/Ranges.h"
#include "save/records/EventRecords.h"

class DrawnObject;
class MatchObjectDefinition;

/// An errand that Zozi may have: a row of the table "DataDailyQuests".
struct DailyQuestData {
    std::string questId;
    RangeI levelRange;  // number of won levels
    int weight = 0;
    ObjectName requestedItemId;
    RangeI requestItemCount;
    LootTableName rewardLootID, bonusLootID;
    int rewardItemCount = 0, bonusItemCount = 0;
    float bonusChance = 0;  // 0 to 1

    static void Describe(Fields<DailyQuestData>& fields);
};

/// Zozi's boat is at the camp's shore, and he asks for a few things. Players who bring them get a rucksack.
/// Once a day there is another errand, and other goods in his shop.
struct DailyQuestManager {
    static constexpr int DAILY_QUEST_CAMP_ENTRY_REQUIREMENT = 2;
    static constexpr const char* k_ship = TemplateNames::kPrefabName_Zozi_Ship;

    struct Statics {
        List<DailyQuestData> quests;  // in the table's order
        SaveData_DailyQuest quest;    // in its saved form
    };
    static Statics& S() { return Static<Statics>(); }
    static const SaveData_DailyQuest& Quest() { return S().quest; }

    static void LoadQuestData();
    /// For when the camp has loaded.
    static void OnEnterCamp();
    /// Players who leave the game open overnight find the next errand, too. One that was begun stays until
    /// they next enter the camp.
    static void RenewInCamp();
    /// The same for players waiting in Zozi's shop. Returns whether he has new things.
    static bool TryRenew();

    // ---- Questions ----
    static bool IsEnabled() { return Quest().isEnabled; }
    static bool HasQuest() { return Quest().hasActiveQuest; }
    static bool IsCompleted() { return GetRemainingItemCount() <= 0; }
    static int GetRemainingItemCount() { return Quest().requestedItemCount - Quest().collectedItemCount; }
    static int GetCountOfRequestedItemAvailableInCamp();  // at most as many as he still needs
    static bool ShouldShowCollectItemsButton();
    static std::string GetQuestText();
    static Ptr<MatchObjectDefinition> GetRequestedItemDefinition();
    static Ptr<MatchObjectDefinition> GetRewardItemDefinition();
    static int GetBonusChance();  // percent
    static DateTime GetNextRefreshTime();
    static double GetTimeRemaining();  // seconds; negative once the next errand is due
    static Ref<DrawnObject> GetShip();

    // ---- What the player does ----
    static void OnTap();
    static void OnQuestPopupOpen();
    static void CollectAvailableItemsFromCamp();
    /// Puts the reward on the board.
    static void CompleteQuest();

    // ---- For developers ----
    static std::string GetQuestInfo();
    static void DEBUG_NEXTDQ();  // ends the wait
    static void DEBUG_CreateDailyQuestItems();

    static void Register();
};
