#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

/// The life cycle of the process, as seen by the player's device.
struct App {
    /// True when the window is minimised, false when it returns. Losing the focus isn't a pause.
    static Event<bool>& Paused();
    /// Whether the window has the keyboard.
    static Event<bool>& Focused();
    /// The game is about to end: listeners with something to save start now, and hold `UnfinishedWork`.
    static Event<>& Quitting();

    /// Ends the game after this frame, with that exit code; only the first call counts.
    static void Quit(int code = 0);
    static bool IsQuitting();

    static int FrameRate();
    static void SetFrameRate(int framesPerSecond);  // initially 60
};

/// Held during work that must not be interrupted, such as a save: the game then neither ends nor pauses, for
/// at most 10 seconds. Works on any thread; copies also hold it.
class UnfinishedWork {
public:
    /// The name is for the log, if the work takes too long.
    explicit UnfinishedWork(std::string_view name);

    /// The names of all current holds, joined by ", "; empty if there are none.
    static std::string Names();

private:
    std::shared_ptr<const std::string> m_name;
};
