#include "localserver/HttpServer.h"

#include <fcntl.h>
#include <poll.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/write.hpp>
#include <boost/beast/websocket.hpp>
#include <cstdio>
#include <optional>
#include <set>
#include <thread>

#include "engine/text/Codecs.h"
#include "localserver/SpoolBody.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using asio::awaitable, asio::ip::tcp, boost::system::error_code;

namespace localserver {
namespace {
using Clock = std::chrono::steady_clock;

constexpr size_t k_mostConnections = 256;  // the game needs file handles, too
constexpr uint32_t k_longestHead = 16 << 10;
constexpr size_t k_longestSocketMessage = 4096;
constexpr auto k_patience = std::chrono::seconds(60);  // for a request, and for reading its answer
// While others can't get in, or the game is ending, a request and its answer may take `k_moment` each. After
// that, a client is dropped as soon as the server has to wait for it, or after `k_longestTransfer`.
constexpr auto k_moment = std::chrono::milliseconds(200), k_longestTransfer = std::chrono::milliseconds(2000);

auto Into(error_code& error) {
    return asio::redirect_error(asio::use_awaitable, error);
}
/// Logs why a connection ended, unless the client has left or was too slow.
void Report(std::exception_ptr problem) {
    try {
        if (problem) std::rethrow_exception(problem);
    } catch (const boost::system::system_error&) {
    } catch (const std::exception& error) {
        fprintf(stderr, "local server: %s\n", error.what());
    }
}
}  // namespace

/// Everything that the server's thread uses.
struct HttpServer::Carrier {
    Carrier(const Options& options, Serve serve);
    ~Carrier();
    awaitable<void> Accept();
    void Start(tcp::socket stream);
    void DropLateClients(bool areNeeded);
    awaitable<void> WatchClients();

    const Options options;
    const Serve serve;
    std::set<Connection*> connections;
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    asio::steady_timer room{context};  // cancelled when a connection ends
    asio::steady_timer nextLook{context};
    int port = 0;
    std::thread thread;
};

class HttpServer::Connection final : public Peer, public std::enable_shared_from_this<Connection> {
public:
    Connection(Carrier& carrier, tcp::socket stream)
        : m_carrier(carrier),
          m_stream(std::move(stream)),
          m_timer(carrier.context),
          m_buffer(Spool::k_short),
          m_parser(std::piecewise_construct, std::make_tuple(carrier.options.folder)) {
        m_carrier.connections.insert(this);
        error_code ignored;
        m_stream.non_blocking(true, ignored);
        m_parser.header_limit(k_longestHead);
        m_parser.body_limit(UINT64_MAX);  // `ReadBody` has its own
        Expect(POLLIN);
    }
    ~Connection() override {
        m_carrier.connections.erase(this);
        m_carrier.room.cancel();
    }

    awaitable<Request> ReadHead() override;
    bool HasBody() const override { return !m_parser.is_done(); }
    awaitable<void> ReadBody(size_t longest) override;
    const Spool& Body() const override { return m_parser.get().body(); }
    awaitable<void> Write(Response response) override;
    awaitable<bool> Wait(Seconds time) override;
    awaitable<std::string> OpenSocket() override;
    awaitable<void> Send(const std::string& message) override;
    awaitable<void> CloseSocket() override;

    /// Whether the client has kept the server waiting for too long, which is sooner if its place is needed.
    bool IsLate(bool isNeeded);
    /// Ends the connection; a WebSocket says goodbye first.
    void MakeWay();
    void Cut() {
        error_code ignored;
        m_stream.close(ignored);
    }

private:
    /// What the client has to do next, as `poll` names it: to send (POLLIN), to read (POLLOUT), or just to
    /// leave if others need its place (POLLRDHUP). With 0, the server isn't waiting for the client.
    void Expect(short event, Seconds patience = k_patience);
    /// Adds the client's next bytes to the buffer. Until then, they stay in the socket, where `IsLate` sees
    /// them.
    awaitable<void> Receive(size_t most);
    static awaitable<void> IgnoreMessages(std::shared_ptr<Connection> self);

