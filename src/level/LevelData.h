#pragma once
#include "foundation/Ranges.h"

class MatchObjectDefinition;

/// What the designers' table says of a level. `Describe` gives the fields in the order of the packaged file.
class LevelData {
public:
    std::string LevelID;
    int MapVersion = 0;
    std::string LevelChainNumber;
    int EnergyCostDef = 0;
    int EventType = 0;
    int SteamType = 0;
    bool IsChallenge = false, IsAHomeArea = false, StartsVisible = false, IsTest = false, IsSecret = false,
         DontSave = false;
    std::optional<float> StartX, StartY, Zoom16x9, Zoom4x3;  // where the camera begins

    std::string LevelCompletionPrefabNeeded;
    int LevelCompletionPrefabCount = 0;
    int LevelCompleteSoundIndex = 0;
    int MusicTrackIndex = 0, MusicTrackIndex2 = 0, MusicTrackIndex2PlayTime = 0;
    std::vector<std::string> LevelUnlocks, LevelUnlocksChallengeAB;
    std::string ZomblinTowerID, EnemyScenarioID;
    std::vector<std::string> ShopTags;
    std::string LevelStartTipID, TomeTipID;
    bool ShowArrowOnTomeTip = false;

    std::string GoalRewardPrefabName, LevelLootPrefix, V1Reward;
    int V1DupeCost = 0, V1Mins = 0, V1Secs = 0;
    std::string ChallengeReward1, ChallengeReward2, ChallengeReward3;
    int RewardDupeCostGems1 = 0, RewardDupeCostGems2 = 0, RewardDupeCostGems3 = 0;
    std::string TimedChestPrefix;
    int MaxFreeLoot = 0;
    std::string BasicRewardEgg, RareRewardEgg, FreeCoin1;
    std::optional<RangeI> FreeCoinCountRange;
    std::string FreeRewardChance1, FreeRewardChance2, PremiumLoot;
    float PremiumLootChance = 0;
    bool DisableCreationLoot = false;
    std::string EliteRewardEggNest, ExaltedRewardEggNest, WindLoot;
    std::optional<RangeF> WindLootSpeedRange, WindLootSpawnDelayRangeSeconds;
    std::optional<RangeI> WindLootCountPerWaveRange;
    std::optional<RangeF> WindLootWaveDelayRangeSeconds;

    int GoodMins = 0, GoodSecs = 0, GreatMins = 0, GreatSecs = 0, EpicMins = 0, EpicSecs = 0;
    float ChallengeSecsInc = 0;
    int GoodScore = 0, GreatScore = 0, EpicScore = 0;
    std::string ProgressReward1, ProgressReward2, ProgressReward3;
    std::string UnlockIndexGoal, KeyBanner, KeyMapNameOverride;
    std::vector<std::string> Parent;

    bool EverCompleted = false;  // won at least once
    /// The free or the rare reward egg, by chance when there are both.
    Ptr<MatchObjectDefinition> GetRandomEggRewardDef() const;

    static void Describe(Fields<LevelData>& fields);
};
