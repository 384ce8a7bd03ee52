#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/input/Input.h"

class Camera;
class UiScrollView;
class UiTouchBox;

/// Turns touches into presses, clicks and drags, and tells during the frame what the interface has under its
/// fingers. A press that can't have been meant for its target (`UiIntent`) is ignored; a drag still scrolls.
class UiEvents {
public:
    static constexpr int k_mouse = -1;
    static UiEvents& Get();
    void Update();

    /// Whether this touch belongs to the interface from beginning to end, so that the board must ignore it.
    static bool HasTouch(int id);
    static int HeldTouches();
    /// The node pressed by the last finger, while that is down.
    static Ref<Node> PressedNode();
    /// The node under the last finger or the mouse, whatever was pressed.
    static Ref<Node> HoveredNode();
    /// The position of that finger or the mouse, in the node's units.
    static Vector2 FingerIn(const Node& node);
    /// Converts a rectangle from the node's units to pixels on the screen.
    static Rect InPixels(const Node& node, const Rect& rect);
    /// What was last found under a finger, if anything.
    static Ref<Node> LastHit();
    /// What a finger would hit there; none if it would reach the board.
    static Ref<Node> NodeAt(Vector2 pixels);
    static bool IsTouchScheme();  // whether a finger was used last, not the mouse
    static uint32_t CameraMask();
    /// Whether a node or one above it has a button.
    static bool HasButton(Ref<Node> node);

    /// While on, touches aren't reported; the interface still owns those that are on it.
    static void IgnoreAll(bool ignore);
    static bool IgnoresAll();
    /// If off, fingers pass through the interface.
    static void SetTouchable(bool isTouchable);

    /// The component whose click or change is being reported.
    static Ref<Component> Reporting();
    /// Whether what happens now is caused by a finger, here or on the board, not by code.
    static bool IsByFinger();
    /// Create one while other code reacts to the finger.
    struct ByFinger {
        ByFinger() { Get().m_isByFinger = true; }
        ~ByFinger() { Get().m_isByFinger = false; }
    };
    /// Marks a component as reporting, and keeps its memory, as a handler may destroy it.
    class Report {
    public:
        explicit Report(Ref<Component> component);
        ~Report();

    private:
        Ref<Component> m_before;
        Shared<Component> m_held;
    };

private:
    friend class UiTouchBox;
    friend class UiEventCamera;
    friend class UiIntent;
    struct Pointer {
        int id;
        Vector2 start, last;
        Ref<UiTouchBox> met;
        Ref<UiTouchBox> box;  // the same, as long as it is still listening
        Ref<UiScrollView> scroll;
        bool isDragged = false, isLong = false, isGone = false;
        double since = 0;
    };

    Ref<UiTouchBox> Find(Vector2 pixels);
    Ref<UiTouchBox> Topmost(Vector2 pixels) const;
    Ref<UiTouchBox> Find(const Camera& camera, Vector2 pixels) const;
    void Begin(int id, Vector2 pixels);
    void Move(Pointer& pointer, Vector2 pixels);
    void End(Pointer& pointer, bool isCancelled);
    void Hover(Ref<UiTouchBox> box);
    void LetGoOfAll();
    Ref<Camera> CameraOf(const Node& node) const;
    Vector2 ToUnits(const UiTouchBox& box, Vector2 pixels) const;
    template <class F>
    void Tell(Ref<UiTouchBox> box, const char* what, F tell);

    std::vector<UiTouchBox*> m_boxes;
    std::vector<Ref<Component>> m_cameras;
    std::vector<Pointer> m_pointers;
    Ref<UiTouchBox> m_hovered;  // the box that was told
    Ref<UiTouchBox> m_under;
    Vector2 m_finger;  // in pixels
    Ref<Node> m_lastHit;
    Ref<Component> m_reporting;
    bool m_ignoresAll = false, m_isLettingGo = false, m_isTouchable = true, m_isTouchScheme = false,
         m_isByFinger = false;
};
