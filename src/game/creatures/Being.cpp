#include "creatures/Being.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Time.h"
#include "engine/platform/App.h"
#include "engine/text/Localization.h"
#include "fx/motion/Component_RotatesWithMovement.h"
#include "level/Level.h"
#include "loot/LootOrb.h"
#include "popups/ToastMgr.h"

using Use = BeingSubState_UseObjectStateID;
using Drop = BeingSubState_DropItemID;
using InCell = BeingSubState_InteractWithCellID;
using Battle = BeingSubstate_InBattleID;

void Being::Awake() {
    DrawnObject::Awake();
    FlipController = GetComponent<Component_RotatesWithMovement>();
}
/// Drops what it carries, which would otherwise be removed with it. Into a home it takes that along, in its
/// record.
void Being::DestroyDrawnObject(DeathReasonID reason) {
    bool isPlaying = !Game::S().IsChangingScenes && !App::IsQuitting();
    if (m_carryObject && State() != MatchStateID::Death && isPlaying)
        if (reason == DeathReasonID::ToHouse || !TryForceDropCarriedItem(true))
            DestroyCarryObjectWhileCarried();
    DrawnObject::DestroyDrawnObject(reason);
}

Ptr<BeingDefinition> Being::BeingDef() const {
    return dynamic_cast<BeingDefinition*>(Definition.Get());
}

void Being::SetUseState(Use state) {
    m_useState = state;
    OnUseStateChange.CallEach("OnUseStateChange", state);
}

void Being::SetToIdle() {
    m_dropState = Drop::NONE;
    SetUseState(Use::NONE);
    m_cellState = InCell::NONE;
    m_battleState = Battle::NONE;
    m_actionTarget = nullptr;
    m_metaCellToTravelTo = {};
    m_targetCell = nullptr;
    m_idleTimer.Reset();
    DetachProgressBar();
}

bool Being::BadActionTarget() const {
    using M = MatchStateID;
    if (!m_actionTarget || m_actionTarget->IsDying() || m_actionTarget->IsOrnament()) return true;
    M state = m_actionTarget->State();
    return state == M::Frozen || (m_actionTarget->Definition->HarvestIsExhaustible() &&
                                  (state == M::Matching || state == M::ReservedForMatch));
}

bool Being::IsOverDeadTile() const {
    Ref<Cell> cell = Board::Instance()->GetCell(Position2D());
    return cell && cell->Dead();
}

void Being::SetFlipTarget(Ref<DrawnObject> target) {
    if (FlipController) FlipController->FlipTarget = target;
}
void Being::EnableFlipController(bool isOn) {
    if (FlipController) FlipController->Enabled = isOn;
}

bool Being::TakeAny(List<Ref<DrawnObject>> objects, const std::function<bool(Ref<DrawnObject>)>& tryToTake) {
    for (int left = objects.Count(); left > 0; --left) {
        int index = Globals::RandomInt(0, left - 1);
        if (objects[index] && tryToTake(objects[index])) return true;
        objects[index] = objects[left - 1];
    }
    return false;
}

// ---- Movement ----

void Being::Update_EnRoute(float moveSpeed, float range) {
    if (AutonomyLevel == AutonomyLevelID::Super && Selected()) return;
    float distance = (m_actionTarget->Position2D() - Position2D()).Length();
    if (distance < moveSpeed * Time::Delta() + range) return SetUseState(Use::JustArrivedAtObject);
    MoveRootTowardAtSpeed(m_actionTarget->Position2D(), moveSpeed);
}

void Being::Update_InteractWithCell_EnRoute(float interactionRange, float speed) {
    float distance = (m_targetCell->Center() - Position2D()).Length();
    MoveRootTowardAtSpeed(m_targetCell->Center(), speed);
    if (BeingDef()->CarrySpeed * Time::Delta() + interactionRange > distance)
        m_cellState = InCell::JustArrived;
}

// ---- Carrying ----

void Being::CarryAndDrop(Ref<DrawnObject> carryObject) {
    if (AutonomyLevel == AutonomyLevelID::Super) GameEventSuperAction::Fire(AsMonster(), false);
    AutonomyLevel = AutonomyLevelID::Autonomous;
    m_carryObject = carryObject;
    carryObject->YouAreBeingCarried(this);
    PauseToThink();
}

