#include "engine/net/WebSocket.h"

#include "engine/net/Boost.h"

#include <gtest/gtest.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <optional>
#include <thread>

#include "engine/core/Shared.h"
#include "tests/RunUntil.h"

namespace {
using boost::asio::ip::tcp;

/// Sends back what it gets, from one client after the other, and closes when it receives "bye".
struct Echo {
    int clients = 1;
    boost::asio::io_context context;
    tcp::acceptor acceptor{context, {boost::asio::ip::make_address("127.0.0.1"), 0}};
    std::thread thread{[this] {
        while (clients-- > 0) Serve();
    }};
    ~Echo() { thread.join(); }

    void Serve() {
        boost::beast::websocket::stream<tcp::socket> client(acceptor.accept());
        boost::system::error_code error;
        client.accept(error);
        client.binary(true);
        while (!error) {
            boost::beast::flat_buffer buffer;
            client.read(buffer, error);
            if (error) return;
            if (boost::beast::buffers_to_string(buffer.data()) == "bye")
                client.close({boost::beast::websocket::close_code::normal, "see you"}, error);
            else
                client.write(buffer.data(), error);
        }
    }
};

struct Client : Object {
    std::string said;
    Shared<WebSocket> socket;

    explicit Client(int port) : socket(Make<WebSocket>("ws://127.0.0.1:" + std::to_string(port) + "/ws")) {
        socket->Opened().Add({this, [this] { said += "open "; }});
        socket->Received().Add(
            {this, [this](std::string bytes) { said += std::to_string(bytes.size()) + " "; }});
        socket->Failed().Add({this, [this](std::string) { said += "failed "; }});
        socket->Closed().Add({this, [this](std::string reason) { said += "closed:" + reason + " "; }});
    }
    bool Waits(std::string_view text) {
        return RunUntil([&] { return said == text; });
    }
};

/// A client with an open connection, whose other end the test plays.
struct OpenWebSocket : testing::Test {
    boost::asio::io_context context;
    tcp::acceptor acceptor{context, {boost::asio::ip::make_address("127.0.0.1"), 0}};
    Shared<Client> client = Make<Client>(acceptor.local_endpoint().port());
    std::optional<boost::beast::websocket::stream<tcp::socket>> server;

    void SetUp() override {
        client->socket->Open();
        server.emplace(acceptor.accept());
        server->accept();
        ASSERT_TRUE(client->Waits("open ")) << client->said;
    }
};
}  // namespace

TEST(WebSocket, MessagesGoBothWaysUntilTheServerCloses) {
    Echo server;
    auto client = Make<Client>(server.acceptor.local_endpoint().port());
    client->socket->Send("too early");
    client->socket->Open();
    EXPECT_EQ(client->said, "");
    ASSERT_TRUE(client->Waits("open ")) << client->said;
    client->socket->Send(std::string("a\0b", 3));
    client->socket->Send(std::string(100000, 'x'));
    ASSERT_TRUE(client->Waits("open 3 100000 ")) << client->said;
    client->socket->Send("bye");
    EXPECT_TRUE(client->Waits("open 3 100000 closed:see you ")) << client->said;
    EXPECT_FALSE(client->socket->IsOpen());
}

TEST(WebSocket, ClosingAndAMissingServerAreReported) {
    auto lonely = Make<Client>(1);
    lonely->socket->Open();
    EXPECT_TRUE(lonely->Waits("failed closed: ")) << lonely->said;
    Echo server;
    auto client = Make<Client>(server.acceptor.local_endpoint().port());
    client->socket->Open();
    ASSERT_TRUE(client->Waits("open "));
    client->socket->Close();
    EXPECT_TRUE(client->Waits("open closed: ")) << client->said;
}

TEST(WebSocket, AfterReopeningItSendsNothingUntilTheNewConnectionIsUp) {
    Echo server{.clients = 2};
    auto client = Make<Client>(server.acceptor.local_endpoint().port());
    client->socket->Open();
    ASSERT_TRUE(client->Waits("open "));
    client->socket->Open();
    EXPECT_FALSE(client->socket->IsOpen());
    client->socket->Send("too early");
    ASSERT_TRUE(client->Waits("open open ")) << client->said;
    client->socket->Send("abc");
    EXPECT_TRUE(client->Waits("open open 3 ")) << client->said;
    client->socket->Close();
}

TEST(WebSocket, ClosingWhileConnectingLeavesNoConnectionBehind) {
    boost::asio::io_context context;
    tcp::acceptor acceptor(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
    auto client = Make<Client>(acceptor.local_endpoint().port());
    client->socket->Open();
    tcp::socket silent = acceptor.accept();  // never answers the greeting
    client->socket->Close();
    std::string greeting;
    boost::system::error_code error;
    auto start = std::chrono::steady_clock::now();
    boost::asio::read(silent, boost::asio::dynamic_buffer(greeting), error);  // until the connection ends
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(25))
        << "without this it takes 30 s";
    EXPECT_TRUE(client->Waits("closed: ")) << client->said;
}

TEST_F(OpenWebSocket, SendsAllMessagesBeforeItCloses) {
    client->socket->Send(std::string(12'000'000, 'x'));  // more than can be on its way
    client->socket->Send("the last one");
    client->socket->Close();
    size_t received = 0;
    for (boost::system::error_code error; !error;) {
        boost::beast::flat_buffer message;
        received += server->read(message, error);
    }
    EXPECT_EQ(received, 12'000'012u);
    EXPECT_TRUE(client->Waits("open closed: ")) << client->said;
}

TEST(WebSocket, RefusalsAreReportedInWhateverPiecesTheyArrive) {
    boost::asio::io_context context;
    tcp::acceptor acceptor(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
    const std::string refusal = "HTTP/1.1 403 Forbidden\r\nTransfer-Encoding: chunked\r\n\r\n";
    for (const std::vector<std::string>& pieces :
         {std::vector<std::string>{refusal, "0\r\n", "\r", "\n"}, {"HTTP/1.1 1"}}) {
        auto client = Make<Client>(acceptor.local_endpoint().port());
        client->socket->Open();
        tcp::socket server = acceptor.accept();
        server.set_option(tcp::no_delay(true));
        boost::system::error_code ignored;
        for (const std::string& piece : pieces) {
            boost::asio::write(server, boost::asio::buffer(piece), ignored);
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        server.close();
        EXPECT_TRUE(client->Waits("failed closed: ")) << client->said;
    }
}

TEST_F(OpenWebSocket, ClosesTwiceWhileTheServerReadsNothing) {
    server->next_layer().non_blocking(true);
    std::string pings;
    for (int i = 0; i < 1000; ++i) pings += "\x89\x7d" + std::string(125, 'x');
    boost::system::error_code error;
    while (!error) {  // until the client can't send any more answers
        boost::asio::write(server->next_layer(), boost::asio::buffer(pings), error);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    client->socket->Close();
    client->socket->Close();
    server.reset();
    EXPECT_TRUE(client->Waits("open closed: ")) << client->said;
}
