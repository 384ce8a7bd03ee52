#pragma once
#include "engine/core/Waits.h"

/// What other threads, and callbacks of the platform, ask of the main thread. The functions may be called
/// from any thread; actions run in the order in which they were queued, and one that fails doesn't stop the
/// others.
struct MainThreadDispatcher {
    static bool IsMainThread() { return mainthread::IsCurrent(); }

    template <class F>
    static void Enqueue(F action) {
        mainthread::Post(std::move(action));
    }
    /// So many seconds of game time later: they stand still while the time scale is 0.
    template <class F>
    static void Enqueue(F action, double seconds) {
        mainthread::Post([=] { RunLater(action, seconds).Forget(); });
    }

private:
    template <class F>
    static Task<> RunLater(F action, double seconds) {
        co_await Delay(seconds);
        action();
    }
};
