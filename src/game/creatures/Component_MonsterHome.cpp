#include "creatures/Component_MonsterHome.h"

#include <algorithm>

#include "board/grid/Board.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_DragonSleepControl.h"
#include "creatures/Component_SleepingBar.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "creatures/Shouts.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/FloatingText.h"
#include "fx/motion/Tween.h"
#include "level/AlarmClocks.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/Track.h"
#include "save/records/ObjectRecords.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/TomeTip.h"

void Component_MonsterHome::Awake() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (m_drawnObject) m_drawnObject->m_homeComponent = this;
}
void Component_MonsterHome::Start() {
    if (!m_drawnObject || !m_drawnObject->LoadedFromSave) return;
    CheckForAppointmentProgress();
    inited = true;
}

float Component_MonsterHome::SleepSeconds() const {
    float share = 1 - float(ZoAlarmClockManager::GetSleepReduction()) / 100;
    return m_drawnObject->Definition->FloatRegister2 * 60 * share;
}
float Component_MonsterHome::SecondsSlept() const {
    bool isSleeping = currentSleeperGuid && sleepAppointmentFinishTime;
    return isSleeping ? SleepSeconds() - float(std::max(sleepAppointmentFinishTime->SecondsLeft(), 0)) : 0;
}
float Component_MonsterHome::GetSleepSecondsLeftForAllOccupants() const {
    if (SleepersGUID.IsEmpty()) return 0;
    float running = currentSleeperGuid && sleepAppointmentFinishTime
                        ? float(std::max(sleepAppointmentFinishTime->SecondsLeft(), 0))
                        : SleepSeconds();
    return running + float(SleepersGUID.Count() - 1) * SleepSeconds();
}

// ---- In ----

void Component_MonsterHome::EnterHome(uint64_t guid, MonsterStateID reason, bool loadedFromSave) {
    if (reason != MonsterStateID::Sleep && reason != MonsterStateID::Relax)
        ReportFault("未定义的进入Home原因[HomeEnterReasonID]in EnterHome: " + EnumText(reason));
    if (reason != MonsterStateID::Sleep) return RelaxersGUID.Add(guid);
    SleepersGUID.Add(guid);
    if (loadedFromSave && SleepersGUID.Count() == 1 && sleepAppointmentFinishTime) currentSleeperGuid = guid;
}

void Component_MonsterHome::EnterHome(Ref<Monster> dragon, MonsterStateID reason, bool loadedFromSave) {
    EnterHome(dragon->Guid(), reason, loadedFromSave);
    if (reason != MonsterStateID::Sleep) reason = MonsterStateID::Relax;
    dragon->MonsterState = reason;
    dragon->HomeCurrentlyInside = this;
    Tween::StopTweensOn(dragon);
    dragon->SetActiveState(false, reason);
    if (!loadedFromSave) {
        if (reason == MonsterStateID::Relax)
            TomeTip::ShowGameTip(GameTipTypeID::Tip_DragonsChill);
        else if (Monster::AllMonstersAlseep() && !ShowSleepGameTips())
            Game::S().CurrentLevel->AllCampMonstersAsleep();
        UpdateMonsterHomeRewardedVideoOverlay();
    }
    PlayDoorSound("SFX_MonsterEnterHome");
}

bool Component_MonsterHome::ShowSleepGameTips() const {
    constexpr int k_all = 2, k_many = 5;
    int count = SleepersGUID.Count();
    if (FablecrestAppConfig::MANUAL_WAKE_SLEEP_ENABLED())
        return count >= k_many && TomeTip::ShowGameTip(GameTipTypeID::Tip_WakeTest_AllAsleep);
    return (count >= k_all && TomeTip::ShowGameTip(GameTipTypeID::Tip_AllAsleep)) ||
           (count >= k_many && TomeTip::ShowGameTip(GameTipTypeID::Tip_ManySleep));
}

/// One sound for all dragons that come or go in a frame.
void Component_MonsterHome::PlayDoorSound(const char* sound) {
    if (m_playedEnterExitSoundThisFrame || !Game::S().CurrentLevel || !Game::S().CurrentLevel->LoadComplete)
        return;
    m_playedEnterExitSoundThisFrame = true;
    AudioManager::PlayAt(sound, GetNode());
}

// ---- Out ----

