#include "level/GoalData.h"

#include "data/FogGroupID.h"
#include "data/RowReader.h"
#include "level/GameActionHandler.h"
#include "objects/merge/CategoryID.h"

void GoalData::Describe(Fields<GoalData>& fields) {
    using T = GoalData;
    fields.Add<&T::LevelID>().Add<&T::Chain>().Add<&T::GoalID>().Add<&T::FogGroup>();
    fields.Add<&T::ObjectiveType>().Add<&T::ObjectTargetPrefabName>();
    fields.Add<&T::ObjectTargetCategory>().Add<&T::IconPrefab>();
    fields.Add<&T::Count>().Add<&T::OverrideStarIndex>().Add<&T::SkipCost>();
    fields.Add<&T::KeyText>().Add<&T::KeyHelp>().Add<&T::ResourceType>();
    fields.Add<&T::ResourceCost>().Add<&T::ResourceFloor>();
    fields.Add<&T::ResourceMin>().Add<&T::ScoreCost>().Add<&T::ScoreFloor>();
    fields.Add<&T::ScoreMin>().Add<&T::PremiumCost>().Add<&T::PremiumFloor>();
    fields.Add<&T::PremiumMin>().Add<&T::ResourceLoot>().Add<&T::ScoreLoot>();
    fields.Add<&T::PremiumLoot>();
}
