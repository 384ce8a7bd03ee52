#include "localserver/Threads.h"

#include <utility>

namespace localserver {

void Threads::enqueue(std::function<void()> connection) {
    std::unique_lock lock(m_mutex);
    m_isCrowded = m_open == k_most;
    m_hasRoom.wait(lock, [this] { return m_open < k_most; });
    m_isCrowded = false;
    m_waiting.push_back(std::move(connection));
    if (++m_open > m_threads.size()) Start();
    m_hasWork.notify_one();
}

void Threads::Start() {
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setstacksize(&attributes, k_stack);
    auto run = [](void* self) -> void* {
        static_cast<Threads*>(self)->Run();
        return nullptr;
    };
    pthread_t thread;
    // If no thread can be added, the running ones do its work.
    if (pthread_create(&thread, &attributes, run, this) == 0) m_threads.push_back(thread);
    pthread_attr_destroy(&attributes);
}

void Threads::Run() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_hasWork.wait(lock, [this] { return m_isOver || !m_waiting.empty(); });
        if (m_waiting.empty()) return;
        auto connection = std::move(m_waiting.front());
        m_waiting.pop_front();
        lock.unlock();
        connection();
        lock.lock();
        --m_open;
        m_hasRoom.notify_one();
    }
}

void Threads::shutdown() {
    {
        std::lock_guard lock(m_mutex);
        m_isOver = true;
    }
    m_hasWork.notify_all();
    for (pthread_t thread : m_threads) pthread_join(thread, nullptr);
}

}  // namespace localserver
