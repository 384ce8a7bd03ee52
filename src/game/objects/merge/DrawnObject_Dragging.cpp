// Where a dragged object would go, what makes room for it, and how objects occupy and leave cells.
#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "data/BeingEnums.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "loot/LootOrb.h"
#include "objects/PrefabDB.h"
#include "objects/merge/Component_DragMomentum.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"

namespace {
/// The empty footprint of the object's size that is nearest to another one.
MetaCell FreePlaceNear(const DrawnObject& object, const MetaCell& nearCell, int radius = -1) {
    return Board::Instance()->GetEmptyMetaCellNear(nearCell,
                                                   {.width = object.Definition->WidthInTiles,
                                                    .height = object.Definition->HeightInTiles,
                                                    .maximumRadius = radius,
                                                    .adjacency = CellAdjacencySearchTypeID::PreferAdjacent});
}
/// A large object stays over a partner that it will merge with, whatever else is there.
bool CoversPartner(const Ref<DrawnObject>& object, const MetaCell& place) {
    for (const Ref<Cell>& cell : place.Cells())
        if (cell->m_overlapOccupant && cell->m_overlapOccupant != object) return false;
    for (const Ref<DrawnObject>& occupant : place.GetOccupants())
        if (object->MatchPartners().Contains(occupant)) return true;
    return false;
}
void TurnIntoOrb(const Ref<DrawnObject>& object) {
    LootOrb::CreateFromInstance(object);
    object->DestroyDrawnObject(DeathReasonID::ToBubble);
}
}  // namespace

// ---- Dragging ----

void DrawnObject::OnDrag(Vector2 movement) {
    if (m_dragMomentum) m_dragMomentum->OnDrag(movement);
    if (!RequiresCellPlacement()) CheckForMatchPartners_OffGrid();
    if (EnoughMatchPartners()) return HideDropTargetHighlightAndInfo();  // it would only merge
    Ref<DrawnObject> target = GetDropTarget();
    if (!target || !UpdateDragTargetFeedback(target)) HideDropTargetHighlightAndInfo();
}

void DrawnObject::PlayerDroppedFromDrag() {
    ++LevelUtils::Stats().movesCount;
    m_looksAgain = true;
    if (m_dragMomentum) m_dragMomentum->DragReleased();
    Ref<Board> board = Board::Instance();
    if (RequiresCellPlacement() && !board->InBounds_WorldSpace(Position2D(), true)) {
        SetMatchState(MatchStateID::SwoopingToCell);
        m_userDirectedOnGridSwoop = true;
    } else if (!RequiresCellPlacement() && !Definition->CanDropFarOutOfBounds &&
               !board->InWideBounds_WorldSpace(Position2D())) {
        Globals::SwoopDropToFreeMetaCell(this);
    }
    if (Ref<DrawnObject> target = AsMonster() && Idle() ? GetDropTarget() : nullptr;
        target && !target->_IsInactivation)
        DroppedOnPotentialActionObject(target, true);
    HideDropTargetHighlightAndInfo();
}

Ref<DrawnObject> DrawnObject::GetDropTarget() const {
    Ref<DrawnObject> target = GetDropTargetUnder(InputManager::MouseFingerPositionWorldSpace());
    if (target && target->HasActionsAvailable(AutonomyLevelID::UserDirected)) return target;
    Vector2 top = Position2D() + Vector2(Scaled(m_originalPosition, m_restingScale));
    top.y += m_originalHeightOffsetToTop;
    return GetDropTargetUnder(top);
}

Ref<DrawnObject> DrawnObject::GetDropTargetUnder(Vector2 world) const {
    Ref<DrawnObject> nearest = Globals::GetNearestUnderWorldPoint(
        world, [this](const DrawnObject& object) { return &object != this && !object.AsMonster(); });
    if (nearest) return nearest;
    Ref<Cell> cell = Board::Instance()->GetCell(world);
    return cell ? cell->m_occupant : nullptr;
}

