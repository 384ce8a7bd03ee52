#include "level/GoalData.h"

#include "board/fog/FogGroupID.h"
#include "data/RowReader.h"
#include "level/GameActionHandler.h"
#include "objects/merge/CategoryID.h"

void GoalData::Describe(Fields<GoalData>& fields) {
    using T = GoalData;
    fields.Add("LevelID", &T::LevelID)
        .Add("Chain", &T::Chain)
        .Add("GoalID", &T::GoalID)
        .Add("FogGroup", &T::FogGroup);
    fields.Add("ObjectiveType", &T::ObjectiveType).Add("ObjectTargetPrefabName", &T::ObjectTargetPrefabName);
    fields.Add("ObjectTargetCategory", &T::ObjectTargetCategory).Add("IconPrefab", &T::IconPrefab);
    fields.Add("Count", &T::Count)
        .Add("OverrideStarIndex", &T::OverrideStarIndex)
        .Add("SkipCost", &T::SkipCost);
    fields.Add("KeyText", &T::KeyText).Add("KeyHelp", &T::KeyHelp).Add("ResourceType", &T::ResourceType);
    fields.Add("ResourceCost", &T::ResourceCost).Add("ResourceFloor", &T::ResourceFloor);
    fields.Add("ResourceMin", &T::ResourceMin)
        .Add("ScoreCost", &T::ScoreCost)
        .Add("ScoreFloor", &T::ScoreFloor);
    fields.Add("ScoreMin", &T::ScoreMin)
        .Add("PremiumCost", &T::PremiumCost)
        .Add("PremiumFloor", &T::PremiumFloor);
    fields.Add("PremiumMin", &T::PremiumMin)
        .Add("ResourceLoot", &T::ResourceLoot)
        .Add("ScoreLoot", &T::ScoreLoot);
    fields.Add("PremiumLoot", &T::PremiumLoot);
}
