#include "localserver/Connection.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <utility>

namespace localserver {
namespace {
constexpr auto k_moment = std::chrono::milliseconds(200);
}

Connection::Connection(int socket, std::chrono::duration<double> patience,
                       const std::atomic<bool>& isStopping, const std::atomic<bool>& isCrowded)
    : m_socket(socket), m_patience(patience), m_isStopping(isStopping), m_isCrowded(isCrowded) {}

Connection::~Connection() {
    Cut();
    close(m_socket);
}

void Connection::Cut() {
    shutdown(m_socket, SHUT_RDWR);
}

bool Connection::Await(short event) const {
    while (true) {
        auto waited = Clock::now() - m_since;
        if (waited > m_patience) return false;
        bool isLast = m_isStopping || (m_isCrowded && waited > k_moment);
        pollfd waiting{m_socket, event, 0};
        if (poll(&waiting, 1, isLast ? 0 : 50) > 0) return true;
        if (isLast) return false;
    }
}

bool Connection::is_readable() const {
    return m_next < m_end || Await(POLLIN);
}
bool Connection::is_writable() const {
    return Await(POLLOUT);
}

ssize_t Connection::read(char* bytes, size_t size) {
    if (m_mayRead == 0) return -1;
    if (m_next == m_end) {
        if (!Await(POLLIN)) return -1;
        ssize_t count = recv(m_socket, m_buffer, sizeof m_buffer, MSG_DONTWAIT);
        if (count <= 0) return count;
        m_next = m_buffer;
        m_end = m_buffer + count;
    }
    size = std::min({size, size_t(m_end - m_next), m_mayRead});
    std::memcpy(bytes, m_next, size);
    m_next += size;
    m_mayRead -= size;
    return ssize_t(size);
}

ssize_t Connection::write(const char* bytes, size_t size) {
    if (!std::exchange(m_isAnswering, true)) m_since = Clock::now();
    return Await(POLLOUT) ? send(m_socket, bytes, size, MSG_DONTWAIT | MSG_NOSIGNAL) : -1;
}

}  // namespace localserver
