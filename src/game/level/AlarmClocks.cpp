#include "level/AlarmClocks.h"

#include <algorithm>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "engine/core/Text.h"
#include "engine/text/DateTime.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Timer.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "loot/LootBundle.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ObjectRecords.h"
#include "save/records/PlayerRecord.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr int k_atOnce = 3;

List<Ref<Component_AlarmBonus>> OnBoard() {
    List<Ref<Component_AlarmBonus>> bonuses;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (auto bonus = object->Footprint() ? object->GetComponent<Component_AlarmBonus>() : nullptr)
            bonuses.Add(bonus);
    return bonuses;
}
int BonusesPresent() {
    int inBubbles = 0;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->HasCustomLoot() &&
            object->CustomLootBundle()->GetPrefabNameAtIndex(0) == ZoAlarmClockManager::k_bonus)
            ++inBubbles;
    return OnBoard().Count() + inBubbles;
}

void DropInFreeCell(const char* prefabName) {
    Ref<DrawnObject> object = DrawnObject::CreateInFreeCell(
        prefabName, {.particlesPrefab = "ParticleRoot_EarthImpact", .shakeCameraVerticalImpact = true});
    if (object && std::string_view(prefabName) == ZoAlarmClockManager::k_bonus)
        AudioManager::PlayAt("SFX_StarImpact", object->GetNode());
}
void Award(int stars) {
    for (int goal : ZoAlarmClockManager::GoalsToAward(stars, BonusesPresent())) {
        ZoAlarmClockManager::S().spawnedStarGoals.insert(goal);
        DropInFreeCell(ZoAlarmClockManager::k_bonus);
    }
}
bool CanSpawnAlarm() {
    const ZoAlarmClockManager::Statics& clocks = ZoAlarmClockManager::S();
    return clocks.purchasedAlarmIds.size() < std::size(ZoAlarmClockManager::alarmClocks) &&
           clocks.spawnedStarGoals.size() < std::size(ZoAlarmClockManager::starGoals) &&
           BonusesPresent() < k_atOnce;
}
int StarsOfCamp() {
    return Game::S().CurrentLevel->Data.Goals().GoalsCompleteInAllChains();
}
}  // namespace

std::vector<int> ZoAlarmClockManager::GoalsToAward(int stars, int bonusesPresent) {
    std::vector<int> goals;
    int room = k_atOnce - bonusesPresent - int(S().purchasedAlarmIds.size());
    for (int goal : starGoals)
        if (goal <= stars && int(goals.size()) < room && !S().spawnedStarGoals.contains(goal))
            goals.push_back(goal);
    return goals;
}

void ZoAlarmClockManager::OnStarCountUpdated() {
    if (S().areOffered && Game::InAHomeArea()) Award(StarsOfCamp());
}

/// If a camp was already far ahead when alarm clocks were introduced, it only gets one for its last stars.
void ZoAlarmClockManager::OnEnterHome() {
    constexpr int k_starsToBegin = 15, k_early = 70;
    int stars = StarsOfCamp();
    // Unless a server wants them earlier, the first one comes some days after the first chest for gems.
    S().areOffered = stars >= k_starsToBegin || FablecrestAppConfig::ALARM_BONUSES_ENABLED();
    if (!S().areOffered || !CanSpawnAlarm()) return;
    for (int goal : starGoals)
        if (goal <= stars && goal <= k_early) S().spawnedStarGoals.insert(goal);
    Award(stars);
}

const ZoAlarmClock* ZoAlarmClockManager::GetAlarmClockWithId(std::string_view id) {
    const auto* clock = std::ranges::find(alarmClocks, id, &ZoAlarmClock::id);
    return clock == std::end(alarmClocks) ? nullptr : clock;
}
const ZoAlarmClock* ZoAlarmClockManager::GetNextAlarmClock() {
    List<Ref<Component_AlarmBonus>> taken = OnBoard();
    for (const ZoAlarmClock& clock : alarmClocks)
        if (!S().purchasedAlarmIds.contains(clock.id) &&
            taken.FindIndex([&](const auto& bonus) { return bonus->alarmClock == &clock; }) < 0)
            return &clock;
    return nullptr;
}

void ZoAlarmClockManager::OnPurchaseAlarm(const std::string& storeId) {
    const ZoAlarmClock* clock = GetAlarmClockWithId(storeId);
    if (!clock) return ReportFault("there is no alarm clock " + storeId);
    S().purchasedAlarmIds.insert(clock->id);
    S().totalSleepReduction = int(S().purchasedAlarmIds.size()) * clock->sleepReduction;
    std::string object;
    if (Game::InAHomeArea()) {
        for (const auto& bonus : OnBoard()) {
            if (bonus->alarmClock != clock) continue;
            object = bonus->Guid();
            bonus->GetComponent<DrawnObject>()->DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
        }
        DropInFreeCell(k_bought);
    } else {
        SaveLoad::AddItemToSavedBringHomeRewards(k_bought, BringHomeType::Level, CreateReason::Default);
    }
    ZoSaveLoad::SavePlayerData();
    ZoAnalyticsHelper::SendAlarmFunnelEvent("success", clock->id, object);
    auto dialog = ModalGeneric1ButtonDefinition::Create(
        ScriptLocalization::Script::SuccessExclamation(),
        Replaced(Localization::Get("Dialogs/TimedBonus_Alarm_Success_Body"), "{SLEEPBONUS}",
                 std::to_string(S().totalSleepReduction)));
    dialog->ConfirmButtonLabel = ScriptLocalization::Script::Button_Awesome();
    dialog->FocalObject = k_bought;
    dialog->ShowRaysForFocalObject = true;
    PopupManager::Show(dialog);
    AudioManager::Play("SFX_PremiumPurchased");
}

