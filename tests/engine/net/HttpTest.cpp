#include "engine/net/Http.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Shared.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/ObjectStorage.h"
#include "tests/RunUntil.h"
#include "tests/SmallServer.h"

namespace {
/// A server on this machine whose answers repeat the request.
struct Http : testing::Test {
    std::map<std::string, std::string> objects;  // in a small storage
    SmallServer server{[this](const Request& request, const std::string& body) {
        const std::string& path = request.path;
        if (path == "/refused") return Response{.status = 402, .body = "E01"};
        if (path == "/away") {
            std::string other = url;
            other.replace(other.find("127.0.0.1"), 9, "localhost");
            return Response{.status = 302, .headers = {{"Location", other + "/echo"}}};
        }
        if (path == "/slow") std::this_thread::sleep_for(std::chrono::milliseconds(300));
        if (path == "/large") return Response{.body = std::string(8 << 20, 'x')};
        if (path == "/larger") return Response{.body = std::string(65 << 20, 'x')};
        if (path.starts_with("/storage/")) return Store(request, body);
        std::string text = (request.isPost ? "POST " : "GET ") + path;
        if (!request.query.empty()) text += "?" + request.query;
        text += "\n";
        for (const char* name : {"Content-Type", "Version", "Authorization"})
            if (request.HasHeader(name)) text += std::string(name) + ": " + request.Header(name) + "\n";
        return Response{.body = text + body, .headers = {{"Path", "a/b"}}};
    }};
    const std::string url = server.Address();

    Response Store(const Request& request, const std::string& body) {
        std::string name = request.path + "|" + request.Value("name");
        if (request.Header("Key-Id") != "k" || request.Header("Authorization") != "Bearer t")
            return {.status = 403};
        if (request.isPost) objects[name] = body;
        if (!objects.contains(name)) return {.status = 404, .body = "no such thing"};
        return {.body = request.isPost ? "" : objects[name], .headers = {{"ETag", "1"}}};
    }
    static HttpAnswer Send(HttpRequest request) { return Await(SendHttp(std::move(request))); }
};

struct Watcher : Object {
    std::vector<float> seen;
    void Report(float share) { seen.push_back(share); }
};
}  // namespace

TEST_F(Http, EachKindOfRequestArrivesAsSent) {
    EXPECT_EQ(Send({.url = url + "/echo?a=b"}).body, "GET /echo?a=b\n");
    EXPECT_EQ(Send({.url = url + "/echo", .body = std::string("\0\xff", 2)}).body,
              std::string("POST /echo\n\0\xff", 13));
    EXPECT_EQ(Send({.url = url + "/echo", .body = ""}).body, "POST /echo\n");
    EXPECT_EQ(Send({.url = url + "/echo",
                    .headers = {{"Content-Type", "application/proto"}, {"Version", "7"}},
                    .body = "x"})
                  .body,
              "POST /echo\nContent-Type: application/proto\nVersion: 7\nx");
    EXPECT_EQ(Send({.url = url + "/echo", .form = TextPairs{{"log", "a b&c"}, {"uid", "ü"}}}).body,
              "POST /echo\nContent-Type: application/x-www-form-urlencoded\nlog=a+b%26c&uid=%C3%BC");
    const std::string data(3 << 20, 'x');
    HttpAnswer parts = Send({.url = url + "/echo",
                             .parts = {{"data", "7/fc_1.db", "multipart/form-data", data},
                                       {"ex", "7/ex", "multipart/form-data", ""}}});
    for (const char* part :
         {"name=\"data\"; filename=\"7/fc_1.db\"\r\nContent-Type: multipart/form-data\r\n\r\nxxx",
          "name=\"ex\"; filename=\"7/ex\"\r\nContent-Type: multipart/form-data\r\n\r\n\r\n--"})
        EXPECT_NE(parts.body.find(part), std::string::npos) << part;
    EXPECT_TRUE(parts.body.find("\r\n\r\n" + data + "\r\n--") != std::string::npos);
    EXPECT_GT(parts.uploaded, 3 << 20);
    EXPECT_EQ(parts.uploaded, parts.uploadSize);
}

