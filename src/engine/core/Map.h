#pragma once
#include <deque>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"
#include "engine/core/Shared.h"

/// How a map finds its keys: numbers, enums and text by value, references by identity.
inline uint64_t HashOf(std::string_view text) {
    uint64_t hash = 0xcbf29ce484222325u;
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001b3u;
    return hash;
}
template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>)
uint64_t HashOf(T value) {
    return uint64_t(value);
}
template <class T>
    requires(!std::is_same_v<std::remove_cv_t<T>, char>)
uint64_t HashOf(T* pointer) {
    return reinterpret_cast<uintptr_t>(pointer);
}
template <class T>
uint64_t HashOf(const Ref<T>& reference) {
    return reference.Id();
}
template <class T>
uint64_t HashOf(const Shared<T>& shared) {
    return HashOf(shared.Get());
}
template <class T>
uint64_t HashOf(const Ptr<T>& pointer) {
    return HashOf(pointer.Get());
}
template <class A, class B>
uint64_t HashOf(const std::pair<A, B>& pair) {
    return HashOf(pair.first) * 31 + HashOf(pair.second);
}

inline std::string KeyText(std::string_view key) {
    return std::string(key);
}
template <class K>
    requires(!std::is_convertible_v<K, std::string_view>)
std::string KeyText(const K& key) {
    if constexpr (std::is_integral_v<K> || std::is_enum_v<K>)
        return std::to_string((long long)key);
    else
        return Demangled(typeid(K).name());
}

/// The project's map. It keeps insertion order, except that a removal leaves a gap which the next new
/// key fills, the latest gap first. Values never move in memory. A walk throws at its next step if keys
/// were added or removed.
template <class K, class V>
class Map {
public:
    struct Entry {
        const K key;
        V value;
    };

    Map() = default;
    Map(std::initializer_list<std::pair<K, V>> entries) {
        for (auto& [key, value] : entries) Add(key, value);
    }
    Map(const Map& other) { *this = other; }
    Map(Map&& other) noexcept { Swap(other); }
    Map& operator=(const Map& other) {
        if (this == &other) return *this;
        Clear();
        for (const Entry& entry : other) Set(entry.key, entry.value);
        return *this;
    }
    Map& operator=(Map&& other) noexcept {
        Swap(other);
        return *this;
    }
    ~Map() { Clear(); }

    int Count() const { return m_count; }
    bool IsEmpty() const { return m_count == 0; }
    template <class Q>
    bool Contains(const Q& key) const {
        return FindSlot(key) >= 0;
    }

    /// The value, or nullptr when the key is missing.
    template <class Q>
    V* Find(const Q& key) {
        int slot = FindSlot(key);
        return slot < 0 ? nullptr : &m_slots[slot].entry.value;
    }
    template <class Q>
    const V* Find(const Q& key) const {
        return const_cast<Map*>(this)->Find(key);
    }
    /// The value, or the given default when the key is missing.
    template <class Q>
    V Get(const Q& key, V missing = V()) const {
        const V* found = Find(key);
        return found ? *found : missing;
    }
    /// The value; throws when the key is missing.
    template <class Q>
    V& At(const Q& key) {
        V* found = Find(key);
        if (!found) ThrowMissingKey(KeyText(key));
        return *found;
    }
    template <class Q>
    const V& At(const Q& key) const {
        return const_cast<Map*>(this)->At(key);
    }

    /// Throws when the key is present.
    V& Add(K key, V value) {
        if (Contains(key)) throw InvalidOperation("the key " + KeyText(key) + " is already there");
        return Insert(std::move(key), std::move(value));
    }
    /// Adds or overwrites; an overwritten value keeps its place.
    V& Set(K key, V value) {
        if (V* found = Find(key)) return *found = std::move(value);
        return Insert(std::move(key), std::move(value));
    }
    /// The value, made with its default when the key is missing.
    V& GetOrAdd(const K& key) {
        V* found = Find(key);
        return found ? *found : Insert(key, V());
    }
    template <class Q>
    bool Remove(const Q& key) {
        int slot = FindSlot(key);
        if (slot < 0) return false;
        int* link = &m_buckets[Bucket(m_slots[slot].hash)];
        while (*link != slot) link = &m_slots[*link].next;
        *link = m_slots[slot].next;
        m_slots[slot].Destroy();
        m_slots[slot].next = m_gap;
        m_gap = slot;
        --m_count;
        ++m_version;
        return true;
    }
    void Clear() {
        for (Slot& slot : m_slots)
            if (slot.used) slot.Destroy();
        m_slots.clear();
        m_buckets.clear();
        m_gap = -1;
        m_count = 0;
        ++m_version;
    }

