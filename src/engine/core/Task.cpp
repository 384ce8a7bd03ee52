#include "engine/core/Task.h"

#include <unordered_set>

#include "engine/core/Event.h"

namespace tasks {
namespace {
std::unordered_set<State*>& Running() {
    static auto* running = new std::unordered_set<State*>;
    return *running;
}
}  // namespace

void State::BeginRunning() {
    Running().insert(this);
}

void State::EndRunning() {
    if (m_isGivenUp) return;
    Running().erase(this);
    Release();
}

void EndAll() {
    // A destroyed coroutine releases the ones it waits for.
    while (!Running().empty()) {
        State* state = *Running().begin();
        Running().erase(state);
        state->m_isGivenUp = true;
        state->Release();
    }
}

void State::AddWaiter(Waiter& waiter) {
    if (!mainthread::IsCurrent()) throw InvalidOperation("tasks are awaited on the main thread only");
    waiter.previous = m_last;
    (m_last ? m_last->next : m_first) = &waiter;
    m_last = &waiter;
}

void State::RemoveWaiter(Waiter& waiter) {
    if (!waiter.previous && !waiter.next && m_first != &waiter) return;
    (waiter.previous ? waiter.previous->next : m_first) = waiter.next;
    (waiter.next ? waiter.next->previous : m_last) = waiter.previous;
    waiter.next = waiter.previous = nullptr;
}

void State::Finish(std::exception_ptr error) {
    m_error = error;
    m_isDone = true;
    while (Waiter* waiter = m_first) {
        RemoveWaiter(*waiter);
        waiter->resume.resume();
    }
}

void ReportUnawaited(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (...) {
        ReportCaughtError("a task");
    }
}

Task<void> Watch(Task<void> task) {
    try {
        co_await task;
    } catch (const CancelledError&) {
    } catch (...) {
        ReportUnawaited(std::current_exception());
    }
}
}  // namespace tasks
