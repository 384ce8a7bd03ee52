#pragma once
#include <httplib.h>
#include <pthread.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <vector>

namespace localserver {

/// A thread for each connection, up to a number. Whoever comes then isn't let in until another one is done,
/// so that crowds don't take the game's files from it; meanwhile `isCrowded` is set.
class Threads : public httplib::TaskQueue {
public:
    explicit Threads(std::atomic<bool>& isCrowded) : m_isCrowded(isCrowded) {}
    void enqueue(std::function<void()> connection) override;
    void shutdown() override;

private:
    static constexpr size_t k_most = 256;
    // The library matches lines of 8 KB by recursion, and the system's own choice may be too small for that.
    static constexpr size_t k_stack = 8 << 20;

    void Start();
    void Run();

    std::atomic<bool>& m_isCrowded;
    std::mutex m_mutex;
    std::condition_variable m_hasWork, m_hasRoom;
    std::deque<std::function<void()>> m_waiting;
    size_t m_open = 0;  // connections
    bool m_isOver = false;
    std::vector<pthread_t> m_threads;
};

}  // namespace localserver
