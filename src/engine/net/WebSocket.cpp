/*
 * Runs WebSocket connections, plain or with TLS, on one thread of their own. `WebSocket::Open`
 * makes a `Connection`, which resolves, connects, perhaps secures and then greets; each step
 * starts the next through `Then`, and after the greeting `Read` repeats itself. `Send` and `Close`
 * only post work to that thread, so the queue of messages needs no lock. In the other direction
 * `Report` posts to the main thread and drops what comes from a connection that the socket no
 * longer uses. Failure, time-out and closing lead to `End`, which acts once.
 */
#include "engine/net/WebSocket.h"

#include "engine/net/Boost.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <concepts>
#include <deque>
#include <thread>

#include "engine/core/MainThread.h"
#include "engine/core/Shared.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
using boost::system::error_code;

/// The main thread's view of a connection, and the connection's way back to the main thread.
class SocketLink : public std::enable_shared_from_this<SocketLink> {
public:
    explicit SocketLink(WebSocket* socket) : m_socket(socket) {}
    virtual ~SocketLink() = default;
    virtual void Open() = 0;
    virtual void Send(std::string bytes) = 0;
    virtual void Close() = 0;

protected:
    /// Runs on the main thread, if the socket still uses this connection then.
    template <class F>
    void Report(F report) const {
        mainthread::Post([socket = m_socket, self = shared_from_this(), report] {
            if (!socket || socket->m_link != self) return;
            Shared<WebSocket> kept(socket.Get());  // a listener may release it
            report(*kept);
        });
    }
    void ReportOpen() const {
        Report([](WebSocket& socket) {
            socket.m_isOpen = true;
            socket.m_opened.CallEach("a socket that opened");
        });
    }
    void ReportMessage(std::string bytes) const {
        Report([bytes = std::move(bytes)](WebSocket& socket) {
            socket.m_received.CallEach("a socket's message", bytes);
        });
    }
    void ReportEnd(std::string error, std::string reason) const {
        Report([=](WebSocket& socket) {
            socket.m_isOpen = false;
            // Cleared before the listeners run, so one that opens the socket again doesn't lose
            // its new link.
            socket.m_link = nullptr;
            if (!error.empty()) socket.m_failed.CallEach("a socket's error", error);
            socket.m_closed.CallEach("a socket that closed", reason);
        });
    }

private:
    Ref<WebSocket> m_socket;
};

namespace {
/// The thread that handles all sockets. It runs until the process ends.
asio::io_context& Carrier() {
    static auto* context = [] {
        // Never deleted, as the detached thread still uses it while the process ends.
        auto* made = new asio::io_context(1);
        std::thread([made] {
            // Without this, `run` would return as soon as no socket had work, and later ones would
            // wait forever.
            auto work = asio::make_work_guard(*made);
            made->run();
        }).detach();
        return made;
    }();
    return *context;
}

asio::ssl::context& Certificates() {
    static auto* context = [] {
        auto* made = new asio::ssl::context(asio::ssl::context::tls_client);
        made->set_default_verify_paths();
        made->set_verify_mode(asio::ssl::verify_peer);
        return made;
    }();
    return *context;
}

struct Address {
    bool isSafe = false, isValid = false;
    std::string host, port, path;

