#include "board/camera/CameraManager.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "fx/motion/Component_ShakeWatcher.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "save/records/LevelRecords.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"

namespace {
constexpr float k_zoomMultiplier = 0.12f;
constexpr float k_outOfBoundsSpringFactor = 0.33f;  // share of the way back, per frame
constexpr float k_SwoopDistanceRatioToCoverPer60thSecond = 0.075f;
constexpr float k_SwoopDistanceTolerance = 0.01f;
constexpr size_t k_dragDisplacementHistorySize = 4;
constexpr float k_residualVelocityMagnitudeTolerance = 0.0025f;  // per frame
constexpr float k_shortestFrame = 0.001f;
constexpr float k_edgeScrollZone = 0.075f;     // share of the screen
constexpr float k_edgeScrollMaxSpeed = 0.55f;  // screen widths per second
constexpr float k_dragScreenThresholdInches = 0.15f;
constexpr float k_depth = -10;
constexpr float k_leastX_WorldMap = -5;

Vector2 ScreenSize() {
    return {float(Screen::Width()), float(Screen::Height())};
}
}  // namespace

void CameraManager::Describe(Fields<CameraManager>& fields) {
    fields.Add("shakeHandler", &CameraManager::m_shakeHandler);
}

void CameraManager::Awake() {
    Static<Ref<CameraManager>>() = this;
    m_swoopSpeed = k_SwoopDistanceRatioToCoverPer60thSecond;
    m_camera = GetComponent<Camera>();
    if (!m_camera) return ReportFault("Camera Manager needs a Camera component set on it.");
    m_startingZoom = m_camera->Size();
}

// ---- Where it is ----

float CameraManager::Zoom() const {
    return m_camera->Size();
}
void CameraManager::SetZoom(float size) {
    m_camera->SetSize(size);
}
float CameraManager::HalfWidth() const {
    return k_zoomWidest_WorldMap * m_camera->Aspect();
}
Vector3 CameraManager::ScreenToWorld(Vector2 pixels) const {
    return m_camera->ScreenToWorld({pixels, -Position().z});
}
Vector2 CameraManager::ScreenSizeInWorldCoords() const {
    return ScreenToWorld(ScreenSize()) - ScreenToWorld({});
}
Vector2 CameraManager::ScreenCenterWorldCoords() const {
    return (ScreenToWorld({}) + ScreenToWorld(ScreenSize())) * 0.5f;
}
float CameraManager::ScreenWidthHeightFactorInWorldCoords() const {
    return (ScreenSizeInWorldCoords().x + ScreenSizeInWorldCoords().y) * 0.5f;
}
float CameraManager::ScreenLengthToWorldLength(float pixels) const {
    return ScreenToWorld({pixels, 0}).x - ScreenToWorld({}).x;
}
float CameraManager::GetGlideTargetDistance() const {
    return (m_focusPoint + m_centerOffset - Position2D()).Length();
}
bool CameraManager::IsAtSea() const {
    constexpr float k_mostFromShore = 2;
    return (Board::Instance()->GetCellNear(Position2D())->Center() - Position2D()).Length() > k_mostFromShore;
}
float CameraManager::HorizontalLockYPos() const {
    if (LockedToHorizontal) return bounds.Center().y;
    ReportFault(
        "Trying to get a Horizontal Lock Position for the camera when it's not supposed to be locked to the "
        "Horizontal.");
    return Position().y;
}

SaveData_Camera CameraManager::GetSaveDataObject() const {
    return {Position(), playersZoom.value_or(Zoom())};
}
void CameraManager::InitFromSaveData(const SaveData_Camera& record) {
    GetNode()->SetPosition(record.m_position);
    // In this order, a damaged size that isn't a number becomes the smallest one.
    SetZoom(std::min(std::max(zoomMin, record.m_orthographicSize), zoomMax));
}
void CameraManager::ComeCloseToLand(float widestZoom) {
    constexpr float k_beyondShore = 0.25f;  // share of the view
    Ref<Board> board = Board::Instance();
    bool wasClose = Zoom() <= widestZoom;
    Bounds land = board->GetLand(wasClose);  // then the player may have looked at fog
    if (!wasClose) SetZoom(widestZoom);
    Vector2 place = Position2D();
    if (IsAtSea()) place = board->GetCellNear(place)->Center();
    Rect view = m_camera->View();
    auto facing = [](float middle, float from, float to, float length) {
        float least = from + length * (0.5f - k_beyondShore), most = to - length * (0.5f - k_beyondShore);
        return least > most ? (from + to) / 2 : Clamp(middle, least, most);
    };
    CenterAt(facing(place.x, land.min.x, land.max.x, view.width),
             facing(place.y, land.min.y, land.max.y, view.height));
}

