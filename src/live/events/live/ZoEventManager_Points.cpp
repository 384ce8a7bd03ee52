// What players do in a live event's level, and what they get for it.
#include <algorithm>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Component_NGUI_EventBar.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/ITimerService.h"
#include "foundation/MainThreadDispatcher.h"
#include "foundation/logging/LoggerManager.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "sound/AudioManager.h"
#include "worldmap/DragonBreedLoader.h"

namespace {
bool IsComplete(const ZoEventDefinition& event, int points) {
    std::optional<ZoEventProgress> progress = event.GetEventProgress(points);
    return progress && progress->level == int(event.RewardTiers().size());
}

bool IsOfRarity(const MatchObjectDefinition& kind, RarityID rarity) {
    return std::ranges::any_of(DragonBreedLoader::S().breeds.Items(), [&](const DragonBreed& breed) {
        return breed.id == kind.m_locKey_Chain && breed.rarity == rarity;
    });
}

/// Multiplies the factors of all matching multipliers in that action's first rule, starting over after a 0.
template <class Fits>
int Multiply(GameActionTypeID action, Fits fits) {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return 0;
    const std::vector<ZoEventActionReward>& rules = event->zoEventCustomData().actionRewards;
    auto rule = std::ranges::find(rules, action, &ZoEventActionReward::Action);
    if (rule == rules.end()) return 0;
    int value = 0;
    for (const ZoeventActionRewardMultiplier& each : rule->Multipliers)
        if (fits(each)) value = each.CurrencyMultiplier * (value == 0 ? 1 : value);
    return value;
}

void PlayMeterGainedProgressAudio(const ZoEventDefinition& event) {
    AudioManager::Play(event.GetLevelId() == "Level_Home" ? "SFX_Bundle_ModularPointsBanked"
                                                          : "SFX_Moon_GaugeUp");
}
void PlayPointsSound(int points) {
    AudioManager::Play(points <= 6   ? "SFX_PointsEarned_Short_2"
                       : points <= 8 ? "SFX_PointsEarned_Medium"
                                     : "SFX_PointsEarned_Long_2");
}
}  // namespace

// ---- What an action is worth ----

int ZoEventManager::GetActionRewardValue(GameActionTypeID action, const MatchObjectDefinition& kind) {
    return Multiply(action, [&](const ZoeventActionRewardMultiplier& each) {
        return (each.PrefabName.empty() || each.PrefabName == kind.PrefabName) &&
               (each.Level == 0 || each.Level == kind.ItemLevel) &&
               (each.Category == CategoryID::ANY || kind.HasCategory(each.Category)) &&
               (each.BreedRarity == RarityID::NONE || IsOfRarity(kind, each.BreedRarity));
    });
}
int ZoEventManager::GetActionRewardValue(GameActionTypeID action, int actionStep) {
    return Multiply(action, [=](const ZoeventActionRewardMultiplier& each) {
        return each.ActionStep == 0 || each.ActionStep == actionStep;
    });
}

void ZoEventManager::OnGameAction(GameActionTypeID action, Ref<DrawnObject> target, int count) {
    const Shared<ZoEventDefinition>& event = S().eventDefinition;
    if (!event || !target || !Game::S().CurrentLevel ||
        !IsPlayerInEventLevelAndEventIsPlayable(Game::S().CurrentLevel->ID) ||
        ZoServices::GetTimerService().IsRemoteTimeDirty())
        return;
    Ptr<SaveData_Event> saved = GetEventSaveDataForCurrentEvent();
    if (!saved || IsComplete(*event, saved->m_eventProgress)) return;
    int points = action == GameActionTypeID::MatchCombo
                     ? GetActionRewardValue(action, count)
                     : count * GetActionRewardValue(action, *target->Definition);
    if (points == 0) return;
    RecieveEventCurrency(points, target->Position2D());
    Ref<FloatingText> text = FloatingText::CreateEventCurrencyAtLocation(target->m_root->Position(), points,
                                                                         Component_NGUI_EventBar::Place());
    FloatingText::MuteFor(1);
    if (text) text->AddCompleteCallback({event.Get(), &Component_NGUI_EventBar::ShowIncrease});
    if (action == GameActionTypeID::Match5Groups) PlayPointsSound(points);
    ZoAnalyticsHelper::SendEventScoreEvent(event->GetEventName(), EnumText(action),
                                           target->Definition->PrefabName, points,
                                           GetCurrentEventCurrency() + points);
}

// ---- Points and their rewards ----

