#include "ui/GoalInfoPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "board/input/InputManager.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "level/GameActionHandler.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/BouncingArrow.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/tips/ZoRaziHud.h"

namespace Texts = ScriptLocalization::Script;

namespace {
/// At most what the level asks for.
int CountToWin(const LevelData& level) {
    return std::min(GoalManager::CountToWin(), level.LevelCompletionPrefabCount);
}
}  // namespace

void GoalInfoPanel::Describe(Fields<GoalInfoPanel>& fields) {
    using T = GoalInfoPanel;
    fields.Require("Anchor", &T::m_anchor).Require("WinTag", &T::m_winTag).Require("Tags", &T::m_tags);
    fields.Require("Panel", &T::m_panel).Require("Rows", &T::m_rows);
    fields.Add("Title", &T::m_title).Add("Text", &T::m_text);
    fields.Add("Help", &T::m_help).Add("Count", &T::m_count).Add("Share", &T::m_share);
    fields.Add("Icon", &T::m_icon).Add("Reward", &T::m_rewardContainer);
    fields.Add("RewardName", &T::m_rewardName).Add("RewardIcon", &T::m_rewardIcon);
    fields.Add("NextGoalButton", &T::m_nextGoalButton).Add("CompleteStamp", &T::m_completeStamp);
    fields.Add("SkipPanel", &T::m_skipPanel).Add("SkipCost", &T::m_skipCost);
    fields.Handler<&T::Goal1_InfoPanelToggle>()
        .Handler<&T::Goal2_InfoPanelToggle>()
        .Handler<&T::Goal3_InfoPanelToggle>()
        .Handler<&T::ToWinGoal_InfoPanelToggle>()
        .Handler<&T::OnRaziButtonTapped>();
    fields.Handler<&T::OnNextQuestClick>().Handler<&T::SkipQuest>();
    fields.Handler<&T::Hide>();
}

Ref<Goal> GoalInfoPanel::Current() const {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || m_activeGoalInfoPanel < 0) return nullptr;
    const auto& goals = level->Data.Goals().ActiveStarGoals;
    return m_activeGoalInfoPanel < goals.Count() ? Ref<Goal>(goals[m_activeGoalInfoPanel]) : nullptr;
}

void GoalInfoPanel::Hide() {
    m_activeGoalInfoPanel = k_none;
    m_isOnlyPointedAt = false;
    Show(m_panel, false);
}

void GoalInfoPanel::Update() {
    if (m_activeGoalInfoPanel == k_none) return;
    const Shared<Level>& level = Game::S().CurrentLevel;
    bool isWon = level && level->m_completedState >= LevelCompleteStateID::StarTally;
    bool isPressBesideIt =
        InputManager::InputJustPressed(KeyInputID::MainAction) && !InputManager::NGUI_HasPriority();
    if (isWon || isPressBesideIt) return Hide();
    // The board goes on meanwhile, and `Refresh` is called neither for points nor for what wins the level.
    if (m_activeGoalInfoPanel == k_toWin && level)
        ShowCount(CountToWin(level->Data), level->Data.LevelCompletionPrefabCount);
    else if (Ref<Goal> goal = Current();
             goal && !goal->Complete() && goal->GoalType() == GameActionTypeID::Score)
        ShowCount(goal->TimesDoneSoFar, goal->TimesToComplete);
}

void GoalInfoPanel::PointAtToWin(bool isOver) {
    bool isOpen = m_activeGoalInfoPanel != k_none;
    if (isOver ? isOpen : !m_isOnlyPointedAt) return;
    Toggle(k_toWin);
    m_isOnlyPointedAt = isOver;
}
void GoalInfoPanel::OnRaziButtonTapped() {
    ZoRaziHud::PlayRandomSound(ZoRaziHud::Expression::Happy);
    ToWinGoal_InfoPanelToggle();
}
void GoalInfoPanel::ToWinGoal_InfoPanelToggle() {
    if (ZoRaziHud::Exists()) ZoRaziHud::Instance()->OnTapGoalBubble();
    if (!m_isOnlyPointedAt) Toggle(k_toWin);
    m_isOnlyPointedAt = false;
}

