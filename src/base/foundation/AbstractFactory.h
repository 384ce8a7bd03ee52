#pragma once
#include <optional>

#include "foundation/KeyValueContainer.h"

/// Keeps what was made, by key. Until `Init` it keeps nothing.
template <class K, class V>
class AbstractFactory {
public:
    virtual ~AbstractFactory() = default;

    /// Of singletons the first one given for a key stays; else the latest does.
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
