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

/// Moves the camera over a level or the world map: with the finger, by itself to things worth seeing, and
/// back to the board. `Game` runs its step between the two input steps.
class CameraManager : public Component {
public:
    static constexpr float k_zoomNarrowest_InLevel = 1, k_zoomWidest_InLevel = 35,
                           k_zoomWidest_InPuzzleEvent = 4.72f, k_zoomWidest_InOpenedCamp = 5.5f;
    static constexpr float k_zoomNarrowest_WorldMap = 3, k_zoomWidest_WorldMap = 3;
    static constexpr float k_residualDragTime_InLevel = 0.5f, k_residualDragTime_WorldMap = 1.5f;  // seconds

    /// None if the scene has none.
    static Ref<CameraManager> Instance() { return Static<Ref<CameraManager>>(); }

    void Awake() override;
    static void Describe(Fields<CameraManager>& fields);
    void LateUpdate_Custom();

    // ---- Set when a scene begins ----
    Bounds bounds;  // where the middle of the view must stay
    float zoomMin = k_zoomNarrowest_InLevel, zoomMax = k_zoomWidest_InLevel;
    float residualDragTime = 2;       // seconds of gliding after a drag
    bool LockedToHorizontal = false;  // on the world map
    bool isLocked = false;            // the finger can't move it
    Event<> OnHeldBack;               // in each frame in which the finger tries anyway

    // ---- Where it is ----
    CameraStateID State = CameraStateID::Idle;
    bool Pause = false;  // no drag can begin, and following goes on
    Ref<Camera> GetCamera() const { return m_camera; }
    Ref<Component_ShakeWatcher> ShakeHandler() const { return m_shakeHandler; }
    Vector3 Position() const { return GetNode()->Position(); }
    Vector2 Position2D() const { return Position(); }
    float Zoom() const;  // half the height of the view
    void SetZoom(float size);
    std::optional<float> playersZoom;  // to return to after a film that zooms
    /// Scale for things that keep their size on the screen.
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
    /// Whether it is too far from the shore to see anything; boats are closer.
    bool IsAtSea() const;
    bool IsIdle() const { return State == CameraStateID::Idle; }
    bool CameraBeingDragged() const { return State == CameraStateID::Drag; }
    bool CameraInPreDragBuffer() const { return State == CameraStateID::PreDragBuffer; }
    bool IsUserInputState() const {
        return State == CameraStateID::PreDragBuffer || CameraBeingDragged() ||
               State == CameraStateID::DragResidual;
    }
    /// Toggles in each frame in which the view moved.
    Observable<bool> OnCameraBoundsChanged;

    // ---- Where it goes ----
    void SetFollowTarget(Ref<DrawnObject> target, bool useGlide);
    void ClearFollowTarget();
    /// Call it when the player picks something up: the view stays put, except for films and locked views.
    void StayHere();
    /// Ends a drag without gliding on, because something else has the finger now.
    void LetGo();
    void CenterOn(Ref<DrawnObject> target);
    void CenterAt(float x, float y);
    /// What covers the screen's edges, in pixels: positive at the left and bottom, negative at the right and
    /// top. The target is centred in the remaining area.
    struct Margins {
        int left = 0, right = 0, bottom = 0, top = 0;
    };
    void SwoopTo(float x, float y) { SwoopTo(x, y, Margins()); }
    void SwoopTo(float x, float y, Margins margins);
    void SwoopTo(float x, float y, Callback<void()> onArrival, float speed);
    void SetCameraCenterOffset(Margins margins);
    /// False if it was cancelled.
    Task<bool> TweenZoomTo(float size, float seconds, CancelToken token);
    void CheckForZoom();
    void StayInBounds();

    SaveData_Camera GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Camera& record);
    /// Brings the land into view for players who left zoomed out, or looking mostly at the sea.
    void ComeCloseToLand(float widestZoom);

private:
    bool GoesByItself() const;
    /// Otherwise the thing that the player is dragging would end up elsewhere.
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
    float HalfWidth() const;  // in world units, at the world map's zoom

    Ref<Camera> m_camera;
    Ref<Component_ShakeWatcher> m_shakeHandler;
    float m_startingZoom = 5;
    Vector3 m_view;  // its middle and aspect ratio after the last step
    Ref<DrawnObject> m_target;
    Vector2 m_focusPoint, m_centerOffset;
    Callback<void()> m_onCameraTransitionComplete;
    float m_swoopSpeed;  // share of the way covered in a 60th of a second

    Vector2 m_initialDragTapLocation_Screen;
    std::deque<Vector3> m_dragDisplacementHistory;  // per second, oldest first
    Vector3 m_residualVelocityAtMouseUp;            // per second
    Timer m_residualDragTime;
};
