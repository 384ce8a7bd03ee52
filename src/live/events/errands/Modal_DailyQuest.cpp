#include "events/errands/Modal_DailyQuest.h"

#include <fmt/format.h>

#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/errands/DailyQuestManager.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;
using Manager = DailyQuestManager;

void Modal_DailyQuest::Describe(Fields<Modal_DailyQuest>& fields) {
    using T = Modal_DailyQuest;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add("Text", &T::m_text).Add("Help", &T::m_help).Add("BonusChance", &T::m_bonusChance);
    fields.Add("Requested", &T::m_requested).Add("RequestedName", &T::m_requestedName);
    fields.Add("RequestedCount", &T::m_requestedCount)
        .Add("Progress", &T::m_progress)
        .Add("Fill", &T::m_fill);
    fields.Add("Reward", &T::m_reward).Add("RewardName", &T::m_rewardName);
    fields.Add("RewardCount", &T::m_rewardCount);
    fields.Add("GiveButton", &T::m_giveButton).Add("CollectButton", &T::m_collectButton);
    fields.Add("Time", &T::m_time).Add("TimeLeft", &T::m_timeLeft);
    fields.Handler<&T::Give>().Handler<&T::CollectReward>();
}

namespace {
std::string NameWithLevel(const MatchObjectDefinition& kind) {
    return kind.HasVisibleLevel() ? kind.Name() + " " + kind.GetVisibleLevelTextShortParenthetical()
                                  : kind.Name();
}
void ShowThing(const Ref<UiSprite>& picture, const Ref<UiLabel>& name, Ptr<MatchObjectDefinition> kind) {
    if (picture) picture->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName));
    SetText(name, NameWithLevel(*kind));
}
}  // namespace

void Modal_DailyQuest::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    const SaveData_DailyQuest& quest = Manager::Quest();
    SetText(m_text, Manager::GetQuestText());
    ShowThing(m_requested, m_requestedName, Manager::GetRequestedItemDefinition());
    SetText(m_requestedCount, "x" + std::to_string(quest.requestedItemCount));
    ShowThing(m_reward, m_rewardName, Manager::GetRewardItemDefinition());
    SetText(m_rewardCount, "x" + std::to_string(quest.rewardItemCount));
    SetText(m_bonusChance, std::to_string(Manager::GetBonusChance()) + "%");
    SetText(m_help, Format(Texts::Daily_Quest__Giver_UI_YourHelp(), quest.numOfQuestsCompleted));
    Update();
    Manager::OnQuestPopupOpen();
}

/// Keeps up with the errand, as players can be back before Zozi has what they just gave.
void Modal_DailyQuest::Update() {
    const SaveData_DailyQuest& quest = Manager::Quest();
    bool isDone = Manager::IsCompleted();
    SetText(m_progress, isDone ? Texts::Daily_Quest_Complete()
                               : fmt::format("{}/{}", quest.collectedItemCount, quest.requestedItemCount));
    SetValue(m_fill, float(quest.collectedItemCount) / float(std::max(quest.requestedItemCount, 1)));
    Show(m_giveButton, Manager::ShouldShowCollectItemsButton());
    Show(m_collectButton, isDone);
    double left = Manager::GetTimeRemaining();
    SetText(m_timeLeft, Format(Texts::Daily_Quest__Giver_UI_TimeLeft(), TimeSpans::Format(left)));
    Show(m_time, !isDone && left > 0);  // a begun errand stays until the camp is next entered
}

void Modal_DailyQuest::Give() {
    constexpr float k_wait = 0.5f;  // seconds until it is gone
    LogInfo("[面板]点击上交每日任务按钮!");
    AudioManager::Play("SFX_Zozi_TapGiveButton");
    CloseButtonPressed();
    Globals::WaitThenDo(k_wait, &Manager::CollectAvailableItemsFromCamp, true);
}
void Modal_DailyQuest::CollectReward() {
    LogInfo("[面板]领取每日任务奖励!");
    CloseButtonPressed();
    Manager::CompleteQuest();
}
