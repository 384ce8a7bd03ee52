#pragma once
#include "data/TableNames.h"
#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ptr.h"
#include "foundation/Ranges.h"

class LevelGoals;
class MatchObjectDefinition;
struct NecessaryLevelData;
struct QuickEggOrder;
struct SaveData_LevelStats;

ENUM(EventTypeID, NONE, Type1_ResourceCollection, Type2_ScorePuzzle)

/// What the designers' table says about a level. `Describe` has the fields in the packaged file's order.
class LevelData {
public:
    std::string LevelID;
    int MapVersion = 0;
    std::string LevelChainNumber;
    int EnergyCostDef = 0;
    EventTypeID EventType = EventTypeID::NONE;
    int SteamType = 0;
    bool IsChallenge = false, IsAHomeArea = false, StartsVisible = false, IsTest = false, IsSecret = false,
         DontSave = false;
    std::optional<float> StartX, StartY, Zoom16x9, Zoom4x3;  // the initial view

    ObjectName LevelCompletionPrefabNeeded;
    int LevelCompletionPrefabCount = 0;
    int LevelCompleteSoundIndex = 0;
    int MusicTrackIndex = 0, MusicTrackIndex2 = 0, MusicTrackIndex2PlayTime = 0;
    std::vector<LevelName> LevelUnlocks, LevelUnlocksChallengeAB;
    std::string ZomblinTowerID;
    ScenarioName EnemyScenarioID;
    std::vector<std::string> ShopTags;
    TipName LevelStartTipID, TomeTipID;
    bool ShowArrowOnTomeTip = false;

    ObjectName GoalRewardPrefabName;
    std::string LevelLootPrefix;
    ObjectName V1Reward;
    int V1DupeCost = 0, V1Mins = 0, V1Secs = 0;
    ObjectName ChallengeReward1, ChallengeReward2, ChallengeReward3;
    int RewardDupeCostGems1 = 0, RewardDupeCostGems2 = 0, RewardDupeCostGems3 = 0;
    std::string TimedChestPrefix;
    int MaxFreeLoot = 0;
    ObjectName BasicRewardEgg, RareRewardEgg, FreeCoin1;
    std::optional<RangeI> FreeCoinCountRange;
    ObjectName FreeRewardChance1, FreeRewardChance2, PremiumLoot;
    float PremiumLootChance = 0;
    bool DisableCreationLoot = false;
    ObjectName EliteRewardEggNest, ExaltedRewardEggNest;
    LootTableName WindLoot;
    std::optional<RangeF> WindLootSpeedRange, WindLootSpawnDelayRangeSeconds;
    std::optional<RangeI> WindLootCountPerWaveRange;
    std::optional<RangeF> WindLootWaveDelayRangeSeconds;

    int GoodMins = 0, GoodSecs = 0, GreatMins = 0, GreatSecs = 0, EpicMins = 0, EpicSecs = 0;
    float ChallengeSecsInc = 0;
    int GoodScore = 0, GreatScore = 0, EpicScore = 0;
    ObjectName ProgressReward1, ProgressReward2, ProgressReward3;
    std::string UnlockIndexGoal;
    TermName KeyBanner, KeyMapNameOverride;
    std::vector<LevelName> Parent;

    // ---- Its kind ----
    bool IsALevel() const { return !IsAHomeArea; }
    bool IsEventLevel() const { return EventType != EventTypeID::NONE; }
    bool IsEventLevel_Type1_ResourceCollection() const {
        return EventType == EventTypeID::Type1_ResourceCollection;
    }
    bool IsEventLevel_Type2_ScorePuzzle() const { return EventType == EventTypeID::Type2_ScorePuzzle; }
    bool Saves() const { return !DontSave; }
    bool HasWinCondition() const { return !LevelCompletionPrefabNeeded.empty(); }
    bool HasTomeTip() const { return !TomeTipID.empty(); }
    bool HasZomblinTower() const { return !ZomblinTowerID.empty(); }

    // ---- Texts for the player ----
    std::string LevelBanner() const;
    std::string NameOnMap() const;
    /// The key of that name's term.
    const std::string& M_LocKey_OnMap() const {
        return KeyMapNameOverride.empty() ? KeyBanner : KeyMapNameOverride;
    }

