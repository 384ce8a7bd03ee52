#include "events/screens/Component_NGUI_ModalLiveEvent.h"

#include <algorithm>
#include <cmath>

#include "core/game/Game.h"
#include "engine/core/Static.h"
#include "engine/motion/Tweens.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;
using Disc = Component_NGUI_LiveEvent_RewardDisc;

namespace {
constexpr float k_pointerMargin = 75;  // so that it stays within the bar

/// How many rewards of an event the player has seen being won on its page since the game started.
struct SeenRewards {
    Map<std::string, int> byEvent;
};
}  // namespace

// ---- A reward ----

void Disc::SetReward(const std::string& id, int threshold) {
    rewardId = id;
    if (rewardIcon) rewardIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(id));
    SetText(points, GlobalHelpers::FormatWithCommas(threshold));
}
void Disc::SetLook(Look look) {
    SetSprite(pennant, look == Look::Completed ? "stationery/pennant_won"
                       : look == Look::Next    ? "stationery/pennant_on"
                                               : "stationery/pennant");
    float size = look == Look::Next ? 1.36f : 1;
    pennant->GetNode()->SetLocalScale({size, size, 1});
    Show(tickImage, look == Look::Completed);
}
void Disc::Win(float delay) {
    constexpr float k_seconds = 0.3f;
    Tweens::Start(ValueTween{.seconds = k_seconds,
                             .onStep = {this,
                                        [this](float share) {
                                            if (share >= 0.5f) SetLook(Look::Completed);
                                            Vector3 scale = pennant->GetNode()->LocalScale();
                                            scale.x = scale.y * std::abs(1 - 2 * share);
                                            pennant->GetNode()->SetLocalScale(scale);
                                        }},
                             .delay = delay});
}
void Disc::Describe(Fields<Disc>& fields) {
    fields.Require<&Disc::pennant>().Require<&Disc::rewardIcon>();
    fields.Add<&Disc::points>().Add<&Disc::tickImage>();
    fields.Handler<&Disc::OnClick>();
}

void RewardText::Punch() {
    Tween::PunchScale(currentRewardImage->GetNode(), "Punch Event Reward", 1.5f, 0.25f);
}
void RewardText::Show(const std::string& rewardId) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(rewardId);
    ::Show(currentRewardImage, bool(kind));
    if (!kind) return;
    currentRewardImage->SetSprite(PrefabDB::GetSpriteFromSpriteReference(rewardId));
    SetText(currentRewardNameLabel, kind->InfoPanelHeadlineText());
    bool isToldOf = kind->IsEgg || kind->HasCategory(CategoryID::StoneStorage) ||
                    kind->HasCategory(CategoryID::CoinStorage);
    if (!m_plain) m_plain = currentRewardDescLabel->Style();
    bool isRarity = !kind->IsAMonsterDef() && !isToldOf && kind->Rarity;
    currentRewardDescLabel->SetStyle(*m_plain);
    if (isRarity) {
        SetText(currentRewardDescLabel, kind->Rarity->Name());
        return kind->Rarity->FormatOnPaper(currentRewardDescLabel);
    }
    SetText(currentRewardDescLabel, kind->IsAMonsterDef()
                                        ? Texts::DragonPower() + ": " + std::to_string(kind->DragonPower)
                                    : isToldOf ? kind->DescriptionShort_Base()
                                               : "");
}
void RewardText::Describe(Fields<RewardText>& fields) {
    using T = RewardText;
    fields.Require<&T::currentRewardImage>();
    fields.Require<&T::currentRewardNameLabel>();
    fields.Require<&T::currentRewardDescLabel>();
}

// ---- The track ----

