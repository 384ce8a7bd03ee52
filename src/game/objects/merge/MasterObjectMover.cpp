#include "objects/merge/MasterObjectMover.h"

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "creatures/Monster.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "worldmap/tips/TomeTip.h"

using Is = ObjectMovementStateID;

namespace {
bool IsDown() {
    return InputManager::IsBoardPressed();
}
bool IsNewPress() {
    return InputManager::InputJustPressed(KeyInputID::MainAction);
}
/// Players never mean something that they can't see.
bool MaySelectHere() {
    return !InputManager::IsOverInterface() && MasterObjectMover::MainActionDownInsideSelectionArea();
}
}  // namespace

bool MasterObjectMover::MainActionDownInsideSelectionArea() {
    Ref<CameraManager> camera = CameraManager::Instance();
    return IsDown() && ((camera && camera->isLocked) || MainActionResidesInsideSelectionArea());
}

bool MasterObjectMover::MainActionResidesInsideSelectionArea() {
    constexpr float margin = k_suppressSelectWithinPercentOfScreenEdge;
    auto isInside = [](float share) { return share >= margin && share <= 1 - margin; };
    return isInside(InputManager::MouseFingerXPercent()) && isInside(InputManager::MouseFingerYPercent());
}

// ---- The frame ----

void MasterObjectMover::LateUpdate_Custom() {
    AdvanceTapTimer();
    if (IsNewPress() && IsPressUnderWay())
        State = Is::ObjectSelected_NoMouseDown;  // the end of the last press went unnoticed
    // Counts over the interface too, where it would otherwise get stuck, and if the end of its press went
    // unnoticed.
    bool isLetGo = IsDraggingObject() && (!IsDown() || IsNewPress());
    if (InputManager::NGUI_HasPriority() && !isLetGo) return;
    bool isPinch = InputManager::S().m_fingerCount >= 2;
    if (Game::IsModalShowingInLevel() || (isPinch && !IsDraggingObject())) {
        if (IsPressUnderWay()) KeepSelection();  // it wasn't a tap, and no longer drags anything
        m_ignoringInputUntilMouseUp = IsDown();
        return;
    }
    if (m_ignoringInputUntilMouseUp) {
        m_ignoringInputUntilMouseUp = IsDown();
        return;
    }
    if (Game::IsSimulationPaused()) return;
    Ref<CameraManager> camera = CameraManager::Instance();
    if ((camera && camera->CameraBeingDragged()) || (isPinch && !isLetGo)) {
        m_playerRecentlyDraggedOrScaled = true;
        return;
    }
    if (!m_activeObject && camera && camera->CameraInPreDragBuffer()) return;
    switch (State) {
        case Is::None: return Step_None();
        case Is::ObjectSelected_MouseDown: return Step_Selected_MouseDown();
        case Is::ObjectSelected_NoMouseDown: return Step_Selected_NoMouseDown();
        case Is::ObjectSelected_ReclickMouseDownOnSameObject: return Step_ReclickOnSameObject();
        case Is::ObjectSelected_ReclickMouseDownOnNothingSelectable: return Step_ReclickOnNothing();
        case Is::ObjectSelected_ReclickMouseDownOnNewSelectableObject: return Step_ReclickOnNewObject();
        case Is::MonsterSelected_ReclickMouseDownOnNonMonster: return Step_DragonSelected_ReclickOnOther();
        case Is::ObjectSwapTriggered_MouseStillDown:
            if (!IsDown()) State = Is::None;
            return;
        case Is::ObjectDragging: return Step_Dragging();
    }
}

/// Keeps running while something else has the finger.
void MasterObjectMover::AdvanceTapTimer() {
    bool wasDone = m_tapTimer.Done();
    m_tapTimer.Update(Time::Delta());
    m_becameLong = !wasDone && m_tapTimer.Done();
    if (m_tapTimer.Done()) m_numTaps = 0;
}

// ---- Selection ----

void MasterObjectMover::DeselectActiveObject(bool calledFromDrawnObjectDeselect) {
    bool wasDragged = std::exchange(State, Is::None) == Is::ObjectDragging;
    if (wasDragged) Component_ObjectInfoBar::MakeRoomForOthers();
    if (!m_activeObject) return;
    m_previousObject = m_activeObject;
    m_activeObject = nullptr;
    if (!calledFromDrawnObjectDeselect) m_previousObject->Deselect();
    if (wasDragged) m_previousObject->UpdateZ(true);  // otherwise, it could stay in front of everything
}
void MasterObjectMover::DeselectIfActiveObject(Ref<DrawnObject> object, bool calledFromDrawnObjectDeselect) {
    if (m_activeObject && m_activeObject == object) DeselectActiveObject(calledFromDrawnObjectDeselect);
}