    // After the scheme, `server:8080/chat` gives host `server`, port `8080` and path `/chat`.
    // `server` alone gets path `/` and port 443 or 80. `min` turns a search that found nothing
    // into the end of the text.
    explicit Address(std::string_view url) {
        isSafe = url.starts_with("wss://");
        isValid = isSafe || url.starts_with("ws://");
        url.remove_prefix(std::min(url.size(), size_t(isSafe ? 6 : 5)));
        size_t slash = std::min(url.find('/'), url.size());
        path = slash < url.size() ? url.substr(slash) : "/";
        std::string_view server = url.substr(0, slash);
        size_t colon = std::min(server.rfind(':'), server.size());
        host = server.substr(0, colon);
        port = colon < server.size() ? server.substr(colon + 1) : isSafe ? "443" : "80";
    }
};

using PlainStream = asio::ip::tcp::socket;
using SafeStream = asio::ssl::stream<asio::ip::tcp::socket>;

/// Ends the handshake if the server doesn't agree to it. The library would read any other answer with its
/// body, and its parser ends the game if it gets the last chunk of one in pieces.
template <class Stream>
class AgreedStream : public Stream {
public:
    using Stream::Stream;

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        // Only the first read is checked. The TLS handshake reads from the socket below, so it
        // doesn't count as one.
        if (std::exchange(m_hasAnswer, true))
            return (void)Stream::async_read_some(buffers, std::forward<Handler>(handler));
        static constexpr std::string_view k_agreed = "HTTP/1.1 101";
        // Waits for at least the 12 bytes of `k_agreed`, since a shorter first piece couldn't be
        // compared.
        asio::async_read(
            static_cast<Stream&>(*this), buffers, asio::transfer_at_least(k_agreed.size()),
            [buffers, next = std::forward<Handler>(handler)](error_code error, size_t size) mutable {
                if (!error && !beast::buffers_to_string(buffers).starts_with(k_agreed))
                    error = beast::websocket::error::upgrade_declined;
                next(error, error ? 0 : size);
            });
    }
    template <class Handler>
    friend void async_teardown(beast::role_type role, AgreedStream& stream, Handler&& handler) {
        using beast::websocket::async_teardown;
        async_teardown(role, static_cast<Stream&>(stream), std::forward<Handler>(handler));
    }

private:
    bool m_hasAnswer = false;
};

/// Everything except its constructor and the overrides runs on the socket thread.
template <class Stream>
class Connection final : public SocketLink {
public:
    template <class... Args>
    Connection(WebSocket* socket, Address address, Args&... args)
        : SocketLink(socket),
          m_address(std::move(address)),
          m_resolver(Carrier()),
          m_patience(Carrier()),
          m_stream(Carrier(), args...) {}

    void Open() override {
        m_resolver.async_resolve(
            m_address.host, m_address.port, Then([this](const asio::ip::tcp::resolver::results_type& found) {
                WaitForServer();
                asio::async_connect(beast::get_lowest_layer(m_stream), found,
                                    Then([this](const asio::ip::tcp::endpoint&) { Secure(); }));
            }));
    }
    void Send(std::string bytes) override {
        asio::post(Carrier(), [self = Self(), bytes = std::move(bytes)]() mutable {
            self->m_waiting.push_back(std::move(bytes));
            // More than one means that a `Write` is under way, which will get to this message; the
            // stream allows only one write at a time.
            if (self->m_waiting.size() == 1) self->Write();
        });
    }
    void Close() override {
        asio::post(Carrier(), [self = Self()] {
            // Before the greeting has succeeded there is nobody to say goodbye to, so the
            // connection is just cut.
            if (!self->m_stream.is_open()) return self->End({});
            if (std::exchange(self->m_isClosing, true)) return;
            self->WaitForServer();
            if (self->m_waiting.empty()) self->SayGoodbye();
        });
    }

private:
    std::shared_ptr<Connection> Self() { return std::static_pointer_cast<Connection>(shared_from_this()); }
    /// Continues with the result of a step, or ends the connection.
    template <class F>
    auto Then(F next) {
        // `self` keeps the connection alive while a step is pending, so `next` may capture a bare
        // `this`. `m_hasEnded` is checked too, because a step may have succeeded just before `End`
        // closed the socket. The constraint makes the handler callable only with results that
        // `next` accepts, so compile-time checks of it get the right answer.
        return [ self = Self(), next ](error_code error, auto... result)
            requires std::invocable<const F&, decltype(result)...>
        {
            if (error || self->m_hasEnded) return self->End(error);
            next(result...);
        };
    }

