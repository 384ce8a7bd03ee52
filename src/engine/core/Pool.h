#pragma once
#include "engine/core/Callback.h"
#include "engine/core/List.h"

/// Reuses things instead of making new ones. Things returned to a full pool are destroyed.
template <class T>
class Pool {
public:
    /// What to do with the things; all but `create` may be none.
    struct Hooks {
        Callback<T()> create;
        Callback<void(T)> take = {}, release = {}, destroy = {};
    };

    explicit Pool(Hooks hooks, int maximum = 10000) : m_hooks(std::move(hooks)), m_maximum(maximum) {}

    T Take() {
        T item = m_free.IsEmpty() ? m_hooks.create() : m_free.Last();
        if (!m_free.IsEmpty()) m_free.RemoveAt(m_free.Count() - 1);
        m_hooks.take(item);
        return item;
    }
    /// Throws when the item is already in the pool.
    void Release(T item) {
        if (m_free.Contains(item)) throw InvalidOperation("it was already returned to its pool");
        m_hooks.release(item);
        if (m_free.Count() < m_maximum)
            m_free.Add(item);
        else
            m_hooks.destroy(item);
    }
    void Clear() {
        for (const T& item : std::exchange(m_free, {}).Items()) m_hooks.destroy(item);
    }

private:
    Hooks m_hooks;
    int m_maximum;
    List<T> m_free;
};
