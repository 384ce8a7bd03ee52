#pragma once
#include "engine/core/Fields.h"

enum class FogGroupID : int;
enum class GameActionTypeID : int;

/// What the designers' table says of a goal. `Describe` gives the fields in the order of the packaged file.
struct GoalData {
    std::string LevelID;
    int Chain = 0;
    std::string GoalID;
    FogGroupID FogGroup{};  // whose fog it keeps closed
    GameActionTypeID ObjectiveType{};
    std::string ObjectTargetPrefabName;
    int ObjectTargetCategory = 0;
    std::string IconPrefab;
    int Count = 0;
    int OverrideStarIndex = 0;
    int SkipCost = 0;
    std::string KeyText, KeyHelp;
    int ResourceType = 0, ResourceCost = 0, ResourceFloor = 0, ResourceMin = 0;
    int ScoreCost = 0, ScoreFloor = 0, ScoreMin = 0;
    int PremiumCost = 0, PremiumFloor = 0, PremiumMin = 0;
    std::string ResourceLoot, ScoreLoot, PremiumLoot;

    static void Describe(Fields<GoalData>& fields);
};