List<std::string> ZoEventManager::RecieveEventCurrency(int value, Vector2 place) {
    List<std::string> rewards;
    Ptr<SaveData_Event> saved = GetEventSaveDataForCurrentEvent();
    if (!saved) return rewards;
    const ZoEventDefinition& event = *S().eventDefinition;
    if (IsComplete(event, saved->m_eventProgress)) return rewards;
    std::optional<ZoEventProgress> before = event.GetEventProgress(saved->m_eventProgress);
    saved->m_eventProgress += value;
    const auto& tiers = event.RewardTiers();
    if (!tiers.empty() && saved->m_eventProgress == tiers.back().scoreThreshold)
        ++saved->m_eventProgress;  // see SaveData_Event::AwaitsLastReward
    std::optional<ZoEventProgress> after = event.GetEventProgress(saved->m_eventProgress);
    if (!after || after->level <= before->level) {
        PlayMeterGainedProgressAudio(event);
        return rewards;
    }
    for (int i = before->level; i < after->level; ++i) {
        const std::string& reward = event.RewardTiers()[size_t(i)].rewardId;
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(reward);
        if (!kind) continue;
        rewards.Add(reward);
        ZoAnalyticsHelper::SendEventRewardEvent(event.GetEventName(), std::to_string(i + 1), kind);
        if (Game::InAHomeArea()) {
            Ref<DrawnObject> orb = Level::CreateLootOrb({reward}, CreateReason::EventCurrencyReward);
            orb->SetRootPosition(place);
            orb->SetLabel("Script/EventLevel_OrbRewardsLabel");
            orb->CustomLootBundle()->IsLevelReward = true;
            S()._requiresHighlight.Add(orb);
            LoggerManager::Logger().Debug("[家园]发放 活动Currency奖励:" + std::to_string(i),
                                          LoggerManager::NetWorkEventID);
        } else {
            SaveLoad::AddItemToSavedBringHomeRewards(reward, BringHomeType::EventCurrencyReward,
                                                     CreateReason::EventCurrencyReward);
            LoggerManager::Logger().Debug("[非家园]发放 活动Currency奖励:" + std::to_string(i),
                                          LoggerManager::NetWorkEventID);
        }
    }
    // In a camp the bubbles are on the board, which is saved with the points. Elsewhere the save waits until
    // the board is settled: in the middle of a merge, its inputs are gone and its results aren't there yet.
    if (!rewards.IsEmpty() && !Game::InAHomeArea())
        MainThreadDispatcher::Enqueue(&ZoSaveLoad::SavePlayerData);
    AudioManager::Play("SFX_Moon_RewardObtained");
    return rewards;
}

void ZoEventManager::GiveMissedRewards() {
    for (SaveData_Event& saved : S().userEventData) {
        if (!saved.AwaitsLastReward()) continue;
        ++saved.m_eventProgress;
        const std::string& reward = saved.m_rewardIds.back();
        if (MatchObjectDefinition::Find(reward))
            SaveLoad::AddItemToSavedBringHomeRewards(reward, BringHomeType::EventCurrencyReward,
                                                     CreateReason::EventCurrencyReward);
        ZoSaveLoad::SavePlayerData();
    }
}

int ZoEventManager::GetCurrentEventCurrency() {
    Ptr<SaveData_Event> saved = GetEventSaveDataForCurrentEvent();
    return saved ? saved->m_eventProgress : 0;
}

void ZoEventManager::RefreshEventUI() {
    if (!S().eventDefinition || !Component_NGUI_EventBar::Exists()) return;
    if (auto progress = S().eventDefinition->GetEventProgress(GetCurrentEventCurrency()))
        Component_NGUI_EventBar::Instance()->ShowProgress(*progress);
}

void ZoEventManager::HighlightReceivedRewards() {
    try {
        List<Ref<DrawnObject>> bubbles = std::exchange(S()._requiresHighlight, {});
        for (int i = bubbles.Count() - 1; i >= 0; --i)
            if (bubbles[i]) bubbles[i]->AttachParticles("ParticleRoot_ShopBuyImpact", 1.5f);
    } catch (const std::exception&) {
        ReportFault("Failed to highlight an in-camp event reward");
    }
}

bool ZoEventManager::TryGiveEndMissionReward() {
    Ptr<SaveData_Event> saved = GetEventSaveDataForCurrentEvent();
    if (!saved || saved->m_userReceivedFinalMissionReward) return false;
    const std::vector<ZoEventRewardItem>& rewards =
        S().eventDefinition->zoEventCustomData().finalMissionRewards;
    if (rewards.empty()) return false;
    saved->m_userReceivedFinalMissionReward = true;
    for (const ZoEventRewardItem& reward : rewards) {
        if (MatchObjectDefinition::Find(reward.PrefabName))
            SaveLoad::AddItemToSavedBringHomeRewards(reward.PrefabName, BringHomeType::EventFinalReward,
                                                     CreateReason::EventFinalReward);
        else
            LogError("an event's last reward is unknown: " + reward.PrefabName);
    }
    ZoSaveLoad::SavePlayerData();
    LoggerManager::Logger().Debug("<活动>完成活动所有任务奖励", LoggerManager::NetWorkEventID);
    return true;
}

bool ZoEventManager::RewardPopupAutoShown() {
    if (!S().RewardPopupAutoShown)
        S().RewardPopupAutoShown = ZoServices::GetDB().GetBool(k_finalRewardShown, false);
    return *S().RewardPopupAutoShown;
}
void ZoEventManager::SetRewardPopupAutoShown() {
    if (RewardPopupAutoShown()) return;
    S().RewardPopupAutoShown = true;
    ZoServices::GetDB().SetBool(k_finalRewardShown, true, true);
}

// ---- Who may play ----

bool ZoEventManager::IsPlayerInEventLevelAndEventIsPlayable(std::string_view levelId) {
    const Shared<ZoEventDefinition>& event = S().eventDefinition;
    return Game::InAnEventArea() && IsEventLoaded() && event && !levelId.empty() &&
           event->GetLevelId() == levelId && AreEventsUnlockedForPlayer(*event) &&
           event->GetEventState() == EventState::Live;
}
bool ZoEventManager::IsEventPlayed() {
    return Game::S().CurrentLevel && IsPlayerInEventLevelAndEventIsPlayable(Game::S().CurrentLevel->ID);
}
bool ZoEventManager::AreEventsUnlockedForPlayer(const ZoEventDefinition& event) {
    return DrawnObject::GetCampDragonPower(false) >= event.zoEventCustomData().dragonPowerThreshold;
}
