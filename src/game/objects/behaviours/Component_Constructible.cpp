#include "objects/behaviours/Component_Constructible.h"

#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "data/FogGroupID.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/GlobalHelpers.h"
#include "fx/motion/Tween.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/FarmAreaMgr.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "save/records/ObjectRecords.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"

void Component_Constructible::Awake() {
    m_foundation = GetComponent<DrawnObject>();
    if (m_foundation) m_foundation->Constructible = this;
    SetEnabled(false);  // until a dragon builds
}
void Component_Constructible::OnDestroy() {
    HideMeter();
}

void Component_Constructible::Init(Ptr<MatchObjectDefinition> target, float seconds, int speedUpCost) {
    m_targetDefinition = target;
    m_speedUpCost = speedUpCost;
    m_timeLeft = Timer(seconds);
}

bool Component_Constructible::Builds(CategoryID category) const {
    return m_targetDefinition && m_targetDefinition->HasCategory(category);
}

// ---- Progress ----

void Component_Constructible::AddProgress(float seconds) {
    if (Done) return;
    m_updatesSinceLastProgress = 0;
    if (!m_progressMeter) ShowMeter();
    m_timeLeft.Update(seconds);
    if (m_timeLeft.Done()) return FinishBuilding();
    if (m_progressMeter) SetValue(m_progressMeter->ProgressBarSlider, m_timeLeft.PercentElapsed());
}

void Component_Constructible::ShowMeter() {
    SetEnabled(true);
    m_progressMeter = m_foundation->AttachProgressBar("NGUI_InWorld_ProgressMeter_Build");
    if (!m_progressMeter) return;
    if (IsBuilding)
        m_progressMeter->TryInitSpeedUpButton({this, &Component_Constructible::Event_SpeedUpClicked});
    else
        m_timeLeft.SyncTimeFromEndTime();
}
void Component_Constructible::HideMeter() {
    if (m_progressMeter && m_foundation) m_foundation->DetachProgressBar();
    m_progressMeter = nullptr;
}

/// The bar is shown while a dragon builds.
void Component_Constructible::Update() {
    if (++m_updatesSinceLastProgress <= 2) return;
    HideMeter();
    SetEnabled(false);
}

void Component_Constructible::FinishBuilding() {
    Done = true;
    HideMeter();
    AudioManager::PlayAt("SFX_BuildingFinished", GetNode());
    if (m_targetDefinition) m_foundation->DestroyAndReplaceWith(m_targetDefinition, true);
    if (!IsBuilding) StopFarm();
    OnBuildingFinish.CallEach("OnBuildingFinish");
    if (m_spedUp) Tween::ShakeCamera();
}

// ---- On farm land ----

void Component_Constructible::Init(Ptr<const WorkDefinition> work, int speedUpCost, bool isRealTime) {
    m_targetDefinition = nullptr;
    workDefinition = work;
    VezID = work->VezId;
    m_speedUpCost = speedUpCost;
    m_timeLeft = Timer(float(work->WorkTime), isRealTime);
    RestOrderId();
}
int Component_Constructible::Event_SpeedUpWork(int kind, float amount, bool watchedFilm) {
    constexpr int k_bySeconds = 1;
    float whole = m_timeLeft.OriginalTime();
    float seconds = (kind == k_bySeconds ? amount : amount * whole) + (watchedFilm ? whole / 2 : 0);
    return m_foundation->WorkBar ? m_foundation->WorkBar->Event_SpeedUpWork(k_bySeconds, seconds) : 0;
}

Task<> Component_Constructible::ResetWorkDelay() {
    co_await NextFrame(GetDestroyToken());
    Done = false;
    m_timeLeft.Reset();
}
Task<> Component_Constructible::DestroySelfDelay() {
    co_await NextFrame(GetDestroyToken());
    Destroy(Ref<Component>(this));
}

bool Component_Constructible::CanFarm() const {
    return fogGroupID == FogGroupID::NONE || FarmAreaMgr::Instance().CanFarm(fogGroupID);
}
void Component_Constructible::StartFarm() const {
    if (fogGroupID != FogGroupID::NONE) FarmAreaMgr::Instance().StartFarm(fogGroupID);
}
void Component_Constructible::StopFarm() const {
    if (fogGroupID != FogGroupID::NONE) FarmAreaMgr::Instance().StopFarm(fogGroupID);
}
void Component_Constructible::RestOrderId() const {
    if (m_foundation->WorkBar) m_foundation->WorkBar->ResetOrderId();
}

