#pragma once
#include <memory>
#include <string>

#include "engine/core/Event.h"

/// A connection to a server over which both sides send binary messages at any time. Its events come on the
/// main thread.
class WebSocket : public Object {
public:
    explicit WebSocket(std::string url) : m_url(std::move(url)) {}  // "ws://host:8080/ws" or "wss://host/ws"
    ~WebSocket() override;

    /// Begins to connect; an older connection is given up.
    void Open();
    /// Dropped when the socket is not open.
    void Send(std::string bytes);
    void Close();
    bool IsOpen() const { return m_isOpen; }

    Event<>& Opened() { return m_opened; }
    Event<std::string>& Received() { return m_received; }
    Event<std::string>& Failed() { return m_failed; }  // what went wrong; `Closed` follows
    Event<std::string>& Closed() { return m_closed; }  // the reason, when there is one

private:
    friend class SocketLink;

    std::string m_url;
    std::shared_ptr<class SocketLink> m_link;  // carries the messages on a thread of its own
    bool m_isOpen = false;
    Event<> m_opened;
    Event<std::string> m_received, m_failed, m_closed;
};
