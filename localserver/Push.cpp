#include "localserver/Push.h"

#include <openssl/sha.h>
#include <poll.h>

#include "engine/text/Codecs.h"
#include "localserver/Call.h"

namespace localserver {
namespace {
constexpr size_t k_longest = 4096;
constexpr uint8_t k_isLast = 0x80, k_isMasked = 0x80, k_twoBytes = 126;

/// Proves that the server understood the request.
std::string AcceptanceOf(const std::string& key) {
    std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    uint8_t hash[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const uint8_t*>(text.data()), text.size(), hash);
    return ToBase64({reinterpret_cast<const char*>(hash), sizeof hash});
}
}  // namespace

Push::Push(Connection& connection, const std::string& key) : m_connection(connection) {
    if (key.empty()) throw Refusal{400, "E_HTTP"};
    std::string answer =
        "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Accept: " +
        AcceptanceOf(key) + "\r\n\r\n";
    m_connection.write(answer.data(), answer.size());
}

bool Push::Take(char* bytes, size_t size) {
    while (size > 0) {
        ssize_t count = m_connection.read(bytes, size);
        if (count <= 0) return false;
        bytes += count;
        size -= size_t(count);
    }
    return true;
}

bool Push::Read(std::string& bytes) {
    uint8_t head[2], length[2], mask[4];
    auto take = [this](uint8_t* to, size_t size) { return Take(reinterpret_cast<char*>(to), size); };
    if (!take(head, 2) || !(head[1] & k_isMasked) || (head[0] & 0xf) == k_close) return false;
    size_t size = head[1] & ~k_isMasked;
    if (size == k_twoBytes && take(length, 2)) size = size_t(length[0] << 8 | length[1]);
    if (size > k_longest || !take(mask, 4)) return false;
    bytes.resize(size);
    if (!Take(bytes.data(), size)) return false;
    for (size_t i = 0; i < size; ++i) bytes[i] = char(bytes[i] ^ mask[i % 4]);
    return true;
}

std::string Push::Login() {
    const std::string start = "application/proto|";
    std::string frame;
    return Read(frame) && frame.starts_with(start) ? frame.substr(start.size()) : "";
}

bool Push::IsThereAfter(int milliseconds) {
    pollfd waiting{m_connection.socket(), POLLIN, 0};
    if (poll(&waiting, 1, milliseconds) <= 0) return true;
    m_connection.GrantTime();
    std::string ignored;
    return Read(ignored);
}

void Push::Write(Kind kind, const std::string& bytes) {
    std::string frame{char(k_isLast | kind)};
    if (bytes.size() < k_twoBytes)
        frame += char(bytes.size());
    else
        frame += {char(k_twoBytes), char(bytes.size() >> 8), char(bytes.size())};
    frame += bytes;
    m_connection.GrantTime();
    m_connection.write(frame.data(), frame.size());
}
void Push::Send(const std::string& name, const std::string& message) {
    Write(k_binary, name + "|" + message);
}
void Push::Close() {
    Write(k_close, "");
    std::string ignored;
    while (Read(ignored)) continue;  // until the peer has closed it, too
}

}  // namespace localserver
