#pragma once
#include "engine/core/Enum.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"
#include "engine/core/Static.h"
#include "foundation/Timer.h"

class DrawnObject;

ENUM(ObjectMovementStateID, None, ObjectSelected_MouseDown, ObjectSelected_NoMouseDown,
     ObjectSelected_ReclickMouseDownOnSameObject, ObjectSelected_ReclickMouseDownOnNothingSelectable,
     ObjectSelected_ReclickMouseDownOnNewSelectableObject, MonsterSelected_ReclickMouseDownOnNonMonster,
     ObjectSwapTriggered_MouseStillDown, ObjectDragging)
/// What the info bar shows about a press.
ENUM(ObjectMoverStatus, None, Click, Drag, Canceled)

/// Turns finger input into actions on objects: select, tap, double tap, long touch, drag, drop, and sending
/// the selected one somewhere by a tap on the ground. Updated once per frame while a level is shown.
class MasterObjectMover {
public:
    static constexpr float k_screenInchesToInitiateObjectDrag = 0.1f,
                           k_suppressSelectWithinPercentOfScreenEdge = 0.035f, k_secondsToSecondTap = 0.6f;

    /// Alternative controls that developers can try.
    struct Switches {
        /// Tapping a second object swaps it with the selected one. Needs the other switch off.
        bool AllowTapTapToSwapObjects = false;
        /// If off, a press takes effect when it ends, and on a zomblin sends the selected dragon to attack.
        bool MouseDownOnNewObjectAlwaysSelectsNewObject = true;
    };

    static MasterObjectMover& Instance() { return SceneStatic<MasterObjectMover>(); }

    void LateUpdate_Custom();
    /// Ends a drag as if the player had let go.
    void Drop();
    void DeselectActiveObject(bool calledFromDrawnObjectDeselect);
    void DeselectIfActiveObject(Ref<DrawnObject> object, bool calledFromDrawnObjectDeselect);

    ObjectMovementStateID State = ObjectMovementStateID::None;
    /// The object that the player holds, or held last.
    Ref<DrawnObject> LastMovedObject() const { return m_activeObject ? m_activeObject : m_previousObject; }
    Ref<DrawnObject> ActiveObject() const { return m_activeObject; }
    bool IsDraggingObject() const { return m_activeObject && State == ObjectMovementStateID::ObjectDragging; }
    bool IsDragging(const DrawnObject* object) const {
        return IsDraggingObject() && m_activeObject == object;
    }
    bool HasSelectedObjectAndClickOnDifferentObject() const;
    /// At the edge of the screen a press moves the view, unless the view is locked.
    static bool MainActionDownInsideSelectionArea();
    static bool MainActionResidesInsideSelectionArea();  // not at the edge
    ObjectMoverStatus TestClickIndicator();
    float TapTimerPercent();

private:
    void AdvanceTapTimer();

    void Step_None();
    void CheckForTouchingDeadLand();
    void Step_Selected_MouseDown();
    void Step_Selected_NoMouseDown();
    void Step_ReclickOnSameObject();
    void Step_ReclickOnNothing();
    void Step_ReclickOnNewObject();
    void Step_DragonSelected_ReclickOnOther();
    void Step_Dragging();

    bool VerifyActiveObject();
    void TrySelectObject(Ref<DrawnObject> target);
    void RecordOriginalClickPointAndOffset();
    void GrabAt(Vector2 pixels);
    void TakeWhatLiesBehindASign();
    bool MovedFarEnoughToInitiateDrag() const;
    bool TryInitiatingObjectDrag();
    bool CheckForDoubleTapOn(Ref<DrawnObject> object);
    bool IsPressUnderWay() const;
    void ResetTapCountAndTimer();
    void KeepSelection();
    void TrySwapWith(Ref<DrawnObject> target);
    void TryRelocateObject();
    Vector2 DragPoint() const;  // in the world
    void FollowFinger(const Ref<DrawnObject>& object);

    Timer m_tapTimer{k_secondsToSecondTap};  // for taps, double taps and long touches
    Vector2 m_originalClickPoint;            // in pixels
    Vector2 m_offsetFromClickPoint;          // of the object's root, when it was grabbed
    Vector2 m_lastDragPoint;                 // in the world, one frame ago
    Ref<DrawnObject> m_activeObject;         // the selected one
    Ref<DrawnObject> m_previousObject;
    Ref<DrawnObject> m_objectToDrag;  // with this press
    int m_numTaps = 0;                // until the timer runs out
    bool m_becameLong = false;        // a long touch began in this frame
    bool m_playerRecentlyDraggedOrScaled = false;
    bool m_ignoringInputUntilMouseUp = false;  // after `Drop`, or pressed during a pinch or under a window
};