    template <bool Const>
    class Walk {
        using Owner = std::conditional_t<Const, const Map, Map>;
        using Item = std::conditional_t<Const, const Entry, Entry>;

    public:
        Walk(Owner* map, size_t index) : m_map(map), m_index(index), m_version(map->m_version) { Skip(); }
        Item& operator*() const { return m_map->m_slots[m_index].entry; }
        Walk& operator++() {
            if (m_map->m_version != m_version) ThrowChanged();
            ++m_index;
            Skip();
            return *this;
        }
        bool operator!=(const Walk& end) const { return m_index != end.m_index; }

    private:
        void Skip() {
            while (m_index < m_map->m_slots.size() && !m_map->m_slots[m_index].used) ++m_index;
        }
        Owner* m_map;
        size_t m_index;
        uint32_t m_version;
    };
    Walk<false> begin() { return {this, 0}; }
    Walk<false> end() { return {this, m_slots.size()}; }
    Walk<true> begin() const { return {this, 0}; }
    Walk<true> end() const { return {this, m_slots.size()}; }

private:
    struct Slot {
        union {
            Entry entry;  // only exists while the slot is used
        };
        uint64_t hash = 0;
        int next = -1;  // the next entry in its bucket, or the next older gap
        bool used = false;

        Slot() {}
        ~Slot() {}
        void Destroy() {
            entry.~Entry();
            used = false;
        }
    };

    static uint64_t Mix(uint64_t hash) {
        hash ^= hash >> 32;
        hash *= 0x9e3779b97f4a7c15u;
        return hash ^ hash >> 29;
    }
    size_t Bucket(uint64_t hash) const { return hash & (m_buckets.size() - 1); }

    template <class Q>
    int FindSlot(const Q& key) const {
        if (m_buckets.empty()) return -1;
        uint64_t hash = Mix(HashOf(key));
        for (int slot = m_buckets[Bucket(hash)]; slot >= 0; slot = m_slots[slot].next)
            if (m_slots[slot].hash == hash && m_slots[slot].entry.key == key) return slot;
        return -1;
    }
    V& Insert(K key, V value) {
        int slot = m_gap;
        if (slot < 0) {
            slot = int(m_slots.size());
            m_slots.emplace_back();
            if (m_slots.size() > m_buckets.size()) Rehash();
        }
        Slot& place = m_slots[slot];
        uint64_t hash = Mix(HashOf(key));
        int nextGap = place.next;
        new (&place.entry) Entry{std::move(key), std::move(value)};
        if (m_gap == slot) m_gap = nextGap;
        place.hash = hash;
        place.used = true;
        place.next = std::exchange(m_buckets[Bucket(hash)], slot);
        ++m_count;
        ++m_version;
        return place.entry.value;
    }
    void Rehash() {
        m_buckets.assign(m_buckets.empty() ? 8 : m_buckets.size() * 2, -1);
        for (size_t i = 0; i < m_slots.size(); ++i)
            if (m_slots[i].used) m_slots[i].next = std::exchange(m_buckets[Bucket(m_slots[i].hash)], int(i));
    }
    void Swap(Map& other) {
        m_slots.swap(other.m_slots);
        m_buckets.swap(other.m_buckets);
        std::swap(m_gap, other.m_gap);
        std::swap(m_count, other.m_count);
        ++m_version;
        ++other.m_version;
    }

    std::deque<Slot> m_slots;
    std::vector<int> m_buckets;
    int m_gap = -1;
    int m_count = 0;
    uint32_t m_version = 0;
};