void DrawnObject::ShowDropTargetHighlight(Ref<DrawnObject> target, std::string_view infoText) {
    const MatchObjectDefinition& kind = *target->Definition;
    std::string sized = fmt::format("Highlight_Blue{}x{}", kind.WidthInTiles, kind.HeightInTiles);
    if (kind.RequiresCellPlacement && !PrefabDB::PrefabExists(sized))
        ReportFault(fmt::format("Unhandled object dimensions for finding a blue highlight: {} ({}, {})",
                                target->ToString(), kind.WidthInTiles, kind.HeightInTiles));
    std::string name =
        kind.RequiresCellPlacement && PrefabDB::PrefabExists(sized) ? sized : "Highlight Circle_Blue1x1";
    Ref<Node>& highlight = Here().s_dropTargetHighlight;
    if (highlight && highlight->Name() != name) {
        Destroy(highlight);
        highlight = nullptr;
    }
    if (!highlight) highlight = Globals::CreateFromPrefab(name);
    if (!highlight) return;
    highlight->SetName(name);
    highlight->SetActive(true);
    highlight->SetPosition({target->Position2D(), target->Z()});
    Here().s_dropTargetMostRecentTarget = target;

    Ref<Node>& info = Here().s_dropTargetInfo;
    Bounds drawn = target->DrawnBounds();
    Vector2 top{drawn.Center().x, drawn.max.y};
    if (!info) info = Board::CreateInWorldUI("NGUI_InWorld_DropTargetInfo", top);
    if (!info) return;
    info->SetActive(true);
    info->SetPosition({top, target->Z()});
    SetText(info->GetComponentInChildren<UiLabel>(true), infoText);
}
void DrawnObject::HideDropTargetHighlightAndInfo() {
    for (const Ref<Node>& sign : {Here().s_dropTargetHighlight, Here().s_dropTargetInfo})
        if (sign) sign->SetActive(false);
}

void DrawnObject::ShowDeadDropAutoTapTargetFeedback() {
    ShowDropTargetHighlight(this, Localization::Get("Script/Activate"));
}

bool DrawnObject::UpdateDragTargetFeedback(Ref<DrawnObject>) {
    return false;
}
void DrawnObject::DroppedOnPotentialActionObject(Ref<DrawnObject>, bool) {}

// ---- Its target ----

void DrawnObject::UpdateDragOrClickTargetCell(const MetaCell& newTargetCell, TargetOptions options) {
    MetaCell target = newTargetCell, previous = m_targetMetaCell;
    if (!target) return ClearCurrentPushList();
    if (previous) {
        if (options.forceOccupyNewTargetImmediately)
            OccupyMetaCell(target);
        else if (target == previous)
            return;
    } else if (!options.expectCurrentTargetMetaCellToBeNull) {
        ReportFault("Existing target metacell is null in UpdateDragTargetCell()");
    }
    m_targetMetaCell = target;
    RemoveGreenArrow();
    if (previous) previous.UnhighlightAnyRedCells();
    ClearMatchPartners();
    ObjectAnim::StopDropFromCarry(this);
    SetMatchState(MatchStateID::SwoopingToCell);

    if (target.CanBeOccupiedBy(this)) {
        OccupyMetaCell(target);
        CheckForMatchPartners();
        if (options.createGreenArrowFeedback) AddGreenArrow(target.Center);
        return ClearCurrentPushList();
    }
    if (target.CanBeCustomerOccupiedBy(this)) return ClearCurrentPushList();
    bool canJoin = target.CanBeOverlapOccupiedBy(this),
         canPush = target.OccupantsCanBePushedOutAndOccupiedBy(this);
    if (canJoin || canPush) CheckForMatchPartners();
    if (EnoughMatchPartners() && (canJoin || CoversPartner(this, target))) {
        OccupyMetaCell(target, true);
        ClearCurrentPushList();
    } else if (canPush) {
        UpdatePushListForNewTargetMetaCell();
    } else {
        target.HighlightRed_AnyObstructingCells(this);
        ClearCurrentPushList();
    }
}

