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
    /// The task ends when the action has run, or failed.
    template <class F>
    static Task<> EnqueueAsync(F action) {
        TaskSource<> source;
        mainthread::Post([=]() mutable {
            try {
                action();
                source.Set();
            } catch (...) {
                source.Fail(std::current_exception());
            }
        });
        return source.GetTask();
    }

private:
    template <class F>
    static Task<> RunLater(F action, double seconds) {
        co_await Delay(seconds);
        action();
    }
};

struct TimeoutError : Error {
    TimeoutError() : Error("The operation has timed out.") {}
};

/// The task's own outcome, or a `TimeoutError` when it takes longer.
template <class T>
Task<T> TimeoutAfter(Task<T> task, double seconds) {
    CancelSource delay;
    co_await WhenAny(task, DelayUnscaled(seconds, delay.GetToken()));
    delay.Cancel();
    if (!task.IsDone()) throw TimeoutError();
    co_return task.Result();
}

/// Hands the ended task, failed or not, to the dispatcher's queue; over when the continuation has run.
template <class T, class F>
Task<> ContinueWithOnMainThread(Task<T> task, F continuation) {
    co_await WhenAny(task);
    co_await MainThreadDispatcher::EnqueueAsync([=]() mutable { continuation(task); });
}
