// What dragons do without orders.
#include "board/grid/Board.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "creatures/MonsterAnim.h"
#include "creatures/MonsterDefinition.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "objects/behaviours/Component_Constructible.h"
#include "shop/UberShop.h"
#include "worldmap/tips/TomeTip.h"

using Is = MonsterStateID;

void Monster::SetToIdle() {
    bool goesInside =
        UseState() == BeingSubState_UseObjectStateID::StartUsingObject || MonsterState == Is::WaitFarming;
    Being::SetToIdle();
    if (goesInside) MonsterAnim::StopGoInside(this);
    MonsterState = Is::Idle;
    if (m_carryObject) {  // it took it out of a home, or turned back on the way there
        MonsterState = Is::DropItem;
        m_dropState = BeingSubState_DropItemID::PausingToThink;
    }
    if (AutonomyLevel == AutonomyLevelID::Super) GameEventSuperAction::Fire(this, false);
    AutonomyLevel = AutonomyLevelID::Autonomous;
}
void Monster::SetToWander() {
    Being::SetToWander();
    if (!m_carryObject) MonsterState = Is::Wander;
}

bool Monster::SetToIdleIfInterruptible(bool allowForceDropOfItem) {
    switch (MonsterState) {
        case Is::Idle:
        case Is::Wander: break;
        case Is::Attack: StopAttacking(); break;
        case Is::Harvest: StopHarvesting(); break;
        case Is::Build: StopBuilding(); break;
        case Is::WorkOn: StopWorkingOn(); break;
        case Is::DropItem:
            if (allowForceDropOfItem && TryForceDropCarriedItem(false)) break;
            return false;
        default: return false;
    }
    SetToIdle();
    return true;
}

// ---- The frame ----

void Monster::Update() {
    Being::Update();
    if (Game::InLevelOrHome() && !Game::IsSimulationPaused() && Idle()) UpdateState();
}

void Monster::UpdateState() {
    S().s_playedUserDirectedFeedbackThisFrame = false;
    switch (MonsterState) {
        case Is::Idle: return Update_Idle();
        case Is::Attack: return Update_Attack();
        case Is::Harvest: return Update_Harvest();
        case Is::Build: return Update_Build();
        case Is::WorkOn: return Update_WorkOn();
        case Is::DropItem: return BeingUpdate_DropItem();
        case Is::Wander: return BeingUpdate_Wander();
        case Is::Sleep:
        case Is::Relax: return Update_GoHome();
        case Is::WaitFarming: return Update_WaitFarming();
        case Is::Farming:
        case Is::Temp: return;  // the farm directs it
        default: ReportFault("Unhandled Monster State: " + EnumText(MonsterState));
    }
}

void Monster::Update_Idle() {
    if (!DEBUG::S().Cheat_AllAutonomyOn) return;
    m_idleTimer.Update(Time::Delta());
    if (Selected() || Highlighted() || !m_idleTimer.Done()) return;
    if (!Game::InAHomeArea() || GameSettings::S().CampAutonomyOn) return ChooseAction();
    // It doesn't look for work, but must sleep before the player can send it to work.
    if (!HasWorkCapacityAvailable() && !TryGoToSleep() && !TryBuildBed()) m_idleTimer.Reset();
}

// ---- The choice ----

void Monster::ChooseAction() {
    if (TryFight()) return;
    if (Game::InAHomeArea()) {
        if (m_workCapacityLeft < 1 || DEBUG::S().ForceAllMonstersToSleep) {
            if (!TryGoToSleep() && !TryBuildBed()) TakeFillerAction();
            return;
        }
        bool wantsRest =
            DEBUG::S().ForceAllMonstersToRelax ||
            (IsBoardTooFullOfActiveMonsters() && Globals::Chance(k_relaxChanceWhenBoardTooFullOfMonsters));
        if (wantsRest && TryGoToRelax()) return;
    }
    if (!TryBuild() && !TryHarvest()) TakeFillerAction();
}

namespace {
/// Things that win the level, or merge into them: players collect these; dragons break them on orders only.
bool IsKeptToWin(const MatchObjectDefinition& kind) {
    auto wanted = MatchObjectDefinition::Find(Game::S().CurrentLevel->Data.LevelCompletionPrefabNeeded);
    return wanted && kind.HasChain && kind.EnglishChainName == wanted->EnglishChainName;
}
}  // namespace

bool Monster::TryFight() {
    List<Ref<DrawnObject>> targets;
    for (const Ref<Enemy>& enemy : Enemy::S().Enemies)
        if (enemy && enemy->BeingIsAttackable() && InRangeToAttack(enemy)) targets.Add(enemy);
    if (targets.IsEmpty())
        for (const Ref<DrawnObject>& object : Here().LivingDragonBreakables)
            if (object && object->AvailableForGeneralUse() && InRangeToAttack(object) &&
                !IsKeptToWin(*object->Definition))
                targets.Add(object);
    if (targets.IsEmpty()) return false;
    InitiateAttackOn(GetClosest(targets));
    return true;
}

bool Monster::TryBuild() {
    return (MonsterDef()->MonsterType == MonsterTypeID::Builder ||
            Globals::Chance(k_buildChanceForNonBuilder)) &&
           Buildings::BuildingAvailableForWork() &&
           Buildings::TryReserveABuildTarget(this, AutonomyLevelID::Autonomous);
}

