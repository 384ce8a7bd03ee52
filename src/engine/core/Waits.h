#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Cancel.h"
#include "engine/core/Task.h"

// What a task can wait for. No wait ends in the frame it began in, except `BeforeLateUpdate`. Waits end in
// step "Tasks"; a cancelled one ends its task quietly, or returns true through `OrCancelled`.

Task<> NextFrame(CancelToken token = {});
Task<> Frames(int count, CancelToken token = {});
/// In scaled seconds, which stand still while the time scale is 0.
Task<> Delay(double seconds, CancelToken token = {});
Task<> DelayUnscaled(double seconds, CancelToken token = {});
/// Until the condition, checked once per frame, is true. Cancelled when the condition's owner is destroyed.
Task<> Until(Callback<bool()> condition, CancelToken token = {});
/// Until just before the late updates: this frame's if they are still to come.
Task<> BeforeLateUpdate(CancelToken token = {});

/// True when the wait was cancelled: `if (co_await OrCancelled(Delay(1, token))) co_return;`
Task<bool> OrCancelled(Task<> wait);

namespace tasks {
Task<void> Tell(Task<void> task, TaskSource<int> first, int index);
template <class T>
Task<void> Tell(Task<T> task, TaskSource<int> first, int index) {
    try {
        (void)co_await task;
    } catch (...) {
        // the caller reads the outcome from the task itself
    }
    first.Set(index);
}
}  // namespace tasks

/// The index of the first task to end, in whatever way; the others keep running.
template <class... T>
Task<int> WhenAny(Task<T>... each) {
    TaskSource<int> first;
    int index = 0;
    (tasks::Tell(each, first, index++).Forget(), ...);
    return first.GetTask();
}
/// Waits for all tasks, then throws the first failure in the given order.
template <class... T>
Task<> WhenAll(Task<T>... each) {
    ((void)co_await WhenAny(each), ...);  // also ends when the task failed
    ((void)each.Result(), ...);
}
Task<> WhenAll(std::vector<Task<>> all);

/// Runs a function on the worker pool and returns its result on the main thread, in step "Tasks". The
/// function must touch neither nodes nor the game's state.
template <class F, class R = std::invoke_result_t<F&>>
Task<R> RunOnWorker(F function) {
    TaskSource<R> source;
    auto ticket = background::Begin();
    auto job = [=]() mutable {
        std::exception_ptr error;
        if constexpr (std::is_void_v<R>) {
            try {
                function();
            } catch (...) {
                error = std::current_exception();
            }
            background::PostResult(ticket, [=] { error ? source.Fail(error) : source.Set(); });
        } else {
            std::optional<R> result;
            try {
                result.emplace(function());
            } catch (...) {
                error = std::current_exception();
            }
            background::PostResult(ticket, [source, error, result = std::move(result)]() mutable {
                error ? source.Fail(error) : source.Set(std::move(*result));
            });
        }
    };
    background::RunOnPool(new WorkOf<decltype(job)>(std::move(job)));
    return source.GetTask();
}

/// For the frame: resumes the tasks whose waits have ended.
namespace waits {
void RunDue();
void RunBeforeLateUpdate();
void Clear();
}  // namespace waits