Ref<Monster> Component_MonsterHome::ExitHome(uint64_t guid) {
    Ref<Monster> dragon = Monster::ReturnToBoard(guid, m_drawnObject->Position2D());
    if (!dragon) return nullptr;
    dragon->ExitedHome(true, m_drawnObject);
    PlayDoorSound("SFX_MonsterExitHome");
    ObjectAnim::PlaySpawnedSomething(m_drawnObject);
    return dragon;
}

Ref<Monster> Component_MonsterHome::ExitHomeForce(uint64_t guid) {
    if (!SleepersGUID.Remove(guid)) RelaxersGUID.Remove(guid);
    if (currentSleeperGuid == guid) {
        TrySetNextSleeper();
        UpdateProgressMeterPresence();
    }
    return ExitHome(guid);
}

Ref<Monster> Component_MonsterHome::EjectRelaxerByGuid(uint64_t guid) {
    if (RelaxersGUID.Remove(guid)) return ExitHome(guid);
    LogError("唤醒放松中的精灵失败.找不到指定的精灵Guid:" + std::to_string(guid));
    return nullptr;
}

void Component_MonsterHome::EjectARelaxer(bool tryShout) {
    if (RelaxersGUID.IsEmpty()) return;
    uint64_t guid = RelaxersGUID.First();
    RelaxersGUID.RemoveAt(0);
    Ref<Monster> dragon = ExitHome(guid);
    if (dragon && tryShout && Globals::Chance(0.5f))
        Shouts::Shout(ShoutCategoryID::Hi, ShoutPrefabID::FloatingTextPro_ShoutYelloPurple, dragon);
}

int Component_MonsterHome::EjectAllMonstersWithoutRest() {
    List<uint64_t> all = std::exchange(SleepersGUID, {});
    all.AddRange(std::exchange(RelaxersGUID, {}));
    currentSleeperGuid = 0;
    UpdateProgressMeterPresence();
    for (uint64_t guid : all) ExitHome(guid);
    return all.Count();
}

// ---- Waking ----

int Component_MonsterHome::WakeAllSleepers() {
    List<uint64_t> all = std::exchange(SleepersGUID, {});
    currentSleeperGuid = 0;
    UpdateProgressMeterPresence();
    for (uint64_t guid : all)
        if (Ref<Monster> dragon = ExitHome(guid)) dragon->RefreshWorkCapacity(0);
    return all.Count();
}

int Component_MonsterHome::SendRelaxersToSleep() {
    List<uint64_t> all = std::exchange(RelaxersGUID, {});
    for (uint64_t guid : all) {
        SleepersGUID.Add(guid);
        MonsterInfo* info = Monster::S().InActiveMonsters.Find(guid);
        if (!info) continue;
        info->StateID = MonsterStateID::Sleep;
        OwnedMonsterManager::UpdateMonsterData(*info);
    }
    return all.Count();
}

Ref<Monster> Component_MonsterHome::ForceWakeUpDragon(uint64_t guid) {
    if (!SleepersGUID.Contains(guid)) return nullptr;
    Ref<Monster> dragon = ExitHomeForce(guid);
    if (!dragon) return nullptr;
    dragon->RefreshWorkCapacity(0);
    FloatingText::CreateInfoText(Format(Localization::Get("Script/Rewarded_Woke_Up_N_Dragons"), 1),
                                 InfoTextColorID::Blue, m_drawnObject);
    return dragon;
}

/// If a full camp is loaded, those without room outside now just sit in the house.
List<Ref<Monster>> Component_MonsterHome::Wake_N_Sleepers(int count, int bonusEnergy) {
    List<Ref<Monster>> woken;
    int& outside = Board::Instance()->MonsterCntInLoading;
    while (count-- > 0 && !SleepersGUID.IsEmpty()) {
        uint64_t guid = SleepersGUID.First();
        SleepersGUID.RemoveAt(0);
        if (!inited && outside >= Monster::k_maxActiveMonsters - 1) {
            if (FromSleep2Relax(guid)) RelaxersGUID.Add(guid);
            continue;
        }
        Ref<Monster> dragon = ExitHome(guid);
        if (!dragon) continue;
        dragon->RefreshWorkCapacity(bonusEnergy);
        woken.Add(dragon);
        ++outside;
    }
    currentSleeperGuid = SleepersGUID.IsEmpty() ? 0 : SleepersGUID.First();
    return woken;
}

