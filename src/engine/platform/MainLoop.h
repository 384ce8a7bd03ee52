#pragma once
#include <optional>

#include "engine/core/Static.h"
#include "engine/platform/App.h"
#include "engine/platform/WindowNotices.h"

/// What `App` answers from.
struct AppState {
    Event<bool> paused, focused;
    Event<> quitting;
    std::optional<int> exitCode;
    int frameRate = 60;

    static AppState& Get() { return Static<AppState>(); }
};

/// Runs frames until the game is to end, never faster than asked for. A minimised game stands still, and its
/// clocks with it, as soon as nobody holds unfinished work.
class MainLoop : public Object {
public:
    /// Without pacing frames follow each other at once; a headless run does that.
    explicit MainLoop(bool isPaced);

    /// Until somebody quits; answers the exit code.
    int Run();
    /// One frame, or a short wait while the game stands still.
    void Step();
    bool IsStandingStill() const;

    /// Asked by the system or from a terminal to end, the game quits as if its window were closed.
    static void QuitOnSignals();

    double patience = 10;  // seconds that unfinished work gets

private:
    void Follow(WindowNotice notice);
    void Pause(bool paused);
    void WaitForNextFrame();
    bool MustWait(double since) const;
    void End();

    bool m_isPaced;
    bool m_isPaused = false;
    double m_pausedSince = 0;
    double m_nextFrame = 0;
};