void DrawnObject::FollowPlayerTo(const MetaCell& target, bool showArrow) {
    LeaveChain();
    m_wantedBy = nullptr;
    m_looksAgain = true;
    UpdateDragOrClickTargetCell(target, {.createGreenArrowFeedback = showArrow});
    if (_matchState == MatchStateID::SwoopingToCell) m_userDirectedOnGridSwoop = true;
}

// ---- Making room ----

void DrawnObject::UpdatePushListForNewTargetMetaCell() {
    List<Ref<DrawnObject>> occupants = m_targetMetaCell.GetOccupants();
    for (int i = m_pushList.Count() - 1; i >= 0; --i)
        if (!occupants.Contains(m_pushList[i])) RemoveFromPushList(i);
    for (const Ref<DrawnObject>& occupant : occupants.Items())
        if (occupant != this && !m_pushList.Contains(occupant)) {
            m_pushList.Add(occupant);
            ObjectAnim::PlayPushed(occupant, m_targetMetaCell);
        }
}
void DrawnObject::RemoveFromPushList(int index) {
    Ref<DrawnObject> pushed = m_pushList[index];
    m_pushList.RemoveAt(index);
    if (pushed) ObjectAnim::StopPushed(pushed);
}
void DrawnObject::ClearCurrentPushList() {
    while (!m_pushList.IsEmpty()) RemoveFromPushList(m_pushList.Count() - 1);
}

void DrawnObject::ForcePushHomelessObjectToNewLocationOrOrb(const MetaCell& nearCell) {
    if (m_metaCell) {
        ReportFault(
            "Calling ForcePushHomelessObjectToNewLocationOrOrb() on an object that still has a meta cell. "
            "That's unexpected.\nObject: " +
            ToString() + " in cell " + m_metaCell.ToString());
        VacateMetaCell();
    }
    if (MetaCell place = FreePlaceNear(*this, nearCell))
        UpdateDragOrClickTargetCell(
            place, {.expectCurrentTargetMetaCellToBeNull = true, .forceOccupyNewTargetImmediately = true});
    else
        TurnIntoOrb(this);
}

// ---- Its cells ----

void DrawnObject::OccupyMetaCell(const MetaCell& newMetaCell, bool useOverlappingSlot) {
    if (!RequiresCellPlacement())
        return ReportFault("尝试设置物体 " + GetNode()->Name() + " 占用格子, 但它不是一个可以占用格子的物体");
    if (!newMetaCell) return ReportFault("在 OccupyMetaCell 方法中newMetaCell是空值.");
    MetaCell place = newMetaCell;
    if (!place.IsFullyOccupiedBy(this, true)) {
        VacateMetaCell();
        m_metaCell = place;
        if (useOverlappingSlot)
            place.SetOverlapOccupant(this);
        else
            place.SetOccupant(this);
    }
    m_targetMetaCell = place;
}

void DrawnObject::VacateMetaCell() {
    if (!m_metaCell) return;
    MetaCell left = m_metaCell;
    if (m_targetMetaCell == left) m_targetMetaCell = MetaCell();
    m_metaCell = MetaCell();
    left.Vacate(this);
}

void DrawnObject::ReleaseMetaCell() {
    for (const Ref<Cell>& cell : m_metaCell.Cells()) cell->ReleaseOccupant();
    m_metaCell = {};
}

// ---- Swaps ----

bool DrawnObject::TrySwapObjectWith_OrMatchOverlap(Ref<DrawnObject> other) {
    if (!other) return false;
    if (other == this) {
        ReportFault("Trying to run TrySwapObjectWith_OrMatchOverlap() on the same object as itself: " +
                    ToString());
        return false;
    }
    if (!m_metaCell || !other->m_metaCell || !RequiresCellPlacement() || !other->RequiresCellPlacement() ||
        !IsInADraggableState() || !other->IsInADraggableState())
        return false;
    TargetOptions chosen{.createGreenArrowFeedback = true, .expectCurrentTargetMetaCellToBeNull = true};
    MetaCell mine = m_metaCell, theirs = other->m_metaCell;
    if (Definition == other->Definition && theirs.CanBeOverlapOccupiedBy(this) &&
        CheckForEnoughMatchPartnersWithRespectToCell(theirs)) {
        UpdateDragOrClickTargetCell(theirs, chosen);
        return true;
    }
    VacateMetaCell();
    other->VacateMetaCell();
    MetaCell place = FreePlaceNear(*this, theirs, 0);
    if (!place) {
        OccupyMetaCell(mine);
        other->OccupyMetaCell(theirs);
        return false;
    }
    chosen.forceOccupyNewTargetImmediately = true;
    UpdateDragOrClickTargetCell(place, chosen);
    chosen.createGreenArrowFeedback = false;
    if (MetaCell free = FreePlaceNear(*other, mine))
        other->UpdateDragOrClickTargetCell(free, chosen);
    else
        TurnIntoOrb(other);
    return true;
}