bool MasterObjectMover::VerifyActiveObject() {
    if (m_activeObject && !m_activeObject->IsDying() && m_activeObject->State() != MatchStateID::FlyingToUI)
        return true;
    DeselectActiveObject(false);
    return false;
}

void MasterObjectMover::TrySelectObject(Ref<DrawnObject> target) {
    if (!target->IsInASelectableState()) {
        if (target->InFarming() && InputManager::InputJustPressed(KeyInputID::MainAction))
            CustomCalls::Run("CustomCall_TapForFarm", target);
        return;
    }
    if (m_activeObject && m_activeObject != target) DeselectActiveObject(false);
    // The deselected object may merge with it.
    if (!target->IsInASelectableState() || !target->TrySelect()) return;
    m_activeObject = target;
    RecordOriginalClickPointAndOffset();
    target->Select();
    m_tapTimer.Reset();
    State = Is::ObjectSelected_MouseDown;
}

void MasterObjectMover::RecordOriginalClickPointAndOffset() {
    m_objectToDrag = InputManager::ObjectToDrag();
    GrabAt(InputManager::MouseFingerPosition());
}
void MasterObjectMover::GrabAt(Vector2 pixels) {
    m_originalClickPoint = pixels;
    Vector2 root = Camera::Main()->WorldToScreen({m_activeObject->Position2D(), 0});
    m_offsetFromClickPoint = root - m_originalClickPoint;
}

void MasterObjectMover::Step_None() {
    if (!MaySelectHere()) return;
    if (Ref<DrawnObject> target = InputManager::ObjectUnderCursor()) TrySelectObject(target);
    CheckForTouchingDeadLand();
}

void MasterObjectMover::CheckForTouchingDeadLand() {
    Ref<Cell> cell = InputManager::CellUnderCursor();
    if (!cell || !cell->Dead()) return;
    if (Game::InHomeCampArea() || Game::InAnEventArea() || Game::InAChallengeArea() ||
        cell->DeathComponent()->IsImmune())
        cell->DeathComponent()->TryShowMeterFromPlayerTouch();
}

// ---- Taps ----

bool MasterObjectMover::CheckForDoubleTapOn(Ref<DrawnObject> object) {
    bool isInTime = !m_tapTimer.Done(), isSecond = isInTime && m_numTaps == 2;
    if (isSecond) object->DoubleTapped();
    if (isSecond || !isInTime) m_numTaps = 0;
    m_tapTimer.Reset();
    return isSecond;
}
bool MasterObjectMover::IsPressUnderWay() const {
    return m_activeObject && State != Is::None && State != Is::ObjectSelected_NoMouseDown &&
           State != Is::ObjectDragging;
}
void MasterObjectMover::ResetTapCountAndTimer() {
    m_numTaps = 0;
    m_tapTimer.Reset();
}
void MasterObjectMover::KeepSelection() {
    m_playerRecentlyDraggedOrScaled = false;
    State = Is::ObjectSelected_NoMouseDown;
    ResetTapCountAndTimer();
}

namespace {
/// Explains why it didn't move when the player tried.
void TellIfItStays(const DrawnObject& object) {
    const MatchObjectDefinition& kind = *object.Definition;
    if (!kind.Draggable && !object.AsEnemy() && kind.HideInfoAndHighlight != HideInfoAndHighlightEnum::x &&
        Game::InAHomeArea())
        TomeTip::ShowGameTip(GameTipTypeID::Tip_ImmovableObjects);
}
}  // namespace

void MasterObjectMover::Step_Selected_MouseDown() {
    TakeWhatLiesBehindASign();
    if (!VerifyActiveObject()) return;
    Ref<DrawnObject> object = m_activeObject;
    if (TryInitiatingObjectDrag()) return Step_Dragging();
    if (IsDown()) {
        if (m_becameLong) GameEvent_LongTouchAction::Fire(object);
        return;
    }
    State = Is::ObjectSelected_NoMouseDown;
    if (MovedFarEnoughToInitiateDrag()) return TellIfItStays(*object);
    if (m_tapTimer.Done()) return;
    ++m_numTaps;
    if (object == m_previousObject && CheckForDoubleTapOn(object)) return;
    m_numTaps = 1;
    if (object->OnlyOneTap()) State = Is::None;
    object->Tapped();
    m_tapTimer.Reset();
}

