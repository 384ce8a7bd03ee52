#include "creatures/Enemy.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/Monster.h"
#include "creatures/Shouts.h"
#include "data/RowReader.h"
#include "engine/core/Time.h"
#include "engine/ui/Ui.h"
#include "foundation/ChanceBag.h"
#include "fx/particles/ParticleManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/ZoRaziHud.h"

using Is = EnemyStateID;
using Battle = BeingSubstate_InBattleID;
using InCell = BeingSubState_InteractWithCellID;

// ---- The kinds ----

void EnemyDefinition::LoadEnemyDefs() {
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kEnemyDefine)) {
        if (!row["Prefab"].HasValue()) continue;
        auto kind = std::make_unique<EnemyDefinition>();
        kind->LoadRowBaseData(row);
        kind->Type = MatchObjectDefinitionTypeID::Enemy;
        kind->RequiresCellPlacement = false;
        kind->ImmuneToDeathComponent = true;
        AddDefinitionToDictionary(std::move(kind));
    }
}

void EnemyDefinition::Describe(Fields<EnemyDefinition>& fields) {
    using E = EnemyDefinition;
    fields.Inherit<MatchObjectDefinition>();
    fields.Add("Move Speed (Normal)", &E::WalkSpeed).Add("Move Speed (Fast)", &E::FastSpeed);
    fields.Add("Idle Time Range Seconds", &E::IdleTimeRange).Add("Evil Action Chance", &E::Chance_EvilAction);
    fields.Add("Attack Object Range", &E::AttackObjectRange)
        .Add("Channel Spell Particle Prefab", &E::ChannelSpellPrefabEffectName);
    fields.Add("Break Obj: Weight", &E::Weight_Break)
        .Add("Break Obj: Up to Level", &E::Break_UpToLevel)
        .Add("Break Obj: Seconds to Attack For", &E::SecondsToAttackForRange);
    fields.Add("Kill Tile: Weight", &E::Weight_KillTile)
        .Add("Kill Tile: Death Level", &E::KillTile_UpToLevel)
        .Add("Kill Tile: Seconds", &E::KillTile_Seconds);
    fields.Add("Steal: Weight", &E::Weight_Steal)
        .Add("Steal: Up To Level", &E::Steal_UpToLevel)
        .Add("Steal: Secs per Item Level", &E::Steal_SecondsPerLevel);
}

Ptr<EnemyDefinition> Enemy::EnemyDef() const {
    return dynamic_cast<EnemyDefinition*>(Definition.Get());
}
void Enemy::Describe(Fields<Enemy>& fields) {
    fields.Inherit<DrawnObject>();
    fields.Add<&Enemy::m_EyesEvil>();
}

// ---- Life ----

void Enemy::Awake() {
    Being::Awake();
    float size = k_scaleVariation.Random();
    m_restingScale = m_originalScale = Scaled(GetNode()->LocalScale(), {size, size, 1});
    GetNode()->SetLocalScale(m_restingScale);
    Show(m_EyesEvil, false);
}
void Enemy::Start() {
    Being::Start();
    MainInitialization();
}
void Enemy::MainInitialization() {
    if (m_initialized) return;
    Being::MainInitialization();
    if (!HasSavablePosition() || State() == MatchStateID::Death) return;
    if (EnemyDef()) m_idleTimer = Timer(EnemyDef()->IdleTimeRange);
    S().Enemies.Add(this);
}

void Enemy::SpawnInit() {
    EnemyState = Is::Spawning;
    m_spawnTimer = Timer(k_spawnIdleTimeRange);
}

void Enemy::DieFromNoHP() {
    GoalManager::ZomblinKilled();
    Being::DieFromNoHP();
}
void Enemy::DestroyDrawnObject(DeathReasonID reason) {
    if (State() == MatchStateID::Death) return;
    if (EnemyState == Is::KillTile) StopKillingTile();
    if (EnemyState == Is::BreakSomething) StopBreaking();
    if (!S().Enemies.Remove(this) && !IsIcon && m_initialized && !m_destroyedImmediately)
        ReportFault("Trying to remove Enemy from Enemies List, but it isn't there: " + GetNode()->Name() +
                    " " + std::to_string(Guid()));
    Being::DestroyDrawnObject(reason);
}

int Enemy::CountNumInState(Is state) {
    int count = 0;
    for (const Ref<Enemy>& enemy : S().Enemies) count += enemy && enemy->EnemyState == state;
    return count;
}
Ref<Enemy> Enemy::GetEnemyWithLeastLife() {
    Ref<Enemy> weakest;
    for (const Ref<Enemy>& enemy : S().Enemies)
        if (enemy && !enemy->Killed && enemy->IsInAKillableState() &&
            (!weakest || enemy->HitPoints() < weakest->HitPoints()))
            weakest = enemy;
    return weakest;
}

