#pragma once
#include "engine/core/Map.h"

/// Values by key, with its own key for storing the container itself.
template <class K, class V>
class KeyValueContainer {
public:
    KeyValueContainer() = default;
    explicit KeyValueContainer(K containerKey) : ContainerKey(std::move(containerKey)) {}

    K ContainerKey{};

    /// An existing value is kept, unless it is to be updated.
    void Put(const K& key, V value, bool updateIfExists) {
        if (updateIfExists || !Contains(key)) m_data.Set(key, std::move(value));
    }
    /// The default if the key is missing.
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