    /// Ends the connection if the next step takes too long.
    void WaitForServer() {
        // Setting a new time cancels the wait before it, whose handler then gets an error and does
        // nothing.
        m_patience.expires_after(std::chrono::seconds(30));
        m_patience.async_wait([self = Self()](error_code error) {
            if (!error) self->End(asio::error::timed_out);
        });
    }
    void Secure() {
        if constexpr (std::is_same_v<Stream, SafeStream>) {
            auto& secured = m_stream.next_layer();
            // Tells a server with several hosts which certificate to show; like the check of the
            // name, it must be set before the handshake.
            SSL_set_tlsext_host_name(secured.native_handle(), m_address.host.c_str());
            secured.set_verify_callback(asio::ssl::host_name_verification(m_address.host));
            secured.async_handshake(asio::ssl::stream_base::client, Then([this] { Greet(); }));
        } else {
            Greet();
        }
    }
    void Greet() {
        m_patience.cancel();  // the protocol has its own time-outs
        m_stream.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::client));
        m_stream.binary(true);
        m_stream.async_handshake(m_address.host + ":" + m_address.port, m_address.path, Then([this] {
                                     // Comes before the first `Read`, so the opening is posted
                                     // ahead of any message.
                                     ReportOpen();
                                     Read();
                                 }));
    }
    void Read() {
        m_stream.async_read(m_buffer, Then([this](size_t) {
                                ReportMessage(beast::buffers_to_string(m_buffer.data()));
                                // `async_read` appends to the buffer, so the old message must go
                                // before the next one is read.
                                m_buffer.clear();
                                Read();
                            }));
    }
    void Write() {
        // The buffer only points to the text, which must stay at the front until the write is
        // done; adding to the end of a deque doesn't move it.
        m_stream.async_write(asio::buffer(m_waiting.front()), Then([this](size_t) {
                                 m_waiting.pop_front();
                                 if (!m_waiting.empty()) return Write();
                                 if (m_isClosing) SayGoodbye();
                             }));
    }
    /// Sends the closing frame; `Read` ends the connection once the server answers. `async_close` and `Read`
    /// could wait for each other forever, and calling it twice could end the game.
    void SayGoodbye() {
        static constexpr char k_normalEnd[] = "\x88\x82\0\0\0\0\x03\xe8";
        // The size comes from the array, as the bytes contain zeros; 1 less leaves out the
        // literal's own end. Writing to the next layer bypasses the stream's framing.
        asio::async_write(m_stream.next_layer(), asio::buffer(k_normalEnd, sizeof k_normalEnd - 1),
                          Then([](size_t) {}));
    }
    // Closing the socket cancels the pending steps, which come back here and stop at the first
    // line. An error after `Close` isn't reported as one: a server that doesn't answer the goodbye
    // within 30 seconds just gives a closed socket.
    void End(error_code error) {
        if (std::exchange(m_hasEnded, true)) return;
        m_patience.cancel();
        error_code ignored;
        beast::get_lowest_layer(m_stream).close(ignored);  // it may still have been connecting
        bool isClosed = !error || m_isClosing || error == beast::websocket::error::closed;
        ReportEnd(isClosed ? "" : error.message(), std::string(m_stream.reason().reason.c_str()));
    }

    Address m_address;
    asio::ip::tcp::resolver m_resolver;
    asio::steady_timer m_patience;
    // Messages are small, so they aren't compressed.
    beast::websocket::stream<AgreedStream<Stream>, false> m_stream;
    beast::flat_buffer m_buffer;
    std::deque<std::string> m_waiting;
    bool m_isClosing = false, m_hasEnded = false;
};
}  // namespace

WebSocket::~WebSocket() {
    // The connection lives on through its pending handlers until it has ended.
    if (m_link) m_link->Close();
}

void WebSocket::Open() {
    Close();
    Address address(m_url);
    if (!address.isValid) {
        m_failed.CallEach("a socket's error", m_url + " isn't the address of a socket");
        return m_closed.CallEach("a socket that closed", "");
    }
    if (address.isSafe)
        m_link = std::make_shared<Connection<SafeStream>>(this, address, Certificates());
    else
        m_link = std::make_shared<Connection<PlainStream>>(this, address);
    m_link->Open();
}

void WebSocket::Send(std::string bytes) {
    // `m_isOpen` implies a link, as `ReportEnd` clears both. Bytes sent before opening or after
    // closing are dropped.
    if (m_isOpen) m_link->Send(std::move(bytes));
}

void WebSocket::Close() {
    // Stops `Send` at once, while `m_link` stays so that the end can still be reported.
    m_isOpen = false;
    if (m_link) m_link->Close();
}
