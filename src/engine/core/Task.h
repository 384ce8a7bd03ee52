#pragma once
#include <coroutine>
#include <cstddef>
#include <exception>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/core/CoroutineRules.h"
#include "engine/core/Errors.h"

template <class T = void>
class Task;

namespace tasks {
/// A coroutine that waits for a task.
struct Waiter {
    std::coroutine_handle<> resume;
    Waiter* next = nullptr;
    Waiter* previous = nullptr;
};

/// State shared by a task, its coroutine and its waiters. Lives as long as any of them holds it.
class State {
public:
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    bool IsDone() const { return m_isDone; }
    bool HasFailed() const { return m_error != nullptr; }
    void RethrowFailure() const {
        if (m_error) std::rethrow_exception(m_error);
    }

    void Retain() { __atomic_add_fetch(&m_holders, 1, __ATOMIC_RELAXED); }
    void Release() {
        if (__atomic_sub_fetch(&m_holders, 1, __ATOMIC_ACQ_REL) == 0) Free();
    }
    void AddWaiter(Waiter& waiter);
    void RemoveWaiter(Waiter& waiter);
    /// Ends the task and resumes its waiters before it returns. Main thread only.
    void Finish(std::exception_ptr error);
    /// True for the first caller only, on any thread.
    bool Claim() { return !__atomic_test_and_set(&m_isClaimed, __ATOMIC_ACQ_REL); }

protected:
    State() = default;
    virtual ~State() = default;
    virtual void Free() = 0;

    /// A coroutine holds its own state from start to end.
    void BeginRunning();
    void EndRunning();

    std::exception_ptr m_error;

private:
    friend void EndAll();

    uint32_t m_holders = 1;
    bool m_isDone = false;
    bool m_isGivenUp = false;
    bool m_isClaimed = false;
    Waiter* m_first = nullptr;
    Waiter* m_last = nullptr;
};

template <class T>
class ValueState : public State {
public:
    std::optional<T> value;
};
template <>
class ValueState<void> : public State {};

/// Gives up all suspended coroutines, each destroyed with its last task; the engine does so at shutdown.
void EndAll();
void ReportUnawaited(const std::exception_ptr& error);

/// `co_await task`: continues at once if the task has ended, otherwise when it ends.
template <class T>
class Awaiter {
public:
    explicit Awaiter(ValueState<T>* state) : m_state(state) { m_state->Retain(); }
    Awaiter(const Awaiter&) = delete;
    Awaiter& operator=(const Awaiter&) = delete;
    ~Awaiter() {
        if (m_isWaiting) m_state->RemoveWaiter(m_waiter);
        m_state->Release();
    }
    bool await_ready() const { return m_state->IsDone(); }
    void await_suspend(std::coroutine_handle<> coroutine) {
        m_waiter.resume = coroutine;
        m_isWaiting = true;
        m_state->AddWaiter(m_waiter);
    }
    T await_resume() {
        m_isWaiting = false;
        m_state->RethrowFailure();
        if constexpr (!std::is_void_v<T>) {
            if constexpr (std::is_copy_constructible_v<T>)
                return *m_state->value;
            else
                return std::move(*m_state->value);
        }
    }

private:
    ValueState<T>* m_state;
    Waiter m_waiter;
    bool m_isWaiting = false;
};

template <class T>
class PromiseBase : public ValueState<T> {
public:
    template <class... Args>
    explicit PromiseBase(Args&... args) : m_pin(args...) {
        this->BeginRunning();
    }

    std::suspend_never initial_suspend() { return {}; }
    struct Final {
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) noexcept {
            PromiseBase* self = promise;  // this awaiter is destroyed with the coroutine
            self->m_pin.Drop();
            self->Finish(self->m_error);
            self->EndRunning();
        }
        void await_resume() noexcept {}
        PromiseBase* promise;
    };
    Final final_suspend() noexcept { return {this}; }
    void unhandled_exception() { this->m_error = std::current_exception(); }

protected:
    coroutines::Pin m_pin;
};

template <class T>
struct Promise final : PromiseBase<T> {
    template <class... Args>
    explicit Promise(Args&... args) : PromiseBase<T>(args...) {}
    std::coroutine_handle<Promise> Handle() { return std::coroutine_handle<Promise>::from_promise(*this); }
    Task<T> get_return_object();
    template <class V = T>  // the default allows `co_return {...}`
    void return_value(V&& result) {
        this->value.emplace(std::forward<V>(result));
    }
    void Free() override { Handle().destroy(); }
};
template <>
struct Promise<void> final : PromiseBase<void> {
    template <class... Args>
    explicit Promise(Args&... args) : PromiseBase<void>(args...) {}
    std::coroutine_handle<Promise> Handle() { return std::coroutine_handle<Promise>::from_promise(*this); }
    Task<void> get_return_object();
    void return_void() {}
    void Free() override { Handle().destroy(); }
};
}  // namespace tasks