/// It is rested, but still inside.
bool Component_MonsterHome::FromSleep2Relax(uint64_t guid) {
    MonsterInfo* info = Monster::S().InActiveMonsters.Find(guid);
    if (!info) return false;
    info->StateID = MonsterStateID::Relax;
    auto* breed = dynamic_cast<MonsterDefinition*>(info->Definition.Get());
    if (!info->Record || !info->Record->m_monsterData || !breed) return true;
    auto record = std::make_shared<SaveData_DrawnObject>(*info->Record);
    record->m_monsterData->m_workCapacityLeft = breed->WorkCapacity;
    info->Record = record;
    OwnedMonsterManager::UpdateMonsterData(*info);
    return true;
}

void Component_MonsterHome::CheckForAppointmentProgress() {
    if (!sleepAppointmentFinishTime || SleepersGUID.IsEmpty()) return;
    // No longer than a whole sleep, in case the clock was set back.
    if (float(sleepAppointmentFinishTime->SecondsLeft()) > m_drawnObject->Definition->FloatRegister2 * 60)
        sleepAppointmentFinishTime->ResetTo(int(SleepSeconds()));
    int count = sleepAppointmentFinishTime->Appointment_GetElapsedCycles(int(SleepSeconds()), true);
    if (count < 0)
        return ReportFault(
            "Energy Appointment wants to credit the player with negative energy. Something is wrong!");
    if (count == 0) return;
    Wake_N_Sleepers(count, 0);
    UpdateProgressMeterPresence();
}

void Component_MonsterHome::Application_UnSuspended() {
    const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    if (!homes) return;
    for (const Ref<DrawnObject>& home : List(*homes))
        if (home && home->m_homeComponent)
            home->m_homeComponent->CheckForAppointmentProgress();
        else
            ReportFault("Monster Home Component is NULL when it should not be.");
}

// ---- The frame ----

void Component_MonsterHome::Update() {
    m_playedEnterExitSoundThisFrame = false;
    if (!SleepersGUID.IsEmpty()) Update_Sleepers();
    if (!RelaxersGUID.IsEmpty() && !Monster::WouldBoardBeTooFullOfActiveMonstersWithNMore(1) &&
        Globals::Chance(0.05f))
        EjectARelaxer(false);
    UpdateParticles();
    UpdateProgressMeterTexts();
    if (FablecrestAppConfig::MANUAL_WAKE_SLEEP_ENABLED() && !m_sleepControl && !m_drawnObject->IsOrnament())
        m_sleepControl = Component_DragonSleepControl::AttachTo(this);
}

void Component_MonsterHome::Update_Sleepers() {
    if (m_spedUp) {
        SpedUp_WakeAllDragons();
        return UpdateProgressMeterPresence();
    }
    if (!currentSleeperGuid)
        TrySetNextSleeper();
    else if (sleepAppointmentFinishTime && sleepAppointmentFinishTime->Done())
        SleeperDone();
    UpdateProgressMeterPresence();
    m_ellipsisTimer.Update(Time::Delta());
    if (!m_ellipsisTimer.Done()) return;
    m_ellipsisTimer.Reset();
    m_ellispisCount = (m_ellispisCount + 1) % 4;
}

void Component_MonsterHome::TrySetNextSleeper(int secondsAsleep) {
    currentSleeperGuid = SleepersGUID.IsEmpty() ? 0 : SleepersGUID.First();
    if (currentSleeperGuid) sleepAppointmentFinishTime.emplace(int(SleepSeconds()) - secondsAsleep);
}

void Component_MonsterHome::SleeperDone() {
    int bonus = GetNewPlayerBonusEnergyForSingleDragon();
    uint64_t guid = std::exchange(currentSleeperGuid, 0);
    SleepersGUID.Remove(guid);
    UpdateProgressMeterPresence();  // the bar goes with its sleeper
    // The next sleep began when this one ended, which may be long ago if the game was closed.
    TrySetNextSleeper(std::max(-sleepAppointmentFinishTime->SecondsLeft(), 0));
    if (Ref<Monster> dragon = ExitHome(guid)) dragon->RefreshWorkCapacity(bonus);
}