/// If the guide is there, he replaces the tag.
Ref<Node> GoalInfoPanel::WhoTellsWhatWins() const {
    return m_winTag->IsActiveSelf() || !ZoRaziHud::Exists() ? m_winTag : ZoRaziHud::Instance()->GetNode();
}

void GoalInfoPanel::Toggle(int slot) {
    if (slot == m_activeGoalInfoPanel) return Hide();
    m_activeGoalInfoPanel = slot;
    m_isOnlyPointedAt = false;
    if (slot == k_toWin &&
        MatchObjectDefinition::Find(Game::S().CurrentLevel->Data.LevelCompletionPrefabNeeded))
        FillToWin();
    else if (Current())
        Fill();
    else
        return Hide();
    if (m_anchor->top) m_anchor->top->target = slot == k_toWin ? WhoTellsWhatWins() : m_tags[slot];
    Show(m_panel, true);
}

void GoalInfoPanel::Refresh(const Goal& goal) {
    if (Exists() && Instance()->Current().Get() == &goal) Instance()->Fill();
}
void GoalInfoPanel::ShowLanguage() {
    if (m_activeGoalInfoPanel == k_toWin)
        FillToWin();
    else if (Current())
        Fill();
}

void GoalInfoPanel::ShowObject(const std::string& prefabName) {
    if (m_icon) m_icon->ShowObject(prefabName, false);
}

void GoalInfoPanel::ShowReward(bool isShown) {
    constexpr float k_height = 430, k_row = 84;
    Show(m_rewardContainer, isShown);
    if (auto paper = m_panel->GetComponent<UiSprite>())
        paper->SetSize({paper->Size().x, isShown ? k_height : k_height - k_row});
    m_rows->SetLocalPosition({0, isShown ? 0 : -k_row / 2});
}

void GoalInfoPanel::ShowCount(int count, int needed) {
    SetText(m_count, fmt::format("{} / {}", count, needed));
    SetValue(m_share, float(count) / float(std::max(needed, 1)));
}

void GoalInfoPanel::Fill() {
    BouncingArrow::Disable(HelpArrowTypeID::QuestStar);
    Goal& goal = *Current();
    if (!std::exchange(goal.EverViewed, true)) InLevel_UIEventHandler::ShowGoals();
    bool isOpen = !goal.Complete();
    std::string title = !Game::InAHomeArea()                ? Texts::Goal_QuestTitle()
                        : goal.Data.Chain == GoalChainID::A ? Texts::Goal_CreationTitle()
                        : goal.Data.Chain == GoalChainID::B ? Texts::Goal_ActionTitle()
                                                            : Texts::Goal_FlourishTitle();
    int number = Game::InAHomeArea() ? goal.ChainQuestNumber : m_activeGoalInfoPanel + 1;
    SetText(m_title, title + " " + std::to_string(number) +
                         (SROptions::S().ShowLocalID ? " [" + goal.Data.GoalID + "]" : ""));
    SetText(m_text, goal.Text());
    SetText(m_help, isOpen ? goal.HelpText() : "");
    SetText(m_count, goal.TimesToComplete > 1 && isOpen ? goal.CountLabelText() : "");
    Show(m_share, goal.TimesToComplete > 1 && isOpen);
    SetValue(m_share, float(goal.TimesDoneSoFar) / float(std::max(goal.TimesToComplete, 1)));
    ShowObject(goal.Picture());
    Ptr<MatchObjectDefinition> reward = MatchObjectDefinition::Find(goal.GetNormalRewardPrefab());
    ShowReward(bool(reward));
    if (reward)
        SetText(m_rewardName, reward->HasVisibleLevel()
                                  ? reward->Name() + " " + reward->GetVisibleLevelTextShortParenthetical()
                                  : reward->Name());
    Show(m_completeStamp, !isOpen);
    if (reward && m_rewardIcon) m_rewardIcon->ShowObject(reward->PrefabName, false);
    Show(m_nextGoalButton,
         !isOpen && Game::S().CurrentLevel->Data.Goals().HasUncompletedGoals(goal.Data.Chain));
    Show(m_skipPanel, isOpen && goal.CanPayToSkip());
    SetText(m_skipCost, std::to_string(goal.Data.SkipCost));
}

