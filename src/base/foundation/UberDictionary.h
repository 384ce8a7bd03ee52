#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"

/// Whether developers want reports about registries with missing or duplicate keys.
bool ChecksKeys();
void ReportMissingKey(const std::string& key, const std::string& name, const std::string& location);
void ReportDuplicateKey(const std::string& key, const std::string& name, const std::string& location);

/// The map behind the definition registries. Reading a missing key gives the value's default; adding an
/// existing one throws, or only reports it while developers check keys. Its name and location are only for
/// these checks.
template <class K, class V>
class UberDictionary {
public:
    UberDictionary() : UberDictionary("No dictionary name set.", "No location for dictionary set.") {}
    UberDictionary(std::string name, std::string location)
        : m_name(std::move(name)), m_location(std::move(location)) {}

    template <class Q>
    V operator[](const Q& key) const {
        if (const V* value = m_map.Find(key)) return *value;
        if (ChecksKeys()) ReportMissingKey(TextOf(key), m_name, m_location);
        return V();
    }
    V& Set(K key, V value) { return m_map.Set(std::move(key), std::move(value)); }
    void Add(K key, V value) {
        if (m_map.Contains(key) && ChecksKeys()) return ReportDuplicateKey(TextOf(key), m_name, m_location);
        m_map.Add(std::move(key), std::move(value));
    }
    template <class Q>
    bool Remove(const Q& key) {
        return m_map.Remove(key);
    }
    template <class Q>
    bool ContainsKey(const Q& key) const {
        return m_map.Contains(key);
    }
    /// A pointer to the value, or nullptr.
    template <class Q>
    V* TryGetValue(const Q& key) {
        return m_map.Find(key);
    }
    template <class Q>
    const V* TryGetValue(const Q& key) const {
        return m_map.Find(key);
    }
    void Clear() { m_map.Clear(); }
    int Count() const { return m_map.Count(); }

    /// All keys or all values, in order; a walk sees the entries as they were when it started.
    template <auto Side>
    class SideOfAll {
    public:
        explicit SideOfAll(const Map<K, V>& map) : m_map(&map) {}
        struct Walk {
            typename Map<K, V>::template Walk<true> at;
            const auto& operator*() const { return (*at).*Side; }
            Walk& operator++() { return ++at, *this; }
            bool operator!=(const Walk& end) const { return at != end.at; }
        };
        Walk begin() const { return {m_map->begin()}; }
        Walk end() const { return {m_map->end()}; }

    private:
        const Map<K, V>* m_map;
    };
    auto Keys() const { return SideOfAll<&Map<K, V>::Entry::key>(m_map); }
    auto Values() const { return SideOfAll<&Map<K, V>::Entry::value>(m_map); }
    /// Starting at that index; throws if they don't fit.
    void CopyTo(std::vector<std::pair<K, V>>& array, size_t arrayIndex) const {
        if (arrayIndex > array.size() || array.size() - arrayIndex < size_t(Count()))
            throw RangeError("there is no room for " + std::to_string(Count()) + " entries");
        for (const auto& entry : m_map) array[arrayIndex++] = {entry.key, entry.value};
    }
    List<std::string> GetKeysAsStrings() const {
        List<std::string> texts;
        for (const auto& entry : m_map) texts.Add(TextOf(entry.key));
        return texts;
    }

    auto begin() { return m_map.begin(); }
    auto end() { return m_map.end(); }
    auto begin() const { return m_map.begin(); }
    auto end() const { return m_map.end(); }

private:
    template <class Q>
    static std::string TextOf(const Q& key) {
        if constexpr (requires { EnumInfoOf(key); })
            return EnumInfoOf(key).Text((long long)key);
        else
            return KeyText(key);
    }

    Map<K, V> m_map;
    std::string m_name, m_location;
};
