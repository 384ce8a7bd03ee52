#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Shared.h"
#include "engine/input/Input.h"

class Camera;
class UiScrollView;
class UiTouchBox;

/// Turns touches into presses, clicks and drags, and says during the frame what the interface has under its
/// fingers.
///
/// A press is heard only by what the player can have meant: what has lain there, in sight and with the same
/// meaning, for as long as a double click takes. So nothing that comes under the finger, or is left there
/// when something goes, hears the second click of two. What a click on the interface, a drag or the back key
/// brought was asked for, and waits only where that click was; what a press on the board brought, or nobody,
/// waits everywhere. Touch boxes know by themselves when they came; who changes what one means, or where it
/// is, says so here. A drag scrolls all the same.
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
    /// How long a double click takes. 0 until the game says otherwise.
    static void SetSecondsToSee(double seconds);
    /// What lies on the node or below it has just come, or means something else.
    static void Renew(const Node& node);
    /// The same for all that is there: what covered it has gone.
    static void RenewAll();
    /// It has moved: even who brought that about may press where something else was a moment ago.
    static void RenewMoved(const Node& node);
    /// It came by itself, and hears nothing for so many seconds, or those of a double click.
    static void RenewUnasked(const Node& node, double seconds);
    /// Whether the first touch box there would hear a press of the last finger, and for how long already.
    static bool IsHeard(const Node& node, double seconds = 0);
    /// Whether a press there can be meant for what it would meet, be it the board.
    static bool IsMeant(Vector2 pixels);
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
    void Renew(UiTouchBox& box, bool isAskedFor);
    bool IsSecondClick(Vector2 pixels) const;
    bool Hears(const UiTouchBox& box, Vector2 pixels, double seconds = 0) const;
    bool IsMeant(Vector2 pixels, const Ref<UiTouchBox>& met) const;
    void ExpectAll();
    void Begin(int id, Vector2 pixels);
    void Move(Pointer& pointer, Vector2 pixels);
    void End(Pointer& pointer, bool isCancelled);
    void Hover(Ref<UiTouchBox> box);
    void LetGoOfAll();
    Ref<Camera> CameraOf(const Node& node) const;
    Vector2 ToUnits(const UiTouchBox& box, Vector2 pixels) const;
    template <class F>
    void Tell(Ref<UiTouchBox> box, const char* what, F tell);

    double m_secondsToSee = 0;
    double m_clock = 0;  // of what could be seen: nobody sees anything new during a long frame
    struct {
        Ref<UiTouchBox> box;  // none once it is gone, or means something else
        Vector2 place;
        double until = 0;  // a second click would have come by then
    } m_click;             // the last one; what comes until then was asked for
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
