#pragma once
#include <algorithm>
#include <initializer_list>
#include <vector>

#include "engine/core/Errors.h"

/// The game's list: a bad index throws, and a walk throws at its next step if the list has changed. Walk by
/// value: `for (auto x : list)`.
template <class T>
class List {
public:
    List() = default;
    List(std::initializer_list<T> items) : m_items(items) {}
    explicit List(std::vector<T> items) : m_items(std::move(items)) {}
    List(const List& other) : m_items(other.m_items) {}
    List(List&& other) noexcept : m_items(std::move(other.m_items)) { ++other.m_version; }
    List& operator=(List other) noexcept {
        m_items.swap(other.m_items);
        ++m_version;
        return *this;
    }

    int Count() const { return int(m_items.size()); }
    bool IsEmpty() const { return m_items.empty(); }

    using Reference = typename std::vector<T>::reference;
    using ConstReference = typename std::vector<T>::const_reference;
    Reference operator[](int index) { return m_items[Checked(index)]; }
    ConstReference operator[](int index) const { return m_items[Checked(index)]; }
    Reference First() { return (*this)[0]; }
    ConstReference First() const { return (*this)[0]; }
    Reference Last() { return (*this)[Count() - 1]; }
    ConstReference Last() const { return (*this)[Count() - 1]; }

    void Add(T item) {
        m_items.push_back(std::move(item));
        ++m_version;
    }
    void AddRange(const List& other) {
        std::vector<T> copy = other.m_items;  // the other may be this list
        m_items.insert(m_items.end(), copy.begin(), copy.end());
        ++m_version;
    }
    void Insert(int index, T item) {
        if (index != Count()) Checked(index);
        m_items.insert(m_items.begin() + index, std::move(item));
        ++m_version;
    }
    void RemoveAt(int index) {
        m_items.erase(m_items.begin() + Checked(index));
        ++m_version;
    }
    /// Removes the first equal item; false when there is none.
    bool Remove(const T& item) {
        int index = IndexOf(item);
        if (index < 0) return false;
        RemoveAt(index);
        return true;
    }
    template <class F>
    int RemoveAll(F matches) {
        size_t before = m_items.size();
        m_items.erase(std::remove_if(m_items.begin(), m_items.end(), matches), m_items.end());
        ++m_version;
        return int(before - m_items.size());
    }
    void Clear() {
        m_items.clear();
        ++m_version;
    }
    void Resize(int count) {
        if (count < 0) ThrowIndex(count, Count());
        m_items.resize(count);
        ++m_version;
    }
    void Reserve(int count) { m_items.reserve(count > 0 ? count : 0); }

    int IndexOf(const T& item) const {
        for (size_t i = 0; i < m_items.size(); ++i)
            if (m_items[i] == item) return int(i);
        return -1;
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    template <class F>
    int FindIndex(F matches) const {
        for (size_t i = 0; i < m_items.size(); ++i)
            if (matches(m_items[i])) return int(i);
        return -1;
    }

    /// Sorts by "comes before"; equal items keep their order.
    template <class F>
    void Sort(F before) {
        std::stable_sort(m_items.begin(), m_items.end(), before);
        ++m_version;
    }
    void Sort() {
        std::stable_sort(m_items.begin(), m_items.end());
        ++m_version;
    }

    /// For code that passes the items to a library. Walks don't notice changes made through it.
    std::vector<T>& Items() & { return m_items; }
    const std::vector<T>& Items() const& { return m_items; }
    std::vector<T> Items() && { return std::move(m_items); }  // for temporaries

    class Walk {
    public:
        Walk(const List* list, size_t index) : m_list(list), m_index(index), m_version(list->m_version) {}
        ConstReference operator*() const { return m_list->m_items[m_index]; }
        Walk& operator++() {
            ++m_index;
            if (m_list->m_version != m_version) ThrowChanged();
            return *this;
        }
        bool operator!=(const Walk& end) const { return m_index != end.m_index; }

    private:
        const List* m_list;
        size_t m_index;
        uint32_t m_version;
    };
    Walk begin() const { return Walk(this, 0); }
    Walk end() const { return Walk(this, m_items.size()); }

    friend bool operator==(const List& a, const List& b) { return a.m_items == b.m_items; }

private:
    int Checked(int index) const {
        if (index < 0 || index >= Count()) [[unlikely]]
            ThrowIndex(index, Count());
        return index;
    }

    std::vector<T> m_items;
    uint32_t m_version = 0;
};
