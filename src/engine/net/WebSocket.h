#pragma once
#include <memory>
#include <string>

#include "engine/core/Event.h"

/// A connection to a server on which both sides can send binary messages at any time. Its events
/// arrive on the main thread.
class WebSocket : public Object {
public:
    explicit WebSocket(std::string url) : m_url(std::move(url)) {}  // "ws://host:8080/ws" or "wss://host/ws"
    ~WebSocket() override;

    /// Starts to connect, and abandons an older connection.
    void Open();
    /// Messages are dropped if the socket isn't open.
    void Send(std::string bytes);
    void Close();
    bool IsOpen() const { return m_isOpen; }

    Event<>& Opened() { return m_opened; }
    Event<std::string>& Received() { return m_received; }
    Event<std::string>& Failed() { return m_failed; }  // what went wrong; `Closed` follows
    Event<std::string>& Closed() { return m_closed; }  // the reason, if there is one

private:
    friend class SocketLink;

    std::string m_url;
    std::shared_ptr<class SocketLink> m_link;  // handles the messages on its own thread
    bool m_isOpen = false;
    Event<> m_opened;
    Event<std::string> m_received, m_failed, m_closed;
};
