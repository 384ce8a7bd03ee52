#include "engine/net/Http.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Shared.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/ObjectStorage.h"
#include "tests/RunUntil.h"

namespace {
/// A server on this machine whose answers repeat the request.
struct Http : testing::Test {
    httplib::Server server;
    std::thread thread;
    std::string url;

    void SetUp() override {
        auto echo = [](const httplib::Request& request, httplib::Response& response) {
            std::string text = request.method + " " + request.target + "\n";
            for (const char* name : {"Content-Type", "Version", "Authorization"})
                if (request.has_header(name))
                    text += std::string(name) + ": " + request.get_header_value(name) + "\n";
            response.set_content(text + request.body, "text/plain");
            response.set_header("Path", "a/b");
        };
        server.Get("/echo", echo);
        server.Post("/echo", echo);
        server.Post("/form", [](const httplib::Request& request, httplib::Response& response) {
            std::string text;
            for (const auto& [field, part] : request.files)
                text += field + "|" + part.filename + "|" + part.content_type + "|" +
                        std::to_string(part.content.size()) + "\n";
            response.set_content(text, "text/plain");
        });
        server.Get("/refused", [](const httplib::Request&, httplib::Response& response) {
            response.status = 402;
            response.set_content("E01", "text/plain");
        });
        server.Get("/away", [this](const httplib::Request&, httplib::Response& response) {
            std::string other = url;
            response.set_redirect(other.replace(other.find("127.0.0.1"), 9, "localhost") + "/echo");
        });
        server.Get("/slow", [](const httplib::Request&, httplib::Response&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
        });
        server.Get("/large", [](const httplib::Request&, httplib::Response& response) {
            response.set_content(std::string(8 << 20, 'x'), "text/plain");
        });
        server.Get("/larger", [](const httplib::Request&, httplib::Response& response) {
            response.set_content(std::string(65 << 20, 'x'), "text/plain");
        });
        server.set_tcp_nodelay(true);
        server.set_keep_alive_timeout(1);  // this is how long it waits at its end
        int port = server.bind_to_any_port("127.0.0.1");
        url = "http://127.0.0.1:" + std::to_string(port);
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    void TearDown() override {
        server.stop();
        thread.join();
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
    HttpAnswer parts =
        Send({.url = url + "/form",
              .parts = {{"data", "7/fc_1.db", "multipart/form-data", std::string(3 << 20, 'x')},
                        {"ex", "7/ex", "multipart/form-data", ""}}});
    EXPECT_EQ(parts.body, "data|7/fc_1.db|multipart/form-data|3145728\nex|7/ex|multipart/form-data|0\n");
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
    httplib::Server half;
    half.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content_provider(1000, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
            sink.write("half", 4);
            return false;
        });
    });
    int port = half.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { half.listen_after_bind(); });
    HttpAnswer answer = Send({.url = "http://127.0.0.1:" + std::to_string(port) + "/"});
    EXPECT_FALSE(answer.HasCome());
    EXPECT_EQ(answer.body, "");
    EXPECT_TRUE(answer.error);
    half.stop();
    serving.join();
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
    std::map<std::string, std::string> objects;
    auto answer = [&](const httplib::Request& request, httplib::Response& response) {
        std::string name = request.path + "|" + request.get_param_value("name");
        response.set_header("ETag", "1");
        if (request.get_header_value("Key-Id") != "k" ||
            request.get_header_value("Authorization") != "Bearer t") {
            response.status = 403;
        } else if (request.method == "POST") {
            objects[name] = request.body;
        } else if (objects.contains(name)) {
            response.set_content(objects[name], "application/octet-stream");
        } else {
            response.status = 404;
            response.set_content("no such thing", "text/plain");
        }
    };
    server.Get("/storage/.*", answer).Post("/storage/.*", answer);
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