void ZoAlarmClockManager::OnAlarmsMerge() {
    S().totalSleepReduction = 50;
    ZoSaveLoad::SavePlayerData();
}

void ZoAlarmClockManager::Register() {
    RegisterComponent<Component_AlarmBonus>();
    RegisterComponent<Component_AlarmBonus_Merged>();
    SceneScript::At(SceneMoment::CampBegun, &ZoAlarmClockManager::OnEnterHome);
    CustomCalls::Register("CustomCall_OnTapAlarmBonus", [](Ref<DrawnObject> object, CallDetails) {
        auto bonus = object->GetComponent<Component_AlarmBonus>();
        if (bonus) bonus->OpenOffer();
        return bool(bonus);
    });
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) {
            saved.spawnedStarGoals = {S().spawnedStarGoals.begin(), S().spawnedStarGoals.end()};
            saved.purchasedAlarmIds = {S().purchasedAlarmIds.begin(), S().purchasedAlarmIds.end()};
            saved.totalSleepReduction = S().totalSleepReduction;
        },
        [](const SaveData_PlayerData& saved) {
            S().spawnedStarGoals = {saved.spawnedStarGoals.begin(), saved.spawnedStarGoals.end()};
            S().purchasedAlarmIds = {saved.purchasedAlarmIds.begin(), saved.purchasedAlarmIds.end()};
            S().totalSleepReduction = saved.totalSleepReduction;
        });
}

// ---- The clock on the board ----

void Component_AlarmBonus::Init(const ZoAlarmClock& clock) {
    alarmClock = &clock;
    startingTime = DateTime::UtcNow().Ticks();
    ZoAnalyticsHelper::SendAlarmFunnelEvent("get", clock.id, Guid());
}
std::string Component_AlarmBonus::Guid() const {
    return std::to_string(GetComponent<DrawnObject>()->Guid());
}

float Component_AlarmBonus::GetTimeRemaining() const {
    if (!alarmClock) return 0;
    double passed = double(DateTime::UtcNow().Ticks() - startingTime) / DateTime::k_ticksPerSecond;
    return float(std::max(alarmClock->timeout - passed, 0.0));
}

void Component_AlarmBonus::Update() {
    Ref<DrawnObject> object = GetComponent<DrawnObject>();
    if (!object->Footprint() || object->IsDying()) return;
    if (!alarmClock) {
        const ZoAlarmClock* next = ZoAlarmClockManager::GetNextAlarmClock();
        if (!next) return object->DestroyDrawnObject(DeathReasonID::LifeTimedOut);
        Init(*next);
    }
    float left = GetTimeRemaining();
    bool isBought = ZoAlarmClockManager::S().purchasedAlarmIds.contains(alarmClock->id);
    if (left <= 0 || isBought) return object->DestroyDrawnObject(DeathReasonID::LifeTimedOut);
    if (!_meter) _meter = object->AttachProgressBar("NGUI_InWorld_ProgressMeter_AlarmBonus", true, -0.15f);
    if (std::abs(left - _previousTimeRemaining) <= 1 || !_meter) return;
    _previousTimeRemaining = left;
    SetValue(_meter->ProgressBarSlider, left / float(alarmClock->timeout));
    SetText(_meter->OptionalLabel, Timer::GetDisplayString(left));
}

void Component_AlarmBonus::OpenOffer() {
    if (!alarmClock) return;
    AudioManager::Play("SFX_OpenSpecialMenu");
    ZoAnalyticsHelper::SendAlarmFunnelEvent("click", alarmClock->id, Guid());
    PopupManager::Show(Make<TimedBonusDefinition>(*alarmClock, Guid(), GetTimeRemaining()));
}

void Component_AlarmBonus::SavePart(SaveData_DrawnObject& record) const {
    record.m_exists_alarmBonus = bool(alarmClock);
    record.m_alarmBonusId = alarmClock ? alarmClock->id : "";
    record.m_alarmBonusStartingTime = startingTime;
}
void Component_AlarmBonus::LoadPart(const SaveData_DrawnObject& record) {
    alarmClock = ZoAlarmClockManager::GetAlarmClockWithId(record.m_alarmBonusId);
    // Never later than now, in case the clock was set back.
    startingTime = std::min(record.m_alarmBonusStartingTime, DateTime::UtcNow().Ticks());
}

/// Only the object itself does this, not pictures of it or those in a friend's camp.
void Component_AlarmBonus_Merged::Start() {
    if (!GetComponent<DrawnObject>()->IsIcon) ZoAlarmClockManager::OnAlarmsMerge();
}
