#include "board/input/InputManager.h"

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/IGameObjectInputListener.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
constexpr float kFingerZoomConversionFactor = 2.5f;  // converts a pinch's share of the screen to zoom units
constexpr float k_screenInchesToInitiateObjectDrag = 0.1f;

bool HasEnded(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

/// The point on the board's plane.
Vector3 ToWorld(Vector2 pixels) {
    Ref<Camera> camera = Camera::Main();
    return camera ? camera->ScreenToWorld({pixels, -camera->GetNode()->Position().z}) : Vector3();
}

void Tell(const Ref<Node>& node, const char* what, void (IGameObjectInputListener::*notice)()) {
    if (!node)
        return ReportFault(std::string("Calling into Notify_GameObject_") + what +
                           " in InputManager, but the m_activeGameObject is null. It is "
                           "expected that when these methods are called, "
                           "m_activeGameObject is valid.");
    if (auto listener = node->GetComponent<IGameObjectInputListener>()) (*listener.*notice)();
}
}  // namespace

// ---- Where the finger is ----

Vector2 InputManager::FingerPosition() {
    return S().m_fingerCount > 0 ? S().m_touch0.position : Input::MousePosition();
}
float InputManager::MouseFingerXPercent() {
    return float(MouseFingerX()) / float(Screen::Width());
}
float InputManager::MouseFingerYPercent() {
    return float(MouseFingerY()) / float(Screen::Height());
}
Vector3 InputManager::MouseFingerPositionWorldSpace() {
    return ToWorld(MouseFingerPosition());
}
Vector3 InputManager::MouseFingerFrameDisplacementWorldSpace() {
    Vector3 pan = ZoomTouch_IsZooming() ? S().m_panDisplacementFromZooming : Vector3();
    return MouseFingerPositionWorldSpace() + pan - S().m_lastMouseFingerPositionWorldSpace;
}
float InputManager::ScreenToInches(float pixels) {
    return pixels / Screen::Dpi();
}

// ---- What it does ----

bool InputManager::IsDown(KeyInputID key) {
    if (key == KeyInputID::MainAction && S().m_fingerCount > 0) return !HasEnded(S().m_touch0);
    return Input::IsHeld(EnumText(key));
}
bool InputManager::MainActionDown() {
    return S().m_fingerCount == 1 || IsDown(KeyInputID::MainAction);
}
bool InputManager::InputJustPressed(KeyInputID key) {
    if (!S().Enabled) return false;
    if (key == KeyInputID::MainAction && S().m_fingerCount > 0)
        return S().m_touch0.phase == TouchPhase::Began;
    return Input::WentDown(EnumText(key));
}
bool InputManager::InputJustReleased(KeyInputID key) {
    if (!S().Enabled) return false;
    if (key == KeyInputID::MainAction && S().m_fingerCount > 0) return HasEnded(S().m_touch0);
    return Input::WentUp(EnumText(key));
}

bool InputManager::MouseFingerMovementIsDrag() {
    if (!MainActionDown() && !S().m_mainActionDownLastFrame) return false;
    float way = (MouseFingerPosition() - S().m_originalClickPoint).Length();
    return ScreenToInches(way) > k_screenInchesToInitiateObjectDrag;
}

float InputManager::ZoomUnits() {
    if (S().IsZoomDisabled) return 0;
    if (!ZoomTouch_IsZooming()) return Input::Axis("MouseScrollWheel");
    float screen = float(Screen::Width() + Screen::Height()) * 0.5f;
    return S().m_touchZoomChange / screen * kFingerZoomConversionFactor;
}

// ---- What lies under it ----

Ref<Cell> InputManager::CellUnderCursor() {
    return Board::Exists() ? Board::Instance()->GetCell(MouseFingerPositionWorldSpace()) : nullptr;
}

Ref<DrawnObject> InputManager::ObjectUnderCursor() {
    Statics& s = S();
    if (!s.m_objectUnderCursorSet && !s.MuteMode) {
        s.m_objectUnderCursorSet = true;
        s.m_objectUnderCursor = Globals::GetObjectUnderScreenPoint(MouseFingerX(), MouseFingerY());
    }
    return s.m_objectUnderCursor;
}