void MasterObjectMover::Step_Selected_NoMouseDown() {
    if (!VerifyActiveObject()) return Step_None();
    if (!IsDown()) return;
    Ref<DrawnObject> target = MaySelectHere() ? InputManager::ObjectUnderCursor() : nullptr;
    if (target && target == m_activeObject) {
        RecordOriginalClickPointAndOffset();
        State = Is::ObjectSelected_ReclickMouseDownOnSameObject;
        return;
    }
    m_playerRecentlyDraggedOrScaled = false;
    ResetTapCountAndTimer();
    bool selectsAtOnce = Static<Switches>().MouseDownOnNewObjectAlwaysSelectsNewObject;
    if (!selectsAtOnce && target && m_activeObject->AsMonster() && !target->AsMonster())
        State = Is::MonsterSelected_ReclickMouseDownOnNonMonster;
    else if (!target || !target->IsInASelectableState())
        State = Is::ObjectSelected_ReclickMouseDownOnNothingSelectable;
    else if (!selectsAtOnce)
        State = Is::ObjectSelected_ReclickMouseDownOnNewSelectableObject;
    else
        TrySelectObject(target);
}

void MasterObjectMover::Step_ReclickOnSameObject() {
    TakeWhatLiesBehindASign();
    if (!VerifyActiveObject()) return;
    if (TryInitiatingObjectDrag()) return Step_Dragging();
    if (IsDown()) return;
    Ref<DrawnObject> object = m_activeObject;
    if (!m_tapTimer.Done()) {
        ++m_numTaps;
        if (!CheckForDoubleTapOn(object)) object->Tapped();
    }
    DeselectActiveObject(false);
}

// ---- A tap on the ground ----

void MasterObjectMover::Step_ReclickOnNothing() {
    if (!VerifyActiveObject() || IsDown()) return;
    if (m_playerRecentlyDraggedOrScaled)
        KeepSelection();
    else
        TryRelocateObject();
}

void MasterObjectMover::TryRelocateObject() {
    Ref<Board> board = Board::Instance();
    Ref<DrawnObject> object = m_activeObject;
    Vector2 place = InputManager::MouseFingerPositionWorldSpace();
    if (InputManager::IsOverInterface() || !board->InBounds_WorldSpace(place, true)) return KeepSelection();
    if (object->RequiresCellPlacement()) {
        MetaCell target = board->GetMetaCell_CenteredOn(place, object);
        if (object->IsInADraggableState() && target && target.CanBeOccupiedBy(object) &&
            !target.IsFullyOccupiedBy(object, true)) {
            object->FollowPlayerTo(target, true);
        } else {
            ResetTapCountAndTimer();
        }
    } else if (object->IsInADraggableState() && object->Idle()) {
        object->SwoopOffGridTo(place, true, true);
    }
    DeselectActiveObject(false);
}

// ---- A press on another object that doesn't select it at once ----

void MasterObjectMover::Step_ReclickOnNewObject() {
    if (!VerifyActiveObject() || IsDown()) return;
    if (m_playerRecentlyDraggedOrScaled) return KeepSelection();
    Ref<DrawnObject> target = InputManager::ObjectUnderCursor();
    if (Static<Switches>().AllowTapTapToSwapObjects)
        TrySwapWith(target);
    else if (target)
        TrySelectObject(target);
    else
        State = Is::ObjectSelected_ReclickMouseDownOnNothingSelectable;
}

void MasterObjectMover::TrySwapWith(Ref<DrawnObject> target) {
    Ref<DrawnObject> object = m_activeObject;
    if (!target || target == object) return KeepSelection();
    if (!target->Definition->Draggable || !object->RequiresCellPlacement() ||
        !target->RequiresCellPlacement() || !object->TrySwapObjectWith_OrMatchOverlap(target))
        return TrySelectObject(target);
    DeselectActiveObject(false);
    State = Is::ObjectSwapTriggered_MouseStillDown;
}

void MasterObjectMover::Step_DragonSelected_ReclickOnOther() {
    if (!VerifyActiveObject()) return;
    Ref<DrawnObject> target = InputManager::ObjectUnderCursor();
    if (!target || !target->AsEnemy()) return Step_ReclickOnNothing();
    Ref<Monster> dragon = m_activeObject->AsMonster();
    dragon->InitiatePlayerDirectedAttackOn(target);
    dragon->Deselect();
}

// ---- Dragging ----