// ---- For gems ----

void Component_Constructible::Event_SpeedUpClicked() {
    auto question = Make<ModalConfirmPurchaseDefinition>(
        Localization::Get("Script/Dialog_SpeedUpConstruction_Title"),
        Localization::Get("Script/Dialog_SpeedUpConstruction_Body"), CurrencyID::Premium, m_speedUpCost);
    question->ConfirmCallback = {this, &Component_Constructible::Event_SpeedUpConfirmed};
    PopupManager::Show(PurchasePresets::PurchaseConfirmation(question));
}

void Component_Constructible::Event_SpeedUpConfirmed() {
    if (Done || m_spedUp) return;  // two dialogs may have asked
    if (!Currencies::CanAfford(CurrencyID::Premium, m_speedUpCost))
        return ReportFault("Somehow confirmed a speed up when the player can't afford it. Cost: " +
                           std::to_string(m_speedUpCost) + " Premium");
    m_spedUp = true;
    if (m_progressMeter) m_progressMeter->ActivateSpeedUp();
    Globals::CreateFromPrefabAt("ParticleRoot_SpeedUp", m_foundation->DrawnObjectPosition());
    m_timeLeft.TimeTravelTo(std::min(m_timeLeft.TimeLeft(), 1.f));
    AudioManager::PlayAt("SFX_SpeedUpBuild", GetNode());
    Currencies::Charge(CurrencyID::Premium, m_speedUpCost, EnumEconSpendType::SPEEDUP,
                       {.definition = m_foundation->Definition, .itemIID = int64_t(m_foundation->Guid())});
}

// ---- Saving ----

void Component_Constructible::SavePart(SaveData_DrawnObject& record) const {
    record.m_exists_constructible = true;
    SaveData_Constructible& part = record.m_constructibleData;
    if (m_targetDefinition) part.m_targetPrefabName = m_targetDefinition->PrefabName;
    part.m_timeLeft = m_timeLeft.GetSaveDataObject();
    part.m_speedUpCost = m_speedUpCost;
    part.m_vezId = VezID;
    part.m_questId = QuestID;
    part.m_fogId = EnumText(fogGroupID);
    if (workDefinition) part.m_workId = workDefinition->Id;
}

void Component_Constructible::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_exists_constructible)  // starts over
        return ReportFault(
            "Destroying object marked as Constructible in its definition, but the save data for it had no "
            "Constructible entry: " +
            GetComponent<DrawnObject>()->ToString());
    const SaveData_Constructible& part = record.m_constructibleData;
    if (!part.m_targetPrefabName.empty())
        m_targetDefinition = MatchObjectDefinition::Find(part.m_targetPrefabName);
    m_timeLeft.InitFromSaveData(part.m_timeLeft);
    m_speedUpCost = part.m_speedUpCost;
    VezID = part.m_vezId.value_or("");
    QuestID = part.m_questId.value_or("");
    fogGroupID = GlobalHelpers::GetEnumValue<FogGroupID>(part.m_fogId.value_or(""));
    workDefinition = WorkDefinition::Find(part.m_workId.value_or(""));
}

void Component_Constructible::Describe(Fields<Component_Constructible>& fields) {
    fields.Add<&Component_Constructible::IsBuilding>();
}

// ---- For dragons that look for work ----

bool Buildings::BuildingAvailableForWork() {
    return DrawnObject::Here().Buildables.FindIndex(
               [](const Ref<DrawnObject>& site) { return site && site->Build_IsAvailable(); }) >= 0;
}

bool Buildings::AnyBuilds(CategoryID category) {
    return DrawnObject::Here().Buildables.FindIndex([=](const Ref<DrawnObject>& site) {
        return site && site->Constructible->Builds(category);
    }) >= 0;
}

bool Buildings::TryReserveABuildTarget(Ref<Monster> dragon, AutonomyLevelID level) {
    for (const Ref<DrawnObject>& site : Globals::RandomizedListCopy(DrawnObject::Here().Buildables))
        if (site && dragon->HasWorkCapacityFor(site) && site->TryReserveForBuild(dragon)) {
            dragon->InitiateBuildOnReservedObject(site, level);
            return true;
        }
    return false;
}