void Being::PauseToThink() {
    m_dropState = Drop::PausingToThink;
    m_idleTimer.Reset();
}

void Being::BeingUpdate_DropItem() {
    switch (m_dropState) {
        case Drop::PausingToThink: return PickDropSpot();
        case Drop::EnRoute: return TravelToDropSpot();
        case Drop::JustArrived: return ArriveAtDropSpot();
        case Drop::NONE: return;
    }
}

namespace {
/// Next to another of its kind, or at least to something from its chain.
MetaCell PlaceBesideItsLike(const DrawnObject& object, MetaCellSearch search) {
    Ref<Board> board = Board::Instance();
    Ptr<MatchObjectDefinition> kind = object.Definition;
    List<MetaCell> alike = board->GetMetaCellsWithOccupantOfType(kind, false);
    if (alike.IsEmpty() && kind->HasChain)
        alike =
            board->GetMetaCellsWithOccupantOfSameChainAs(kind->EnglishChainName, kind->ChainPosition, false);
    if (alike.IsEmpty()) return {};
    search.allowOverlapOfCenter = false;
    search.adjacency = CellAdjacencySearchTypeID::PreferAdjacent;
    return board->GetEmptyMetaCellNear(Globals::RandomElement(alike), search);
}
}  // namespace

void Being::PickDropSpot() {
    if (!m_carryObject) return SetToIdle();
    if (!m_idleTimer.Done()) return m_idleTimer.Update(Time::Delta());
    const MatchObjectDefinition& kind = *m_carryObject->Definition;
    MetaCellSearch search{.anchor = Position2D()};
    if (kind.RequiresCellPlacement) {
        search.width = kind.WidthInTiles;
        search.height = kind.HeightInTiles;
    }
    MetaCell spot;
    if (Game::InAHomeArea() || Globals::Chance(0.5f)) spot = PlaceBesideItsLike(*m_carryObject, search);
    if (!spot) {
        search.innerWidth = Definition->WidthInTiles;
        search.innerHeight = Definition->HeightInTiles;
        spot = Board::Instance()->GetMetaCellNear(search);
    }
    if (!spot || Board::Instance()->BoardTooFullFor(m_carryObject->Definition)) return m_idleTimer.Reset();
    m_metaCellToTravelTo = spot;
    m_dropState = Drop::EnRoute;
}

void Being::TravelToDropSpot() {
    if (!m_metaCellToTravelTo) return PauseToThink();
    Vector2 center = m_metaCellToTravelTo.Center;
    float speed = BeingDef()->CarrySpeed;
    if (speed * Time::Delta() <= (center - Position2D()).Length())
        return MoveRootTowardAtSpeed(center, speed);
    SetRootPosition(center);
    m_dropState = Drop::JustArrived;
}

void Being::ArriveAtDropSpot() {
    if (!m_carryObject) return SetToIdle();
    if (m_metaCellToTravelTo.Occupied() || Board::Instance()->BoardTooFullFor(m_carryObject->Definition))
        return PauseToThink();  // somebody was faster
    DropCarriedItemNow(false);
}

void Being::DropCarriedItemNow(bool wasForcedByPlayerInteraction) {
    Ref<DrawnObject> item = std::exchange(m_carryObject, nullptr);
    item->BeDroppedFromCarry(std::exchange(m_metaCellToTravelTo, {}));
    SetToIdle();
    JustDroppedCarryItem(item, wasForcedByPlayerInteraction);
}

void Being::DestroyCarryObjectWhileCarried() {
    Ref<DrawnObject> item = std::exchange(m_carryObject, nullptr);
    m_metaCellToTravelTo = {};
    if (item) item->DestroyDrawnObject();
    SetToIdle();
}