bool MasterObjectMover::MovedFarEnoughToInitiateDrag() const {
    float way = (InputManager::MouseFingerPosition() - m_originalClickPoint).Length();
    return InputManager::ScreenToInches(way) > k_screenInchesToInitiateObjectDrag;
}
namespace {
/// Also true if it was lifted in this frame: a slow frame may contain a whole drag and its end. Later moves,
/// and those over the interface, are handled elsewhere.
bool IsFingerOnBoard() {
    return IsDown() ||
           (InputManager::InputJustReleased(KeyInputID::MainAction) && !InputManager::NGUI_HasPriority());
}
}  // namespace

void MasterObjectMover::TakeWhatLiesBehindASign() {
    if (!m_objectToDrag || m_objectToDrag == m_activeObject || !IsFingerOnBoard() ||
        !MovedFarEnoughToInitiateDrag())
        return;
    Vector2 start = m_originalClickPoint;
    TrySelectObject(m_objectToDrag);
    m_objectToDrag = nullptr;
    if (m_activeObject) GrabAt(start);
}
bool MasterObjectMover::TryInitiatingObjectDrag() {
    if (!m_activeObject->IsInADraggableState() || !IsFingerOnBoard() || !MovedFarEnoughToInitiateDrag())
        return false;
    State = Is::ObjectDragging;
    // Since the selection, the view may have moved on to something new, or may still be moving.
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->StayHere();
    m_numTaps = 0;
    m_lastDragPoint = m_activeObject->Position2D();
    Component_ObjectInfoBar::MakeRoomForOthers();
    return true;
}

Vector2 MasterObjectMover::DragPoint() const {
    Ref<Camera> camera = Camera::Main();
    Vector2 pixels = InputManager::MouseFingerPosition() +
                     Vector2{float(ToInt(m_offsetFromClickPoint.x)), float(ToInt(m_offsetFromClickPoint.y))};
    return camera->ScreenToWorld({pixels, -camera->GetNode()->Position().z});
}

void MasterObjectMover::Step_Dragging() {
    if (!VerifyActiveObject()) return;
    Ref<DrawnObject> object = m_activeObject;
    if (IsDown() && !IsNewPress()) return FollowFinger(object);
    if (!IsDown() && IsFingerOnBoard() && InputManager::MouseFingerFrameDisplacement().Length() > 0)
        FollowFinger(object);
    Drop();
}

void MasterObjectMover::Drop() {
    if (!IsDraggingObject()) return;
    m_activeObject->PlayerDroppedFromDrag();
    DeselectActiveObject(false);
    m_ignoringInputUntilMouseUp = IsDown() && !IsNewPress();  // or the finger would take it again
}

namespace {
/// If there is no land, the last land that it crossed: a slow frame covers a long way.
MetaCell LastPlaceOnTheWay(const Ref<DrawnObject>& object, Vector2 from, Vector2 to) {
    constexpr float k_step = 0.2f;
    Ref<Board> board = Board::Instance();
    int steps = int((to - from).Length() / k_step);
    for (int i = 0; i <= steps; ++i) {
        Vector2 point = to + (from - to) * (float(i) / float(std::max(steps, 1)));
        if (!board->InBounds_WorldSpace(point, true)) continue;
        if (MetaCell place = board->GetMetaCell_CenteredOn(point, object)) return place;
    }
    return {};
}
}  // namespace

void MasterObjectMover::FollowFinger(const Ref<DrawnObject>& object) {
    if (InputManager::IsOverInterface()) return;  // it would get lost underneath
    Vector2 point = DragPoint(), from = std::exchange(m_lastDragPoint, point);
    if (object->RequiresCellPlacement())
        if (MetaCell target = LastPlaceOnTheWay(object, from, point)) object->FollowPlayerTo(target);
    if (!object->Idle()) return;
    Vector2 before = object->Position2D();
    object->SetRootPosition(point);
    object->UpdateZ(true);  // it may be asleep
    object->OnDrag(point - before);
}

// ---- What others ask ----

bool MasterObjectMover::HasSelectedObjectAndClickOnDifferentObject() const {
    return m_activeObject && IsDown() && InputManager::ObjectUnderCursor() != m_activeObject;
}
ObjectMoverStatus MasterObjectMover::TestClickIndicator() {
    if (!m_activeObject) return ObjectMoverStatus::None;
    if (State == Is::ObjectDragging) return ObjectMoverStatus::Drag;
    if (State != Is::ObjectSelected_MouseDown) return ObjectMoverStatus::None;
    return m_tapTimer.Done() ? ObjectMoverStatus::Canceled : ObjectMoverStatus::Click;
}
float MasterObjectMover::TapTimerPercent() {
    return m_tapTimer.Done() ? 0 : m_tapTimer.PercentLeft();
}