/// Something under way on the main thread: a coroutine that runs at once up to its first real wait, or the
/// end of a `TaskSource`. Await it, or start it with `.Forget()`, which reports a failure. After every await,
/// check the references you held: their objects may be gone.
template <class T>
class [[nodiscard]] Task {
public:
    Task() = default;
    /// Takes over one hold on the state.
    explicit Task(tasks::ValueState<T>* state) : m_state(state) {}
    Task(const Task& other) : m_state(other.m_state) {
        if (m_state) m_state->Retain();
    }
    Task(Task&& other) noexcept : m_state(std::exchange(other.m_state, nullptr)) {}
    Task& operator=(Task other) noexcept {
        std::swap(m_state, other.m_state);
        return *this;
    }
    ~Task() {
        if (m_state) m_state->Release();
    }

    explicit operator bool() const { return m_state; }
    bool IsDone() const { return State().IsDone(); }
    bool HasFailed() const { return State().HasFailed(); }
    /// For a finished task: returns its value, or throws its failure.
    T Result() const {
        if (!IsDone()) throw InvalidOperation("the task is still running");
        State().RethrowFailure();
        if constexpr (!std::is_void_v<T>) return *m_state->value;
    }
    /// Lets it run; a failure other than a cancelled wait is reported.
    void Forget() const;

    tasks::Awaiter<T> operator co_await() const { return tasks::Awaiter<T>(&State()); }

private:
    tasks::ValueState<T>& State() const {
        if (!m_state) ThrowNone(typeid(Task).name());
        return *m_state;
    }
    tasks::ValueState<T>* m_state = nullptr;
};

template <class T>
Task<T> tasks::Promise<T>::get_return_object() {
    this->Retain();
    return Task<T>(this);
}
inline Task<void> tasks::Promise<void>::get_return_object() {
    this->Retain();
    return Task<void>(this);
}

namespace tasks {
/// Waits for a task and reports how it failed.
Task<void> Watch(Task<void> task);
template <class T>
Task<void> Watch(Task<T> task) {
    try {
        (void)co_await task;
    } catch (const CancelledError&) {
    } catch (...) {
        ReportUnawaited(std::current_exception());
    }
}
}  // namespace tasks

template <class T>
void Task<T>::Forget() const {
    (void)tasks::Watch(*this);
}

/// A task that is ended by hand, from any thread: the first call wins, later ones are ignored. Waiters resume
/// inside that call when it is on the main thread, otherwise in step "Dispatch".
template <class T = void>
class TaskSource {
public:
    TaskSource() : m_state(new Ended) {}
    TaskSource(const TaskSource& other) : m_state(other.m_state) { m_state->Retain(); }
    TaskSource& operator=(const TaskSource& other) {
        other.m_state->Retain();
        m_state->Release();
        m_state = other.m_state;
        return *this;
    }
    ~TaskSource() { m_state->Release(); }

    Task<T> GetTask() const {
        m_state->Retain();
        return Task<T>(m_state);
    }
    bool IsDone() const { return m_state->IsDone(); }
    /// Starts afresh: tasks taken before belong to the earlier round.
    void Rearm() { *this = TaskSource(); }

    bool Set() const
        requires std::is_void_v<T>
    {
        return End([](Ended&) {}, nullptr);
    }
    template <class V>
    bool Set(V&& value) const {
        return End([&](Ended& state) { state.value.emplace(std::forward<V>(value)); }, nullptr);
    }
    bool Fail(std::exception_ptr error) const {
        return End([](Ended&) {}, error);
    }
    bool Cancel() const { return Fail(std::make_exception_ptr(CancelledError())); }

private:
    struct Ended final : tasks::ValueState<T> {
        void Free() override { delete this; }
    };
    template <class F>
    bool End(F store, std::exception_ptr error) const;
    Ended* m_state;
};

#include "engine/core/MainThread.h"

template <class T>
template <class F>
bool TaskSource<T>::End(F store, std::exception_ptr error) const {
    if (!m_state->Claim()) return false;
    store(*m_state);
    TaskSource kept = *this;  // a waiter may drop this source
    if (mainthread::IsCurrent())
        kept.m_state->Finish(error);
    else
        mainthread::Post([kept, error] { kept.m_state->Finish(error); });
    return true;
}

// Which functions may be tasks.
template <class T, class... Args>
struct std::coroutine_traits<Task<T>, Args...> {
    static_assert(
        coroutines::AreAllowed<Args...>(),
        "a task is a static function or a member of a class derived from Object, with parameters by value");
    using promise_type = tasks::Promise<T>;
};
