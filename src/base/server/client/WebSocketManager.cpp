#include "server/client/WebSocketManager.h"

#include <google/protobuf/message.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/net/WebSocket.h"
#include "server/client/MapHandle.h"

namespace {
/// For the log: frames hold bytes of any kind.
std::string Shown(std::string frame) {
    std::ranges::replace_if(
        frame, [](char c) { return c < ' ' || c > '~'; }, '.');
    return frame;
}
}  // namespace

WebSocketManager& WebSocketManager::Instance() {
    if (!S().instance) {
        S().instance = Shared<WebSocketManager>::Own(new WebSocketManager);
        MapHandle::Instance();
    }
    return *S().instance;
}

std::string WebSocketManager::AddressOn(std::string server) {
    if (server.starts_with("http")) server.replace(0, 4, "ws");  // "https" becomes "wss"
    return server + "/ws";
}

WebSocketManager::WebSocketManager() : m_socket(Make<WebSocket>(S().Host)) {
    m_socket->Opened().Add({this, &WebSocketManager::Opened});
    m_socket->Received().Add({this, &WebSocketManager::Received});
    m_socket->Closed().Add({this, &WebSocketManager::Closed});
    m_socket->Failed().Add([](std::string error) { LogError("WebSocket error: " + error); });
}

void WebSocketManager::ConnectToServer(std::string token) {
    m_socket->Open();
    m_token = std::move(token);
}
void WebSocketManager::Close() {
    m_socket->Close();
}
void WebSocketManager::Send(std::string frame) {
    m_socket->Send(std::move(frame));
}
void WebSocketManager::SendMessage(const google::protobuf::Message& message) {
    Send(message.GetTypeName() + "|" + message.SerializeAsString());
}

void WebSocketManager::Opened() {
    LogInfo("WebSocket connected");
    m_reconnectCount = 0;
    Send("application/proto|" + m_token);
    OnLogin();
}

void WebSocketManager::Received(std::string frame) {
    LogInfo("WebSocket server says: " + Shown(frame));
    size_t end = frame.find('|');
    if (end == frame.npos) return LogInfo("Message " + Shown(frame) + " error format");
    try {
        MapHandle::Instance().Call(frame.substr(0, end), std::string_view(frame).substr(end + 1));
    } catch (const std::exception&) {
        LogError(CurrentErrorText());
    }
}

void WebSocketManager::Closed(std::string reason) {
    LogInfo("WebSocket closed with reason: " + reason);
    if (!IsForceLogout) Reconnect().Forget();
}

Task<> WebSocketManager::Reconnect() {
    int seconds = m_reconnectCount++;
    if (seconds > 0) co_await DelayUnscaled(seconds);
    LogError("WebSocket reconnect");
    m_socket->Open();
}
