#pragma once
#include <optional>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"

class LevelData;
class MatchObjectDefinition;

ENUM(ChallengeLevelDifficultyID, Level1, Level2, Level3)
ENUM(ChallengeLevelV2VariantID, Variant1_Easier, Variant2_Normal, Variant3_Harder,
     Variant4_EasierFirstPartOnly, Variant5_V1TimesPlus2Levels)

/// A stage of a challenge: its time limit and prize. There are three, one after the other, or a single one
/// with its own prize and time.
struct ChallengeLevelData {
    static int Stages();

    Ptr<MatchObjectDefinition> Reward;
    int RewardDupeCostGems = 0;
    ChallengeLevelDifficultyID Difficulty = ChallengeLevelDifficultyID::Level1;
    float m_timeLimit = 0, m_v1TimeLimit = 0;  // seconds

    /// For the variant that the game uses.
    float TimeLimit() const;
    std::string LimitText() const;
    float TimeLimit(ChallengeLevelV2VariantID variant) const;

    static ChallengeLevelData Of(const LevelData& level, int stage);
    /// The next one to win. None for other levels, and once all are won: then it is an ordinary level.
    static std::optional<ChallengeLevelData> Next(const LevelData& level);
};
