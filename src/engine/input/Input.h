#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/MathTypes.h"

ENUM(TouchPhase, Began, Moved, Held, Ended, Cancelled)

struct Touch {
    int id = 0;
    Vector2 position;  // pixels from the lower left
    Vector2 start;
    TouchPhase phase = TouchPhase::Began;
    double since = 0;  // frame clock when it began
};

/// What the player did since the last frame. Read once at the start of the frame, and constant until its end.
struct Input {
    /// Fingers on the screen; a lifted one stays listed for one more frame. The mouse isn't a touch.
    static const std::vector<Touch>& Touches();
    static Vector2 MousePosition();
    /// "MainAction" (the mouse's main button), "Spacebar", "Back" (Escape) and those added with `AddButton`.
    static bool IsHeld(std::string_view button);
    static bool WentDown(std::string_view button);
    static bool WentUp(std::string_view button);
    /// Whether the mouse button only goes up in this frame because its release will never be reported.
    static bool IsMouseLost();
    /// 0.1 per notch: "MouseScrollWheel", positive zooms in; "MouseScrollSideways", positive is to the right.
    static float Axis(std::string_view axis);
    /// Typed text and pressed keys ("Backspace", "Left", "Enter") in order, including key repeats.
    struct Typed {
        std::string text;  // may be empty
        std::string key;
        bool withCtrl = false;  // a shortcut
    };
    static const std::vector<Typed>& Keyboard();
    /// Composed text that hasn't been accepted yet.
    static const std::string& Composition();
    /// Tells the system where text is being typed; off ends typing.
    static void SetTyping(bool on, Rect pixels = {});

    /// While hidden, the player seems to do nothing. Used by anything that covers the whole game.
    static void SetHidden(bool hidden);

    /// Call it at registration; it can't be undone.
    static void AddButton(std::string_view button, std::string_view key);
};

/// Where input arrives: from the window, from scripts and from tests. It is delivered with the next frame. If
/// a finger or key goes down and up between two frames, it goes up a frame later, so that nothing misses it.
namespace inject {
void Touch(int id, Vector2 pixels, TouchPhase phase);
void Mouse(Vector2 pixels, bool held);
void LoseMouse();
void Wheel(float notches, float sideways = 0);
/// Uses the system's name for the key: "Escape", "Space", "Left".
void Key(std::string_view name, bool held, bool withCtrl = false);
void Text(std::string_view text);
void Composition(std::string_view text);
}  // namespace inject
