#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Node.h"
#include "engine/core/Static.h"
#include "engine/input/Input.h"
#include "foundation/Timer.h"

class Cell;
class DrawnObject;

/// The buttons of the game, under the names that the engine knows.
ENUM(KeyInputID, MainAction, Spacebar)

/// The one finger that plays the game, whether a touch or the mouse: where it is, what it does, what is under
/// it. Screen points are whole pixels from the lower left. Two fingers pinch.
///
/// `Game` runs its steps in each late update: the input step, the camera's step, the final one.
class InputManager {
public:
    struct Statics {
        bool allowDrag = true;  // objects may be moved
        bool IsZoomDisabled = false;
        bool MuteMode = false;  // in levels, only the camera follows the finger
        bool Enabled = true;    // otherwise nothing is pressed or released
        int m_fingerCount = 0;
        Event<> OnBoardPressed;  // called before anything on the board is told

    private:
        friend InputManager;

        // What is under the finger, looked up once per frame.
        Ref<DrawnObject> m_objectUnderCursor;
        Ref<Node> m_gameObjectUnderCursor;
        bool m_objectUnderCursorSet = false, m_gameObjectUnderCursorSet = false;

        // At the end of the last frame in which the interface didn't have the finger.
        Vector2 m_lastMouseFingerPosition;
        Vector3 m_lastMouseFingerPositionWorldSpace;

        // The pinch.
        Touch m_touch0, m_touch1;
        bool m_zoomTouchLastFrame = false, m_zoomTouchThisFrame = false;
        float m_currentZoomFingerSeparation = 0, m_prevZoomFingerSeparation = 0, m_touchZoomChange = 0;
        Vector2 m_zoomTouchCenter;
        Vector3 m_zoomFingerCenterWorldPreZoom;
        Vector3 m_panDisplacementFromZooming;  // keeps the point between the fingers in place

        // Taps on listeners.
        Ref<Node> m_activeGameObject;  // where the press began
        Ref<Node> m_previouslyTappedObject_ForDoubleTap;
        Timer m_tapTimer{0.6f};
        Vector2 m_originalClickPoint;
        bool m_mainActionDownLastFrame = false;

        /// What gets the press. Decided by where it began, until the finger lifts, whatever comes under it in
        /// between. A second finger that stays down gets none.
        enum class Press { None, OfBoard, OfInterface } m_press = Press::None;
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- The steps of a frame ----
    static void LateUpdate_PlayingState();
    static void LateUpdate_WorldMap();
    static void FinalUpdate();
    // Called by the camera before and after a zoom, or instead of one.
    static void PreZoom();
    static void PostZoom();
    static void ZoomSkipped();

    // ---- Where the finger is ----
    static Vector2 MouseFingerPosition() { return {float(MouseFingerX()), float(MouseFingerY())}; }
    static float MouseFingerXPercent();  // 0 to 1
    static float MouseFingerYPercent();
    static Vector3 MouseFingerPositionWorldSpace();
    static Vector2 MouseFingerFrameDisplacement() {
        return MouseFingerPosition() - S().m_lastMouseFingerPosition;
    }
    static Vector3 MouseFingerFrameDisplacementWorldSpace();
    static float ScreenToInches(float pixels);

    // ---- What it does ----
    static bool IsDown(KeyInputID key);
    /// Also true in the frame in which a single touch ends.
    static bool MainActionDown();
    static bool InputJustPressed(KeyInputID key);
    static bool InputJustReleased(KeyInputID key);
    /// Positive zooms in.
    static float ZoomUnits();

    // ---- What lies under it ----
    static Ref<Cell> CellUnderCursor();
    static Ref<DrawnObject> ObjectUnderCursor();
    /// What a drag from here would move: for a sign, the thing behind it.
    static Ref<DrawnObject> ObjectToDrag();
    /// Whether the interface has the finger, so that the board must ignore it.
    static bool NGUI_HasPriority();
    static bool IsBoardPressed() { return S().m_press == Press::OfBoard && IsDown(KeyInputID::MainAction); }
    /// Whether the view must ignore it. The map is full of places: a drag that begins on one moves the map.
    static bool IsTakenFromView();
    /// Whether the finger is on the interface, including buttons that stand in the world.
    static bool IsOverInterface();

private:
    using Press = Statics::Press;
    static int MouseFingerX() { return ToInt(FingerPosition().x); }
    static int MouseFingerY() { return ToInt(FingerPosition().y); }
    /// Whether it moved farther than a tap may.
    static bool MouseFingerMovementIsDrag();
    static bool ZoomTouch_IsZooming() { return S().m_zoomTouchLastFrame && S().m_zoomTouchThisFrame; }
    static Ref<Node> GameObjectUnderCursor();
    static Ref<Node> NGUI_TouchedObject();
    /// Whether the finger is on the screen's interface. Buttons that stand in the world don't count.
    static bool IsOverScreen();
    static Vector2 FingerPosition();
    static Ref<Node> WidgetUnderCursor();
    static void ReadTouches();
    static void FollowPress();
    static void DEBUG_PrintInput();
    static void UpdateGameObjectTaps();
    static void UpdateGameObjectTaps_Main();
    static void ClearActive();
};
