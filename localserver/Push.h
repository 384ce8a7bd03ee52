#pragma once
#include <cstdint>
#include <string>

#include "localserver/Connection.h"

namespace localserver {

/// A connection that stays open (RFC 6455), over which the server can send messages to a player at any time.
/// A frame is a message's full name, "|", and its bytes.
class Push {
public:
    /// Answers the request for such a connection, which contains its key.
    Push(Connection& connection, const std::string& key);

    /// The session's token, which the peer sends first; empty if it sends something else.
    std::string Login();
    /// Waits for that long; false once the peer is gone.
    bool IsThereAfter(int milliseconds);
    void Send(const std::string& name, const std::string& message);
    void Close();

private:
    enum Kind : uint8_t { k_binary = 2, k_close = 8 };
    /// Reads what the peer sent; false if the frame isn't a small one, or is the last.
    bool Read(std::string& bytes);
    bool Take(char* bytes, size_t size);
    void Write(Kind kind, const std::string& bytes);

    Connection& m_connection;
};

}  // namespace localserver