// ---- The player and the dragons ----

bool Enemy::BeingIsAttackable() const {
    using M = MatchStateID;
    return !Killed && (State() == M::Idle || State() == M::SwoopingToCell ||
                       State() == M::SwoopingToOffGridLocation || State() == M::PostSwoopStillSelected);
}
void Enemy::Tapped() {
    Being::Tapped();
    if (BeingIsAttackable()) Monster::TrySendAttackerToTarget(this);
}
void Enemy::DoubleTapped() {
    if (BeingIsAttackable()) Monster::TrySendAllAttackersToTarget(this);
}

// ---- What it does ----

void Enemy::SetToIdle() {
    Being::SetToIdle();
    EnemyState = Is::Idle;
    Show(m_EyesEvil, false);
}
void Enemy::SetToWander() {
    Being::SetToWander();
    EnemyState = Is::Wander;
}
void Enemy::CarryAndDrop(Ref<DrawnObject> carryObject) {
    EnemyState = Is::DropItem;
    Being::CarryAndDrop(carryObject);
}

bool Enemy::SetToIdleIfInterruptible(bool allowForceDropOfItem, bool allowDestructionOfDropItem) {
    if (EnemyState == Is::DropItem) {
        if (!allowForceDropOfItem || !TryForceDropCarriedItem(allowDestructionOfDropItem)) return false;
    } else if (EnemyState != Is::Idle && EnemyState != Is::Wander) {
        ReportFault("Unhandled state in Enemy::SetToIdleIfInterruptible()");
        return false;
    }
    SetToIdle();
    return true;
}
void Enemy::TryForceAllEnemiesToIdle() {
    for (const Ref<Enemy>& enemy : List(S().Enemies))
        if (enemy) enemy->SetToIdleIfInterruptible(true, false);
}

void Enemy::Update() {
    Being::Update();
    if (!Game::InLevelOrHome() || Game::IsSimulationPaused() || !Idle() || !EnemyDef()) return;
    switch (EnemyState) {
        case Is::Idle:
            m_idleTimer.Update(Time::Delta());
            if (m_idleTimer.Done()) ChooseAction();
            return;
        case Is::Spawning:
            m_spawnTimer.Update(Time::Delta());
            if (!m_spawnTimer.Done()) return;
            if (Globals::Chance(0.2f))
                Shouts::Shout(ShoutCategoryID::EnemyAppear, ShoutPrefabID::FloatingTextPro_ShoutRed, this);
            return ChooseAction();
        case Is::DropItem: return BeingUpdate_DropItem();
        case Is::Wander: return BeingUpdate_Wander();
        case Is::KillTile: return Update_KillTile();
        case Is::BreakSomething: return Update_BreakSomething();
        case Is::StealSomething: return;
        default: ReportFault("Unandled Enemey State: " + EnumText(EnemyState));
    }
}

namespace {
/// In a won level they behave.
bool MayBeEvil() {
    return !Game::InAHomeArea() && Game::S().CurrentLevel->m_state != LevelStateID::Complete;
}
}  // namespace

void Enemy::ChooseAction() {
    if (MayBeEvil() && Globals::Chance(EnemyDef()->Chance_EvilAction) && TryEvilAction())
        Show(m_EyesEvil, true);
    else
        TakeBenignAction();
}
void Enemy::TakeBenignAction() {
    if (IsOverDeadTile() && !Globals::Chance(k_wanderChanceIfOverDeadTiles))
        SetToIdle();
    else
        SetToWander();
}

bool Enemy::TryEvilAction() {
    const EnemyDefinition& kind = *EnemyDef();
    bool maySpareLand = Game::InAnEventArea() && (Board::Instance()->LivingCells.Count() <=
                                                      k_LIVING_CELLS_NEEDED_TO_KILL_IN_EVENT_LEVEL ||
                                                  Monster::S().ActiveMonsters.IsEmpty());
    ChanceBag<Is> actions;
    if (kind.Weight_Steal > 0) actions.Add(Is::StealSomething, kind.Weight_Steal);
    if (kind.Weight_Break > 0) actions.Add(Is::BreakSomething, kind.Weight_Break);
    if (kind.Weight_KillTile > 0 && !maySpareLand) actions.Add(Is::KillTile, kind.Weight_KillTile);
    while (auto action = actions.RandomPair()) {
        if (TryInitiateEvilAction(action->Item)) return true;
        actions.Remove(*action);
    }
    return false;
}
bool Enemy::TryInitiateEvilAction(Is action) {
    switch (action) {
        case Is::KillTile: return TryKillTile();
        case Is::BreakSomething: return TryBreakSomething();
        case Is::StealSomething: return false;  // none ever steals
        default:
            ReportFault("Unhandled EnemyStateID in TryInitiateEvilAction() --> " + EnumText(action));
            return false;
    }
}
void Enemy::Laugh() {
    if (Globals::Chance(0.33f)) AudioManager::PlayAt("SFX_Bundle_EnemyLaugh", GetNode());
}

