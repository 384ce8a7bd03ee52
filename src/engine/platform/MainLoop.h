#pragma once
#include <optional>

#include "engine/core/Static.h"
#include "engine/platform/App.h"
#include "engine/platform/WindowNotices.h"

/// The state behind `App`.
struct AppState {
    Event<bool> paused, focused;
    Event<> quitting;
    std::optional<int> exitCode;
    int frameRate = 60;

    static AppState& Get() { return Static<AppState>(); }
};

/// Runs frames until the game should end, never faster than requested. A minimised game pauses, together with
/// its clocks, once nobody holds unfinished work.
class MainLoop : public Object {
public:
    /// Without pacing, frames follow each other at once; headless runs do this.
    explicit MainLoop(bool isPaced);

    /// Runs until somebody quits; returns the exit code.
    int Run();
    /// Runs one frame, or waits briefly while the game is paused.
    void Step();
    bool IsStandingStill() const;

    /// Makes signals from the system or a terminal end the game as if its window were closed.
    static void QuitOnSignals();
    /// Saves if the X server goes away, as when the player logs out. Call it once the window is open.
    static void SaveIfDisplayEnds();
    /// Saves and ends the game at once if another thread has noticed that the X server is gone.
    static void EndIfDisplayIsGone();

    double patience = 10;  // seconds allowed for unfinished work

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
