#include "engine/core/Routine.h"

#include <deque>

#include "engine/core/Cancel.h"
#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"

using Promise = Routine::promise_type;

std::suspend_always Promise::yield_value(NextStep) {
    kind = Frame;
    since = Time::FrameNumber();
    return {};
}
std::suspend_always Promise::yield_value(Seconds wait) {
    yield_value(NextStep{});
    kind = GameTime;
    due = Time::GameTime() + wait.seconds;
    return {};
}
std::suspend_always Promise::yield_value(RealSeconds wait) {
    yield_value(NextStep{});
    kind = FrameClock;
    due = Time::FrameClock() + wait.seconds;
    return {};
}
std::suspend_always Promise::yield_value(While wait) {
    yield_value(UntilTrue{std::move(wait.condition)});
    wanted = false;
    return {};
}
std::suspend_always Promise::yield_value(UntilTrue wait) {
    yield_value(NextStep{});
    kind = Condition;
    condition = std::move(wait.condition);
    wanted = true;
    return {};
}
std::suspend_always Promise::yield_value(Routine other) {
    yield_value(NextStep{});
    kind = Nested;
    nested = std::move(other);
    nested.Step();
    return {};
}

bool Promise::IsWaiting() {
    if (since == Time::FrameNumber()) return true;
    switch (kind) {
        case Frame: return false;
        case GameTime: return Time::GameTime() < due - 1e-6;
        case FrameClock: return Time::FrameClock() < due - 1e-6;
        case Condition: return condition() != wanted;
        case Nested: return nested.Step();
    }
    return false;
}

bool Routine::Step() {
    if (!m_handle || m_handle.done()) return false;
    if (m_handle.promise().IsWaiting()) return true;
    m_handle.resume();
    return !m_handle.done();
}

/// All routines that run, in the order of their start.
struct RoutineList {
    struct Entry {
        int id;
        Ref<Component> owner;
        std::string name;
        Routine routine;
        bool isStopped = false;
        bool isInStep = false;
    };
    std::deque<Entry> entries;  // keeps its entries in place while others are added
    int lastId = 0;

    static RoutineList& Get() { return Static<RoutineList>(); }

    void Step(Entry& entry) {
        Component* owner = entry.owner.Get();
        if (!owner) entry.isStopped = true;
        if (entry.isStopped) return;
        entry.isInStep = true;
        bool goesOn = false;
        Guarded(*owner, entry.name.empty() ? "routine" : entry.name.c_str(),
                [&] { goesOn = entry.routine.Step(); });
        entry.isInStep = false;
        if (!goesOn || entry.isStopped) End(entry);
    }
    template <class F>
    void Stop(F matches) {
        // By index: what a routine held may start another when it goes.
        for (size_t i = 0; i < entries.size(); ++i)
            if (!entries[i].isStopped && matches(entries[i])) End(entries[i]);
    }
    static void End(Entry& entry) {
        entry.isStopped = true;
        // One that stops itself is destroyed after its step.
        if (!entry.isInStep) Routine ended = std::exchange(entry.routine, Routine(nullptr));
    }
};

bool RoutineHandle::IsRunning() const {
    for (auto& entry : RoutineList::Get().entries)
        if (entry.id == m_id) return !entry.isStopped;
    return false;
}

RoutineHandle Component::StartRoutine(Routine routine, std::string_view name) {
    RoutineHandle handle;
    if (!m_node || !m_node->IsActiveInTree())
        throw InvalidOperation(GetType().name + ": a routine needs an active node");
    RoutineList& list = RoutineList::Get();
    handle.m_id = ++list.lastId;
    m_hasRoutines = true;
    list.entries.push_back({handle.m_id, this, std::string(name), std::move(routine)});
    list.Step(list.entries.back());
    return handle;
}

void Component::StopRoutine(const RoutineHandle& handle) {
    RoutineList::Get().Stop([&](auto& entry) { return entry.id == handle.m_id; });
}
void Component::StopRoutine(std::string_view name) {
    RoutineList::Get().Stop([&](auto& entry) { return entry.owner == this && entry.name == name; });
}
void Component::StopAllRoutines() {
    RoutineList::Get().Stop([&](auto& entry) { return entry.owner == this; });
}

CancelToken Component::GetDestroyToken() const {
    return CancelToken(Ref<Object>(const_cast<Component*>(this)));
}

void Component::SetUpdating(bool updating) {
    World::Get().SetUpdating(*this, updating);
}
void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled) return;
    m_enabled = enabled;
    if (m_node) World::Get().Refresh(*this);
}

void routines::StepAll() {
    auto& entries = RoutineList::Get().entries;
    size_t count = entries.size();  // one started meanwhile has had its step
    for (size_t i = 0; i < count; ++i) RoutineList::Get().Step(entries[i]);
    std::erase_if(entries, [](auto& entry) { return entry.isStopped; });
}

void routines::Clear() {
    RoutineList::Get().entries.clear();
}
