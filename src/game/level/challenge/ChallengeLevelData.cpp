#include "level/challenge/ChallengeLevelData.h"

#include <algorithm>
#include <cmath>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "level/LevelData.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelStatsRecord.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

int ChallengeLevelData::Stages() {
    using Config = FablecrestAppConfig;
    return Config::CHALLENGE_LEVEL_VERSION_2_ACTIVE() ? Config::CHALLENGE_LEVEL_MAX_WIN_STARS : 1;
}

float ChallengeLevelData::TimeLimit() const {
    if (Stages() == 1) return m_v1TimeLimit;
    return TimeLimit(ChallengeLevelV2VariantID(FablecrestAppConfig::CHALLENGE_LEVEL_VARIANT));
}
float ChallengeLevelData::TimeLimit(ChallengeLevelV2VariantID variant) const {
    using enum ChallengeLevelV2VariantID;
    bool isFirst = Difficulty == ChallengeLevelDifficultyID::Level1;
    float easier = std::nearbyint(m_timeLimit * 1.25f);
    switch (variant) {
        case Variant1_Easier: return easier;
        case Variant2_Normal: return m_timeLimit;
        case Variant3_Harder: {
            constexpr float k_shares[] = {0.75f, 0.85f, 0.9f};
            return std::nearbyint(m_timeLimit * k_shares[std::clamp(int(Difficulty), 0, 2)]);
        }
        case Variant4_EasierFirstPartOnly: return isFirst ? easier : m_timeLimit;
        case Variant5_V1TimesPlus2Levels: return isFirst ? m_v1TimeLimit : m_timeLimit;
    }
    return m_timeLimit;
}

std::string ChallengeLevelData::LimitText() const {
    return ScriptLocalization::Script::Time_Limit() + " " + TimeSpans::Format(TimeLimit());
}

ChallengeLevelData ChallengeLevelData::Of(const LevelData& level, int stage) {
    stage = std::clamp(stage, 0, Stages() - 1);
    const std::string* rewards[] = {&level.ChallengeReward1, &level.ChallengeReward2,
                                    &level.ChallengeReward3};
    const int costs[] = {level.RewardDupeCostGems1, level.RewardDupeCostGems2, level.RewardDupeCostGems3};
    const std::string& reward = Stages() == 1 ? level.V1Reward : *rewards[stage];
    ChallengeLevelData data{.Reward = MatchObjectDefinition::Find(reward),
                            .RewardDupeCostGems = Stages() == 1 ? level.V1DupeCost : costs[stage],
                            .Difficulty = ChallengeLevelDifficultyID(stage),
                            .m_timeLimit = level.TimeTarget_Good(),
                            .m_v1TimeLimit = float(level.V1Mins * 60 + level.V1Secs)};
    if (!data.Reward) ReportFault("Challenge Level Data cannot find reward by ID: " + reward);
    return data;
}

std::optional<ChallengeLevelData> ChallengeLevelData::Next(const LevelData& level) {
    int won = level.IsChallenge ? level.Stats().m_timesWon : Stages();
    return won < Stages() ? std::optional(Of(level, won)) : std::nullopt;
}
