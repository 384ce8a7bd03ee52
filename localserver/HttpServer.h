#pragma once
#include "engine/net/Boost.h"

#include <boost/asio/awaitable.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "localserver/Request.h"
#include "localserver/Spool.h"

namespace localserver {

/// A client's connection, for one request only, because a client that reused it would repeat a request whose
/// answer was lost. If the client leaves or keeps the server waiting for too long, these functions throw
/// `boost::system::system_error`.
class Peer {
public:
    using Seconds = std::chrono::duration<double>;
    virtual ~Peer() = default;

    /// Refuses anything that isn't HTTP, and bodies in chunks, which the game doesn't send.
    virtual boost::asio::awaitable<Request> ReadHead() = 0;
    virtual bool HasBody() const = 0;
    /// Reads the body, and refuses one that is longer. Without this call, it is ignored.
    virtual boost::asio::awaitable<void> ReadBody(size_t longest) = 0;
    virtual const Spool& Body() const = 0;
    virtual boost::asio::awaitable<void> Write(Response response) = 0;

    /// Waits for that long. False if the connection has to end now.
    virtual boost::asio::awaitable<bool> Wait(Seconds time) = 0;

    /// Turns the connection into a WebSocket, which stays open. Returns the client's first message; later
    /// ones are ignored. Refuses a request that doesn't ask for a WebSocket.
    virtual boost::asio::awaitable<std::string> OpenSocket() = 0;
    virtual boost::asio::awaitable<void> Send(const std::string& message) = 0;
    virtual boost::asio::awaitable<void> CloseSocket() = 0;
};

/// Accepts connections on 127.0.0.1. A single thread serves them all, with a coroutine for each.
class HttpServer {
public:
    using Serve = std::function<boost::asio::awaitable<void>(std::shared_ptr<Peer>)>;
    struct Options {
        int port = 0;        // 0 for any free port
        std::string folder;  // keeps long bodies in the meantime
    };

    /// Throws `std::runtime_error` if the port isn't available.
    HttpServer(const Options& options, Serve serve);
    /// Answers the requests that have arrived, for two seconds at most, then stops.
    ~HttpServer();
    int Port() const;

private:
    struct Carrier;
    class Connection;
    std::unique_ptr<Carrier> m_carrier;
};

}  // namespace localserver
