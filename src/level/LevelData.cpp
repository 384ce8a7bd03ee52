#include "level/LevelData.h"

#include "objects/merge/MatchObjectDefinition.h"

void LevelData::Describe(Fields<LevelData>& fields) {
    using T = LevelData;
    fields.Add("LevelID", &T::LevelID)
        .Add("MapVersion", &T::MapVersion)
        .Add("LevelChainNumber", &T::LevelChainNumber);
    fields.Add("EnergyCostDef", &T::EnergyCostDef)
        .Add("EventType", &T::EventType)
        .Add("SteamType", &T::SteamType);
    fields.Add("IsChallenge", &T::IsChallenge).Add("IsAHomeArea", &T::IsAHomeArea);
    fields.Add("StartsVisible", &T::StartsVisible).Add("IsTest", &T::IsTest).Add("IsSecret", &T::IsSecret);
    fields.Add("DontSave", &T::DontSave).Add("StartX", &T::StartX).Add("StartY", &T::StartY);
    fields.Add("Zoom16x9", &T::Zoom16x9).Add("Zoom4x3", &T::Zoom4x3);
    fields.Add("LevelCompletionPrefabNeeded", &T::LevelCompletionPrefabNeeded);
    fields.Add("LevelCompletionPrefabCount", &T::LevelCompletionPrefabCount);
    fields.Add("LevelCompleteSoundIndex", &T::LevelCompleteSoundIndex)
        .Add("MusicTrackIndex", &T::MusicTrackIndex);
    fields.Add("MusicTrackIndex2", &T::MusicTrackIndex2)
        .Add("MusicTrackIndex2PlayTime", &T::MusicTrackIndex2PlayTime);
    fields.Add("LevelUnlocks", &T::LevelUnlocks).Add("LevelUnlocksChallengeAB", &T::LevelUnlocksChallengeAB);
    fields.Add("ZomblinTowerID", &T::ZomblinTowerID).Add("EnemyScenarioID", &T::EnemyScenarioID);
    fields.Add("ShopTags", &T::ShopTags)
        .Add("LevelStartTipID", &T::LevelStartTipID)
        .Add("TomeTipID", &T::TomeTipID);
    fields.Add("ShowArrowOnTomeTip", &T::ShowArrowOnTomeTip)
        .Add("GoalRewardPrefabName", &T::GoalRewardPrefabName);
    fields.Add("LevelLootPrefix", &T::LevelLootPrefix)
        .Add("V1Reward", &T::V1Reward)
        .Add("V1DupeCost", &T::V1DupeCost);
    fields.Add("V1Mins", &T::V1Mins).Add("V1Secs", &T::V1Secs);
    fields.Add("ChallengeReward1", &T::ChallengeReward1).Add("RewardDupeCostGems1", &T::RewardDupeCostGems1);
    fields.Add("ChallengeReward2", &T::ChallengeReward2).Add("RewardDupeCostGems2", &T::RewardDupeCostGems2);
    fields.Add("ChallengeReward3", &T::ChallengeReward3).Add("RewardDupeCostGems3", &T::RewardDupeCostGems3);
    fields.Add("TimedChestPrefix", &T::TimedChestPrefix).Add("MaxFreeLoot", &T::MaxFreeLoot);
    fields.Add("BasicRewardEgg", &T::BasicRewardEgg).Add("RareRewardEgg", &T::RareRewardEgg);
    fields.Add("FreeCoin1", &T::FreeCoin1).Add("FreeCoinCountRange", &T::FreeCoinCountRange);
    fields.Add("FreeRewardChance1", &T::FreeRewardChance1).Add("FreeRewardChance2", &T::FreeRewardChance2);
    fields.Add("PremiumLoot", &T::PremiumLoot).Add("PremiumLootChance", &T::PremiumLootChance);
    fields.Add("DisableCreationLoot", &T::DisableCreationLoot)
        .Add("EliteRewardEggNest", &T::EliteRewardEggNest);
    fields.Add("ExaltedRewardEggNest", &T::ExaltedRewardEggNest).Add("WindLoot", &T::WindLoot);
    fields.Add("WindLootSpeedRange", &T::WindLootSpeedRange);
    fields.Add("WindLootSpawnDelayRangeSeconds", &T::WindLootSpawnDelayRangeSeconds);
    fields.Add("WindLootCountPerWaveRange", &T::WindLootCountPerWaveRange);
    fields.Add("WindLootWaveDelayRangeSeconds", &T::WindLootWaveDelayRangeSeconds);
    fields.Add("GoodMins", &T::GoodMins).Add("GoodSecs", &T::GoodSecs).Add("GreatMins", &T::GreatMins);
    fields.Add("GreatSecs", &T::GreatSecs).Add("EpicMins", &T::EpicMins).Add("EpicSecs", &T::EpicSecs);
    fields.Add("ChallengeSecsInc", &T::ChallengeSecsInc).Add("GoodScore", &T::GoodScore);
    fields.Add("GreatScore", &T::GreatScore).Add("EpicScore", &T::EpicScore);
    fields.Add("ProgressReward1", &T::ProgressReward1).Add("ProgressReward2", &T::ProgressReward2);
    fields.Add("ProgressReward3", &T::ProgressReward3).Add("UnlockIndexGoal", &T::UnlockIndexGoal);
    fields.Add("KeyBanner", &T::KeyBanner)
        .Add("KeyMapNameOverride", &T::KeyMapNameOverride)
        .Add("Parent", &T::Parent);
}

Ptr<MatchObjectDefinition> LevelData::GetRandomEggRewardDef() const {
    bool takesRare = !RareRewardEgg.empty() && (BasicRewardEgg.empty() || GlobalHelpers::CoinFlip());
    return MatchObjectDefinition::Find(takesRare ? RareRewardEgg : BasicRewardEgg);
}