void RewardTrack::SetRewards(const std::vector<std::string>& ids, const std::vector<int>& thresholds) {
    struct Reward {
        std::string id;
        int threshold;
    };
    std::vector<Reward> rewards;
    for (size_t i = 0; i < std::min(ids.size(), thresholds.size()); ++i)
        rewards.push_back({ids[i], thresholds[i]});
    // Each is above the end of its section.
    float part = m_room / float(std::max(rewards.size(), size_t(1)));
    Vector3 first = rewardsContainer->GetNode()->LocalPosition();
    rewardsContainer->SetCellSize({part, rewardsContainer->CellSize().y});
    rewardsContainer->GetNode()->SetLocalPosition({part - m_length / 2, first.y, first.z});
    rewardDiscs =
        FillRows<Disc>(rewardsContainer, "LiveEvent_Reward", rewards,
                       [](Disc& disc, const Reward& reward) { disc.SetReward(reward.id, reward.threshold); });
}
void RewardTrack::SetProgress(int tier, float share, std::optional<int> seen) {
    constexpr float k_pageComesUp = 0.5f, k_apart = 0.1f;
    for (int i = 0; i < rewardDiscs.Count(); ++i) {
        bool isHad = i < tier || (i == tier && share >= 1);
        bool isNew = isHad && seen && i >= *seen;
        rewardDiscs[i]->SetLook(isHad && !isNew ? Disc::Look::Completed
                                : i == tier     ? Disc::Look::Next
                                                : Disc::Look::Uncompleted);
        if (isNew) rewardDiscs[i]->Win(k_pageComesUp + k_apart * float(i - *seen));
    }
    PointAt(tier);
    Show(progressContainer, tier < rewardDiscs.Count());
    float value = ShareOf(float(tier) + share);
    progressFill->SetValue(value);
    if (pointer) {
        Vector3 place = pointer->LocalPosition();
        float inside = m_length / 2 - k_pointerMargin;
        pointer->SetLocalPosition({std::clamp((value - 0.5f) * m_length, -inside, inside), place.y, place.z});
    }
}
float RewardTrack::ShareOf(float tiers) const {
    return std::min(tiers * m_room / m_length / float(std::max(rewardDiscs.Count(), 1)), 1.f);
}
void RewardTrack::Preview(int tier) {
    SetValue(ProgressFillPreviewImage, ShareOf(float(tier)));
}
void RewardTrack::PointAt(int tier) {
    Show(arrowWidget, tier < rewardDiscs.Count());
    if (!arrowWidget || tier >= rewardDiscs.Count()) return;
    Vector3 place = arrowWidget->LocalPosition(), first = rewardsContainer->GetNode()->LocalPosition();
    place.x = first.x + rewardDiscs[tier]->GetNode()->LocalPosition().x;
    arrowWidget->SetLocalPosition(place);
}
void RewardTrack::Describe(Fields<RewardTrack>& fields) {
    using T = RewardTrack;
    fields.Require<&T::rewardsContainer>().Require<&T::progressFill>();
    fields.Require<&T::progressContainer>().Add<&T::ProgressFillPreviewImage>();
    fields.Add<&T::pointer>().Add<&T::arrowWidget>();
    fields.Require("length", &T::m_length).Require("room", &T::m_room);
}

// ---- The dialog ----

namespace {
void ShowFigures(Ref<Node> figures, const std::string& level) {
    Ref<Node> own = figures->Find(level);
    for (const Ref<Node>& each : figures->Children())
        each->SetActive(each == (own ? own : figures->Child(0)));
}
}  // namespace

