#include "engine/core/Waits.h"

#include <vector>

#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace {
/// One wait of a task. Waits are checked once per frame, in the order in which they began.
struct Wait {
    enum class Kind { Frames, GameTime, FrameClock, Condition } kind;
    double due = 0;
    Callback<bool()> condition;
    CancelToken token;
    TaskSource<> source;
    int since = Time::FrameNumber();

    bool IsOver() const {
        switch (kind) {
            case Kind::Frames: return Time::FrameNumber() >= due;
            // Sums of frame times are slightly off; a wait of 1 s must last 60 frames of 1/60 s.
            case Kind::GameTime: return Time::GameTime() >= due - 1e-6;
            case Kind::FrameClock: return Time::FrameClock() >= due - 1e-6;
            case Kind::Condition: return condition();
        }
        return true;
    }
};

struct AllWaits {
    std::vector<Wait> waits, beforeLate;
};
AllWaits& All() {
    return Static<AllWaits>();
}

Task<> Begin(Wait wait) {
    Task<> task = wait.source.GetTask();
    All().waits.push_back(std::move(wait));
    return task;
}
}  // namespace

Task<> NextFrame(CancelToken token) {
    return Frames(1, token);
}
Task<> Frames(int count, CancelToken token) {
    return Begin({Wait::Kind::Frames, double(Time::FrameNumber()) + count, {}, token, {}});
}
Task<> Delay(double seconds, CancelToken token) {
    return Begin({Wait::Kind::GameTime, Time::GameTime() + seconds, {}, token, {}});
}
Task<> DelayUnscaled(double seconds, CancelToken token) {
    return Begin({Wait::Kind::FrameClock, Time::FrameClock() + seconds, {}, token, {}});
}
Task<> Until(Callback<bool()> condition, CancelToken token) {
    return Begin({Wait::Kind::Condition, 0, std::move(condition), token, {}});
}
Task<> BeforeLateUpdate(CancelToken token) {
    Wait wait{Wait::Kind::Frames, 0, {}, token, {}};
    Task<> task = wait.source.GetTask();
    All().beforeLate.push_back(std::move(wait));
    return task;
}

Task<bool> OrCancelled(Task<> wait) {
    try {
        co_await wait;
    } catch (const CancelledError&) {
        co_return true;
    }
    co_return false;
}

Task<void> tasks::Tell(Task<void> task, TaskSource<int> first, int index) {
    try {
        co_await task;
    } catch (...) {
        // the caller reads the outcome from the task itself
    }
    first.Set(index);
}

Task<> WhenAll(std::vector<Task<>> all) {
    for (size_t i = 0; i < all.size(); ++i) (void)co_await WhenAny(all[i]);
    for (Task<>& each : all) each.Result();
}

void waits::RunDue() {
    // Waits that begin during this loop are first checked in the next frame.
    std::vector<Wait> current;
    current.swap(All().waits);
    std::vector<Wait> later;
    later.reserve(current.size());
    for (Wait& wait : current) {
        bool cancelled = wait.token.IsCancelled() || wait.condition.IsStale();
        bool over = false;
        if (!cancelled && wait.since < Time::FrameNumber()) {
            try {
                over = wait.IsOver();
            } catch (...) {
                wait.source.Fail(std::current_exception());
                continue;
            }
        }
        if (cancelled)
            wait.source.Cancel();
        else if (over)
            wait.source.Set();
        else
            later.push_back(std::move(wait));
    }
    auto& waits = All().waits;
    waits.insert(waits.begin(), std::make_move_iterator(later.begin()), std::make_move_iterator(later.end()));
}

void waits::RunBeforeLateUpdate() {
    std::vector<Wait> current;
    current.swap(All().beforeLate);
    for (Wait& wait : current) wait.token.IsCancelled() ? wait.source.Cancel() : wait.source.Set();
}

void waits::Clear() {
    std::vector<Wait> waits, beforeLate;
    waits.swap(All().waits);
    beforeLate.swap(All().beforeLate);
}