void Component_MonsterHome::UpdateParticles() {
    auto show = [](Ref<Node>& particles, const char* name, const Ref<Node>& place, bool isOn) {
        if (isOn && !particles && place && (particles = Globals::CreateFromPrefabAt(name, place->Position())))
            particles->SetParent(place);
        if (particles && particles->IsActiveSelf() != isOn) particles->SetActive(isOn);
    };
    show(m_zzzParticles, "ParticleRoot_Zzz", m_doorLocator, !SleepersGUID.IsEmpty());
    show(m_chimneySmoke, "ParticleRoot_ChimneySmoke", m_chimneyLocator, !RelaxersGUID.IsEmpty());
}

// ---- The bar over it ----

void Component_MonsterHome::UpdateProgressMeterPresence() {
    bool isSleeping = currentSleeperGuid && !SleepersGUID.IsEmpty();
    if (isSleeping == bool(m_progressMeter)) return;
    if (!isSleeping) {
        Component_SleepingBar::EndOffer(*this);  // at once: the next sleeper's bar may come in the same frame
        m_drawnObject->DetachProgressBar();
        m_progressMeter = nullptr;
        return;
    }
    m_progressMeter = m_drawnObject->AttachProgressBar("NGUI_InWorld_ProgressMeter_Sleep");
    if (!m_progressMeter || !m_progressMeter->ProgressBar) return;
    m_progressMeterRider =
        m_progressMeter->ProgressBar->GetComponentInChildren<Component_ProgressMeterRider>(true);
    m_progressMeter->TryInitSpeedUpButton({this, &Component_MonsterHome::Event_SpeedUpClicked});
    UpdateMonsterHomeRewardedVideoOverlay();
}

void Component_MonsterHome::UpdateProgressMeterTexts() {
    if (!m_progressMeter || !sleepAppointmentFinishTime) return;
    if (!IsWorthAFilm()) Component_SleepingBar::EndOffer(*this);
    int left = sleepAppointmentFinishTime->SecondsLeft();
    float all = SleepSeconds(), share = all > 0 ? (all - float(left)) / all : 1;
    SetValue(m_progressMeter->ProgressBarSlider, share);
    if (!m_progressMeterRider) return;
    SetText(m_progressMeterRider->OptionalLabel_2, Timer::GetDisplayString(float(std::max(left, 0))));
    std::string header = Localization::Get("Script/Sleeping") + std::string(size_t(m_ellispisCount), '.');
    if (int count = SleepersGUID.Count(); count > 1) header = "(" + std::to_string(count) + ") " + header;
    SetText(m_progressMeterRider->OptionalLabel_1, header);
}

// ---- For gems ----

int Component_MonsterHome::GetSpeedUpCost() const {
    constexpr float costPerMinute = 0.5f;
    if (SleepersGUID.IsEmpty()) return 0;
    float left =
        sleepAppointmentFinishTime ? float(std::max(sleepAppointmentFinishTime->SecondsLeft(), 0)) : 0;
    return std::max(int(costPerMinute * left / 60 + SleepSeconds() / 60 * float(SleepersGUID.Count() - 1)),
                    1);
}

void Component_MonsterHome::Event_SpeedUpClicked() {
    m_agreedUponSpeedUpCost = GetSpeedUpCost();
    if (m_agreedUponSpeedUpCost == 0) return;
    auto question = Make<ModalConfirmPurchaseDefinition>(Localization::Get("Script/Dialog_WakeAll_Title"),
                                                         Localization::Get("Script/Dialog_WakeAll_Body"),
                                                         CurrencyID::Premium, m_agreedUponSpeedUpCost);
    question->ConfirmCallback = {this, &Component_MonsterHome::Event_SpeedUpConfirmed};
    PopupManager::Show(PurchasePresets::PurchaseConfirmation(question));
}

/// Players don't pay for dragons that have woken by themselves.
void Component_MonsterHome::Event_SpeedUpConfirmed() {
    if (SleepersGUID.IsEmpty() || m_spedUp) return;
    if (!Currencies::CanAfford(CurrencyID::Premium, m_agreedUponSpeedUpCost))
        return ReportFault("Somehow confirmed a speed up when the player can't afford it. Cost: " +
                           std::to_string(m_agreedUponSpeedUpCost) + " Premium");
    m_spedUp = true;
    if (m_progressMeter) m_progressMeter->ActivateSpeedUp();
    Globals::CreateFromPrefabAt("ParticleRoot_SpeedUp", m_drawnObject->DrawnObjectPosition());
    AudioManager::PlayAt("SFX_WakeDragons", GetNode());
    Currencies::Charge(CurrencyID::Premium, m_agreedUponSpeedUpCost, EnumEconSpendType::WAKE_UP,
                       {.definition = m_drawnObject->Definition, .itemIID = int64_t(m_drawnObject->Guid())});
    Track::SpendGems(Game::S().CurrentLevel->ID, m_agreedUponSpeedUpCost, "Speed Up Sleep");
    Track::Tell("SpendGems_SpeedUpSleep", m_agreedUponSpeedUpCost);
}

