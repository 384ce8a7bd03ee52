#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

/// The life of the process, as the player's device sees it.
struct App {
    /// True when the window was minimised, false when it is back. Losing the focus is no pause.
    static Event<bool>& Paused();
    /// Whether the window has the keyboard.
    static Event<bool>& Focused();
    /// The game is about to end: whoever must still save begins now and holds `UnfinishedWork`.
    static Event<>& Quitting();

    /// Ends the game after this frame, with that exit code; the first call counts.
    static void Quit(int code = 0);
    static bool IsQuitting();

    static int FrameRate();
    static void SetFrameRate(int framesPerSecond);  // 60 at the start
};

/// Held from the start to the end of work that must not be cut, such as a save: the game neither ends nor
/// stands still meanwhile, for 10 seconds at the most. Any thread may hold one; copies hold on too.
class UnfinishedWork {
public:
    /// The name is for the log, should the work take too long.
    explicit UnfinishedWork(std::string_view name);

    /// The names of all that is held, joined by ", "; empty for none.
    static std::string Names();

private:
    std::shared_ptr<const std::string> m_name;
};
