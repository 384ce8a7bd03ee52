#pragma once
#include <algorithm>
#include <deque>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

/// Tells subscribers all changes of an observable, in order: a change made by a subscriber is reported after
/// everybody has heard of the previous one.
template <class Arg>
class Subscribers {
public:
    using Listener = Callback<void(Arg)>;
    using Change = std::remove_cvref_t<Arg>;

    void Add(const Listener& listener) {
        DropStale();  // otherwise subscribers from earlier scenes pile up on a value that never changes
        m_listeners.push_back(listener);
    }
    void Remove(const Listener& listener) {
        auto found = std::find(m_listeners.begin(), m_listeners.end(), listener);
        if (found != m_listeners.end()) m_listeners.erase(found);
    }
    int Count() const { return int(m_listeners.size()); }

    void Tell(Change change) {
        DropStale();
        m_news.push_back({std::move(change), m_listeners});
        if (m_news.size() > 1) return;
        struct AfterAll {
            std::deque<News>& news;
            ~AfterAll() { news.clear(); }  // even when a subscriber failed
        } afterAll{m_news};
        for (size_t i = 0; i < m_news.size(); ++i)
            for (const Listener& listener : m_news[i].listeners) listener(m_news[i].change);
    }

private:
    struct News {
        Change change;
        std::vector<Listener> listeners;  // those subscribed at the time of the change
    };
    void DropStale() {
        std::erase_if(m_listeners, [](const Listener& listener) { return listener.IsStale(); });
    }
    std::vector<Listener> m_listeners;
    std::deque<News> m_news;
};

/// A value with subscribers: each is called at once with the current value, then at every change. Setting an
/// equal value calls nobody. A subscription ends with the callback's owner.
template <class T>
class Observable {
public:
    using Listener = typename Subscribers<T>::Listener;

    Observable() = default;
    Observable(T value) : m_value(std::move(value)) {}
    Observable(const Observable&) = delete;
    Observable& operator=(const Observable&) = delete;

    const T& Get() const { return m_value; }
    operator const T&() const { return m_value; }
    Observable& operator=(T value) {
        Set(std::move(value));
        return *this;
    }
    void Set(T value) {
        if (m_value == value) return;
        m_value = std::move(value);
        Tell();
    }
    /// Calls all subscribers although nothing changed.
    void Tell() {
        T value = m_value;
        m_subscribers.Tell(value);
        if constexpr (std::is_convertible_v<T, bool>)
            if (value) {
                TaskSource<> waiting = m_whenTrue;
                m_whenTrue.Rearm();
                waiting.Set();
            }
    }
    void Subscribe(const Listener& listener) {
        m_subscribers.Add(listener);
        listener(m_value);
    }
    void Unsubscribe(const Listener& listener) { m_subscribers.Remove(listener); }
    int SubscriberCount() const { return m_subscribers.Count(); }

    /// Ends when the value is, or next becomes, true.
    Task<> WhenTrue()
        requires std::is_convertible_v<T, bool>
    {
        if (!m_value) return m_whenTrue.GetTask();
        TaskSource<> now;
        now.Set();
        return now.GetTask();
    }

private:
    T m_value{};
    Subscribers<T> m_subscribers;
    TaskSource<> m_whenTrue;
};

/// What happened to an observable list.
template <class T>
struct ListChange {
    enum Kind { Add, Remove, Replace, Move, Reset } kind;
    int index = 0;         // where items were added, removed or changed
    int from = 0;          // for a move: the old index
    std::vector<T> items;  // those added, removed or now in place
    std::vector<T> old;    // those that were replaced
};

/// A list that tells its subscribers of every change.
template <class T>
class ObservableList {
public:
    using Change = ListChange<T>;
    using Listener = typename Subscribers<const Change&>::Listener;

    ObservableList() = default;
    ObservableList(const ObservableList&) = delete;
    ObservableList& operator=(const ObservableList&) = delete;

    int Count() const { return m_items.Count(); }
    const T& operator[](int index) const { return m_items[index]; }
    const List<T>& Items() const { return m_items; }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

    void Add(T item) { AddRange({std::move(item)}); }
    void AddRange(std::vector<T> items) {
        int index = Count();
        for (const T& item : items) m_items.Add(item);
        Tell({Change::Add, index, 0, std::move(items), {}});
    }
    void Insert(int index, T item) {
        m_items.Insert(index, item);
        Tell({Change::Add, index, 0, {std::move(item)}, {}});
    }
    bool Remove(const T& item) {
        int index = m_items.IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        T item = m_items[index];
        m_items.RemoveAt(index);
        Tell({Change::Remove, index, 0, {std::move(item)}, {}});
    }
    void Replace(int index, T item) {
        T old = std::exchange(m_items[index], item);
        Tell({Change::Replace, index, 0, {std::move(item)}, {std::move(old)}});
    }
    void Move(int from, int to) {
        T item = m_items[from];
        (void)m_items[to];  // throws before the item is removed
        m_items.RemoveAt(from);
        m_items.Insert(to, item);
        Tell({Change::Move, to, from, {std::move(item)}, {}});
    }
    void Clear() {
        m_items.Clear();
        Tell({Change::Reset, 0, 0, {}, {}});
    }
    /// Reported as one reset, then one added range. Equal items keep their order.
    template <class F>
    void Sort(F before) {
        List<T> sorted = m_items;
        sorted.Sort(before);
        Clear();
        AddRange(std::move(sorted.Items()));
    }

    void Subscribe(const Listener& listener) { m_subscribers.Add(listener); }
    void Unsubscribe(const Listener& listener) { m_subscribers.Remove(listener); }

private:
    void Tell(Change change) { m_subscribers.Tell(std::move(change)); }

    List<T> m_items;
    Subscribers<const Change&> m_subscribers;
};