// ---- Breaking things ----

bool Enemy::TryBreakSomething() {
    if (Board::Instance()->BoardTooFullForBeingToMakeNewObjects()) return false;
    bool isFound = TakeAny(Here().EnemyBreakables, [this](Ref<DrawnObject> object) {
        if (!object->EnemeyCanTargetForUse() || object->Definition->ItemLevel > EnemyDef()->Break_UpToLevel)
            return false;
        m_actionTarget = object;
        return true;
    });
    if (!isFound) return false;
    EnemyState = Is::BreakSomething;
    m_battleState = Battle::GetIntoPosition;
    ChooseDesiredAttackPosition();
    if (m_projectileLauncher) m_projectileLauncher->StartShootingAt(m_actionTarget);
    Laugh();
    return true;
}

void Enemy::Update_BreakSomething() {
    bool isClaimed = m_battleState == Battle::Attacking;
    if (!MayBeEvil() || !m_actionTarget || m_actionTarget->Killed || (!isClaimed && BadActionTarget())) {
        StopBreaking();
        return SetToIdle();
    }
    if (m_battleState == Battle::GetIntoPosition)
        return BeingUpdate_Attack_GetIntoPosition(EnemyDef()->FastSpeed);
    if (m_battleState == Battle::JustArrivedAtTarget) {
        if (Board::Instance()->BoardTooFullForBeingToMakeNewObjects() ||
            !m_actionTarget->TryClaimForEnemyAction()) {
            StopBreaking();
            return SetToIdle();
        }
        m_usageTimer.Set(EnemyDef()->SecondsToAttackForRange);
        SetFlipTarget(m_actionTarget);
        m_battleState = Battle::Attacking;
        return;
    }
    m_usageTimer.Update(Time::Delta());
    if (!m_usageTimer.Done()) return;
    StopBreaking();
    SetToIdle();
}

void Enemy::StopBreaking() {
    DetachProgressBar();
    ClearFlipTarget();
    if (m_projectileLauncher) m_projectileLauncher->StopShootingAt(m_actionTarget);
    bool isClaimed = m_battleState == Battle::Attacking;  // otherwise another one may have claimed it
    if (isClaimed && m_actionTarget && m_actionTarget->State() == MatchStateID::ReservedByEnemy)
        m_actionTarget->UnclaimByEnemy();
    m_actionTarget = nullptr;
}

// ---- Painting land dead ----

bool Enemy::TryKillTile() {
    const auto& cells = Board::Instance()->LivingCells;
    if (cells.IsEmpty()) return false;
    m_targetCell = cells[Globals::RandomInt(0, cells.Count() - 1)];
    EnemyState = Is::KillTile;
    m_cellState = InCell::EnRoute;
    Laugh();
    return true;
}

void Enemy::Update_KillTile() {
    if (!MayBeEvil() || !m_targetCell || m_targetCell->Dead()) {
        StopKillingTile();
        return SetToIdle();
    }
    if (m_cellState == InCell::EnRoute)
        Update_InteractWithCell_EnRoute(EnemyDef()->AttackObjectRange, EnemyDef()->FastSpeed);
    else if (m_cellState == InCell::JustArrived)
        BeginChanneling();
    else {
        m_targetCell->AddDeadeningProgress(Time::Delta() / std::max(EnemyDef()->KillTile_Seconds, 0.1f),
                                           EnemyDef()->KillTile_UpToLevel);
        if (m_targetCell->Dead()) ZoRaziHud::SetExpression(ZoRaziHud::Expression::Worried, 0.2f);
    }
}

void Enemy::BeginChanneling() {
    m_cellState = InCell::Interacting;
    if (const std::string& effect = EnemyDef()->ChannelSpellPrefabEffectName; !effect.empty())
        ParticleManager::AddLoopedParticlesTo(
            effect, m_projectileLauncher ? m_projectileLauncher->GetNode() : GetNode(), EffectKey());
    AudioManager::PlayAt("SFX_Bundle_EnemyChamberDarkMagic", GetNode());
    m_darkMagicAudioLoopID = AudioManager::LoopAt("SFX_EnemyChannelMagic_LOOP", GetNode());
}

void Enemy::StopKillingTile() {
    const std::string& effect =
        EnemyDef() ? std::string(EnemyDef()->ChannelSpellPrefabEffectName) : std::string();
    if (m_cellState == InCell::Interacting && !effect.empty())
        ParticleManager::RemoveLoopedParticlesFrom(effect, ParticleManager::GetKey(effect, EffectKey()),
                                                   false);
    if (m_darkMagicAudioLoopID >= 0) AudioManager::StopLoop(m_darkMagicAudioLoopID);
    m_darkMagicAudioLoopID = -1;
}
