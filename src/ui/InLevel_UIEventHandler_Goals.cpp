// How the player sees and hears that goals progress.
#include "core/game/Game.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "fx/sound/AudioManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "ui/InLevel_UIEventHandler.h"

namespace {
constexpr float k_feedbackDelay = 1.5f;  // seconds: after what the board shows

/// False when the level was left meanwhile.
Task<bool> DelayInLevel(float seconds) {
    Ref<Level> level = Game::S().CurrentLevel;
    co_await Delay(seconds);
    co_return level&& Game::S().CurrentLevel == level;
}

Task<> ShowProgress(Ref<Goal> goal) {
    if (co_await DelayInLevel(k_feedbackDelay) && goal) AudioManager::Play("SFX_QuestProgressed");
}

Task<> ShowStar(Ref<Goal> goal, float delay) {
    if (!co_await DelayInLevel(delay)) co_return;
    if (Game::S().CurrentLevel->m_state != LevelStateID::Complete) {
        InLevel_UIEventHandler::ShowGoals();
        AudioManager::Play("SFX_QuestComplete");
    }
    if (!co_await DelayInLevel(k_feedbackDelay) || !goal) co_return;
    goal->DropReward();
    Game::S().CurrentLevel->Data.Goals().TryUpdateActiveGoalSetIfChainsExist();
    GoalManager::RefreshActiveGoals();
    if (Game::InAHomeArea()) LevelDataManager::ReTallyNumStarsEarned();
    InLevel_UIEventHandler::ShowGoals();
}
}  // namespace

void InLevel_UIEventHandler::GoalProgressedButNotComplete(Ref<Goal> goal) {
    ShowProgress(goal).Forget();
}
void InLevel_UIEventHandler::CompleteGoal(Ref<Goal> goal, float delay) {
    ShowStar(goal, delay).Forget();
}

void InLevel_UIEventHandler::ShowGoals() {
    if (!Exists() || !Game::S().CurrentLevel) return;
    const auto& goals = Game::S().CurrentLevel->Data.Goals().ActiveStarGoals;
    const auto &tags = Instance()->GoalButtons_Empty, &stars = Instance()->GoalButtons_Full;
    for (int i = 0; i < std::min(tags.Count(), stars.Count()); ++i) {
        bool isThere = i < goals.Count(), isReached = isThere && goals[i]->Complete();
        Show(tags[i], isThere && !isReached);
        Show(stars[i], isReached);
    }
}
