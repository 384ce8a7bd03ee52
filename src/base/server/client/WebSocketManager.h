#pragma once
#include <string>

#include "engine/core/Shared.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/net/WebSocket.h"

namespace google::protobuf {
class Message;
}

/// The connection over which the server may push records at any time. It is ready to use, but the game
/// currently runs without it.
///
/// A frame is the full name of a message, "|", and the message's bytes.
class WebSocketManager : public Object {
public:
    struct Statics {
        std::string Host;  // "ws://127.0.0.1:8080/ws", for a socket that doesn't exist yet
        Shared<WebSocketManager> instance;
    };
    static Statics& S() { return Static<Statics>(); }
    static WebSocketManager& Instance();
    /// The address where a server accepts these connections.
    static std::string AddressOn(std::string server);

    /// A lost connection is opened again, after a pause that grows with each failure.
    void ConnectToServer(std::string token);
    void Close();
    /// Dropped while the connection isn't open.
    void Send(std::string frame);
    void SendMessage(const google::protobuf::Message& message);

    bool IsForceLogout = false;  // signed in elsewhere: a closed connection stays closed
    Event<> OnLogin;

private:
    WebSocketManager();
    void Opened();
    void Received(std::string frame);
    void Closed(std::string reason);
    Task<> Reconnect();

    Shared<WebSocket> m_socket;
    std::string m_token;
    int m_reconnectCount = 0;  // attempts since the connection was last open
};