    Carrier& m_carrier;
    tcp::socket m_stream;
    asio::steady_timer m_timer;
    short m_expected = 0;
    Clock::time_point m_since;
    Seconds m_patience;
    beast::flat_buffer m_buffer;
    http::request_parser<SpoolBody> m_parser;
    std::optional<beast::websocket::stream<tcp::socket&, false>> m_socket;
};

awaitable<void> HttpServer::Connection::Receive(size_t most) {
    co_await m_stream.async_wait(tcp::socket::wait_read, asio::use_awaitable);
    error_code error;
    m_buffer.commit(m_stream.read_some(m_buffer.prepare(most), error));
    if (error && error != asio::error::would_block) throw boost::system::system_error(error);
}

awaitable<Request> HttpServer::Connection::ReadHead() {
    // Not with `async_read_header`: its limit doesn't count all lines, and short ones take up much memory.
    for (std::string_view sent; sent.find("\r\n\r\n") == sent.npos;) {
        if (sent.size() == k_longestHead) throw Refusal{400, "E_HTTP"};
        co_await Receive(k_longestHead - sent.size());
        if (sent.empty()) Expect(POLLIN);  // it may have waited for the server
        sent = {static_cast<const char*>(m_buffer.data().data()), m_buffer.size()};
    }
    error_code error;
    m_buffer.consume(m_parser.put(m_buffer.data(), error));
    if (error) throw Refusal{400, "E_HTTP"};
    // The library's parser ends the game if it gets the last chunk in pieces, or with a long line after it.
    if (m_parser.chunked()) throw Refusal{411, "E_HTTP"};
    const auto& head = m_parser.get().base();
    Request request{.isPost = head.method() == http::verb::post};
    if (!request.isPost && head.method() != http::verb::get) throw Refusal{400, "E_HTTP"};
    std::string target(head.target());
    size_t path = std::min(target.find('?'), target.size());
    request.path = UnescapeUrl(target.substr(0, path));
    request.query = target.substr(std::min(path + 1, target.size()));
    for (const auto& field : head)
        request.headers.emplace_back(std::string(field.name_string()), std::string(field.value()));
    co_return request;
}

awaitable<void> HttpServer::Connection::ReadBody(size_t longest) {
    if (m_parser.content_length().value_or(0) > longest) throw Refusal{413, "E_BODY"};
    if (beast::iequals(m_parser.get()[http::field::expect], "100-continue"))
        co_await asio::async_write(m_stream, asio::buffer(std::string_view("HTTP/1.1 100 Continue\r\n\r\n")),
                                   asio::use_awaitable);
    error_code error;
    while (!error && !m_parser.is_done()) {
        if (m_buffer.size() == 0) co_await Receive(Spool::k_short);
        m_buffer.consume(m_parser.put(m_buffer.data(), error));
    }
    if (error) throw Refusal{400, "E_BODY"};
}

awaitable<void> HttpServer::Connection::Write(Response response) {
    Expect(POLLOUT);
    http::response<SpoolBody> message(std::piecewise_construct, std::make_tuple(m_carrier.options.folder),
                                      std::make_tuple(http::status(response.status), 11u));
    message.set(http::field::content_type, response.type);
    for (const auto& [name, value] : response.headers) message.set(name, value);
    message.body().Append(response.body.data(), response.body.size());
    std::string().swap(response.body);  // a long answer is on disk now
    message.keep_alive(false);
    message.prepare_payload();
    co_await http::async_write(m_stream, message, asio::use_awaitable);
    if (m_parser.is_done() && m_buffer.size() == 0) co_return;

    // If the connection ended now, a client that is still sending would lose the answer.
    error_code error;
    m_stream.shutdown(tcp::socket::shutdown_send, error);
    Expect(POLLRDHUP);
    m_buffer.clear();
    while (!error) co_await m_stream.async_read_some(m_buffer.prepare(Spool::k_short), Into(error));
}

awaitable<bool> HttpServer::Connection::Wait(Seconds time) {
    const short expected = m_expected;
    if (!m_socket) m_expected = 0;
    m_timer.expires_after(std::chrono::duration_cast<Clock::duration>(time));
    error_code error;
    co_await m_timer.async_wait(Into(error));
    m_expected = expected;
    co_return !error && m_stream.is_open() && (!m_socket || m_socket->is_open());
}

awaitable<std::string> HttpServer::Connection::OpenSocket() {
    const auto& request = m_parser.get();
    if (!beast::websocket::is_upgrade(request) || request[http::field::sec_websocket_key].empty())
        throw Refusal{400, "E_HTTP"};
    m_socket.emplace(m_stream);
    m_socket->read_message_max(k_longestSocketMessage);
    m_socket->binary(true);
    Expect(POLLRDHUP);
    co_await m_socket->async_accept(request, asio::use_awaitable);
    m_buffer.clear();
    co_await m_socket->async_read(m_buffer, asio::use_awaitable);
    std::string message = beast::buffers_to_string(m_buffer.data());
    Expect(POLLRDHUP, Seconds::max());
    asio::co_spawn(m_carrier.context, IgnoreMessages(shared_from_this()), asio::detached);
    co_return message;
}
awaitable<void> HttpServer::Connection::IgnoreMessages(std::shared_ptr<Connection> self) {
    for (error_code error; !error;) {
        self->m_buffer.clear();
        co_await self->m_socket->async_read(self->m_buffer, Into(error));
    }
    self->m_timer.cancel();
}
awaitable<void> HttpServer::Connection::Send(const std::string& message) {
    Expect(POLLOUT);
    co_await m_socket->async_write(asio::buffer(message), asio::use_awaitable);
}
awaitable<void> HttpServer::Connection::CloseSocket() {
    Expect(POLLRDHUP);
    // Not with `async_close`: it and `IgnoreMessages` would wait for each other forever if nonsense came now.
    const std::string_view goodbye = "\x88\x02\x03\xe8";  // the code for a normal end
    co_await asio::async_write(m_stream, asio::buffer(goodbye), asio::use_awaitable);
    if (m_socket->is_open()) co_await Wait(k_patience);  // until the client has answered
}

void HttpServer::Connection::Expect(short event, Seconds patience) {
    m_expected = event;
    m_since = Clock::now();
    m_patience = patience;
}
bool HttpServer::Connection::IsLate(bool isNeeded) {
    const Seconds waited = Clock::now() - m_since;
    if (!m_expected || waited > m_patience) return m_expected;
    pollfd expected{m_stream.native_handle(), m_expected, 0};
    return isNeeded && (waited > k_longestTransfer || (waited > k_moment && poll(&expected, 1, 0) == 0));
}
void HttpServer::Connection::MakeWay() {
    if (m_timer.cancel() == 0) Cut();
}

HttpServer::Carrier::Carrier(const Options& options, Serve serve)
    : options(options), serve(std::move(serve)) {
    tcp::endpoint address(asio::ip::address_v4::loopback(), uint16_t(options.port));
    acceptor.open(address.protocol());
    // A browser that the game opens must not keep the port.
    fcntl(acceptor.native_handle(), F_SETFD, FD_CLOEXEC);
    acceptor.set_option(asio::socket_base::reuse_address(true));
    acceptor.set_option(tcp::no_delay(true));  // its connections inherit this
    acceptor.non_blocking(true);
    error_code error;
    acceptor.bind(address, error);
    if (!error) acceptor.listen(asio::socket_base::max_listen_connections, error);
    if (error) throw std::runtime_error("port " + std::to_string(options.port) + " isn't available");
    port = acceptor.local_endpoint().port();
    asio::co_spawn(context, Accept(), asio::detached);
    asio::co_spawn(context, WatchClients(), asio::detached);
    thread = std::thread([this] { context.run(); });
}

HttpServer::Carrier::~Carrier() {
    context.stop();
    thread.join();
    context.restart();
    error_code error;
    while (!error && connections.size() < k_mostConnections)
        if (tcp::socket stream = acceptor.accept(error); !error) Start(std::move(stream));
    acceptor.close(error);
    nextLook.cancel();
    // What has arrived is answered, but endless messages can't keep the game from ending.
    const auto end = Clock::now() + k_longestTransfer;
    while (context.run_for(k_moment / 10) > 0 && Clock::now() < end) DropLateClients(true);
    for (Connection* connection : connections) connection->MakeWay();
    context.run_for(k_moment);  // lets WebSockets say goodbye
    for (Connection* connection : connections) connection->Cut();
    context.restart();
    context.run();
}

awaitable<void> HttpServer::Carrier::Accept() {
    while (acceptor.is_open()) {
        error_code error, ignored;
        // Not with `async_accept`: a client that it had let in when the server ends would be lost.
        co_await acceptor.async_wait(tcp::acceptor::wait_read, Into(ignored));
        tcp::socket stream = acceptor.accept(error);
        if (error == asio::error::would_block) continue;  // the client has left
        // After an error, no file handles are left.
        bool isCrowded = error || connections.size() == k_mostConnections;
        while (isCrowded && acceptor.is_open()) {
            DropLateClients(true);
            room.expires_after(k_moment / 10);
            co_await room.async_wait(Into(ignored));
            isCrowded = connections.size() == k_mostConnections;
        }
        if (!error && acceptor.is_open()) Start(std::move(stream));
    }
}

void HttpServer::Carrier::Start(tcp::socket stream) {
    auto connection = std::make_shared<Connection>(*this, std::move(stream));
    asio::co_spawn(context, serve(connection), [connection](std::exception_ptr problem) {
        connection->Cut();
        Report(problem);
    });
}

void HttpServer::Carrier::DropLateClients(bool areNeeded) {
    for (Connection* connection : connections)
        if (connection->IsLate(areNeeded)) connection->MakeWay();
}
awaitable<void> HttpServer::Carrier::WatchClients() {
    while (acceptor.is_open()) {
        DropLateClients(false);
        nextLook.expires_after(std::chrono::seconds(1));
        error_code ignored;
        co_await nextLook.async_wait(Into(ignored));
    }
}

HttpServer::HttpServer(const Options& options, Serve serve)
    : m_carrier(std::make_unique<Carrier>(options, std::move(serve))) {}
HttpServer::~HttpServer() = default;
int HttpServer::Port() const {
    return m_carrier->port;
}

}  // namespace localserver
