// How players see and hear the progress of goals.
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "objects/PrefabDB.h"
#include "popups/Component_NGUI_UITransition.h"
#include "sound/AudioManager.h"
#include "ui/Component_NGUI_GoalProgressPopup.h"
#include "ui/GoalInfoPanel.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/notices/Announcements.h"

namespace {
constexpr float k_feedbackDelay = 1.5f;  // seconds: after the effects on the board

/// False if the player has left the level since.
Task<bool> DelayInLevel(float seconds) {
    Ref<Level> level = Game::S().CurrentLevel;
    co_await Delay(seconds);
    co_return level&& Game::S().CurrentLevel == level;
}

/// Next to the goal's tag, which disappears if no goal follows.
void ShowCount(Ref<Goal> goal, int slot) {
    if (!goal || !InLevel_UIEventHandler::Exists()) return;
    const auto& popups = InLevel_UIEventHandler::Instance()->GoalProgressPopups;
    if (slot >= 0 && slot < popups.Count() && popups[slot]->GetNode()->Parent()->IsActiveInTree())
        popups[slot]->Show(goal->CountLabelText(), goal->Complete());
}

Task<> ShowProgress(Ref<Goal> goal) {
    if (!co_await DelayInLevel(k_feedbackDelay) || !goal) co_return;
    GoalInfoPanel::Refresh(*goal);
    int slot = goal->UIIndex();
    if (!InLevel_UIEventHandler::Exists() || slot < 0) co_return;
    const InLevel_UIEventHandler& screen = *InLevel_UIEventHandler::Instance();
    ShowCount(goal, slot);
    AudioManager::Play("SFX_QuestProgressed");
    if (slot < screen.GoalButtons_Empty.Count())
        Globals::CreateUIParticles("ParticleRoot_GoalProgressUI", screen.GoalButtons_Empty[slot]);
}
}  // namespace

void InLevel_UIEventHandler::GoalProgressedButNotComplete(Ref<Goal> goal) {
    // What a level starts with isn't news: its tags don't exist yet.
    if (!Exists()) return;
    const List<Ref<Node>>& tags = Instance()->GoalButtons_Empty;
    int slot = goal->UIIndex();
    if (slot >= 0 && slot < tags.Count() && tags[slot]->IsActiveSelf()) ShowProgress(goal).Forget();
}
Task<> InLevel_UIEventHandler::ShowStar(Ref<Goal> goal, float delay) {
    if (!co_await DelayInLevel(delay)) co_return;
    if (Game::S().CurrentLevel->m_state != LevelStateID::Complete) {
        ShowGoals();
        AudioManager::Play("SFX_QuestComplete");
        if (goal) GoalInfoPanel::Refresh(*goal);
        int slot = goal ? goal->UIIndex() : -1;
        ShowCount(goal, slot);
        if (Exists() && slot >= 0 && slot < Instance()->GoalButtons_Empty.Count())
            Globals::CreateUIParticles("ParticleRoot_GoalCompleteUI", Instance()->GoalButtons_Empty[slot]);
    }
    if (!co_await DelayInLevel(k_feedbackDelay) || !goal) co_return;
    goal->TryDropDueReward();
    ShowGoals();
    if (!Game::InAHomeArea()) co_return;
    int starsBefore = LevelDataManager::TotalStarsEarned();
    LevelDataManager::ReTallyNumStarsEarned();
    if (!Exists()) co_return;
    Ref<Node> tally = Instance()->StarTally_Obj;
    Show(tally, true);  // appears with the first star
    AudioManager::PlayAt("SFX_HomeStarCountIncreased", tally);
    if (tally) Tween::PunchScale(tally, "PunchStarTally", 1.5f, 0.5f);
    auto rays = Instance()->StarTally_RaysTransitioner;
    if (rays && LevelDataManager::TotalStarsEarned() > starsBefore) rays->Show(false);
}

void InLevel_UIEventHandler::CompleteGoal(Ref<Goal> goal, float delay) {
    Announcements::SomethingIsNew();
    ShowStar(goal, delay).Forget();
}

void InLevel_UIEventHandler::ShowGoals() {
    if (!Exists() || !Game::S().CurrentLevel || Game::S().CurrentLevel->LevelComplete) return;
    const LevelData& level = Game::S().CurrentLevel->Data;
    const LevelGoals& all = level.Goals();
    const auto& goals = all.ActiveStarGoals;
    if (!goals.IsEmpty()) GoalManager::VerifyGoalIndex(goals.Count() - 1);
    bool mayBeNew = level.IsAHomeArea || !level.EverCompleted();
    const auto &tags = Instance()->GoalButtons_Empty, &stars = Instance()->GoalButtons_Full;
    for (int i = 0; i < std::min(tags.Count(), stars.Count()); ++i) {
        bool isThere = i < goals.Count(), isReached = isThere && goals[i]->Complete();
        // If the chain continues, the tag waits for a tap.
        bool hasNext = isReached && all.HasUncompletedGoals(goals[i]->Data.Chain);
        Show(tags[i], isThere && (!isReached || hasNext));
        Show(stars[i], isReached && !hasNext);
        Show(tags[i]->Find("New"), hasNext || (isThere && !isReached && !goals[i]->EverViewed && mayBeNew));
        Show(tags[i]->Find("Star"), !hasNext);
        auto thing = tags[i]->Find("Thing")->GetComponent<UiSprite>();
        if (hasNext)
            SetSprite(thing, "awards/icon_star_full");
        else if (isThere)
            thing->SetSprite(PrefabDB::GetSpriteFromSpriteReference(goals[i]->Picture()));
    }
}
