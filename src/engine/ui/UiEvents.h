#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/input/Input.h"

class Camera;
class UiScrollView;
class UiTouchBox;

/// Turns touches into presses, clicks and drags, and says during the frame what the interface has under its
/// fingers. A press that can't have been meant for what lies there (`UiIntent`) is heard by nobody; a drag
/// scrolls all the same.
class UiEvents {
public:
    static constexpr int k_mouse = -1;
    static UiEvents& Get();
    void Update();

    /// Whether the interface has this touch, from its beginning to its end: the board must leave it alone.
    static bool HasTouch(int id);
    static int HeldTouches();
    /// The node that the last finger pressed, while it is down.
    static Ref<Node> PressedNode();
    /// The node under the last finger or the mouse, whatever was pressed.
    static Ref<Node> HoveredNode();
    /// Where that finger or the mouse is, in the node's units.
    static Vector2 FingerIn(const Node& node);
    /// Where a rectangle in the node's units is on the screen, in pixels.
    static Rect InPixels(const Node& node, const Rect& rect);
    /// What the last look under a finger met; none when it met nothing.
    static Ref<Node> LastHit();
    /// What a finger would meet there; none when it would go through to the board.
    static Ref<Node> NodeAt(Vector2 pixels);
    static bool IsTouchScheme();  // a finger was used last, not the mouse
    static uint32_t CameraMask();
    /// Whether a node or one above it has a button.
    static bool HasButton(Ref<Node> node);

    /// While on, nobody hears of touches; the interface still has those that lie on it.
    static void IgnoreAll(bool ignore);
    static bool IgnoresAll();
    /// Off: fingers go through the interface.
    static void SetTouchable(bool isTouchable);

    /// The component whose click or change is being told; and whether a finger did it, not code.
    static Ref<Component> Reporting();
    static bool IsByFinger();
    /// Names the reporting component while it lives, and keeps that one's memory: a handler may destroy it.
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
        Ref<UiTouchBox> box;  // the same, as long as it hears of this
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
    Ref<UiTouchBox> m_hovered;  // who was told so
    Ref<UiTouchBox> m_under;
    Vector2 m_finger;  // in pixels
    Ref<Node> m_lastHit;
    Ref<Component> m_reporting;
    bool m_ignoresAll = false, m_isLettingGo = false, m_isTouchable = true, m_isTouchScheme = false,
         m_isByFinger = false;
};
