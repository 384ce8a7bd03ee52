#pragma once
#include <deque>
#include <mutex>

#include "engine/core/Errors.h"
#include "engine/core/List.h"

/// First in, first out, for any thread.
/// Given; nothing in the game uses it.
template <class T>
class ConcurrentQueue {
public:
    ConcurrentQueue() = default;
    /// Starts with these items, oldest first.
    explicit ConcurrentQueue(const List<T>& items) : m_queue(items.Items().begin(), items.Items().end()) {}

    int Count() const {
        std::lock_guard lock(m_lock);
        return int(m_queue.size());
    }
    void Enqueue(T item) {
        std::lock_guard lock(m_lock);
        m_queue.push_back(std::move(item));
    }
    /// Throws `InvalidOperation` if there is none.
    T Dequeue() {
        std::lock_guard lock(m_lock);
        T item = std::move(Oldest());
        m_queue.pop_front();
        return item;
    }
    T Peek() {
        std::lock_guard lock(m_lock);
        return Oldest();
    }
    void Clear() {
        std::lock_guard lock(m_lock);
        m_queue.clear();
    }
    List<T> CopyToArray() const {
        std::lock_guard lock(m_lock);
        List<T> items;
        for (const T& item : m_queue) items.Add(item);
        return items;
    }

private:
    T& Oldest() {
        if (m_queue.empty()) throw InvalidOperation("the queue is empty");
        return m_queue.front();
    }
    mutable std::mutex m_lock;
    std::deque<T> m_queue;
};
