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

/// One thread per connection, up to a limit. Further connections have to wait until another one is done, so
/// that crowds can't use up the game's file handles; in the meantime `isCrowded` is set.
class Threads : public httplib::TaskQueue {
public:
    explicit Threads(std::atomic<bool>& isCrowded) : m_isCrowded(isCrowded) {}
    void enqueue(std::function<void()> connection) override;
    void shutdown() override;

private:
    static constexpr size_t k_most = 256;
    // The library matches lines of 8 KB by recursion, for which the system's default may be too small.
    static constexpr size_t k_stack = 8 << 20;

    void Start();
    void Run();

    std::atomic<bool>& m_isCrowded;
    std::mutex m_mutex;
    std::condition_variable m_hasWork, m_hasRoom;
    std::deque<std::function<void()>> m_waiting;
    size_t m_open = 0;  // number of connections
    bool m_isOver = false;
    std::vector<pthread_t> m_threads;
};

}  // namespace localserver