    // ---- Playing it ----
    int EnergyCost() const;
    const std::vector<LevelName>& LevelUnlockIDs() const;
    struct CameraStart {
        Vector2 center;
        float zoom;
        std::optional<float> zoom4x3;
    };
    std::optional<CameraStart> StartCameraVars() const;
    // Seconds and points; 0 in a camp.
    float TimeTarget_Good() const { return TimeTarget(GoodMins, GoodSecs); }
    float TimeTarget_Great() const { return TimeTarget(GreatMins, GreatSecs); }
    float TimeTarget_Epic() const { return TimeTarget(EpicMins, EpicSecs); }
    int ScoreTarget_Good() const { return IsAHomeArea ? 0 : GoodScore; }
    int ScoreTarget_Great() const { return IsAHomeArea ? 0 : GreatScore; }
    int ScoreTarget_Epic() const { return IsAHomeArea ? 0 : EpicScore; }
    void PlayLevelCompleteSound() const;
    /// Tells developers what is missing from its row in the table.
    void ReportGaps() const;

    // ---- The player's results ----
    NecessaryLevelData& Summary() const;
    SaveData_LevelStats& Stats() const;
    bool EverCompleted() const;
    int TimesPlayed() const;
    LevelGoals& Goals() const;

    // ---- Rewards ----
    /// Three sizes of victory chests; empty if it has none.
    std::vector<std::string> TimedChests_BasicSize() const { return TimedChests(""); }
    std::vector<std::string> TimedChests_BigSize() const { return TimedChests("_Big"); }
    bool HasTimedChests() const { return !TimedChestPrefix.empty(); }
    bool HasFreeRewards() const { return bool(FreeRewardEgg()); }
    bool HasPickAndChooseRewards() const { return HasFreeRewards() && FreeReward_Chance1(); }
    Ptr<MatchObjectDefinition> FreeRewardEgg() const { return Kind(BasicRewardEgg); }
    Ptr<MatchObjectDefinition> RareRewardEggDefinition() const { return Kind(RareRewardEgg); }
    Ptr<MatchObjectDefinition> FreeCoin1Definition() const { return Kind(FreeCoin1); }
    Ptr<MatchObjectDefinition> FreeReward_Chance1() const { return Kind(FreeRewardChance1); }
    Ptr<MatchObjectDefinition> FreeReward_Chance2() const { return Kind(FreeRewardChance2); }
    Ptr<MatchObjectDefinition> PremiumReward() const { return Kind(PremiumLoot); }
    Ptr<MatchObjectDefinition> EliteReward_Nest() const { return Kind(EliteRewardEggNest); }
    Ptr<MatchObjectDefinition> ExaltedReward_Nest() const { return Kind(ExaltedRewardEggNest); }
    /// The free or the rare reward egg; a random one if there are both.
    Ptr<MatchObjectDefinition> GetRandomEggRewardDef() const;

    // Every few wins earn one of three rewards in turn; each round needs more wins.
    bool HasProgressRewards() const { return !IsAHomeArea && !ProgressReward1.empty(); }
    std::string GetProgressRewardPrefabName() const;
    int GetCurrentProgressRewardNumber() const;  // 1 to 3
    int GetTotalWinsNeededForThisProgressReward() const;
    int GetProgressToProgressReward() const;
    float GetProgressPercentToProgressReward() const;
    int GetWinsNeededForNextReward() const;

    // ---- Orders of event currency not yet confirmed by the server; stored with the statistics ----
    void AddCurrencyOrder(const std::string& orderId, int amount) const;
    void CompleteCurrencyOrder(const std::string& orderId) const;
    List<QuickEggOrder> GetEventCurrencyOrders() const;
    /// Call it when another event has begun.
    void ResetEventData(const std::string& eventId) const;

    static void Describe(Fields<LevelData>& fields);

private:
    static Ptr<MatchObjectDefinition> Kind(const std::string& prefabName);
    int CollectedRewards() const;
    bool HasLevelCompleteSound() const {
        return LevelCompleteSoundIndex >= 1 && LevelCompleteSoundIndex <= 5;
    }
    std::string Text(const std::string& term) const;
    std::vector<std::string> TimedChests(const char* size) const;
    float TimeTarget(int minutes, int seconds) const {
        return IsAHomeArea ? 0 : float(minutes * 60 + seconds);
    }
};
