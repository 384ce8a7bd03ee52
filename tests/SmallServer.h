#pragma once
#include "localserver/HttpServer.h"

#include <functional>
#include <string>

#include "engine/files/Places.h"

using localserver::Request;
using localserver::Response;

/// A server on this machine, whose answers come from one function. That runs on the server's thread.
class SmallServer {
public:
    using Answer = std::function<Response(const Request& request, const std::string& body)>;
    explicit SmallServer(Answer answer)
        : m_answer(std::move(answer)),
          m_http({.folder = Places::Data()},
                 [this](std::shared_ptr<localserver::Peer> peer) { return Serve(std::move(peer)); }) {}

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(m_http.Port()); }

private:
    boost::asio::awaitable<void> Serve(std::shared_ptr<localserver::Peer> peer) {
        const Request request = co_await peer->ReadHead();
        if (peer->HasBody()) co_await peer->ReadBody(SIZE_MAX);
        const std::string body = peer->Body().Read(0, peer->Body().Size());
        co_await peer->Write(m_answer(request, body));
    }

    const Answer m_answer;
    localserver::HttpServer m_http;
};
