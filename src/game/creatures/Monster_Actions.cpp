// How a dragon does its work: how each kind starts, runs frame by frame, and ends.
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/Monster.h"
#include "creatures/MonsterAnim.h"
#include "creatures/MonsterDefinition.h"
#include "engine/core/Time.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/WorkableOn.h"

using Is = MonsterStateID;
using Use = BeingSubState_UseObjectStateID;
using Battle = BeingSubstate_InBattleID;

void Monster::TryUseAWorkCapacity() {
    if (Game::InAHomeArea() && m_workCapacityLeft > 0) --m_workCapacityLeft;
}
bool Monster::HasWorkCapacityAvailable() const {
    return m_workCapacityLeft >= 1 || !Game::InAHomeArea();
}
float Monster::WorkSpeed(bool isSuperFast) const {
    bool isSent = AutonomyLevel == AutonomyLevelID::UserDirected ||
                  (isSuperFast && AutonomyLevel == AutonomyLevelID::Super);
    return MonsterDef()->WalkSpeed * (isSent ? k_userDirectedMoveSpeedMultiplier : 1);
}

void Monster::SetOut(Ref<DrawnObject> target, Is state, AutonomyLevelID level) {
    m_actionTarget = target;
    MonsterState = state;
    SetUseState(Use::EnRoute);
    AutonomyLevel = level;
    if (level == AutonomyLevelID::UserDirected) m_userCampIntent.Set(target, state);
}

// ---- Fights ----

void Monster::InitiateAttackOn(Ref<DrawnObject> enemy) {
    SetFlipTarget(enemy);
    MonsterState = Is::Attack;
    m_battleState = Battle::GetIntoPosition;
    m_actionTarget = enemy;
    if (m_projectileLauncher) m_projectileLauncher->StartShootingAt(enemy);
    ChooseDesiredAttackPosition();
}

void Monster::Update_Attack() {
    if (BadActionTarget()) {
        StopAttacking();
        return SetToIdle();
    }
    float speed = MonsterDef()->FastSpeed;
    switch (m_battleState) {
        case Battle::GetIntoPosition: return BeingUpdate_Attack_GetIntoPosition(speed);
        case Battle::JustArrivedAtTarget:
            ++m_actionTarget->m_numDragonAttackers;
            m_battleState = Battle::Attacking;
            return;
        case Battle::Attacking: return MaintainAttackPosition(speed);
        default: ReportFault("Unhandled Attack State in Monster: " + EnumText(m_battleState)); SetToIdle();
    }
}

void Monster::StopAttacking() {
    if (m_actionTarget && m_battleState == Battle::Attacking) --m_actionTarget->m_numDragonAttackers;
    ClearFlipTarget();
    if (m_projectileLauncher) m_projectileLauncher->StopShootingAt(m_actionTarget);
}

// ---- Harvest ----

bool Monster::TryFindHarvestTarget() {
    if (m_userCampIntent.ItemsAvailableForIntent(Is::Harvest)) {
        if (m_userCampIntent.Target &&
            TryFindHarvestTarget_target(m_userCampIntent.Target, AutonomyLevelID::Autonomous))
            return true;
        if (TryFindHarvestTarget_FromList(*Here().DrawnObjectLists.TryGetValue(m_userCampIntent.TargetDef)))
            return true;
    }
    return TryFindHarvestTarget_FromList(Here().Harvestables);
}

bool Monster::TryFindHarvestTarget_FromList(const List<Ref<DrawnObject>>& objects) {
    return TakeAny(objects, [this](Ref<DrawnObject> object) {
        return TryFindHarvestTarget_target(object, AutonomyLevelID::Autonomous);
    });
}
bool Monster::TryFindHarvestTarget_target(Ref<DrawnObject> target, AutonomyLevelID level) {
    if (!target->TryReserveForHarvest(this, level)) return false;
    InitiateHarvestOnReservedObject(target, level);
    return true;
}

void Monster::Update_Harvest() {
    if (BadActionTarget() || (m_actionTarget->Selected() && UseState() == Use::UsingObject)) {
        StopHarvesting();
        return SetToIdle();
    }
    if (UseState() == Use::EnRoute) return Update_EnRoute(WorkSpeed(true));
    if (UseState() == Use::JustArrivedAtObject) return BeginHarvest();
    if (UseState() != Use::UsingObject) return;
    m_harvestSecondsLeft -= Time::Delta();
    if (m_harvestSecondsLeft <= 0) return FinishHarvest();
    if (_meter) SetValue(_meter->ProgressBarSlider, 1 - m_harvestSecondsLeft / m_harvestTotalSeconds);
}

void Monster::BeginHarvest() {
    if (m_actionTarget->Selected()) return ShoutCannotHarvest();  // it waits until the player lets go
    if (m_actionTarget->State() == MatchStateID::SwoopingToCell) return SetUseState(Use::EnRoute);
    float seconds = m_actionTarget->GetHarvestTime();
    if (!m_actionTarget->_superMode && MonsterDef()->HarvestSpeedMultiplier > 0)
        seconds /= MonsterDef()->HarvestSpeedMultiplier;
    m_harvestSecondsLeft = m_harvestTotalSeconds = seconds;
    SetUseState(Use::UsingObject);
    _meter = AttachProgressBar("NGUI_InWorld_ProgressMeter_Harvest");
    MonsterAnim::PlayHarvest(this);
}

void Monster::FinishHarvest() {
    DetachProgressBar();
    Ref<DrawnObject> loot = m_actionTarget->Harvest();
    StopHarvesting();
    TryUseAWorkCapacity();
    loot ? CarryAndDrop(loot) : SetToIdle();
}

