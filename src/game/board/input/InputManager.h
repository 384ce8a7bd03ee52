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

/// The one finger with which the game is played, be it a touch or the mouse: where it is, what it does, what
/// lies under it. Screen points are whole pixels from the lower left. Two fingers pinch.
///
/// `Game` runs its steps in each late update: the input step, the camera's step, the final one.
class InputManager {
public:
    /// Whose it is: where it began decides, until its finger lifts, whatever comes under it meanwhile. A
    /// second finger that stays has none.
    enum class Press { None, OfBoard, OfInterface };

    struct Statics {
        bool allowDrag = true;  // objects may be moved
        bool IsZoomDisabled = false;
        bool MuteMode = false;  // in a level: only the camera follows the finger
        bool Enabled = true;    // otherwise nothing is pressed or released
        int m_fingerCount = 0;

        // What lies under the finger, looked up once a frame.
        Ref<DrawnObject> m_objectUnderCursor;
        Ref<Node> m_gameObjectUnderCursor;
        bool m_objectUnderCursorSet = false, m_gameObjectUnderCursorSet = false;

        // The end of the last frame in which the interface had no finger.
        Vector2 m_lastMouseFingerPosition;
        Vector3 m_lastMouseFingerPositionWorldSpace;

        // The pinch.
        Touch m_touch0, m_touch1;
        bool m_zoomTouchLastFrame = false, m_zoomTouchThisFrame = false;
        float m_currentZoomFingerSeparation = 0, m_prevZoomFingerSeparation = 0, m_touchZoomChange = 0;
        Vector2 m_zoomTouchCenter;
        Vector3 m_zoomFingerCenterWorldPreZoom;
        Vector3 m_panDisplacementFromZooming;  // keeps the point between the fingers in its place

        // Taps on listeners.
        Ref<Node> m_activeGameObject;  // where the press began
        Ref<Node> m_previouslyTappedObject_ForDoubleTap;
        Timer m_tapTimer{0.6f};
        Vector2 m_originalClickPoint;
        bool m_mainActionDownLastFrame = false;

        Press m_press = Press::None;
        Event<> OnBoardPressed;  // before anything there hears of it
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- The steps of a frame ----
    static void LateUpdate_PlayingState();
    static void LateUpdate_WorldMap();
    static void FinalUpdate();
    // Called by the camera round a zoom, or instead of it.
    static void PreZoom();
    static void PostZoom();
    static void ZoomSkipped();

    // ---- Where the finger is ----
    static int MouseFingerX() { return ToInt(FingerPosition().x); }
    static int MouseFingerY() { return ToInt(FingerPosition().y); }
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
    /// Also in the frame in which a single touch ends.
    static bool MainActionDown();
    static bool InputJustPressed(KeyInputID key);
    static bool InputJustReleased(KeyInputID key);
    /// It went farther than a tap may.
    static bool MouseFingerMovementIsDrag();
    static bool ZoomTouch_IsZooming() { return S().m_zoomTouchLastFrame && S().m_zoomTouchThisFrame; }
    /// Positive zooms in.
    static float ZoomUnits();

    // ---- What lies under it ----
    static Ref<Cell> CellUnderCursor();
    static Ref<DrawnObject> ObjectUnderCursor();
    /// What a drag from here would move: who pulls at a sign means the thing behind it.
    static Ref<DrawnObject> ObjectToDrag();
    static Ref<Node> GameObjectUnderCursor();
    /// The interface has the finger: the board must leave it alone.
    static bool NGUI_HasPriority();
    static bool IsBoardPressed() { return S().m_press == Press::OfBoard && IsDown(KeyInputID::MainAction); }
    /// The view must leave it alone. The map is full of places: a drag that begins on one moves it, too.
    static bool IsTakenFromView();
    static Ref<Node> NGUI_TouchedObject();
    /// What lies before the world is under the finger: a button that stands in the world isn't.
    static bool IsOverScreen();
    /// That, or such a button.
    static bool IsOverInterface();

private:
    static Vector2 FingerPosition();
    static Ref<Node> WidgetUnderCursor();
    static void ReadTouches();
    static void FollowPress();
    static void DEBUG_PrintInput();
    static void UpdateGameObjectTaps();
    static void UpdateGameObjectTaps_Main();
    static void ClearActive();
};
