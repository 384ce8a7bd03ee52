#pragma once
#include <httplib.h>

#include <atomic>
#include <chrono>

namespace localserver {

/// A connection for one request. The library keeps waiting as long as a byte arrives now and then; this one
/// ends when the request, or reading the answer, takes longer than `patience`, or when the server stops.
/// While others can't get in, a peer that keeps it waiting has only a moment.
class Connection : public httplib::Stream {
public:
    Connection(int socket, std::chrono::duration<double> patience, const std::atomic<bool>& isStopping,
               const std::atomic<bool>& isCrowded);
    ~Connection() override;
    /// From now on the peer gets no answer, or no more of it.
    void Cut();
    /// Until then it reads only a header, as the library would keep everything in memory.
    void AllowBody() { m_mayRead = SIZE_MAX; }
    /// Gives more time to a connection that stays open.
    void GrantTime() {
        m_since = Clock::now();
        m_mayRead = k_head;
    }

    bool is_readable() const override;
    bool is_writable() const override;
    ssize_t read(char* bytes, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    int socket() const override { return m_socket; }
    // Peers are always on this machine.
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}

private:
    using Clock = std::chrono::steady_clock;
    static constexpr size_t k_head = 64 << 10;
    bool Await(short event) const;

    const int m_socket;
    const std::chrono::duration<double> m_patience;
    const std::atomic<bool>&m_isStopping, &m_isCrowded;
    Clock::time_point m_since = Clock::now();
    bool m_isAnswering = false;
    size_t m_mayRead = k_head;
    char m_buffer[4096];  // the library reads lines byte by byte
    const char *m_next = m_buffer, *m_end = m_buffer;
};

}  // namespace localserver
