#pragma once
#include <cstdint>
#include <string>

#include "localserver/Connection.h"

namespace localserver {

/// A connection that stays open (RFC 6455), over which the server tells a player something by itself. A frame
/// is a message's full name, "|", and its bytes.
class Push {
public:
    /// Answers the request for such a connection, whose key it brings along.
    Push(Connection& connection, const std::string& key);

    /// The session's token, with which the peer begins; empty when it begins otherwise.
    std::string Login();
    /// Waits for that long; false once the peer is gone.
    bool IsThereAfter(int milliseconds);
    void Send(const std::string& name, const std::string& message);
    void Close();

private:
    enum Kind : uint8_t { k_binary = 2, k_close = 8 };
    /// What the peer sent; none when it is no small frame, or its last.
    bool Read(std::string& bytes);
    bool Take(char* bytes, size_t size);
    void Write(Kind kind, const std::string& bytes);

    Connection& m_connection;
};

}  // namespace localserver
