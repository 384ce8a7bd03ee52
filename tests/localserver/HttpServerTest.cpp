#include "localserver/HttpServer.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "engine/files/Places.h"

using namespace localserver;
using Clock = std::chrono::steady_clock;

namespace {
/// A server that handles each request like this.
std::unique_ptr<HttpServer> Start(const HttpServer::Serve& serve) {
    return std::make_unique<HttpServer>(HttpServer::Options{.folder = Places::Data()}, serve);
}
/// Returns the connection.
int Send(const HttpServer& server, const std::string& request) {
    int connection = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(uint16_t(server.Port())),
                        .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    EXPECT_EQ(send(connection, request.data(), request.size(), 0), ssize_t(request.size()));
    return connection;
}
}  // namespace

TEST(HttpServer, AnswersAllThatHasArrivedBeforeItEnds) {
    auto server = Start([](std::shared_ptr<Peer> peer) -> boost::asio::awaitable<void> {
        co_await peer->ReadHead();
        co_await peer->ReadBody(10'000);
        usleep(20'000);  // meanwhile, the others wait
        co_await peer->Write({});
    });
    std::vector<int> connections;
    for (int i = 0; i < 20; i++)
        connections.push_back(
            Send(*server, "POST / HTTP/1.1\r\nContent-Length: 10000\r\n\r\n" + std::string(10'000, 'x')));
    server.reset();
    for (int connection : connections) {
        char answer[13] = "";
        recv(connection, answer, 12, MSG_WAITALL);
        EXPECT_STREQ(answer, "HTTP/1.1 200");
        close(connection);
    }
}

TEST(HttpServer, EndsSoonWhileManyRequestsWait) {
    const auto start = Clock::now();
    auto server = Start([=](std::shared_ptr<Peer> peer) -> boost::asio::awaitable<void> {
        co_await peer->ReadHead();
        while (co_await peer->Wait(Peer::Seconds(0.01)) && Clock::now() < start + std::chrono::seconds(20))
            usleep(30'000);
    });
    std::vector<int> connections;
    for (int i = 0; i < 10; i++) connections.push_back(Send(*server, "GET / HTTP/1.1\r\n\r\n"));
    server.reset();
    EXPECT_LT(Clock::now() - start, std::chrono::seconds(8));
    for (int connection : connections) close(connection);
}

TEST(HttpServer, LongBodiesDontBlockOthers) {
    auto server = Start([](std::shared_ptr<Peer> peer) -> boost::asio::awaitable<void> {
        const Request request = co_await peer->ReadHead();
        while (request.path == "/busy" && co_await peer->Wait(Peer::Seconds(0.001)))
            usleep(200'000);  // so there is always something to read from the others
        co_await peer->ReadBody(100'000'000);
        co_await peer->Write({});
    });
    std::vector<int> connections;
    while (connections.size() < 255)
        connections.push_back(Send(*server, "POST / HTTP/1.1\r\nContent-Length: 100000000\r\n\r\n"));
    connections.push_back(Send(*server, "GET /busy HTTP/1.1\r\n\r\n"));
    std::atomic<bool> isOver = false;
    std::thread sending([&] {
        const std::string part(100'000, 'x');
        for (; !isOver; usleep(1000))
            for (int connection : connections)
                send(connection, part.data(), part.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    });
    usleep(100'000);
    int other = Send(*server, "GET / HTTP/1.1\r\n\r\n");
    timeval patience{.tv_sec = 20};
    setsockopt(other, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    char answer[13] = "";
    recv(other, answer, 12, MSG_WAITALL);
    EXPECT_STREQ(answer, "HTTP/1.1 200");
    isOver = true;
    sending.join();
    server.reset();
    for (int connection : connections) close(connection);
    close(other);
}
