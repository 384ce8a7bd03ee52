#pragma once
#include "engine/core/Waits.h"

/// Work that other threads and platform callbacks request from the main thread. The functions work on any
/// thread; actions run in order, and a failure doesn't stop the others.
struct MainThreadDispatcher {
    static bool IsMainThread() { return mainthread::IsCurrent(); }

    template <class F>
    static void Enqueue(F action) {
        mainthread::Post(std::move(action));
    }
    /// After that many seconds of game time, which stands still while the time scale is 0.
    template <class F>
    static void Enqueue(F action, double seconds) {
        mainthread::Post([=] { RunLater(action, seconds).Forget(); });
    }
    /// The task completes when the action has run, or failed.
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

/// The task's own outcome, or a `TimeoutError` if it takes longer.
template <class T>
Task<T> TimeoutAfter(Task<T> task, double seconds) {
    CancelSource delay;
    co_await WhenAny(task, DelayUnscaled(seconds, delay.GetToken()));
    delay.Cancel();
    if (!task.IsDone()) throw TimeoutError();
    co_return task.Result();
}

/// Passes the completed task, failed or not, to the dispatcher's queue; done when the continuation has run.
template <class T, class F>
Task<> ContinueWithOnMainThread(Task<T> task, F continuation) {
    co_await WhenAny(task);
    co_await MainThreadDispatcher::EnqueueAsync([=]() mutable { continuation(task); });
}
