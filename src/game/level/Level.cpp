#include "level/Level.h"

#include <algorithm>
#include <climits>

#include "ads/ReRir.h"
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "fx/motion/Tween.h"
#include "level/EnterLevelItems.h"
#include "level/GoalManager.h"
#include "level/LevelGoals.h"
#include "level/LevelUtils.h"
#include "level/NecessaryLevelData.h"
#include "level/challenge/ChallengeLevelData.h"
#include "loot/WindLoot.h"
#include "objects/merge/ObjectEnums.h"
#include "popups/GuiManager.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/TomeTip.h"

namespace {
// Seconds
constexpr float k_defeat_pauseBeforeDefeatBanner = 6, k_defeat_pauseBeforeCameraFade = 5,
                k_defeat_cameraFade = 5;
constexpr float k_resetDelayAfterUnsummon = 2;

/// Sends dragons home that came from a camp. True if there were any.
bool UnSummonHomeDragons() {
    bool isAny = false;
    for (const Ref<Monster>& dragon : List(Monster::S().Monsters)) {
        if (!dragon || !dragon->AwayFromHome()) continue;
        OwnedMonsterManager::UnSummon(dragon);
        isAny = true;
    }
    return isAny;
}

/// The zomblins come to celebrate.
void SummonOnslaught() {
    int places = Board::Instance()->OutterRingCells.Count() - Enemy::GetNumLivingEnemies();
    int count = places < 4 ? 2 : places < 26 ? places / 2 : 12;
    for (int i = 0; i < count; ++i) EnemyDirector::Instance()->ForceAnEnemy();
    Tween::ShakeCamera_Defeated();
    AudioManager::Play("SFX_Defeated_CameraRumble");
}

void FadeMusicOut(float seconds, bool pauseAfterFade = false) {
    if (MusicManager::Exists()) MusicManager::Instance()->AudioPlayer()->FadeOut(seconds, 0, pauseAfterFade);
}

/// Also sends the dragons home.
void TellDefeat() {
    AudioManager::Play("SFX_Defeated_BannerAppears");
    InLevel_UIEventHandler::ShowBanner(Localization::Get("Script/Headline_Defeat"));
    UnSummonHomeDragons();
}
}  // namespace

Level::Level() : DroppedRewards(std::make_shared<SaveData_BringHome>()) {}
Level::~Level() = default;

bool Level::IsHomeLevel(const std::string& name) {
    return name == Globals::k_homeLevelID;
}

void Level::UpdatePointsCount(int points, bool isBonusPoints) {
    Points = int(std::clamp<int64_t>(int64_t(Points) + points, 0, INT_MAX));
    if (points > 0) TotalPoints += uint64_t(points);
    if (isBonusPoints) GuiManager::SwapToBonusPointSoundAndVFX();
    GoalManager::ScoreUpdated();
}

// ---- What may go on ----

bool Level::ShouldSimulateLevel() const {
    bool isOver =
        m_state == LevelStateID::Complete && m_completedState >= LevelCompleteStateID::BringHomeMenu;
    return !isOver && ActivePausers.IsEmpty() && !Game::S().IsChangingScenes &&
           !ReRir::IsPlayingRewardVideo();
}
bool Level::AllowGoalProgress() const {
    if (m_isVictoryRepeated) return false;
    return m_state == LevelStateID::NONE || m_state == LevelStateID::Playing ||  // loading or being played
           (m_state == LevelStateID::Complete &&
            m_completedState <= LevelCompleteStateID::PauseBeforeHealDeadLand);
}
std::string Level::GoalProgressInfo() const {
    return "State:" + EnumText(m_state) + ",CompletedState:" + EnumText(m_completedState);
}

// ---- From state to state ----