TEST_F(Http, SuccessRefusalAndFailureCanBeToldApart) {
    HttpAnswer good = Send({.url = url + "/echo"});
    EXPECT_EQ(good.status, 200);
    EXPECT_FALSE(good.error);
    EXPECT_EQ(good.Header("pATH"), "a/b");
    EXPECT_FALSE(good.Header("other"));

    HttpAnswer refused = Send({.url = url + "/refused"});
    EXPECT_EQ(refused.status, 402);
    EXPECT_EQ(refused.body, "E01");
    EXPECT_EQ(refused.error, "HTTP/1.1 402 Payment Required");

    LogCapture log;
    Files::Write(Files::Join(Places::Data(), "bundle"), "bytes");
    std::string outside = Places::Data() + "-outside";
    Files::Write(outside, "secret");
    EXPECT_EQ(Send({.url = "file://" + Places::Data() + "/bundle"}).body, "bytes");
    for (const HttpRequest& request :
         {HttpRequest{.url = "http://127.0.0.1:1/"}, HttpRequest{.url = url + "/slow", .timeout = 0.05},
          HttpRequest{.url = url + "/large", .largestAnswer = 1 << 20}, HttpRequest{.url = url + "/larger"},
          HttpRequest{.url = url + std::string("/echo\0?a", 8)}, HttpRequest{.url = ""},
          HttpRequest{.url = "ftp://127.0.0.1/x"}, HttpRequest{.url = "file://" + outside},
          HttpRequest{.url = "file://" + Places::Data() + "/../" + Files::NameOf(outside)},
          HttpRequest{.url = url + "/echo", .headers = {{"Version", "7\r\nAuthorization: x"}}}}) {
        HttpAnswer none = Send(request);
        EXPECT_FALSE(none.HasCome()) << request.url;
        EXPECT_TRUE(none.error && !none.error->empty()) << request.url;
        EXPECT_EQ(none.body, "");
    }
    EXPECT_EQ(log.Text(), "");
    Files::Delete(outside);
}

TEST_F(Http, ADroppedConnectionIsNoAnswer) {
    int listening = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listening, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listening, 1);
    std::thread serving([&] {
        int connection = accept(listening, nullptr, nullptr);
        char request[1000];
        recv(connection, request, sizeof request, 0);
        constexpr std::string_view k_half = "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nhalf";
        send(connection, k_half.data(), k_half.size(), 0);
        close(connection);
    });
    HttpAnswer answer = Send({.url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/"});
    EXPECT_FALSE(answer.HasCome());
    EXPECT_EQ(answer.body, "");
    EXPECT_TRUE(answer.error);
    serving.join();
    close(listening);
}

TEST_F(Http, NoOtherHostGetsTheToken) {
    std::string body =
        Send({.url = url + "/away", .headers = {{"Authorization", "Bearer t"}, {"Version", "7"}}}).body;
    EXPECT_EQ(body, "GET /echo\nVersion: 7\n");
    EXPECT_EQ(WithoutQuery("http://h/sdk/login?token=t"), "http://h/sdk/login");
    LogCapture log;
    for (int i = 0; i < 2; ++i) Send({.url = "http://h.invalid/?token=t", .timeout = 0.2});
    EXPECT_EQ(log.Text(), "Warning: requests to h.invalid go unencrypted\n");
}

TEST_F(Http, ManySimultaneousRequestsAllEndAndInOrder) {
    std::vector<Task<HttpAnswer>> tasks;
    for (int i = 0; i < 200; ++i) tasks.push_back(SendHttp({.url = url + "/echo?" + std::to_string(i)}));
    RunFrame();  // waits for all of them
    for (int i = 0; i < 200; ++i) EXPECT_EQ(tasks[i].Result().body, "GET /echo?" + std::to_string(i) + "\n");
}

TEST_F(Http, ProgressIsReportedOncePerFrame) {
    background::SetInOrder(false);
    auto up = Make<Watcher>(), down = Make<Watcher>();
    Task<HttpAnswer> task = SendHttp({.url = url + "/large",
                                      .onUpload = {Ref<Watcher>(up), &Watcher::Report},
                                      .onDownload = {Ref<Watcher>(down), &Watcher::Report}});
    RunFrame();
    EXPECT_EQ(down->seen.size(), 1u);
    Await(task);
    EXPECT_TRUE(std::ranges::is_sorted(down->seen));
    EXPECT_EQ(down->seen.back(), 1);
    size_t count = down->seen.size();
    RunFrame();
    EXPECT_EQ(down->seen.size(), count);
}

TEST_F(Http, ObjectStorageTellsABadKeyFromAMissingObject) {
    ObjectStorage storage{url + "/storage/", "k", "t"};
    EXPECT_EQ(Await(storage.Put("saves", "7/data bin", std::string("a\0b", 3))).problem,
              StorageProblem::None);
    EXPECT_EQ(Await(storage.Get("saves", "7/data bin")).bytes, std::string("a\0b", 3));
    StorageAnswer missing = Await(storage.Get("saves", "8"));
    EXPECT_EQ(missing.problem, StorageProblem::NoSuchObject);
    EXPECT_EQ(missing.message, "no such thing");
    storage.keyId = "old";
    EXPECT_EQ(Await(storage.Get("saves", "7/data bin")).problem, StorageProblem::BadKey);
    storage.endpoint = "http://127.0.0.1:1";
    EXPECT_EQ(Await(storage.Get("saves", "7")).problem, StorageProblem::Other);
}
