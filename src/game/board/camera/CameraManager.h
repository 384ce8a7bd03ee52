#pragma once
#include <deque>
#include <optional>

#include "engine/core/Cancel.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Observable.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "foundation/Timer.h"

class Camera;
class Component_ShakeWatcher;
class DrawnObject;
struct SaveData_Camera;

ENUM(CameraStateID, Idle, PreDragBuffer, Drag, DragResidual, GlideToFollowTarget, Follow, JumpToObject,
     JumpToPosition, GlideToPosition)

/// Moves the camera over a level or the world map: by the finger, by itself to things worth seeing, and back
/// to where the board is. `Game` runs its step between the two of the input.
class CameraManager : public Component {
public:
    static constexpr float k_zoomNarrowest_InLevel = 1, k_zoomWidest_InLevel = 35,
                           k_zoomWidest_InPuzzleEvent = 4.72f, k_zoomWidest_InOpenedCamp = 5.5f;
    static constexpr float k_zoomNarrowest_WorldMap = 3, k_zoomWidest_WorldMap = 3;
    static constexpr float k_residualDragTime_InLevel = 0.5f, k_residualDragTime_WorldMap = 1.5f;  // seconds

    /// None without one in the scene.
    static Ref<CameraManager> Instance() { return Static<Ref<CameraManager>>(); }

    void Awake() override;
    static void Describe(Fields<CameraManager>& fields);
    void LateUpdate_Custom();

    // ---- Set when a scene begins ----
    Bounds bounds;  // where the view's middle must stay
    float zoomMin = k_zoomNarrowest_InLevel, zoomMax = k_zoomWidest_InLevel;
    float residualDragTime = 2;       // seconds that it glides on after a drag
    bool LockedToHorizontal = false;  // on the world map
    bool isLocked = false;            // the finger can't move it
    Event<> OnHeldBack;               // each frame in which the finger tries to

    // ---- Where it is ----
    CameraStateID State = CameraStateID::Idle;
    bool Pause = false;  // no drag begins, and nobody stops following
    Ref<Camera> GetCamera() const { return m_camera; }
    Ref<Component_ShakeWatcher> ShakeHandler() const { return m_shakeHandler; }
    Vector3 Position() const { return GetNode()->Position(); }
    Vector2 Position2D() const { return Position(); }
    float Zoom() const;  // half the height of the view
    void SetZoom(float size);
    std::optional<float> playersZoom;  // what it goes back to, while a film has another
    /// What keeps its size on the screen scales with it.
    float ZoomCounteractionScale() const { return Zoom() / m_startingZoom; }
    Vector2 ScreenSizeInWorldCoords() const;
    Vector2 ScreenCenterWorldCoords() const;
    float ScreenWidthHeightFactorInWorldCoords() const;
    float ScreenLengthToWorldLength(float pixels) const;
    Vector2 Position2DLeft() const { return {Position().x - HalfWidth(), Position().y}; }
    Vector2 Position2DRight() const { return {Position().x + HalfWidth(), Position().y}; }
    Vector2 LastCameraBoundsSize() const { return {Position2DLeft().x, Position2DRight().x}; }
    float GetGlideTargetDistance() const;
    float HorizontalLockYPos() const;
    /// So far from the shore that there is nothing to look at; closer to it there are boats.
    bool IsAtSea() const;
    bool IsIdle() const { return State == CameraStateID::Idle; }
    bool CameraBeingDragged() const { return State == CameraStateID::Drag; }
    bool CameraInPreDragBuffer() const { return State == CameraStateID::PreDragBuffer; }
    bool IsUserInputState() const {
        return State == CameraStateID::PreDragBuffer || CameraBeingDragged() ||
               State == CameraStateID::DragResidual;
    }
    /// Turns over whenever the view was moved in a frame.
    Observable<bool> OnCameraBoundsChanged;

    // ---- Where it goes ----
    void SetFollowTarget(Ref<DrawnObject> target, bool useGlide);
    void ClearFollowTarget();
    /// The player takes something from where he sees it. Only a film goes on later, or a view that is locked.
    void StayHere();
    void CenterOn(Ref<DrawnObject> target);
    void CenterAt(float x, float y);
    /// What covers the screen's edges, in pixels: positive ones at the left and below, negative ones at the
    /// right and above. The place comes to lie in the middle of the rest.
    struct Margins {
        int left = 0, right = 0, bottom = 0, top = 0;
    };
    void SwoopTo(float x, float y) { SwoopTo(x, y, Margins()); }
    void SwoopTo(float x, float y, Margins margins);
    void SwoopTo(float x, float y, Callback<void()> onArrival, float speed);
    void SetCameraCenterOffset(Margins margins);
    /// False when it was cancelled.
    Task<bool> TweenZoomTo(float size, float seconds, CancelToken token);
    void CheckForZoom();
    void StayInBounds();

    SaveData_Camera GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Camera& record);
    /// Whoever left from farther away, or looking mostly at the sea, finds the land before him.
    void ComeCloseToLand(float widestZoom);

private:
    bool GoesByItself() const;
    /// What the player drags meanwhile would end up elsewhere.
    bool WaitsForDrag() const;
    bool TryStartDrag();
    void Update_Drag();
    void Update_DragResidual();
    void Update_GlideToFollowTarget();
    void Update_Follow();
    void Update_GlideToPosition();
    void EndGlide();
    void UpdateEdgeScrolling();
    /// One step of a glide; true when it arrives.
    bool GlideTowards(Vector2 goal, float share);
    void MoveCamera(Vector3 way);
    void SetPosition(Vector2 place);
    bool IsInBounds() const;
    Vector3 ScreenToWorld(Vector2 pixels) const;
    float HalfWidth() const;  // of the view, at the world map's zoom

    Ref<Camera> m_camera;
    Ref<Component_ShakeWatcher> m_shakeHandler;
    float m_startingZoom = 5;
    Vector3 m_view;  // its middle and its aspect after the last step
    Ref<DrawnObject> m_target;
    Vector2 m_focusPoint, m_centerOffset;
    Callback<void()> m_onCameraTransitionComplete;
    float m_swoopSpeed;  // the share of the way that it goes in a 60th of a second

    Vector2 m_initialDragTapLocation_Screen;
    std::deque<Vector3> m_dragDisplacementHistory;  // a second, the oldest first
    Vector3 m_residualVelocityAtMouseUp;            // a second
    Timer m_residualDragTime;
};