void Level::SetState(LevelStateID state) {
    if (state == m_state || (state == LevelStateID::Complete && m_state != LevelStateID::Playing)) return;
    m_state = state;
    if (state == LevelStateID::Complete) {
        BeginVictory();
    } else if (state == LevelStateID::Defeat) {
        m_defeatedState = LevelDefeatedStateID::SummonOnslaught;
        m_stateDelay.Set(1);
        LevelStatus = -1;
        ZoAnalyticsHelper::SendMissonFailed(ID, "失败");
    } else if (state == LevelStateID::Resetting) {
        m_resettingState = ResettingStateID::StartReset;
        LevelStatus = -2;
        ZoAnalyticsHelper::SendMissonFailed(ID, "重置");
    }
}

void Level::Update() {
    S().TimeUntilCanReplayDiscoverySound.Update(Time::Delta());
    autoSaveElapsed += Time::Delta();
    if (autoSaveElapsed > S().autoSaveInterval) {
        autoSaveElapsed = 0;
        ZoSaveLoad::AutoSaveLevel();
    }
    if (m_isLeaving) return;
    switch (m_state) {
        case LevelStateID::Playing: return Update_Playing();
        case LevelStateID::Complete: return Update_Complete();
        case LevelStateID::Defeat: return Update_Defeat();
        case LevelStateID::Resetting: return Update_Resetting();
        case LevelStateID::NONE: ReportFault("Somehow we have GameState == InLevel, but LevelState == NONE");
    }
}

void Level::Update_Playing() {
    if (std::exchange(m_isWinInQuestion, false)) GoalManager::CheckForLevelCompletion();
    if (!ShouldSimulateLevel()) return;
    PlayerTime += Time::Delta();
    SessionDuration += Time::Delta();
    if (m_windLoot) m_windLoot->Update();
}

void Level::AllCampMonstersAsleep() {
    InLevel_UIEventHandler::ShowDragonsAsleep();
    FadeMusicOut(5, true);  // the first dragon to wake resumes it
    if (m_windLoot) m_windLoot->AllCampMonstersAsleep();
}

void Level::Update_Defeat() {
    m_stateDelay.Update(Time::Delta());
    if (m_defeatedState != LevelDefeatedStateID::SummonOnslaught && !m_stateDelay.Done()) return;
    switch (m_defeatedState) {
        case LevelDefeatedStateID::SummonOnslaught:
            m_stateDelay.Set(k_defeat_pauseBeforeDefeatBanner);
            m_defeatedState = LevelDefeatedStateID::ShowDefeatHeadline;
            FadeMusicOut(1);
            if (EnemyDirector::Exists()) SummonOnslaught();
            return;
        case LevelDefeatedStateID::ShowDefeatHeadline:
            TellDefeat();
            m_stateDelay.Set(k_defeat_pauseBeforeCameraFade);
            m_defeatedState = LevelDefeatedStateID::CameraFade;
            return;
        case LevelDefeatedStateID::CameraFade:
            m_stateDelay.Set(k_defeat_cameraFade);
            m_defeatedState = LevelDefeatedStateID::ReturnToWorldMap;
            return;
        case LevelDefeatedStateID::ReturnToWorldMap:
            ++Data.Stats().m_timesLost;
            LevelUtils::EndLevel(this, EnumLevelEndStatus::LOSE);
            return Leave();
        case LevelDefeatedStateID::NONE:
            ReportFault("Should not be in Level::Update_Defeat() when m_defeatedState is set to NONE.");
    }
}

void Level::HurryDefeat() {
    constexpr float k_toRead = 1.5f;
    // The second tap of a double tap must not cut short the time for reading.
    if (m_defeatedState == LevelDefeatedStateID::ReturnToWorldMap && m_stateDelay.TimeLeft() <= k_toRead)
        return;
    bool isTold = m_defeatedState > LevelDefeatedStateID::ShowDefeatHeadline;
    if (!isTold) TellDefeat();
    m_defeatedState = LevelDefeatedStateID::ReturnToWorldMap;
    m_stateDelay.Set(isTold ? 0 : k_toRead);
}