// ---- Where it goes ----

void CameraManager::SetFollowTarget(Ref<DrawnObject> target, bool useGlide) {
    if (isLocked) return;
    if (!target)
        return ReportFault(
            "Requesting the camera to follow a null object in CameraManager.SetFollowTarget().");
    m_target = target;
    m_centerOffset = {};
    State = useGlide ? CameraStateID::GlideToFollowTarget : CameraStateID::Follow;
}

void CameraManager::ClearFollowTarget() {
    if (Pause) return;
    m_target = nullptr;
    if (State == CameraStateID::GlideToFollowTarget || State == CameraStateID::Follow)
        State = CameraStateID::Idle;
    m_centerOffset = {};
}

void CameraManager::StayHere() {
    ClearFollowTarget();
    if (State == CameraStateID::GlideToPosition && !m_onCameraTransitionComplete && !isLocked) EndGlide();
}

void CameraManager::LetGo() {
    if (CameraInPreDragBuffer() || CameraBeingDragged()) State = CameraStateID::Idle;
}

void CameraManager::CenterOn(Ref<DrawnObject> target) {
    if (!target)
        return ReportFault("Requesting the camera to center on a null object in CameraManager.CenterOn().");
    m_target = target;
    State = CameraStateID::JumpToObject;
    m_centerOffset = {};
}

void CameraManager::CenterAt(float x, float y) {
    State = CameraStateID::JumpToPosition;
    m_focusPoint = {x, LockedToHorizontal ? HorizontalLockYPos() : y};
    m_centerOffset = {};
}

void CameraManager::SwoopTo(float x, float y, Margins margins) {
    State = CameraStateID::GlideToPosition;
    m_focusPoint = {x, LockedToHorizontal ? HorizontalLockYPos() : y};
    SetCameraCenterOffset(margins);
}
void CameraManager::SwoopTo(float x, float y, Callback<void()> onArrival, float speed) {
    m_onCameraTransitionComplete = onArrival;
    SwoopTo(x, y);
    m_swoopSpeed = speed;
}

void CameraManager::SetCameraCenterOffset(Margins margins) {
    int x = margins.left + (margins.right + Screen::Width() - margins.left) / 2;
    int y = margins.bottom + (margins.top + Screen::Height() - margins.bottom) / 2;
    m_centerOffset = ScreenToWorld(ScreenSize() * 0.5f) - ScreenToWorld({float(x), float(y)});
    if (LockedToHorizontal) m_centerOffset.y = 0;
}

Task<bool> CameraManager::TweenZoomTo(float size, float seconds, CancelToken token) {
    float start = Zoom(), elapsed = 0;
    Pause = true;
    while (elapsed <= seconds && !token.IsCancelled()) {
        elapsed += Time::Delta();
        SetZoom(Lerp(start, size, seconds > 0 ? Clamp01(elapsed / seconds) : 1));
        co_await NextFrame();
        if (!m_camera) break;
    }
    Pause = false;
    if (token.IsCancelled() || !m_camera) co_return false;
    SetZoom(size);
    co_await NextFrame();
    co_return !token.IsCancelled();
}

// ---- A frame ----

