#pragma once
#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"

enum class CategoryID : int;
enum class FogGroupID : int;
enum class GameActionTypeID : int;

/// In camps and event levels, the goals of A, B and C come one after the other, and each is a star. Those of
/// D are open all the time and bring their reward at once.
ENUM(GoalChainID, NONE = -1, A, B, C, D)

/// What the designers' table says of a goal. `Describe` gives the fields in the order of the packaged file.
struct GoalData {
    LevelName LevelID;
    GoalChainID Chain = GoalChainID::NONE;
    std::string GoalID;
    FogGroupID FogGroup{};  // whose fog it keeps closed
    GameActionTypeID ObjectiveType{};
    ObjectName ObjectTargetPrefabName;  // what the objective is about, if not a category
    CategoryID ObjectTargetCategory{};
    ObjectName IconPrefab;
    int Count = 0;              // below 1 it is once
    int OverrideStarIndex = 0;  // from 1: a star instead of the level's reward
    int SkipCost = 0;           // gems; 0 for one that can't be skipped
    TermName KeyText, KeyHelp;

    // Three prices of land. A film lowers them: by a share above the floor, by the least step below it.
    int ResourceType = 0, ResourceCost = 0, ResourceFloor = 0, ResourceMin = 0;
    int ScoreCost = 0, ScoreFloor = 0, ScoreMin = 0;
    int PremiumCost = 0, PremiumFloor = 0, PremiumMin = 0;
    LootGroupName ResourceLoot, ScoreLoot, PremiumLoot;  // they draw the share

    static void Describe(Fields<GoalData>& fields);
};