void Level::Update_Resetting() {
    if (m_resettingState == ResettingStateID::StartReset) {
        bool isPaused = UnSummonHomeDragons();
        m_resettingState = isPaused ? ResettingStateID::PauseBeforeExit : ResettingStateID::ResetAndExit;
        m_stateDelay.Set(k_resetDelayAfterUnsummon);
        return LevelUtils::EndLevel(this, EnumLevelEndStatus::RESTART);
    }
    m_stateDelay.Update(Time::Delta());
    if (m_resettingState == ResettingStateID::ResetAndExit || m_stateDelay.Done()) Leave();
}

// ---- The win ----

void Level::CountWin() {
    // For the world map, to show what has opened.
    if (!Data.EverCompleted()) Game::S().m_levelIDJustCompletedForFirstTime = ID;
    Game::S().m_levelJustWon = ID;
    if (LevelOrigin) EnterLevelItems::AddWonDoor(LevelOrigin);
    SaveData_LevelStats& stats = Data.Stats();
    if (auto stage = ChallengeLevelData::Next(Data); stage && stage->Reward)
        SaveLoad::AddItemToSavedBringHomeRewards(stage->Reward->PrefabName, BringHomeType::Level,
                                                 CreateReason::Default);
    if (Data.HasProgressRewards()) {
        if (Data.GetWinsNeededForNextReward() > 1) {
            ++stats.m_timesWonSinceLastReward;
        } else {
            std::string& reward = Data.Summary().RewardPrefabNameEarned = Data.GetProgressRewardPrefabName();
            SaveLoad::AddItemToSavedBringHomeRewards(reward, BringHomeType::Level, CreateReason::Default);
            stats.m_timesWonSinceLastReward = 0;
            ++stats.m_numProgressRewardsCollected;
        }
    }
    if (stats.m_timesWon == 0) Track::Tell("LevelWin_FirstTime", Data.LevelID);
    Track::Tell("LevelWin_Time", Data.LevelID, PlayerTime / 60);
    Track::Tell("LevelWin_Points", Data.LevelID, Points);
    ++stats.m_timesWon;
    stats.m_maxStarsAchieved = std::max(stats.m_maxStarsAchieved, Data.Goals().GetNumStarGoalsComplete());
    stats.m_highScore = std::max(stats.m_highScore, Points);
    if (PlayerTime < stats.m_bestTime || stats.m_bestTime <= 0) stats.m_bestTime = PlayerTime;
}

void Level::Leave() {
    m_isLeaving = true;
    Data.Stats().m_timesExitedWithoutEnd = 0;
    if (!Data.IsAHomeArea) {
        UnSummonHomeDragons();  // dragons may still be here if a won level was opened again
        Game::S().DeleteCurrentLevel = true;
        ZoSaveLoad::SaveOutcome(*this);
    }
    if (LevelOrigin)
        Game::Request_LoadHome(false);
    else
        Game::Request_LoadWorldMap();
}

// ---- Music ----

bool Level::ShowLevelStartTipAndStartMusic() {
    if (TomeTip::ShowDialog(Data.LevelStartTipID)) return true;
    auto stage = ChallengeLevelData::Next(Data);
    if (stage && Data.LevelStartTipID.empty())
        TomeTip::ShowGameTip(
            GameTipTypeID(int(GameTipTypeID::Tip_Challenge_Stage1) + int(stage->Difficulty)));
    StartMusic();
    if (!stage) InLevel_UIEventHandler::ShowRaziHudQuestDialog();
    return false;
}
void Level::TomeTipFinishedShowing() {
    InLevel_UIEventHandler::OnTomeTipFinish();
    StartMusic();
}
void Level::StartMusic() {
    if (std::exchange(m_startedMusic, true)) return;
    if (!MusicManager::Exists()) return;
    MusicStep = 0;
    MusicManager::Instance()->StartTrack();
}
