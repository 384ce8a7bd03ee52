// Films that wake a dragon: which home offers one, and what it does.
#include <algorithm>

#include "ads/ReRir.h"
#include "ads/ZoPlayer.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_SleepingBar.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "data/CurrencyID.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "services/AnalyticsTypes.h"

namespace {
constexpr int k_secondsWorthAFilm = 60;
constexpr const char* k_wakeReward = "唤醒精灵广告";

struct Offer {
    Ref<Component_SleepingBar> bar;
};
int CapacityOf(uint64_t guid) {
    const MonsterInfo* info = Monster::S().InActiveMonsters.Find(guid);
    auto* breed = info ? dynamic_cast<const MonsterDefinition*>(info->Definition.Get()) : nullptr;
    return breed ? breed->WorkCapacity : -1;
}
}  // namespace

// ---- Which home ----

uint64_t Component_MonsterHome::GetBestMonster() const {
    bool isLong =
        sleepAppointmentFinishTime && sleepAppointmentFinishTime->SecondsLeft() > k_secondsWorthAFilm;
    uint64_t best = isLong && !SleepersGUID.IsEmpty() ? SleepersGUID.First() : currentSleeperGuid;
    if (isLong)
        for (uint64_t guid : SleepersGUID)
            if (CapacityOf(guid) > CapacityOf(best)) best = guid;
    if (!best)
        LogInfo("GetBestMonster = null , currentSleeperGuid = " + std::to_string(currentSleeperGuid) +
                "SleepersGUID.Count:" + std::to_string(SleepersGUID.Count()));
    return best;
}

void Component_MonsterHome::UpdateMonsterHomeRewardedVideoOverlay() {
    if (FablecrestAppConfig::MANUAL_WAKE_SLEEP_ENABLED() || !ReRir::CanShowRewardedVideo() ||
        Component_SleepingBar::activeRewardedVideoButton())
        return;
    const auto* objects = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    if (!objects) return;
    Ref<Component_MonsterHome> chosen;
    int strongest = -1;
    for (const Ref<DrawnObject>& object : *objects) {
        auto home = object ? object->GetComponent<Component_MonsterHome>() : nullptr;
        if (!home || !home->sleepAppointmentFinishTime ||
            home->sleepAppointmentFinishTime->SecondsLeft() <= k_secondsWorthAFilm)
            continue;
        for (uint64_t guid : home->SleepersGUID)
            if (int capacity = CapacityOf(guid); capacity > strongest) {
                strongest = capacity;
                chosen = home;
            }
    }
    if (!chosen || !chosen->m_progressMeter || !chosen->m_progressMeter->ProgressBar) return;
    if (auto bar = chosen->m_progressMeter->ProgressBar->GetComponentInChildren<Component_SleepingBar>(true))
        bar->ShowRewardedVideoButton(chosen);
}

// ---- The button ----

Ref<Component_SleepingBar> Component_SleepingBar::activeRewardedVideoButton() {
    return Static<Offer>().bar;
}
void Component_SleepingBar::Awake() {
    Show(rewardedVideoButton, activeRewardedVideoButton() == this);
}
void Component_SleepingBar::ShowRewardedVideoButton(Ref<Component_MonsterHome> home) {
    if (activeRewardedVideoButton()) return;
    Static<Offer>().bar = this;
    showingForHome = home;
    Show(rewardedVideoButton, true);
}

void Component_SleepingBar::HideRewardedVideoButton() {
    if (activeRewardedVideoButton() == this) Static<Offer>().bar = nullptr;
    showingForHome = nullptr;
    Show(rewardedVideoButton, false);
}

void Component_SleepingBar::EndOffer(const Component_MonsterHome& home) {
    Ref<Component_SleepingBar> bar = activeRewardedVideoButton();
    if (bar && bar->showingForHome == &home) bar->HideRewardedVideoButton();
}

void Component_SleepingBar::OnRewardedButtonClicked() {
    uint64_t guid = showingForHome ? showingForHome->GetBestMonster() : 0;
    const MonsterInfo* dragon = guid ? Monster::S().InActiveMonsters.Find(guid) : nullptr;
    if (!dragon) return;
    std::string name = dragon->Name.empty() ? dragon->Definition->Name() : dragon->Name;
    auto question = ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Script/RV_Wake_GetDialog_Header"),
        Format(Localization::Get("Script/RV_Wake_GetDialog_Body_2"), name, CapacityOf(guid)));
    question->FocalObject = dragon->Definition->PrefabName;
    question->ConfirmCallback = {showingForHome, &Component_MonsterHome::WatchRewardedVideoConfirmed};
    question->CancelCallback = [] { ZoAnalyticsHelper::SendRewardedFunnelEvent(k_wakeReward, "取消"); };
    PopupManager::Show(question);
}

/// Only if somebody still sleeps when the film is over.
bool Component_MonsterHome::IsWorthAFilm() const {
    return SleepersGUID.Count() > 1 || (!SleepersGUID.IsEmpty() && sleepAppointmentFinishTime &&
                                        sleepAppointmentFinishTime->SecondsLeft() > ReRir::k_longest);
}

/// The bar may be gone by then: it disappears whenever a sleeper's time is up.
void Component_MonsterHome::WatchRewardedVideoConfirmed() {
    if (!IsWorthAFilm()) return;
    ReRir::ShowRewardVideoWithPopup(Localization::Get("Script/RV_Wake_GetDialog_Body_1"), "wake_dragons",
                                    {this, &Component_MonsterHome::WakeBestMonster},
                                    {.isOfUse = {this, [this] { return IsWorthAFilm(); }}});
}

/// The strongest at that moment. If there is none, the film has no effect.
void Component_MonsterHome::WakeBestMonster() {
    uint64_t guid = GetBestMonster();
    if (!guid || !ForceWakeUpDragon(guid)) return;
    ZoPlayer::S().IncrementRvDragonSleepCount();
    Ref<Level> level = Game::S().CurrentLevel;
    ZoAnalyticsHelper::SendEconSpendEvent(CurrencyID::Rewarded, EnumEconSpendType::WAKE_UP,
                                          level ? level->ID : "", {}, -1, 1);
}

void Component_SleepingBar::Describe(Fields<Component_SleepingBar>& fields) {
    fields.Add<&Component_SleepingBar::rewardedVideoButton>()
        .Handler<&Component_SleepingBar::OnRewardedButtonClicked>();
}