void CameraManager::LateUpdate_Custom() {
    if (!m_camera) return;
    // The end of a press goes unnoticed if a question of the device covers the game by then.
    bool isPressed = InputManager::IsDown(KeyInputID::MainAction) ||
                     InputManager::InputJustReleased(KeyInputID::MainAction);
    if (!isPressed) LetGo();
    switch (WaitsForDrag() ? CameraStateID::Idle : State) {
        case CameraStateID::Idle:
            if (!TryStartDrag()) UpdateEdgeScrolling();
            break;
        case CameraStateID::PreDragBuffer: {
            float way = (InputManager::MouseFingerPosition() - m_initialDragTapLocation_Screen).Length();
            if (InputManager::InputJustReleased(KeyInputID::MainAction))
                State = CameraStateID::Idle;
            else if (InputManager::ScreenToInches(way) < k_dragScreenThresholdInches)
                break;
            else if (!isLocked)
                State = CameraStateID::Drag;
            else
                OnHeldBack();
            break;
        }
        case CameraStateID::Drag: Update_Drag(); break;
        case CameraStateID::DragResidual: Update_DragResidual(); break;
        case CameraStateID::GlideToFollowTarget: Update_GlideToFollowTarget(); break;
        case CameraStateID::Follow: Update_Follow(); break;
        case CameraStateID::JumpToObject:
            if (m_target) SetPosition(Vector2(m_target->DrawnCenter()) + m_centerOffset);
            State = CameraStateID::Idle;
            break;
        case CameraStateID::JumpToPosition:
            SetPosition(m_focusPoint + m_centerOffset);
            State = CameraStateID::Idle;
            break;
        case CameraStateID::GlideToPosition: Update_GlideToPosition(); break;
    }
    CheckForZoom();
    StayInBounds();
    if (m_shakeHandler) SetPosition(Position2D() + m_shakeHandler->ShakeAmountThisFrame);
    Vector3 view{Position2D(), m_camera->Aspect()};
    if (std::exchange(m_view, view) != view) OnCameraBoundsChanged = !OnCameraBoundsChanged;
    // The camera has arrived, or something else now leads it: either way, tell those who wait.
    if (State == CameraStateID::GlideToPosition || !m_onCameraTransitionComplete) return;
    m_swoopSpeed = k_SwoopDistanceRatioToCoverPer60thSecond;
    std::exchange(m_onCameraTransitionComplete, {})();
}

bool CameraManager::GoesByItself() const {
    return State == CameraStateID::GlideToFollowTarget || State == CameraStateID::Follow ||
           State == CameraStateID::GlideToPosition;
}
bool CameraManager::WaitsForDrag() const {
    return GoesByItself() && MasterObjectMover::Instance().IsDraggingObject() &&
           InputManager::IsDown(KeyInputID::MainAction);
}

bool CameraManager::TryStartDrag() {
    if (InputManager::IsTakenFromView() || Pause || !InputManager::InputJustPressed(KeyInputID::MainAction))
        return false;
    const MasterObjectMover& mover = MasterObjectMover::Instance();
    Ref<DrawnObject> object = InputManager::S().allowDrag ? InputManager::ObjectToDrag() : nullptr;
    if (object && object->IsInADraggableState() && !mover.HasSelectedObjectAndClickOnDifferentObject() &&
        mover.MainActionDownInsideSelectionArea())
        return false;  // the press is for that object
    m_target = nullptr;
    State = CameraStateID::PreDragBuffer;
    m_centerOffset = {};
    m_initialDragTapLocation_Screen = InputManager::MouseFingerPosition();
    m_dragDisplacementHistory.clear();
    return true;
}

void CameraManager::Update_Drag() {
    Vector3 way = -InputManager::MouseFingerFrameDisplacementWorldSpace();
    MoveCamera(way);
    // A slow frame covers a longer way, but the finger was no faster.
    float seconds = std::max(Time::UnscaledDelta(), k_shortestFrame);
    m_dragDisplacementHistory.push_back(Vector3(way.x, LockedToHorizontal ? 0 : way.y, way.z) / seconds);
    if (m_dragDisplacementHistory.size() > k_dragDisplacementHistorySize)
        m_dragDisplacementHistory.pop_front();
    if (!InputManager::InputJustReleased(KeyInputID::MainAction)) return;
    State = CameraStateID::DragResidual;
    m_residualDragTime.Set(residualDragTime);
    // The last movement is often an accident of lifting the finger.
    m_dragDisplacementHistory.pop_back();
    m_residualVelocityAtMouseUp = {};
    for (Vector3 each : m_dragDisplacementHistory)
        m_residualVelocityAtMouseUp += each / float(m_dragDisplacementHistory.size());
}

void CameraManager::Update_DragResidual() {
    if (TryStartDrag()) return;
    if (m_residualDragTime.Done()) {
        State = CameraStateID::Idle;
        return;
    }
    float left = m_residualDragTime.PercentLeft();
    Vector3 way = m_residualVelocityAtMouseUp * (left * left * left * Time::Delta());
    MoveCamera(way);
    m_residualDragTime.Update(Time::Delta());
    if (way.Length() <= k_residualVelocityMagnitudeTolerance) State = CameraStateID::Idle;
}

void CameraManager::Update_GlideToFollowTarget() {
    if (!m_target) return ClearFollowTarget();
    if (TryStartDrag()) return;
    if (GlideTowards(Vector2(m_target->DrawnCenter()) + m_centerOffset,
                     k_SwoopDistanceRatioToCoverPer60thSecond))
        State = CameraStateID::Follow;
}

