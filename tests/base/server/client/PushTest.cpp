#include "engine/net/Boost.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <thread>

#include "engine/core/Time.h"
#include "server/client/DBManager.h"
#include "server/client/MapHandle.h"
#include "server/client/SmapleHandle.h"
#include "server/client/WebSocketManager.h"
#include "server/messages/consts.pb.h"
#include "server/messages/player.pb.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
using boost::asio::ip::tcp;

/// Accepts connections, one after the other: records the first message, sends its frames and closes.
struct PushServer {
    std::vector<std::vector<std::string>> frames;  // for each connection
    std::vector<std::string> heard;
    boost::asio::io_context context;
    tcp::acceptor acceptor{context, {boost::asio::ip::make_address("127.0.0.1"), 0}};
    std::thread thread;

    explicit PushServer(std::vector<std::vector<std::string>> each) : frames(std::move(each)) {
        thread = std::thread([this] {
            for (const auto& list : frames) {
                boost::beast::websocket::stream<tcp::socket> client(acceptor.accept());
                client.accept();
                client.binary(true);
                boost::beast::flat_buffer buffer;
                client.read(buffer);
                heard.push_back(boost::beast::buffers_to_string(buffer.data()));
                for (const std::string& frame : list) client.write(boost::asio::buffer(frame));
                boost::system::error_code error;
                client.close({boost::beast::websocket::close_code::normal, "bye"}, error);
            }
        });
    }
    std::string Address() const {
        return "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port());
    }
};

std::string g_error;

struct PushChannel : SignedIn {};
}  // namespace

TEST(Push, TheChannelIsSetUpButDoesNotConnect) {
    EXPECT_EQ(WebSocketManager::AddressOn("https://host:7"), "wss://host:7/ws");
    WebSocketManager::Instance();
    EXPECT_EQ(MapHandle::Instance().Count(), 2);
    EXPECT_TRUE(MapHandle::Instance().Contains("pb.ErrorInfo"));
    EXPECT_TRUE(MapHandle::Instance().Contains("pb.LoginEvent"));
}

TEST(Push, RecordsReachTheCacheUntilThePlayerSignsInElsewhere) {
    pb::DBPlayer player;
    player.set_user_id("u1");
    pb::ErrorInfo error;
    error.set_msg("late");
    PushServer server(
        {{"no frame", "pb.Nothing|x", "pb.DBMail|\xff", "pb.DBPlayer|" + player.SerializeAsString(),
          "pb.ErrorInfo|" + error.SerializeAsString()},
         {"pb.LoginEvent|"}});
    SmapleHandle::S().OnErrorMessage.Add([](std::string text) { g_error = text; });
    LogCapture log;
    WebSocketManager::S().Host = WebSocketManager::AddressOn(server.Address());
    WebSocketManager& channel = WebSocketManager::Instance();
    channel.SendMessage(error);  // dropped
    channel.ConnectToServer("secret");

    // The server closes after its frames, and the channel connects for the second time.
    ASSERT_TRUE(RunUntil([&] { return channel.IsForceLogout && log.Has("LoginEvent:"); }));
    server.thread.join();
    EXPECT_EQ(server.heard, (std::vector<std::string>(2, "application/proto|secret")));
    auto record = DBManager::Message().GetDB("pb.DBPlayer").Get();
    ASSERT_TRUE(record);
    EXPECT_EQ(record->SerializeAsString(), player.SerializeAsString());
    EXPECT_EQ(g_error, "late");
    EXPECT_TRUE(log.Has("Message no frame error format"));
    EXPECT_TRUE(log.Has("Message pb.Nothing not exist"));
    EXPECT_TRUE(MapHandle::Instance().Contains("pb.DBPlayer"));
    EXPECT_FALSE(MapHandle::Instance().Contains("pb.DBMail"));
    EXPECT_FALSE(log.Has("secret"));
    for (int i = 0; i < 120; ++i) RunFrame();
    EXPECT_EQ(log.Text().find("WebSocket reconnect"), log.Text().rfind("WebSocket reconnect"));
}

TEST(Push, ReconnectingWaitsLongerAfterEachFailure) {
    LogCapture log;
    WebSocketManager::S().Host = "ws://127.0.0.1:1/ws";
    WebSocketManager::Instance().ConnectToServer("");
    // The connection fails in real time, but the pause is measured in game time.
    std::vector<double> closed, opened;
    auto note = [&](std::vector<double>& times, std::string_view line) {
        std::string text = log.Text();
        size_t count = 0;
        for (size_t at = 0; (at = text.find(line, at)) != text.npos; ++at) ++count;
        times.resize(count, Time::FrameClock());
    };
    ASSERT_TRUE(RunUntil([&] {
        note(closed, "WebSocket closed");
        note(opened, "WebSocket reconnect");
        return opened.size() == 4;
    }));
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(opened[i] - closed[i], i, 0.1);
}

TEST_F(PushChannel, ReportsASignInElsewhere) {
    LogCapture log;
    WebSocketManager& channel = WebSocketManager::Instance();
    channel.ConnectToServer(transport.Token);
    ASSERT_TRUE(RunUntil([&] { return log.Has("WebSocket connected"); }));
    Wait(client.QueryMagicPool());
    EXPECT_FALSE(channel.IsForceLogout);
    Wait(transport.PlatformLogin("Halyard", Credentials("me")));
    EXPECT_TRUE(RunUntil([&] { return channel.IsForceLogout && log.Has("WebSocket closed"); }));
    EXPECT_FALSE(log.Has("WebSocket reconnect") || log.Has("WebSocket error")) << log.Text();
}

TEST_F(PushChannel, LogsOutClientsWithoutASession) {
    LogCapture log;
    WebSocketManager& channel = WebSocketManager::Instance();
    channel.ConnectToServer("no session's");
    EXPECT_TRUE(RunUntil([&] { return channel.IsForceLogout && log.Has("WebSocket closed"); }));
}