Ref<DrawnObject> InputManager::ObjectToDrag() {
    Ref<DrawnObject> top = ObjectUnderCursor();
    if (!top || !top->Definition || !top->Definition->IsUIKindOfObject) return top;
    Ref<DrawnObject> behind = Globals::GetNearestUnderWorldPoint(
        MouseFingerPositionWorldSpace(),
        [](const DrawnObject& object) { return object.IsInADraggableState(); });
    return behind ? behind : top;
}

Ref<Node> InputManager::GameObjectUnderCursor() {
    Statics& s = S();
    if (!s.m_gameObjectUnderCursorSet) {
        s.m_gameObjectUnderCursorSet = true;
        s.m_gameObjectUnderCursor = Globals::GetGameObjectUnderScreenPoint(MouseFingerX(), MouseFingerY());
    }
    return s.m_gameObjectUnderCursor;
}

Ref<Node> InputManager::NGUI_TouchedObject() {
    bool isInUse = UiEvents::HeldTouches() > 0 || UiEvents::HoveredNode();
    return isInUse && MainActionDown() ? UiEvents::LastHit() : nullptr;
}

Ref<Node> InputManager::WidgetUnderCursor() {
    Ref<Node> widget = NGUI_TouchedObject();
    return widget || UiEvents::IsTouchScheme() ? widget : UiEvents::HoveredNode();
}
bool InputManager::IsOverScreen() {
    Ref<Node> widget = WidgetUnderCursor();
    return widget && (UiEvents::CameraMask() >> widget->Layer() & 1);
}
bool InputManager::IsOverInterface() {
    return IsOverScreen() || UiEvents::HasButton(WidgetUnderCursor());
}

bool InputManager::NGUI_HasPriority() {
    return S().m_press == Press::None ? IsOverInterface() : S().m_press == Press::OfInterface;
}
bool InputManager::IsTakenFromView() {
    return Game::InWorld() ? IsOverScreen() : NGUI_HasPriority();
}

/// The second click of a double click also belongs to the interface, even if the first closed what was there.
void InputManager::FollowPress() {
    if (!InputJustPressed(KeyInputID::MainAction)) return;
    bool isOfBoard = !IsOverInterface() && UiIntent::IsMeant(MouseFingerPosition());
    S().m_press = isOfBoard ? Press::OfBoard : Press::OfInterface;
    if (isOfBoard) S().OnBoardPressed.CallEach("a press on the board");
}

// ---- The steps of a frame ----

void InputManager::LateUpdate_PlayingState() {
    UiEvents::ByFinger byFinger;
    ReadTouches();
    if (S().MuteMode) return;
    if (S().allowDrag) MasterObjectMover::Instance().LateUpdate_Custom();
    UpdateGameObjectTaps();
}

void InputManager::LateUpdate_WorldMap() {
    UiEvents::ByFinger byFinger;
    ReadTouches();
    UpdateGameObjectTaps();
}

void InputManager::DEBUG_PrintInput() {
    DebugPrint(&DEBUG::PrintInput, "Spacebar {0}, scroll wheel {1}, main action {2}",
               Input::IsHeld("Spacebar"), Input::Axis("MouseScrollWheel"), MainActionDown());
    DebugPrint(&DEBUG::PrintMouseCoords, "Mouse X {0}, Y {1}", Input::MousePosition().x,
               Input::MousePosition().y);
}

void InputManager::ReadTouches() {
    DEBUG_PrintInput();
    Statics& s = S();
    const std::vector<Touch>& touches = Input::Touches();
    s.m_fingerCount = int(touches.size());
    if (!touches.empty()) s.m_touch0 = touches[0];
    if (touches.size() > 1) {
        s.m_touch1 = touches[1];
        s.m_currentZoomFingerSeparation = (s.m_touch0.position - s.m_touch1.position).Length();
    }
    s.m_zoomTouchThisFrame = touches.size() == 2;
    if (s.m_zoomTouchThisFrame) s.m_zoomTouchCenter = (s.m_touch0.position + s.m_touch1.position) * 0.5f;
    if (ZoomTouch_IsZooming())
        s.m_touchZoomChange = s.m_currentZoomFingerSeparation - s.m_prevZoomFingerSeparation;
    FollowPress();
}

