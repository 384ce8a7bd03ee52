#pragma once
#include <vector>

#include "engine/core/Callback.h"

/// Callbacks walked in place: changing the list while it is being called makes the call throw `ChangedError`
/// at its next step. The first failure ends the call and reaches the caller.
template <class... Args>
class CallbackList {
public:
    using Listener = Callback<void(Args...)>;

    void Add(const Listener& listener) {
        m_listeners.push_back(listener);
        ++m_version;
    }
    /// Removes the first entry that equals the listener.
    bool Remove(const Listener& listener) {
        for (size_t i = 0; i < m_listeners.size(); ++i)
            if (m_listeners[i] == listener) {
                m_listeners.erase(m_listeners.begin() + i);
                ++m_version;
                return true;
            }
        return false;
    }
    void Clear() {
        m_listeners.clear();
        ++m_version;
    }
    bool Contains(const Listener& listener) const {
        for (const Listener& each : m_listeners)
            if (each == listener) return true;
        return false;
    }
    int Count() const { return int(m_listeners.size()); }

    void operator()(Args... args) const {
        uint32_t version = m_version;
        for (size_t i = 0; i < m_listeners.size(); ++i) {
            m_listeners[i](args...);
            if (m_version != version) ThrowChanged();
        }
    }

private:
    std::vector<Listener> m_listeners;
    uint32_t m_version = 0;
};
