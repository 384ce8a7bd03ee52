#include "events/screens/Component_NGUI_EventBar.h"

#include <algorithm>
#include <cmath>

#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/EventRewardPopups.h"
#include "foundation/ITimerService.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/HangingTags.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

void Component_NGUI_EventBar::Awake() {
    Show(resourceIcon, false);
    Show(nextReward, false);
}
void Component_NGUI_EventBar::OnEnable() {
    WatchConnection().Forget();
}
Task<> Component_NGUI_EventBar::WatchConnection() {
    CancelToken whileOn = WhileOn();
    while (true) {
        co_await Delay(1, whileOn);
        Show(offlineIcon, ZoServices::GetTimerService().IsRemoteTimeDirty());
    }
}

void Component_NGUI_EventBar::SetEventCurrencyIcon(const ZoEventDefinition& event) {
    m_tiers = event.RewardTiers();
    Show(resourceIcon, !event.zoEventCustomData().eventResourceId.empty());
    std::string icon = event.GetEventResourceIconSpriteName();
    if (!icon.empty()) SetSprite(resourceIcon, icon);
}

void Component_NGUI_EventBar::ShowProgress(const ZoEventProgress& progress) {
    m_increase.Stop();
    ShowPosition(PositionOf(progress));
}
float Component_NGUI_EventBar::PositionOf(const ZoEventProgress& progress) const {
    return std::min(float(progress.level) + progress.relativeProgressInCurrentTier(), float(m_tiers.size()));
}
void Component_NGUI_EventBar::ShowPosition(float position) {
    m_position = position;
    int count = int(m_tiers.size()), reached = int(position);
    const ZoEventRewardTier& tier = m_tiers.at(size_t(std::min(reached, count - 1)));
    float fraction = reached < count ? position - float(reached) : 1;
    SetReward(tier.rewardId);
    SetCurrentRewardProgress(int(std::nearbyint(fraction * float(tier.pointsInTier))), tier.pointsInTier,
                             fraction);
    SetOverallRewardProgress(reached);
}

void Component_NGUI_EventBar::SetReward(const std::string& rewardId) {
    Show(nextReward, !rewardId.empty());
    if (nextReward && !rewardId.empty())
        nextReward->SetSprite(PrefabDB::GetSpriteFromSpriteReference(rewardId));
}
void Component_NGUI_EventBar::SetOverallRewardProgress(int tiersReached) {
    for (int i = 0; i < progressIndicators.Count(); ++i) {
        Show(progressIndicators[i], i < int(m_tiers.size()));
        bool isStar = i == int(m_tiers.size()) - 1;
        const std::string& filled = isStar ? indicator_star_filled_name : indicator_circle_filled_name;
        const std::string& unfilled = isStar ? indicator_star_unfilled_name : indicator_circle_unfilled_name;
        SetSprite(progressIndicators[i], i < tiersReached ? filled : unfilled);
    }
}
void Component_NGUI_EventBar::SetCurrentRewardProgress(int points, int size, float fraction) {
    SetText(progressLabel, std::to_string(points) + "/" + std::to_string(size));
    SetValue(uiSlider, Clamp01(fraction));
}

// ---- New points ----

void Component_NGUI_EventBar::ShowIncrease() {
    if (Exists())
        Instance()->AnimateIncrease();
    else
        ZoEventManager::HighlightReceivedRewards();
}

/// From the displayed points to the current ones, as gains may overlap.
void Component_NGUI_EventBar::AnimateIncrease() {
    if (m_isTelling) return;  // it continues after that
    m_increase.Stop();
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    auto progress = event ? event->GetEventProgress(ZoEventManager::GetCurrentEventCurrency()) : std::nullopt;
    if (!progress) return ZoEventManager::HighlightReceivedRewards();
    float end = PositionOf(*progress);
    if (auto tag = end > m_position ? GetComponent<HangingTag>() : nullptr) tag->NumberGrows();
    m_increase =
        Tweens::Start(ValueTween{.from = m_position,
                                 .to = end,
                                 .seconds = std::floor(end - m_position) * 0.3f + 0.3f,
                                 .onStep = {this, &Component_NGUI_EventBar::ShowStep},
                                 .onComplete = {this, [] { ZoEventManager::HighlightReceivedRewards(); }}});
}

void Component_NGUI_EventBar::ShowStep(float position) {
    if (!IsOn()) return;
    for (int tier = int(m_position); tier < int(m_tiers.size()) && float(tier + 1) <= position; ++tier)
        if (TellReward(m_tiers[size_t(tier)].rewardId)) position = float(tier + 1);
    ShowPosition(position);
}

bool Component_NGUI_EventBar::TellReward(const std::string& rewardId) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(rewardId);
    if (!kind) return false;
    m_increase.Stop();
    m_isTelling = true;
    auto dialog = NoteOfReward(*kind);
    dialog->IsUnexpected = true;  // it may follow the click that closed the previous note
    dialog->CloseCallback = {this, [this] {
                                 m_isTelling = false;
                                 AnimateIncrease();
                             }};
    PopupManager::Show(dialog);
    return true;
}

void Component_NGUI_EventBar::Describe(Fields<Component_NGUI_EventBar>& fields) {
    using T = Component_NGUI_EventBar;
    fields.Require<&T::progressLabel>().Require<&T::uiSlider>();
    fields.Add<&T::progressIndicators>().Add<&T::resourceIcon>();
    fields.Add<&T::nextReward>().Add<&T::offlineIcon>();
    fields.Add<&T::indicator_circle_unfilled_name>()
        .Add<&T::indicator_circle_filled_name>()
        .Add<&T::indicator_star_unfilled_name>()
        .Add<&T::indicator_star_filled_name>();
}