void GoalInfoPanel::FillToWin() {
    BouncingArrow::Disable(HelpArrowTypeID::LevelWinGoal);
    const LevelData& level = Game::S().CurrentLevel->Data;
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(level.LevelCompletionPrefabNeeded);
    SetText(m_title, kind ? kind->Name() : "");
    SetText(m_text, Format(Texts::Goal_ToWin(), level.LevelCompletionPrefabCount));
    SetText(m_help, kind ? kind->DescriptionShort_Base() : "");
    ShowCount(CountToWin(level), level.LevelCompletionPrefabCount);
    Show(m_share, true);
    ShowObject(level.LevelCompletionPrefabNeeded);
    ShowReward(false);
    for (const Ref<Node>& part : {m_nextGoalButton, m_skipPanel, m_completeStamp}) Show(part, false);
}

void GoalInfoPanel::OnNextQuestClick() {
    Ref<Goal> goal = Current();
    if (goal && goal->Complete()) {
        AudioManager::Play("SFX_ShortCelebration_1");
        Game::S().CurrentLevel->Data.Goals().TryUpdateActiveGoalSetIfChainsExist();
        GoalManager::RefreshActiveGoals();
        InLevel_UIEventHandler::ShowGoals();
    }
    Hide();
}

void GoalInfoPanel::SkipQuest() {
    Ref<Goal> goal = Current();
    if (!goal || goal->Complete() || !goal->CanPayToSkip()) return;
    int cost = goal->Data.SkipCost;
    if (!Currencies::CanAfford(CurrencyID::Premium, cost)) return Currencies::ShowNotEnoughPremiumCurrency();
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::SKIP_GOAL,
                       {.objectName = goal->Data.GoalID, .objectFID = EnumText(goal->GoalType())});
    goal->Skip();
}

// ---- What wins the level ----

void Component_ToWinStar::Describe(Fields<Component_ToWinStar>& fields) {
    fields.Handler<&Component_ToWinStar::OnHover>();
}
void Component_ToWinStar::OnHover(bool isOver) {
    if (GoalInfoPanel::Exists()) GoalInfoPanel::Instance()->PointAtToWin(isOver);
}

void Component_ToWinTag::Describe(Fields<Component_ToWinTag>& fields) {
    fields.Add("Thing", &Component_ToWinTag::m_thing).Add("Count", &Component_ToWinTag::m_label_count);
    fields.Add("Rays", &Component_ToWinTag::m_rays).Add("RoomForRays", &Component_ToWinTag::m_roomForRays);
}
void Component_ToWinTag::Update() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || !level->LoadComplete) return;
    if (level->LevelComplete && m_rays && !m_rays->IsActiveSelf()) {
        Show(m_rays, true);
        GetNode()->SetLocalPosition(GetNode()->LocalPosition() + Vector3(m_roomForRays));
    }
    if (level->m_completedState >= LevelCompleteStateID::StarTally) return Show(GetNode(), false);
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(level->Data.LevelCompletionPrefabNeeded);
    if (!kind) return Show(GetNode(), false);
    int count = CountToWin(level->Data);
    if (count == m_shown) return;
    if (m_shown < 0 && m_thing) m_thing->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind->PrefabName));
    m_shown = count;
    SetText(m_label_count, fmt::format("{} / {}", count, level->Data.LevelCompletionPrefabCount));
}