void Component_NGUI_ModalLiveEvent::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    currentEvent = ZoEventManager::S().ClickedEventDefinition;  // it may be one that isn't played here
    if (!currentEvent) return;
    const ZoEventCustomData& data = currentEvent->zoEventCustomData();
    SetText(titleLabel, Format(Texts::Event_Title(), currentEvent->EventName()));
    SetText(howToPlayLabel, data.eventType == ZoEventType::Grinding ? Texts::Event_HowTo_Grind()
                            : data.eventType == ZoEventType::Merge5 ? Texts::Event_HowTo_Merge5()
                                                                    : Texts::Event_HowTo_Combo());
    std::string icon = currentEvent->GetEventResourceIconSpriteName();
    if (!icon.empty()) SetSprite(resourceIcon, icon);
    ShowFigures(figures, currentEvent->GetLevelId());

    std::vector<std::string> ids;
    m_thresholds.clear();
    for (const ZoEventRewardTier& tier : currentEvent->RewardTiers()) {
        ids.push_back(tier.rewardId);
        m_thresholds.push_back(tier.scoreThreshold);
    }
    track->SetRewards(ids, m_thresholds);
    for (int i = 0; i < track->GetDiscs().Count(); ++i)
        track->GetDiscs()[i]->clickCallback = {this, [=, this] { OnClickReward(i); }};
    Ptr<SaveData_Event> saved = ZoEventManager::GetEventSaveData(*currentEvent);
    m_points = saved ? saved->m_eventProgress : 0;
    auto progress = currentEvent->GetEventProgress(m_points);
    Show(progressContainer, progress && progress->level < int(m_thresholds.size()));
    if (progress) {
        SetText(progressLabel,
                Format("{0}/{1}", progress->progressInCurrentTier, progress->pointsInCurrentTier));
        float share = progress->relativeProgressInCurrentTier();
        int had = progress->level + (share >= 1 ? 1 : 0);
        track->SetProgress(progress->level, share,
                           std::exchange(Static<SeenRewards>().byEvent.GetOrAdd(currentEvent->GetID()), had));
        m_nextTier = progress->level;
        ShowReward(std::min(m_nextTier, int(m_thresholds.size()) - 1));
    }

    bool isUnlocked = ZoEventManager::AreEventsUnlockedForPlayer(*currentEvent);
    Show(entryRequirement, !isUnlocked);
    SetText(entryRequirementLabel,
            Format(Texts::Event_Popup_Requirements_Not_Met(), data.dragonPowerThreshold));
    SetText(buttonLabel, LeadsToLevel() ? Texts::Level_Play() : Texts::Button_Okay());
    Update();
}

void Component_NGUI_ModalLiveEvent::OnClickReward(int tier) {
    ShowReward(tier);
    reward->Punch();
}

void Component_NGUI_ModalLiveEvent::ShowReward(int tier) {
    track->PointAt(tier);
    reward->Show(track->GetDiscs()[tier]->rewardId);
    int missing = m_thresholds[size_t(tier)] - m_points;
    Show(m_isNext, tier == m_nextTier && missing > 0);
    Show(m_toGo, missing > 0);
    SetText(m_toGo,
            Format(ScriptLocalization::Get("Misc/Event_ToGo"), GlobalHelpers::FormatWithCommas(missing)));
}

void Component_NGUI_ModalLiveEvent::Update() {
    if (currentEvent)
        SetText(timeLeftLabel, TimeSpans::Format(double(currentEvent->GetTimeUntilEventEnds())));
}

bool Component_NGUI_ModalLiveEvent::LeadsToLevel() const {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return currentEvent && ZoEventManager::AreEventsUnlockedForPlayer(*currentEvent) &&
           (!level || level->ID != currentEvent->GetLevelId());
}
void Component_NGUI_ModalLiveEvent::OnAffirmativeButtonClick() {
    bool goesThere = LeadsToLevel();
    Shared<ZoEventDefinition> event = std::exchange(currentEvent, {});  // a second tap does nothing
    CloseButtonPressed();
    if (goesThere) ZoEventManager::EnterEvent(event).Forget();
}
void Component_NGUI_ModalLiveEvent::EventConfirmationCancelled() {
    if (!currentEvent || IsClosing()) return;
    ZoAnalyticsHelper::SendEventFunnelEvent(currentEvent->GetEventName(), "confirm_cancel");
    CloseButtonPressed();
}

void Component_NGUI_ModalLiveEvent::Describe(Fields<Component_NGUI_ModalLiveEvent>& fields) {
    using T = Component_NGUI_ModalLiveEvent;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::titleLabel>().Require<&T::howToPlayLabel>();
    fields.Require<&T::buttonLabel>().Require<&T::timeLeftLabel>();
    fields.Require<&T::progressContainer>().Require<&T::progressLabel>().Add<&T::resourceIcon>();
    fields.Require<&T::track>().Require<&T::reward>();
    fields.Add("isNext", &T::m_isNext).Add("toGo", &T::m_toGo);
    fields.Require<&T::figures>().Require<&T::entryRequirement>();
    fields.Require<&T::entryRequirementLabel>();
    fields.Handler<&T::OnAffirmativeButtonClick>().Handler<&T::EventConfirmationCancelled>();
}
