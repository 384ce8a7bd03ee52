#pragma once
#include <coroutine>
#include <exception>
#include <string>
#include <utility>

#include "engine/core/Callback.h"
#include "engine/core/CoroutineRules.h"
#include "engine/core/Shared.h"

// What a routine can yield. No wait ends in the frame in which it began.
struct NextStep {};  // the next frame
struct Seconds {
    double seconds;
};  // scaled
struct RealSeconds {
    double seconds;
};
struct While {
    Callback<bool()> condition;
};  // tested once a frame
struct UntilTrue {
    Callback<bool()> condition;
};

/// Steps of a component, one a frame: `co_yield NextStep{}`, `co_yield Seconds{1.5}`, `co_yield
/// OtherRoutine()`. Started with `Component::StartRoutine`; an error ends this routine only.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : m_handle(handle) {}
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

    /// Goes on to the next wait, if the present one is over. False when the routine has ended.
    bool Step();

private:
    Handle m_handle;
};

struct Routine::promise_type {
    template <class... Args>
    explicit promise_type(Args&... args) : pin(args...) {}
    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { throw; }

    std::suspend_always yield_value(NextStep);
    std::suspend_always yield_value(Seconds wait);
    std::suspend_always yield_value(RealSeconds wait);
    std::suspend_always yield_value(While wait);
    std::suspend_always yield_value(UntilTrue wait);
    std::suspend_always yield_value(Routine nested);
    void await_transform() = delete;  // a routine yields

    bool IsWaiting();

    coroutines::Pin pin;
    enum { Frame, GameTime, FrameClock, Condition, Nested } kind = Frame;
    int since = -1;
    double due = 0;
    bool wanted = true;
    Callback<bool()> condition;
    Routine nested{nullptr};
};

/// Names a started routine, so that it can be stopped.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const;

private:
    friend struct RoutineList;
    friend class Component;
    int m_id = 0;
};

namespace routines {
void StepAll();
void Clear();
}  // namespace routines

template <class... Args>
struct std::coroutine_traits<Routine, Args...> {
    static_assert(coroutines::AreAllowed<Args...>(),
                  "a routine is a static function or a member of a class derived from Object, with "
                  "parameters by value");
    using promise_type = Routine::promise_type;
};