void Component_MonsterHome::SpedUp_WakeAllDragons() {
    m_spedUp = false;
    int bonus = std::min(CalculateBonusWorkCapacityPerDragonForPurchaseWakeAll(SleepersGUID.Count()) +
                             GetNewPlayerBonusEnergyForSingleDragon(),
                         k_BONUS_WORK_CAPACITY_CAP_PER_DRAGON);
    currentSleeperGuid = 0;
    for (uint64_t guid : std::exchange(SleepersGUID, {}))
        if (Ref<Monster> dragon = ExitHome(guid)) dragon->RefreshWorkCapacity(bonus);
    FloatingText::CreateInfoText(Localization::Get("Script/Info_BonusEnergy"), InfoTextColorID::Green,
                                 m_drawnObject);
}

int Component_MonsterHome::CalculateBonusWorkCapacityPerDragonForPurchaseWakeAll(int forNumDragons) {
    int all = Monster::NumMonsters();
    if (forNumDragons == 0 || all == 0) return 0;
    return std::clamp(k_BONUS_WORK_CAPACITY_WHEN_PAYING_TO_WAKE / all, 1,
                      k_BONUS_WORK_CAPACITY_CAP_PER_DRAGON);
}
int Component_MonsterHome::GetNewPlayerBonusEnergyForSingleDragon() {
    int all = Monster::NumMonsters(), power = DrawnObject::Here().TotalDragonPower;
    constexpr int end = k_NEW_PLAYER_BONUS_ENDS_AT_DRAGON_POWER;
    if (all == 0 || power >= end) return 0;
    float bonus =
        float(end - power) / float(end) * float(k_NEW_PLAYER_BONUS_OVERALL_WORK_CAPACITY) / float(all);
    return std::min(int(bonus) + 1, k_BONUS_WORK_CAPACITY_CAP_PER_DRAGON);
}

// ---- Saving ----

void Component_MonsterHome::SavePart(SaveData_DrawnObject& record) const {
    SaveData_MonsterHome part;
    part.m_sleeperGuids = SleepersGUID.Items();
    part.m_relaxerGuids = RelaxersGUID.Items();
    if (sleepAppointmentFinishTime && !SleepersGUID.IsEmpty())
        part.m_sleepTimeAppointment = sleepAppointmentFinishTime->GetSaveDataObject();
    record.m_monsterHomeComponent = std::move(part);
}

/// The board moves the dragons in once it knows which ones exist.
void Component_MonsterHome::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_monsterHomeComponent) return;
    const SaveData_MonsterHome& part = *record.m_monsterHomeComponent;
    auto expect = [&](Map<uint64_t, uint64_t>& homes, const std::vector<uint64_t>& guids,
                      const char* complaint) {
        for (uint64_t guid : guids) {
            if (homes.Contains(guid))
                LogWarning(complaint + std::to_string(guid));
            else
                homes.Add(guid, record.m_guid);
        }
    };
    expect(Monster::S().LoadingSleeperToHomeGuidMap, part.m_sleeperGuids,
           "Tried to add duplicate monster to Monster.LoadingSleeperToHomeGuidMap: ");
    expect(Monster::S().LoadingRelaxerToHomeGuidMap, part.m_relaxerGuids,
           "Tried to add duplicate monster to Monster.LoadingRelaxerToHomeGuidMap: ");
    if (part.m_sleepTimeAppointment) sleepAppointmentFinishTime.emplace(*part.m_sleepTimeAppointment);
}

void Component_MonsterHome::Describe(Fields<Component_MonsterHome>& fields) {
    fields.Add<&Component_MonsterHome::m_doorLocator>().Add<&Component_MonsterHome::m_chimneyLocator>();
}