void DrawnObject::BeAttractedBy(const MetaCell& target) {
    using M = MatchStateID;
    _InMagnetStatus = false;
    if (_matchState == M::ReservedForMatch || _matchState == M::ReservedForMatchRecheck ||
        _matchState == M::Matching || IsDying() || Dead())  // its land may have died in the meantime
        return;
    OccupyMetaCell(target);
    ObjectAnim::PlayDropFromCarry(this, m_metaCell.Center);
    Freeze(2);
}

// ---- Its place ----

void DrawnObject::SetRootPosition(Vector2 position) {
    Vector2 place = Globals::InfinityAndNaNCheck(position);
    m_root->SetPosition({place, Z()});
}

void DrawnObject::MoveRootTowardAtSpeed(Vector2 destination, float speed) {
    MoveRootPosition((destination - Position2D()).Normalized() * (speed * Time::Delta()));
}
void DrawnObject::MoveRootToward_WithRubberBand(Vector2 destination, float ratio, float maxSpeed) {
    Vector2 step = (destination - Position2D()) * ratio;
    float most = maxSpeed * Time::Delta();
    MoveRootPosition(step.Length() > most ? step.Normalized() * most : step);
}

void DrawnObject::SetOffsetToCancelOverlap(Rect world) {
    Rect own = rect;
    if (own.width == 0 && own.height == 0) {
        Bounds drawn = DrawnBounds();
        own = {drawn.min.x, drawn.min.y, drawn.Size().x, drawn.Size().y};
    }
    float width = std::min(own.x + own.width, world.x + world.width) - std::max(own.x, world.x);
    float height = std::min(own.y + own.height, world.y + world.height) - std::max(own.y, world.y);
    if (width <= 0 || height <= 0 || width * height < own.width * own.height / 4) return;
    if (width < height)
        MoveRootPosition({own.Center().x < world.Center().x ? -0.75f * width : 0.75f * width, 0});
    else
        MoveRootPosition({0, own.Center().y > world.Center().y ? 0.75f * height : -0.75f * height});
}

void DrawnObject::MoveOffGridObjInBoundsIfNeeded() {
    Ref<Board> board = Board::Instance();
    if (RequiresCellPlacement() || board->InBounds_WorldSpace(Position2D())) return;
    SetRootPosition(board->GetRandomPointOnInternalGridJoint());
}

void DrawnObject::Test_UpdateScale(float scale) {
    m_restingScale = {scale, scale, 1};
    RestoreLocalPositionScaleRotation();
}
void DrawnObject::RestoreLocalPositionScaleRotation() {
    GetNode()->SetLocalScale(m_restingScale);
    GetNode()->SetLocalRotation(m_originalRotation);
    if (m_localPositionAnimTarget)
        m_localPositionAnimTarget->SetLocalPosition(m_originalPosition);
    else
        ReportFault(GetNode()->Name() +
                    " was supposed to have a valid m_localPositionAnimTarget as all DrawnObjects do, but it "
                    "didn't have one. Maybe this object was re-parented improperly.");
    constexpr float k_nothing = 1e-5f;
    if (_matchState != MatchStateID::DrawOnly && !AsBeing() &&  // beings hover
        GetNode()->LocalPosition().Length() >= k_nothing)
        LogWarning("Drawn Object's local position is non-zero: " + GetNode()->Name());
}