bool Being::TryForceDropCarriedItem(bool destroyObjectIfNoRoom) {
    if (!m_carryObject) return true;
    Ref<Board> board = Board::Instance();
    const MatchObjectDefinition& kind = *m_carryObject->Definition;
    if (!board->BoardTooFullFor(m_carryObject->Definition)) {
        MetaCellSearch search{.anchor = Position2D()};
        if (kind.RequiresCellPlacement) {
            search.width = kind.WidthInTiles;
            search.height = kind.HeightInTiles;
        }
        m_metaCellToTravelTo = board->GetMetaCellNear(search);
        if (!m_metaCellToTravelTo) return false;
        DropCarriedItemNow(true);
        return true;
    }
    Shared<Level> level = Game::S().CurrentLevel;
    if (level && level->Data.IsEventLevel() &&
        GetObjectCountOfType(MatchObjectDefinition::Find("Loot_Orb_1_Root")) >=
            LootOrb::LevelEventMaxOrbCount) {
        std::string text = Localization::Get("Script/LevelEventOrbOverflow");
        ToastMgr::Toast(text.empty() ? "活动地图中的气泡数量超过上限,无法生成" : text);
        return false;
    }
    m_carryObject->YouAreGoingToBeDroppedIntoLootOrbFromCarry();
    if (!LootOrb::CreateFromInstance(m_carryObject) && !destroyObjectIfNoRoom) return false;
    DestroyCarryObjectWhileCarried();
    return true;
}

// ---- Fights ----

/// To the left or right of its target, a little higher or lower.
void Being::ChooseDesiredAttackPosition() {
    if (!Definition->AttackDistanceRange)
        return ReportFault("Being does not have an attack range specified in data: " +
                           Definition->PrefabName);
    float away = Definition->AttackDistanceRange->Random();
    float up = Globals::Random(0, k_attackPositionYRangeOfX * away);
    away = Globals::RandomSignFlip(away);
    up = Globals::RandomSignFlip(up);
    m_attackPositionOffsetFromTarget = {Board::Instance()->InBounds_WorldSpace({away, up}) ? away : -away,
                                        up};
}

void Being::BeingUpdate_Attack_GetIntoPosition(float speed) {
    Vector2 place = m_actionTarget->Position2D() + m_attackPositionOffsetFromTarget;
    if ((place - Position2D()).Length() <= k_attackPositionTolerance)
        m_battleState = Battle::JustArrivedAtTarget;
    else
        MoveRootTowardAtSpeed(place, speed);
}
void Being::MaintainAttackPosition(float maxSpeed) {
    MoveRootToward_WithRubberBand(m_actionTarget->Position2D() + m_attackPositionOffsetFromTarget, 0.5f,
                                  maxSpeed);
}

// ---- Strolls ----

void Being::SetToWander() {
    SetToIdle();
    m_dropState = Drop::PausingToThink;
}

void Being::BeingUpdate_Wander() {
    if (m_dropState == Drop::JustArrived) return SetToIdle();
    if (m_dropState == Drop::PausingToThink) {
        m_idleTimer.Update(Time::Delta());
        if (!m_idleTimer.Done()) return;
        PickWanderDestination();
        m_dropState = Drop::EnRoute;
    } else if (m_dropState == Drop::EnRoute) {
        float speed = k_WanderSpeedFactor * BeingDef()->WalkSpeed;
        if ((m_travelDestination - Position2D()).Length() >= speed * Time::Delta())
            return MoveRootTowardAtSpeed(m_travelDestination, speed);
        SetRootPosition(m_travelDestination);
        m_dropState = Drop::JustArrived;
    }
}

/// Over land if possible: nobody would find it over the sea or in fog.
void Being::PickWanderDestination() {
    constexpr int tries = 8;
    float r = k_wanderNearHomeRadius;
    bool isNearHome = Game::InAHomeArea() && m_beingHomeObject && Globals::Chance(k_chanceOfWanderNearHome);
    for (int i = 0; i < tries; ++i) {
        m_travelDestination = isNearHome ? m_beingHomeObject->Position2D() +
                                               Vector2(Globals::Random(-r, r), Globals::Random(-r, r))
                                         : Board::Instance()->GetRandomPointOnInternalGridJoint();
        if (Board::Instance()->GetCell(m_travelDestination)) return;
    }
}
