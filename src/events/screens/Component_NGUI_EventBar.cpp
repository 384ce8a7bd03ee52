#include "events/screens/Component_NGUI_EventBar.h"

#include <algorithm>
#include <cmath>

#include "assets/PrefabDB.h"
#include "core/services/ZoServices.h"
#include "engine/core/Routine.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/EventRewardPopups.h"
#include "foundation/ITimerService.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

void Component_NGUI_EventBar::Awake() {
    Show(resourceIcon, false);
    Show(nextReward, false);
}
void Component_NGUI_EventBar::OnEnable() {
    StartRoutine(WatchConnection(), "connection");
}
void Component_NGUI_EventBar::OnDisable() {
    StopRoutine("connection");
}
Routine Component_NGUI_EventBar::WatchConnection() {
    while (true) {
        co_yield Seconds(1);
        Show(offlineIcon, ZoServices::GetTimerService().IsRemoteTimeDirty());
    }
}

void Component_NGUI_EventBar::SetEventCurrencyIcon(const ZoEventDefinition& event) {
    const ZoEventCustomData& data = event.zoEventCustomData();
    m_tiers = int(event.RewardTiers().size());
    Show(resourceIcon, !data.eventResourceId.empty());
    if (!data.eventResourceIconSpriteName.empty()) SetSprite(resourceIcon, data.eventResourceIconSpriteName);
}

void Component_NGUI_EventBar::ShowProgress(const ZoEventProgress& progress) {
    SetReward(progress.rewardId);
    SetCurrentRewardProgress(progress.progressInCurrentTier, progress.pointsInCurrentTier,
                             progress.relativeProgressInCurrentTier());
    SetOverallRewardProgress(progress.level);
}

void Component_NGUI_EventBar::SetReward(const std::string& rewardId) {
    Show(nextReward, !rewardId.empty());
    if (nextReward && !rewardId.empty())
        nextReward->SetSprite(PrefabDB::GetSpriteFromSpriteReference(rewardId));
}
void Component_NGUI_EventBar::SetOverallRewardProgress(int tiersReached) {
    for (int i = 0; i < progressIndicators.Count(); ++i) {
        Show(progressIndicators[i], i < m_tiers);
        bool isStar = i == m_tiers - 1;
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

void Component_NGUI_EventBar::ShowIncrease(const ZoEventDefinition& event, int pointsBefore, int pointsNow) {
    auto from = event.GetEventProgress(pointsBefore), to = event.GetEventProgress(pointsNow);
    if (from && to && Exists())
        Instance()->AnimateIncrease(*from, *to, event.RewardTiers());
    else
        ZoEventManager::HighlightReceivedRewards();
}

void Component_NGUI_EventBar::AnimateIncrease(const ZoEventProgress& from, const ZoEventProgress& to,
                                              const std::vector<ZoEventRewardTier>& tiers) {
    float start = float(from.level) + from.relativeProgressInCurrentTier();
    float end = std::min(float(to.level) + to.relativeProgressInCurrentTier(), float(tiers.size()));
    m_level = int(start);
    ValueTween motion{.from = start, .to = end, .seconds = std::floor(end - start) * 0.3f + 0.3f};
    if (m_level < int(tiers.size()))
        motion.onStep = {this, [this, tiers](float position) { ShowStep(position, tiers); }};
    motion.onComplete = {this, [] { ZoEventManager::HighlightReceivedRewards(); }};
    m_increase = Tweens::Start(motion);
}

void Component_NGUI_EventBar::ShowStep(float position, const std::vector<ZoEventRewardTier>& tiers) {
    if (!IsOn()) return;
    int count = int(tiers.size()), reached = std::min(int(position), count);
    float fraction = position - std::floor(position);
    if (reached > m_level) {
        ShowRewardReceived(tiers[size_t(m_level)].rewardId);
        m_level = reached;
        SetOverallRewardProgress(m_level);
        if (m_level < count) SetReward(tiers[size_t(m_level)].rewardId);
    }
    if (m_level == count) fraction = 1;
    int size = tiers[size_t(std::min(m_level, count - 1))].pointsInTier;
    SetCurrentRewardProgress(int(std::nearbyint(fraction * float(size))), size, fraction);
}

void Component_NGUI_EventBar::ShowRewardReceived(const std::string& rewardId) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(rewardId);
    if (!kind) return;
    m_increase.Pause();
    auto dialog = NoteOfReward(*kind);
    dialog->CloseCallback = {this, [this] { m_increase.Resume(); }};
    PopupManager::Show(dialog);
}

void Component_NGUI_EventBar::Describe(Fields<Component_NGUI_EventBar>& fields) {
    using T = Component_NGUI_EventBar;
    fields.Require("progressLabel", &T::progressLabel).Require("uiSlider", &T::uiSlider);
    fields.Add("progressIndicators", &T::progressIndicators).Add("resourceIcon", &T::resourceIcon);
    fields.Add("nextReward", &T::nextReward).Add("offlineIcon", &T::offlineIcon);
    fields.Add("indicator_circle_unfilled_name", &T::indicator_circle_unfilled_name)
        .Add("indicator_circle_filled_name", &T::indicator_circle_filled_name)
        .Add("indicator_star_unfilled_name", &T::indicator_star_unfilled_name)
        .Add("indicator_star_filled_name", &T::indicator_star_filled_name);
}