void Monster::StopHarvesting() {
    MonsterAnim::StopHarvest(this);
    if (m_actionTarget) m_actionTarget->ReleaseFromHarvestReservation(this);
    m_actionTarget = nullptr;
}

// ---- Carrying ----

void Monster::CarryAndDrop(Ref<DrawnObject> carryObject) {
    MonsterState = Is::DropItem;
    Being::CarryAndDrop(carryObject);
    m_idleTimer.TimeTravelTo(k_idleTimeRangeJustHarvested.Random());
}

/// A harvested building site is built at once.
void Monster::JustDroppedCarryItem(Ref<DrawnObject> item, bool wasForcedByPlayerInteraction) {
    if (!wasForcedByPlayerInteraction && item->Constructible && item->TryReserveForBuild(this))
        InitiateBuildOnReservedObject(item, AutonomyLevelID::Autonomous);
}

// ---- Building ----

void Monster::Update_Build() {
    if (BadActionTarget() || !m_actionTarget->Constructible || m_actionTarget->Constructible->Done ||
        (m_actionTarget->Selected() && UseState() == Use::UsingObject)) {
        StopBuilding();
        return SetToIdle();
    }
    if (UseState() == Use::EnRoute) return Update_EnRoute(WorkSpeed(false));
    if (UseState() == Use::JustArrivedAtObject) {
        SetUseState(Use::UsingObject);
        MonsterAnim::PlayBuild(this);
        if (m_actionTarget->Guid() == SavedTargetGuid) return;  // it was paid for before the game was closed
        SavedTargetGuid = 0;
        return TryUseAWorkCapacity();
    }
    if (UseState() == Use::UsingObject)
        m_actionTarget->Constructible->AddProgress(Time::Delta() * MonsterDef()->BuildSpeedMultiplier);
}

void Monster::StopBuilding() {
    MonsterAnim::StopBuild(this);
    SavedTargetGuid = 0;
    if (m_actionTarget) m_actionTarget->ReleaseFromUse(this);
    m_actionTarget = nullptr;
}

// ---- Work on monuments ----

void Monster::Update_WorkOn() {
    if (BadActionTarget() || (m_actionTarget->Selected() && UseState() == Use::UsingObject)) {
        StopWorkingOn();
        return SetToIdle();
    }
    if (UseState() == Use::EnRoute) return Update_EnRoute(WorkSpeed(false));
    if (!m_actionTarget->WorkableComponent) {
        ReportFault("Dragon is trying to Work On an object that has now WorkableOn component: " +
                    m_actionTarget->GetNode()->Name());
        StopWorkingOn();
        return SetToIdle();
    }
    if (UseState() == Use::JustArrivedAtObject) {
        SetUseState(Use::UsingObject);
        MonsterAnim::PlayBuild(this);
        TryUseAWorkCapacity();
        return m_workOnTimer.Reset();
    }
    m_workOnTimer.Update(Time::Delta());
    float share = Time::Delta() / m_workOnTimer.OriginalTime();
    m_actionTarget->WorkableComponent->AddWorkProgress(share * float(Definition->VisibleLevel));
    if (!m_workOnTimer.Done()) return;
    if (m_workCapacityLeft > 0) {
        m_workOnTimer.Reset();
        TryUseAWorkCapacity();
    } else {
        StopWorkingOn();
        SetToIdle();
    }
}
void Monster::StopWorkingOn() {
    MonsterAnim::StopBuild(this);
    m_actionTarget = nullptr;
}

// ---- Going to work on a land ----

bool Monster::SetFarming(Ref<DrawnObject> land) {
    if (!land->TryReserveForFarm(this)) return false;
    SetOut(land, Is::WaitFarming, AutonomyLevelID::UserDirected);
    m_userCampIntent.Set(land, Is::Farming);
    SavedTargetGuid = land->Guid();
    return true;
}
void Monster::StartFarming() {
    MonsterState = Is::Farming;
    SavedTargetGuid = 0;
}
void Monster::StopFarming() {
    SavedTargetGuid = 0;
    if (m_actionTarget) m_actionTarget->ReleaseFromUse(this);
    m_actionTarget = nullptr;
}

void Monster::Update_WaitFarming() {
    constexpr float k_hurry = 12;
    if (BadActionTarget()) {
        StopFarming();
        return SetToIdle();
    }
    if (UseState() == Use::EnRoute) return Update_EnRoute(MonsterDef()->WalkSpeed * k_hurry);
    if (UseState() == Use::JustArrivedAtObject) SetUseState(Use::UsingObject);
}

// ---- Going into a home ----

void Monster::Update_GoHome() {
    if (BadActionTarget() || Selected() || Highlighted()) return SetToIdle();
    switch (UseState()) {
        case Use::EnRoute: return Update_EnRoute(MonsterDef()->WalkSpeed);
        case Use::JustArrivedAtObject:
            if (MonsterState == Is::Relax && !IsBoardTooFullOfActiveMonsters() &&
                !DEBUG::S().ForceAllMonstersToRelax)
                return SetToIdle();
            m_monsterStateDelay.Set(MonsterAnim::k_PlayGoInside_AnimTime);
            SetUseState(Use::StartUsingObject);
            return MonsterAnim::PlayGoInside(this, m_actionTarget);
        case Use::StartUsingObject:
            m_monsterStateDelay.Update(Time::Delta());
            if (!m_monsterStateDelay.Done()) return;
            SetUseState(Use::UsingObject);
            if (m_actionTarget->m_homeComponent)
                m_actionTarget->m_homeComponent->EnterHome(this, MonsterState, false);
            else
                SetToIdle();
            return;
        default: return;
    }
}
