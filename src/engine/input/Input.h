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
    double since = 0;  // frame clock of its beginning
};

/// What the player did since the last frame. Read once at the frame's start, the same for everybody until its
/// end.
struct Input {
    /// Fingers on the screen; one that ended is still listed in its last frame. The mouse is no touch.
    static const std::vector<Touch>& Touches();
    static Vector2 MousePosition();
    /// "MainAction" (the mouse's main button), "Spacebar", "Back" (Escape) and those added with `AddButton`.
    static bool IsHeld(std::string_view button);
    static bool WentDown(std::string_view button);
    static bool WentUp(std::string_view button);
    /// The mouse's button goes up in this frame because nobody will tell its end.
    static bool IsMouseLost();
    /// "MouseScrollWheel": 0.1 a notch, positive zooms in.
    static float Axis(std::string_view axis);
    /// Typed text, and the keys pressed between ("Backspace", "Left", "Enter"), also those that repeat, in
    /// their order.
    struct Typed {
        std::string text;  // or empty
        std::string key;
        bool withCtrl = false;  // a shortcut
    };
    static const std::vector<Typed>& Keyboard();
    /// Composed text that is not accepted yet.
    static const std::string& Composition();
    /// Shown where text is being typed; none ends typing.
    static void SetTyping(bool on, Rect pixels = {});

    /// While hidden, the player seems to do nothing: whoever lays something over the whole game looks first.
    static void SetHidden(bool hidden);

    /// Called at registration; stays for the process.
    static void AddButton(std::string_view button, std::string_view key);
};

/// Where input comes in: from the window, from scripts and from tests. It arrives with the next frame's. A
/// finger or key that goes down and up between two frames goes up a frame later, so that nobody misses it.
namespace inject {
void Touch(int id, Vector2 pixels, TouchPhase phase);
void Mouse(Vector2 pixels, bool held);
void LoseMouse();
void Wheel(float notches);
/// By the name that the system has for the key: "Escape", "Space", "Left".
void Key(std::string_view name, bool held, bool withCtrl = false);
void Text(std::string_view text);
void Composition(std::string_view text);
}  // namespace inject
