#pragma once
#include <optional>

#include "foundation/KeyValueContainer.h"

/// Stores the objects made, by key. Until `Init` it stores nothing.
template <class K, class V>
class AbstractFactory {
public:
    virtual ~AbstractFactory() = default;

    /// With singletons, the first object for a key stays; otherwise the latest one replaces it.
    virtual bool Init(bool storeAsSingleton) {
        m_storeAsSingleton = storeAsSingleton;
        m_data.emplace();
        return true;
    }
    void Add(const K& key, V value) {
        if (m_data) m_data->Put(key, std::move(value), !m_storeAsSingleton);
    }
    V Get(const K& key) const { return m_data ? m_data->Get(key) : V(); }
    void Remove(const K& key) {
        if (m_data) m_data->Remove(key);
    }
    bool Contains(const K& key) const { return m_data && m_data->Contains(key); }

private:
    std::optional<KeyValueContainer<K, V>> m_data;
    bool m_storeAsSingleton = false;
};