void CameraManager::Update_Follow() {
    if (!m_target) return ClearFollowTarget();
    SetPosition(Vector2(m_target->DrawnCenter()) + m_centerOffset);
    TryStartDrag();
}

void CameraManager::Update_GlideToPosition() {
    if (GlideTowards(m_focusPoint + m_centerOffset, m_swoopSpeed)) EndGlide();
}
void CameraManager::EndGlide() {
    State = CameraStateID::Idle;
    m_centerOffset = {};
}

bool CameraManager::GlideTowards(Vector2 goal, float share) {
    Vector2 place = Position2D();
    place += (goal - place) * (share * Time::Delta() * 60);
    bool arrives = (goal - place).Length() <= k_SwoopDistanceTolerance;
    SetPosition(arrives ? goal : place);
    return arrives;
}

void CameraManager::UpdateEdgeScrolling() {
    // A popup during the drag leaves the object selected, whatever the finger does now.
    if (isLocked || Game::IsModalShowingInLevel() || !InputManager::IsDown(KeyInputID::MainAction) ||
        !MasterObjectMover::Instance().IsDraggingObject())
        return;
    auto amount = [](float share) {
        share = Clamp01(share);  // the mouse may be outside the window
        return share < k_edgeScrollZone       ? share - k_edgeScrollZone
               : share > 1 - k_edgeScrollZone ? share - (1 - k_edgeScrollZone)
                                              : 0;
    };
    Vector2 way{amount(InputManager::MouseFingerXPercent()), amount(InputManager::MouseFingerYPercent())};
    if (way.x == 0 && way.y == 0) return;
    float speed = k_edgeScrollMaxSpeed / k_edgeScrollZone * float(Screen::Width()) * Time::Delta();
    MoveCamera({ScreenLengthToWorldLength(way.x * speed), ScreenLengthToWorldLength(way.y * speed)});
}

void CameraManager::MoveCamera(Vector3 way) {
    Vector3 place = Position();
    GetNode()->SetPosition(
        {place.x + way.x, LockedToHorizontal ? HorizontalLockYPos() : place.y + way.y, place.z + way.z});
}

void CameraManager::SetPosition(Vector2 place) {
    GetNode()->SetPosition({place, Position().z});
}

void CameraManager::CheckForZoom() {
    float units = InputManager::ZoomUnits();
    // The guide stops the level, too, but doesn't cover it.
    bool isCovered = Game::IsModalShowingInLevel() && !NGUI_TomeTipDialog::IsAnyShowing();
    if (units == 0 || isCovered || InputManager::NGUI_HasPriority()) return InputManager::ZoomSkipped();
    DebugPrint(&DEBUG::PrintInput, "Zoom detected: {0}", units);
    InputManager::PreZoom();
    SetZoom(Clamp(Zoom() * (1 - 10 * k_zoomMultiplier * units), zoomMin, zoomMax));
    InputManager::PostZoom();
}

bool CameraManager::IsInBounds() const {
    if (Game::InWorld()) return bounds.Contains(Position2DLeft()) && bounds.Contains(Position2DRight());
    return bounds.Contains(Position2D());
}

void CameraManager::StayInBounds() {
    if (DEBUG::S().CameraBoundsUnlocked || IsInBounds()) return;
    Vector2 place = Position2D();
    float halfWidth = 0;
    if (Game::InWorld()) {
        halfWidth = HalfWidth();
        place.x = std::max(place.x, k_leastX_WorldMap);
    }
    auto overshoot = [](float from, float to, float min, float max) {
        return from < min ? min - from : to > max ? max - to : 0;
    };
    place.x += k_outOfBoundsSpringFactor *
               overshoot(place.x - halfWidth, place.x + halfWidth, bounds.min.x, bounds.max.x);
    place.y += k_outOfBoundsSpringFactor * overshoot(place.y, place.y, bounds.min.y, bounds.max.y);
    if (LockedToHorizontal) place.y = HorizontalLockYPos();
    bool isToPlace = State == CameraStateID::GlideToPosition || !m_target;
    Vector2 goal = isToPlace ? m_focusPoint : Vector2(m_target->DrawnCenter());
    Vector2 pushedIn = place - Position2D(), left = goal + m_centerOffset - place;
    GetNode()->SetPosition({place, k_depth});
    bool isComingIn = left.x * pushedIn.x + left.y * pushedIn.y > 0;
    if (GoesByItself() && !isComingIn && !WaitsForDrag()) EndGlide();  // it went as far as it can
}
