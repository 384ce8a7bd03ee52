#include "level/LevelUtils.h"

#include "board/input/InputManager.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "level/Goal.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"

void LevelUtils::StartLevel(Ref<Level> level) {
    if (!level) return;
    const LevelData& data = level->Data;
    ZoAnalyticsHelper::SendStartLevelEvent({.isHomeLevel = data.IsAHomeArea,
                                            .newGame = !level->WasTakenUpAgain(),
                                            .level = level->ID,
                                            .levelWon = data.Stats().m_timesWon,
                                            .isSecret = data.IsSecret,
                                            .isChallenge = data.IsChallenge});
}

void LevelUtils::EndLevel(Ref<Level> level, EnumLevelEndStatus status) {
    if (!level) return;
    const LevelData& data = level->Data;
    if (data.IsAHomeArea) status = EnumLevelEndStatus::CAMP;
    InputManager::S().MuteMode = false;
    level->TriggerLevelEnd(status);
    const LevelStats& stats = Stats();
    auto isQuestDone = [&](GoalChainID chain) {
        return std::ranges::any_of(GoalManager::StarGoals().Items(), [=](const Shared<Goal>& goal) {
            return goal->Complete() && goal->Data.Chain == chain;
        });
    };
    ZoAnalyticsHelper::SendEndLevelEvent(
        {.levelEndState = status,
         .level = level->ID,
         .levelPlayed = data.TimesPlayed(),
         .duration = data.IsAHomeArea ? level->SessionDuration : level->PlayerTime,
         .score = level->Points,
         .mergeCount = stats.mergeCount,
         .movesCount = stats.movesCount,
         .orderCount = stats.orderCount,
         .comboCount = stats.comboCount,
         .quest1Completed = isQuestDone(GoalChainID::A),
         .quest2Completed = isQuestDone(GoalChainID::B),
         .quest3Completed = isQuestDone(GoalChainID::C),
         .coinsEarned = stats.coinsEarned,
         .gemsEarned = stats.gemsEarned,
         .stonesEarned = stats.stonesEarned,
         .tilesHealedByHearts = stats.noOfTilesHealedByHearts,
         .tilesHealedAutomaticallyAtEnd = stats.noOfTilesHealedByAutomaticallyAtEnd,
         .isSecret = data.IsSecret,
         .isHomeLevel = data.IsAHomeArea,
         .isChallengeLevel = data.IsChallenge,
         .isChallengeOptional = FablecrestAppConfig::CHALLENGE_LEVELS_OPTIONAL()});
}

void LevelUtils::LeaveCurrentLevel() {
    Ref<Level> level = Game::S().CurrentLevel;
    if (level && !level->HasEnded() && (level->Data.IsAHomeArea || level->m_state == LevelStateID::Playing))
        EndLevel(level, EnumLevelEndStatus::LEAVE);
}
