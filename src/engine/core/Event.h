#pragma once
#include <vector>

#include "engine/core/Callback.h"

/// Reports an exception to the log; for code that carries on after a failure.
void ReportCaughtError(const char* where);

/// Callbacks that may be added and removed on any thread: a call reaches those that were there when it began,
/// in order, duplicates included. The first failure ends the call and reaches the caller.
template <class... Args>
class Event {
public:
    using Listener = Callback<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event() { Drop(m_set); }

    void Add(const Listener& listener) {
        Replace([&](std::vector<Listener>& set) {
            // Otherwise those of earlier scenes would pile up.
            std::erase_if(set, [](const Listener& each) { return each.IsStale(); });
            set.push_back(listener);
        });
    }
    /// Removes the last entry that equals the listener.
    void Remove(const Listener& listener) {
        Replace([&](std::vector<Listener>& set) {
            for (size_t i = set.size(); i-- > 0;)
                if (set[i] == listener) {
                    set.erase(set.begin() + i);
                    return;
                }
        });
    }
    void Clear() {
        Replace([](std::vector<Listener>& set) { set.clear(); });
    }
    bool IsEmpty() const { return Current().listeners().empty(); }
    int Count() const { return int(Current().listeners().size()); }

    void operator()(Args... args) const {
        auto set = Current();
        for (const Listener& listener : set.listeners()) listener(args...);
    }
    /// The engine's way: a failing listener is reported and the others are still called.
    void CallEach(const char* where, Args... args) const {
        auto set = Current();
        for (const Listener& listener : set.listeners()) {
            try {
                listener(args...);
            } catch (...) {
                ReportCaughtError(where);
            }
        }
    }

private:
    struct Set {
        uint32_t holders = 1;
        std::vector<Listener> listeners;
    };
    struct Held {
        Set* set;
        explicit Held(Set* held) : set(held) {}
        Held(const Held&) = delete;
        ~Held() { Drop(set); }
        const std::vector<Listener>& listeners() const {
            static const std::vector<Listener> none;
            return set ? set->listeners : none;
        }
    };

    static void Drop(Set* set) {
        if (set && __atomic_sub_fetch(&set->holders, 1, __ATOMIC_ACQ_REL) == 0) delete set;
    }
    void Lock() const {
        while (__atomic_test_and_set(&m_busy, __ATOMIC_ACQUIRE)) {
        }
    }
    void Unlock() const { __atomic_clear(&m_busy, __ATOMIC_RELEASE); }
    Held Current() const {
        Lock();
        Set* set = m_set;
        if (set) __atomic_add_fetch(&set->holders, 1, __ATOMIC_RELAXED);
        Unlock();
        return Held(set);
    }
    template <class F>
    void Replace(F change) {
        for (;;) {
            Held old = Current();
            Set* next = new Set{1, old.listeners()};
            change(next->listeners);
            Lock();
            bool unchanged = m_set == old.set;
            if (unchanged) m_set = next;
            Unlock();
            Drop(unchanged ? old.set : next);
            if (unchanged) return;
        }
    }

    Set* m_set = nullptr;
    mutable bool m_busy = false;
};