void InputManager::PreZoom() {
    if (S().m_zoomTouchThisFrame) S().m_zoomFingerCenterWorldPreZoom = ToWorld(S().m_zoomTouchCenter);
}
void InputManager::PostZoom() {
    if (S().m_zoomTouchThisFrame)
        S().m_panDisplacementFromZooming =
            ToWorld(S().m_zoomTouchCenter) - S().m_zoomFingerCenterWorldPreZoom;
}
void InputManager::ZoomSkipped() {
    S().m_panDisplacementFromZooming = {};
}

void InputManager::FinalUpdate() {
    Statics& s = S();
    if (!IsDown(KeyInputID::MainAction)) s.m_press = Press::None;
    if (IsTakenFromView()) return;
    s.m_lastMouseFingerPosition = MouseFingerPosition();
    s.m_lastMouseFingerPositionWorldSpace = MouseFingerPositionWorldSpace();
    s.m_objectUnderCursor = nullptr;
    s.m_gameObjectUnderCursor = nullptr;
    s.m_objectUnderCursorSet = s.m_gameObjectUnderCursorSet = false;
    s.m_zoomTouchLastFrame = s.m_zoomTouchThisFrame;
    if (s.m_fingerCount > 1) s.m_prevZoomFingerSeparation = s.m_currentZoomFingerSeparation;
}

// ---- Taps on listeners ----

void InputManager::UpdateGameObjectTaps() {
    S().m_tapTimer.Update(Time::Delta());
    if (MainActionDown() && !S().m_mainActionDownLastFrame) S().m_originalClickPoint = MouseFingerPosition();
    UpdateGameObjectTaps_Main();
    S().m_mainActionDownLastFrame = MainActionDown();
}

void InputManager::UpdateGameObjectTaps_Main() {
    Statics& s = S();
    if (NGUI_HasPriority()) return ClearActive();
    if (IsDown(KeyInputID::MainAction) && GameObjectUnderCursor()) {
        if (InputJustPressed(KeyInputID::MainAction)) {
            s.m_tapTimer.Reset();
            s.m_activeGameObject = GameObjectUnderCursor();
        } else if (GameObjectUnderCursor() == s.m_activeGameObject) {
            Tell(s.m_activeGameObject, "Held", &IGameObjectInputListener::On_GameObject_Held);
        } else {
            ClearActive();
        }
    } else if (InputJustReleased(KeyInputID::MainAction) && s.m_activeGameObject) {
        Tell(s.m_activeGameObject, "Released", &IGameObjectInputListener::On_GameObject_Released);
        if (s.m_tapTimer.Done() || MouseFingerMovementIsDrag()) return;
        if (s.m_previouslyTappedObject_ForDoubleTap &&
            s.m_previouslyTappedObject_ForDoubleTap == s.m_activeGameObject) {
            Tell(s.m_activeGameObject, "DoubleTapped", &IGameObjectInputListener::On_GameObject_DoubleTapped);
            ClearActive();
        } else {
            Tell(s.m_activeGameObject, "Tapped", &IGameObjectInputListener::On_GameObject_Tapped);
            s.m_previouslyTappedObject_ForDoubleTap = s.m_activeGameObject;
        }
        s.m_tapTimer.Reset();
    } else {
        if (GameObjectUnderCursor())
            Tell(GameObjectUnderCursor(), "Hovered", &IGameObjectInputListener::On_GameObject_Hovered);
        ClearActive();
    }
}

void InputManager::ClearActive() {
    S().m_activeGameObject = nullptr;
    if (S().m_tapTimer.Done()) S().m_previouslyTappedObject_ForDoubleTap = nullptr;
}
