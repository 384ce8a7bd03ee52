#include "level/RecordText.h"

#include <algorithm>

#include "engine/core/JsonCodec.h"
#include "engine/core/Text.h"
#include "level/GoalData.h"
#include "level/LevelData.h"

namespace {
std::string ValueText(const TypeInfo& type, const void* value) {
    if (type.kind == TypeKind::Enum) return type.enumInfo->Text(*static_cast<const int*>(value));
    Json json = ToJson(type, value);
    return json.IsNone() ? "" : json.IsText() ? json.AsText() : json.Text();
}

/// The captions are in the order of the fields.
template <class T>
std::string Captioned(const T& record, std::string_view captions) {
    std::string text = "{ ";
    auto field = FieldsOf<T>().All().begin();
    for (std::string_view caption : Split(captions, ',')) {
        text += std::string(caption) + ":" + ValueText(*field->type, field->In(&record)) + ",";
        ++field;
    }
    return text + "}";
}
}  // namespace

std::string RecordText(const GoalData& goal) {
    return Captioned(
        goal,
        "Level ID,Chain,Goal ID,Fog Group,Objective Type,Object Target Prefab Name,Object Target Category,"
        "Icon Prefab,Count,Override Star Index,Skip Cost,Key - Text,Key - Help,ResourceType,ResourceCost,"
        "ResourceFloor,ResourceMin,ScoreCost,ScoreFloor,ScoreMin,PremiumCost,PremiumFloor,PremiumMin,"
        "ResourceLoot,ScoreLoot,PremiumLoot");
}
std::string RecordText(const LevelData& level) {
    return Captioned(
        level,
        "Level ID,MapVersion,LevelChainNumber,Energy Cost Def,Event Type,Steam Type,IsChallenge,"
        "Is a Home Area,Starts Visible,IsTest,IsSecret,Don't Save?,Start X,Start Y,Zoom 16x9,Zoom 4x3,"
        "Level Completion: Prefab Needed,Level Completion: Prefab Count,Level Complete Sound Index,"
        "MusicTrackIndex,MusicTrackIndex2,MusicTrackIndex2PlayTime,Level Unlocks,"
        "Level Unlocks Challenge AB,Zomblin Tower ID,Enemy Scenario ID,Shop Tags,Level Start Tip ID,"
        "Tome Tip ID,Show Arrow on Tome Tip,Goal Reward Prefab Name,Level Loot Prefix,v1 Reward,"
        "v1 Dupe Cost,v1 Mins,v1 Secs,Challenge Reward 1,Reward Dupe Cost Gems 1,Challenge Reward 2,"
        "Reward Dupe Cost Gems 2,Challenge Reward 3,Reward Dupe Cost Gems 3,Timed Chest Prefix,"
        "Max Free Loot,Basic Reward Egg,Rare Reward Egg,Free Coin 1,Free Coin Count Range,"
        "Free Reward Chance 1,Free Reward Chance 2,Premium Loot,Premium Loot Chance,Disable Creation Loot?,"
        "Elite Reward: Egg Nest,Exalted Reward: Egg Nest,Wind Loot,Wind Loot Speed Range,"
        "Wind Loot Spawn Delay Range Seconds,Wind Loot Count per Wave Range,"
        "Wind Loot Wave Delay Range Seconds,Good Mins,Good Secs,Great Mins,Great Secs,Epic Mins,Epic Secs,"
        "Challenge Secs Inc,Good Score,Great Score,Epic Score,Progress Reward 1,Progress Reward 2,"
        "Progress Reward 3,UnlockIndexGoal,Key - Banner,Key - Map Name Override,Parent");
}
