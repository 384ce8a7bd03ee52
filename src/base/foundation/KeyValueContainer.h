#pragma once
#include "engine/core/Map.h"

/// Values by key, with a key of its own under which it can be filed itself.
template <class K, class V>
class KeyValueContainer {
public:
    KeyValueContainer() = default;
    explicit KeyValueContainer(K containerKey) : ContainerKey(std::move(containerKey)) {}

    K ContainerKey{};

    /// A value that is there already stays, unless it is to be updated.
    void Put(const K& key, V value, bool updateIfExists) {
        if (updateIfExists || !Contains(key)) m_data.Set(key, std::move(value));
    }
    /// The default for a missing key.
    template <class Q>
    V Get(const Q& key) const {
        return m_data.Get(key);
    }
    template <class Q>
    bool Contains(const Q& key) const {
        return m_data.Contains(key);
    }
    template <class Q>
    void Remove(const Q& key) {
        m_data.Remove(key);
    }
    void Clear() { m_data.Clear(); }
    int Count() const { return m_data.Count(); }

private:
    Map<K, V> m_data;
};