bool Monster::TryHarvest() {
    if (!MonsterDef()->Harvests || HarvesterCapHit()) return false;
    if (Game::InAHomeArea() && ForbiddenHarvestMgr::Instance().IsCountDown()) return false;
    // The first dragon must not empty the camp by itself while the player is still looking around.
    if (Game::InAHomeArea() && Here().TotalDragonPower == 2 && HarvesterCapForHomeStartHit()) return false;
    if (!Board::Instance()->BoardTooFullForBeingToHarvest()) return TryFindHarvestTarget();
    FloatingText::CreateInfoText(Localization::Get("Script/Info_NeedMoreSpace"), InfoTextColorID::Red, this);
    TakeFillerAction();
    return true;
}

void Monster::TakeFillerAction() {
    if (IsOverDeadTile() && !Globals::Chance(k_wanderChanceIfOverDeadTiles))
        SetToIdle();
    else
        SetToWander();
}

// ---- Rest ----

namespace {
const List<Ref<DrawnObject>>* Homes() {
    const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    if (!homes) {
        LogWarning("Monster could not find any Monster Homes in this level!");
    } else if (homes->IsEmpty()) {
        ReportFault("Monster found a list of Monster Homes, but nothing was in it for this level!");
        return nullptr;
    }
    return homes;
}
bool HasBeds(const Ref<DrawnObject>& home) {
    return home && !home->Dead() && !home->IsOrnament() && home->m_homeComponent;
}
}  // namespace

/// In the home where a bed gets free first.
bool Monster::TryGoToSleep() {
    const auto* homes = Homes();
    if (!homes) return false;
    Ref<DrawnObject> best;
    float shortest = 0;
    for (const Ref<DrawnObject>& home : *homes) {
        if (!HasBeds(home)) continue;
        float seconds = home->m_homeComponent->GetSleepSecondsLeftForAllOccupants();
        if (best && (seconds > shortest || (seconds == shortest && !Globals::CoinFlip()))) continue;
        best = home;
        shortest = seconds;
    }
    if (!best) {
        LogWarning("没有找到合适的精灵HOME");
        return false;
    }
    SetOut(best, Is::Sleep, AutonomyLevelID::Autonomous);
    return true;
}

/// Without a home to sleep in, no dragon would ever be rested enough to build one.
bool Monster::HasWorkCapacityFor(const Ref<DrawnObject>& target) const {
    if (HasWorkCapacityAvailable()) return true;
    const auto* homes = Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    return target->Constructible && target->Constructible->Builds(CategoryID::MonsterHouse) &&
           (!homes || homes->FindIndex(&HasBeds) < 0);
}

bool Monster::TryBuildBed() {
    if (Buildings::TryReserveABuildTarget(this, AutonomyLevelID::Autonomous)) return true;
    if (!Buildings::AnyBuilds(CategoryID::MonsterHouse) && TomeTip::ShowGameTip(GameTipTypeID::Tip_NoBed))
        Component_NGUI_UberShop::OpenNextAt(ShopButtonID::BuildingShop);
    return false;
}

bool Monster::TryGoToRelax() {
    const auto* homes = Homes();
    if (!homes) return false;
    List<Ref<DrawnObject>> open = *homes;
    open.RemoveAll([](const Ref<DrawnObject>& home) { return home && home->IsOrnament(); });
    if (open.IsEmpty()) return false;
    Ref<DrawnObject> home = Globals::RandomElement(open);
    if (!Verify(home)) {
        ReportFault("Got a Monster Home from a category list, but it was null: ");
        return false;
    }
    SetOut(home, Is::Relax, AutonomyLevelID::Autonomous);
    return true;
}

void Monster::ForceSleep() {
    if (MonsterState == Is::WaitFarming) {  // frees its land for others
        StopFarming();
        SetToIdle();
    }
    SetToIdleIfInterruptible(true);
    TryGoToSleep();
}

namespace {
template <class F>
void ForEachHome(F each) {
    if (const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse))
        for (const Ref<DrawnObject>& home : List(*homes))
            if (home && home->m_homeComponent) each(*home->m_homeComponent);
}
}  // namespace

int Monster::ForceAllToSleep() {
    int count = 0;
    for (const Ref<Monster>& dragon : List(S().Monsters))
        if (dragon && dragon->MonsterState != Is::Sleep) {
            dragon->ForceSleep();
            ++count;
        }
    ForEachHome([&](Component_MonsterHome& home) { count += home.SendRelaxersToSleep(); });
    return count;
}

bool Monster::AnyAwake() {
    bool isAny = CountNumInState(Is::Sleep) < S().Monsters.Count();
    ForEachHome([&](Component_MonsterHome& home) { isAny |= !home.Relaxers().IsEmpty(); });
    return isAny;
}

void Monster::KeepOutOf(Ref<DrawnObject> home) {
    for (const Ref<Monster>& dragon : List(S().Monsters))
        if (dragon && dragon->InAHome() && dragon->m_actionTarget == home) dragon->SetToIdle();
}

void Monster::SetHomeFocus() {
    Ref<Component_MonsterHome> focus;
    float best = 0;
    ForEachHome([&](Component_MonsterHome& home) {
        const DrawnObject& object = *home.GetComponent<DrawnObject>();
        float score = float(home.Sleepers().Count()) + 0.01f * float(object.Definition->ItemLevel);
        if (object.IsOrnament() || (focus && score <= best)) return;
        focus = &home;
        best = score;
    });
    if (focus) Component_MonsterHome::FocusedHome() = focus;
}
