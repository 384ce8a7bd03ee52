#pragma once
#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"

enum class CategoryID : int;
enum class FogGroupID : int;
enum class GameActionTypeID : int;

/// In camps and event levels, the goals of A, B and C follow one another, and each is a star. Those of D are
/// always open and bring their reward at once.
ENUM(GoalChainID, NONE = -1, A, B, C, D)

/// What the designers' table says about a goal. `Describe` has the fields in the packaged file's order.
struct GoalData {
    LevelName LevelID;
    GoalChainID Chain = GoalChainID::NONE;
    std::string GoalID;
    FogGroupID FogGroup{};  // the fog that it keeps closed
    GameActionTypeID ObjectiveType{};
    ObjectName ObjectTargetPrefabName;  // what the objective is about, unless that is a category
    CategoryID ObjectTargetCategory{};
    ObjectName IconPrefab;
    int Count = 0;              // below 1 means once
    int OverrideStarIndex = 0;  // from 1: a star instead of the level's reward
    int SkipCost = 0;           // gems; 0 if it can't be skipped
    TermName KeyText, KeyHelp;

    // Three prices of land. Films reduce them: above the floor by a share, below it by the smallest step.
    int ResourceType = 0, ResourceCost = 0, ResourceFloor = 0, ResourceMin = 0;
    int ScoreCost = 0, ScoreFloor = 0, ScoreMin = 0;
    int PremiumCost = 0, PremiumFloor = 0, PremiumMin = 0;
    LootGroupName ResourceLoot, ScoreLoot, PremiumLoot;  // the share is drawn from these

    static void Describe(Fields<GoalData>& fields);
};
