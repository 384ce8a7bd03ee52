#include <netinet/in.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "data/ExcelTextDatabase.h"
#include "engine/core/Frame.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/ObjectStorage.h"
#include "engine/text/Codecs.h"
#include "localserver/Database.h"
#include "localserver/LocalServer.h"
#include "localserver/Measures.h"
#include "localserver/Share.h"
#include "server/messages/eshop.pb.h"
#include "server/messages/pending.pb.h"
#include "server/messages/platform.pb.h"
#include "server/messages/player.pb.h"
#include "tests/localserver/Client.h"
#include "tests/localserver/ServerProcess.h"
#include "text/LocalizeUpdater.h"

namespace {
std::atomic<int64_t> g_now;
using Numbers = std::map<std::string, int64_t>;

/// A server inside the test, with a clock that is set by hand, and small tables.
struct Server : testing::Test {
    std::string package = Files::Join(Places::Data(), "package"),
                data = Files::Join(Places::Data(), "server");
    std::unique_ptr<LocalServer> server;
    const KeptPort port;
    std::unique_ptr<Client> client;

    void SetUp() override {
        g_now = 1'700'000'000;  // 2023-11-14, 22:13:20
        Files::MakeFolder(package);
        WriteTable("_Data_MagicPool",
                   {{"ID", "PoolLimit", "ChargeByAds", "ChargeBySilver", "LevelUpCost", "UseGoldLeaves"},
                    {"1", "7200", "1800", "5000", "10", "X"},
                    {"2", "14400", "1800", "5000", "", ""}});
        WriteTable("_Data_MagicAction", {{"ID", "Levels"}, {"4", "1800,3600"}, {"5", "1800, 3600"}});
        WriteTable("_Data_Gold_Shop",
                   {{"Save ID", "Cost", "Type", "Currency", "Currency Number", "Limit Number", "CoolDown"},
                    {"silver", "5", "1", "2", "7", "2", "10.5"},
                    {"tree", "90", "2", "", "1", "", ""}});
        WriteTable("_Data_Event_Shop", {{"Cindle ID", "Save ID", "Cost", "Type", "Currency",
                                         "Currency Number", "CostCurrencyType", "Limit Number"},
                                        {"E1", "e1", "30", "1", "5", "4", "EventBonus", "1"},
                                        {"E2", "e2", "3", "2", "", "1", "Silver", ""}});
        WriteTable("_Data_SteamPoint",
                   {{"ID", "Steam", "EggPoint", "OrbPoint", "Cost"}, {"3", "700", "20", "80", "50"}});
        WriteTable("_Data_Gold", {{"Cindle ID", "GooglePlayID", "Tag", "Sliver", "Copper", "First Sliver",
                                   "GoldGear", "SilverGear", "CopperGear", "Daily Silver"},
                                  {"Gold_6", "store.gold6", "1", "10", "100", "5", "", "", "", ""},
                                  {"Gear", "store.gear", "4", "", "", "", "1000", "200", "100", ""},
                                  {"MoonCard_A", "store.card", "0", "", "", "", "", "", "", "3"},
                                  {"MP_Upgrade", "store.pool", "5", "", "", "", "", "", "", ""}});
        Start();
        client = std::make_unique<Client>(server->Address());
        ASSERT_EQ(client->SignIn("me"), 200);
    }
    void WriteTable(const std::string& name, const std::vector<std::vector<std::string>>& lines) {
        ExcelTable table{lines[0], {}};
        for (size_t line = 1; line < lines.size(); line++) table.rows.push_back({int(line), lines[line]});
        Files::Write(Files::Join(package, name + ".bytes"), table.ToBytes());
    }
    void Start() {
        server.reset();
        server = std::make_unique<LocalServer>(LocalServer::Options{
            .data = data, .package = package, .port = port.Number(), .now = [] { return g_now.load(); }});
    }
    /// A connection on which nothing was sent yet.
    int Connect() const {
        int connection = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET,
                            .sin_port = htons(uint16_t(server->Port())),
                            .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return connection;
    }
    /// Sends the bytes, and then nothing more. Returns everything that comes back.
    std::string Exchange(const std::string& bytes) const {
        int connection = Connect();
        send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        shutdown(connection, SHUT_WR);
        std::string answer;
        char part[1000];
        for (ssize_t size; (size = recv(connection, part, sizeof part, 0)) > 0;)
            answer.append(part, size_t(size));
        close(connection);
        return answer;
    }
    std::string Buy(const std::string& receipt, const std::string& product, const std::string& storeId,
                    pb::CLBillValidate* answer = nullptr, const char* platform = "fake") {
        pb::CLBillValidate request;
        request.set_platform(platform);
        request.set_receipt("{\"orderId\":\"" + receipt + "\",\"productId\":\"" + product + "\"}");
        request.set_product_id(storeId);
        Client::Answer reply = client->Post("/api/pb.CLBillValidate", request.SerializeAsString());
        if (answer) EXPECT_TRUE(answer->ParseFromString(reply.body));
        return reply.status == 200 ? "" : reply.body;
    }
    /// The cloud storage, as players access it.
    static ObjectStorage StorageOf(const Client& player, const char* route = "/cloud/request") {
        Client::Answer answer = player.Post(route, "");
        EXPECT_EQ(answer.status, 200) << answer.body;
        Json key = Json::Parse(answer.body);
        return {player.address + "/storage/", key["AccessKeyId"].AsText(), key["SecurityToken"].AsText()};
    }
    static StorageAnswer Wait(const Task<StorageAnswer>& task) {
        for (int i = 0; i < 1000 && !task.IsDone(); ++i) RunFrame();
        return task.Result();
    }
};

void SendAll(int connection, std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t sent = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent <= 0) return;
        bytes.remove_prefix(size_t(sent));
    }
}

/// The megabytes of memory that the process uses.
size_t Memory() {
    size_t all = 0, inMemory = 0;
    std::ifstream("/proc/self/statm") >> all >> inMemory;
    return inMemory * size_t(sysconf(_SC_PAGESIZE)) >> 20;
}

template <class Request>
Request OrderOf(const char* id, int count, int feature = 0) {
    Request request;
    pb::EggOrder* order;
    if constexpr (requires { request.mutable_order_info(); }) {
        request.set_feature_id(feature);
        order = request.mutable_order_info();
    } else {
        order = request.mutable_order();
    }
    order->set_order_id(id);
    order->set_egg_cnt(count);
    order->set_feature_id(feature);
    return request;
}

pb::CLUseFeatureOrder Use(const char* id, int count, int feature) {
    return OrderOf<pb::CLUseFeatureOrder>(id, count, feature);
}
pb::CLStartFeature StartOf(int id, int level) {
    pb::CLStartFeature request;
    request.set_id(id);
    request.set_level(level);
    return request;
}
pb::CLBuyEnergy Energy(pb::BuyCostType type) {
    pb::CLBuyEnergy request;
    request.set_type(type);
    return request;
}
}  // namespace

TEST_F(Server, RefusesWithTheCodesThatTheGameKnows) {
    Client stranger(server->Address());
    struct {
        const char *path, *body;
        int status;
        const char* code;
    } cases[] = {
        {"/sdk/Halyard/login?token={", "", 400, "E_CRED"},
        {"/sdk/Halyard/login?token=%7B%22openid%22:null%7D", "", 400, "E_CRED"},
        {"/mvc/pb.CLUserInfo", "", 401, "E_AUTH"},
        {"/obj/uploadBody", "x", 401, "E_AUTH"},
        {"/api/pb.CLUserInfo", "", 404, "E_NOROUTE"},
        {"/mvc/checkVersion", "", 404, "E_NOROUTE"},
    };
    for (auto& each : cases) {
        Client::Answer answer = stranger.Post(each.path, each.body);
        EXPECT_EQ(answer.status, each.status) << each.path;
        EXPECT_EQ(answer.body, each.code) << each.path;
    }
    EXPECT_EQ(client->Post("/api/pb.CLBonusBuy", "\xff\xff").body, "E_BODY");
    EXPECT_EQ(client->Get("/mvc/" + std::string(100'000, 'x')).body, "E_HTTP");
    EXPECT_EQ(client
                  ->Post("/log/act/main", std::string(100'000, 'x'),
                         "Content-Type: application/x-www-form-urlencoded")
                  .status,
              200);
    EXPECT_EQ(stranger.Get("/event/product/checkVersion.php?version=CN_1").body, "true");
    EXPECT_EQ(stranger.Get("/time").body, R"({"status":"ok","responseTimestamp":1700000000})");
    EXPECT_EQ(stranger.Get("/mvc/ping").Header("Date"), "Tue, 14 Nov 2023 22:13:20 GMT");
}

TEST_F(Server, AnswersJsonWithJson) {
    auto ask = [&](const char* message, const char* body) {
        return client->Post(std::string("/api/pb.") + message, body, "Content-Type: application/json").body;
    };
    EXPECT_EQ(ask("Ping", R"({"time":"5"})"), R"({"time":"1700000000000"})");
    EXPECT_EQ(ask("Ping", R"({"time":)"), "E_BODY");
    EXPECT_EQ(ask("CLGetForbidTime", std::string(100'000, '[').c_str()), "E_BODY");
}

TEST_F(Server, SurvivesInvalidRequests) {
    for (std::string bytes :
         {std::string(10'000, '\0'), std::string("GET /mvc/test HTTP/1.1\r\nAuth"),
          "GET " + std::string(100'000, 'x') + " HTTP/1.1\r\n\r\n",
          std::string("POST /api/pb.CLBonusBuy HTTP/1.1\r\nContent-Length: -1\r\n\r\nx"),
          std::string("POST /api/pb.CLBonusBuy HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\nx"),
          std::string("POST /api/pb.CLBonusBuy HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\nzz\r\nx"),
          std::string("POST /a HTTP/1.1\r\nContent-Type: multipart/form-data\r\nContent-Length: 2\r\n\r\nxy"),
          std::string("GET /obj/download?id=%&fileName=%f%zz HTTP/1.1\r\n\r\n")}) {
        Exchange(bytes);
        EXPECT_EQ(client->Get("/mvc/test").status, 200) << bytes.substr(0, 100);
    }
}

TEST_F(Server, AnswersOneRequestPerConnection) {
    const std::string request = "GET /time HTTP/1.1\r\nHost: localhost\r\n\r\n";
    for (int others : {0, 1, 10'000}) {
        std::string sent = request;
        for (int i = 0; i < others; i++) sent += request;
        std::string answer = Exchange(sent);
        EXPECT_TRUE(answer.starts_with("HTTP/1.1 200") && answer.ends_with("1700000000}")) << answer;
        EXPECT_EQ(answer.rfind("HTTP/1.1"), 0u) << others;
    }
}

TEST_F(Server, ClosesWebSocketsThatSendNonsense) {
    const std::string request =
        "GET /ws HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: MDEyMzQ1Njc4OWFiY2RlZg==\r\n\r\n";
    struct {
        const char* name;
        std::string frame;
    } cases[] = {{"no mask", "\x82\x01x"},
                 {"an unknown kind", "\x87\x81mask!"},
                 {"a message of 2^62 bytes", {"\x82\xff\x40\0\0\0\0\0\0\0mask", 14}},
                 {"no session", "\x82\x81mask!"},
                 {"no session, then no mask", "\x82\x81mask!\x82\x01x"}};
    for (auto& each : cases) {
        int connection = Connect();
        SendAll(connection, request);
        char answer[1000];
        ASSERT_GT(recv(connection, answer, sizeof answer, 0), 0);
        EXPECT_EQ(std::string_view(answer, 12), "HTTP/1.1 101") << each.name;
        SendAll(connection, each.frame);
        EXPECT_EQ(recv(connection, answer, 1, 0), 1) << each.name;
        EXPECT_EQ(answer[0], '\x88') << each.name;  // the end
        close(connection);
    }
    EXPECT_EQ(client->Get("/mvc/test").status, 200);
}

TEST_F(Server, RefusesEndlessBodies) {
    std::string body(65 << 20, 'x');
    EXPECT_EQ(client->Post("/obj/uploadBody", body).status, 413);
    EXPECT_EQ(client->Post("/obj/uploadBody", Gzip(body), "Content-Encoding: gzip").status, 415);
    EXPECT_EQ(client->Post("/obj/uploadBody", body, "Transfer-Encoding: chunked").status, 411);
}

TEST_F(Server, SurvivesChunksInPieces) {
    const std::string request =
        "POST /measures/events HTTP/1.1\r\nHost: localhost\r\nTransfer-Encoding: chunked\r\n\r\n";
    for (const std::vector<std::string>& pieces : {std::vector<std::string>{"0\r\n", "\r", "\n"},
                                                   {"0\r\nLine: " + std::string(70'000, 'x') + "\r\n\r\n"}}) {
        int connection = Connect();
        SendAll(connection, request);
        for (const std::string& piece : pieces) {
            usleep(20'000);  // so that they arrive one by one
            SendAll(connection, piece);
        }
        char answer[13] = "";
        recv(connection, answer, 12, MSG_WAITALL);
        EXPECT_STREQ(answer, "HTTP/1.1 411");
        close(connection);
    }
}

TEST_F(Server, RefusesEndlessHeaders) {
    std::string lines, body(100'000, 'x');
    for (int i = 0; i < 10'000; i++) lines += "Line: " + std::to_string(i) + "\r\n";
    for (const std::string& request :
         {"GET /mvc/ping HTTP/1.1\r\nHost: localhost\r\n" + lines + "\r\n",
          "PUT /mvc/ping HTTP/1.1\r\nHost: localhost\r\nContent-Length: 100000\r\n\r\n" + body}) {
        int connection = Connect();
        SendAll(connection, request);
        char answer[13] = "HTTP/1.1 400";  // or the end, if the server stops reading
        recv(connection, answer, 12, MSG_WAITALL);
        EXPECT_STREQ(answer, "HTTP/1.1 400");
        close(connection);
    }
    // In pieces that end within the end of a line.
    int connection = Connect();
    SendAll(connection, "GET /mvc/ping HTTP/1.1\r\nA:\r");
    std::string piece = "\n";
    for (int i = 0; i < 100; i++) piece += "A:\r\n";
    for (int i = 0; i < 100; i++, usleep(5'000)) SendAll(connection, piece + "A:\r");
    char answer[13] = "";
    recv(connection, answer, 12, MSG_WAITALL);
    EXPECT_STREQ(answer, "HTTP/1.1 400");
    close(connection);
}

TEST_F(Server, SlowConnectionsDontBlockOthers) {
    std::vector<int> slow;
    for (int i = 0; i < 300; i++) slow.push_back(Connect());
    std::atomic<bool> isOver = false;
    std::thread dripping([&] {
        std::string request = "GET /mvc/ping HTTP/1.1\r\nSlow: ";
        for (size_t i = 0; !isOver; i++, usleep(5'000))
            for (size_t each = 0; each < slow.size(); each += 2)  // the others are silent
                send(slow[each], i < request.size() ? &request[i] : "x", 1, MSG_NOSIGNAL);
    });
    EXPECT_EQ(client->Get("/mvc/ping").status, 200);
    auto start = std::chrono::steady_clock::now();
    server.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    isOver = true;
    dripping.join();
    for (int connection : slow) close(connection);
}

TEST_F(Server, UnfinishedBodiesDontFillTheMemory) {
    const std::string body(16 << 20, 'x');
    ObjectStorage storage = StorageOf(*client);
    const std::string request =
        "POST /storage/saves?name=me/data.bin HTTP/1.1\r\nHost: localhost\r\nKey-Id: " + storage.keyId +
        "\r\nAuthorization: Bearer " + storage.token + "\r\nContent-Length: " + std::to_string(body.size()) +
        "\r\n\r\n" + body;
    size_t before = Memory();
    std::vector<int> connections;
    for (int i = 0; i < 20; i++) {
        connections.push_back(Connect());
        SendAll(connections.back(), std::string_view(request.data(), request.size() - 1));
    }
    EXPECT_LT(Memory(), before + 100);
    SendAll(connections[0], "x");
    char answer[13] = "";
    recv(connections[0], answer, 12, MSG_WAITALL);
    EXPECT_STREQ(answer, "HTTP/1.1 200");
    for (int connection : connections) close(connection);
    EXPECT_EQ(Wait(storage.Get("saves", "me/data.bin")).bytes, body);
}

TEST_F(Server, RefusesRequestsFromWebPages) {
    struct {
        const char* header;
        int status;
    } cases[] = {{"Origin: http://elsewhere.example", 403},
                 {"Origin: null", 403},
                 {"Host: elsewhere.example:8080", 403},
                 {"Host: 127.0.0.1.elsewhere.example", 403},
                 {"Sec-Fetch-Site: cross-site", 403},
                 {"Sec-Fetch-Site: none", 200},
                 {"Host: localhost:8080", 200},
                 {"Host: 127.0.0.1", 200}};
    for (auto& each : cases)
        EXPECT_EQ(client->Post("/mvc/test", "", each.header).status, each.status) << each.header;
}

TEST_F(Server, RefusesJsonThatIsNestedTooDeeply) {
    auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    auto measure = [&](size_t depth) {
        return client->Post("/measures/events", R"({"e":"c","d":{"list":)" + nested(depth - 2) + "}}").status;
    };
    EXPECT_EQ(measure(200), 200);
    EXPECT_EQ(measure(201), 400);
    EXPECT_EQ(measure(30'000), 400);
    EXPECT_EQ(Buy("r1\",\"list\":" + nested(100'000) + ",\"end\":\"", "Gold_6", "store.gold6"), "E01");
}

/// No other request is answered while one is read.
TEST_F(Server, ReadsLongListsAndManyNamesQuickly) {
    std::string names = R"({"e":"c","d":{})", list = R"({"e":"c","d":{},"list":[0)";
    for (int i = 0; names.size() < 900'000; ++i) names += ",\"" + std::to_string(i) + "\":0";
    while (list.size() < 900'000) list += ",{}";
    for (const std::string& body : {names + "}", list + "]}"}) {
        auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(client->Post("/measures/events", body).status, 200);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    }
}

TEST_F(Server, ASimilarNameGivesNoAccessToAnotherPlayersData) {
    const std::string file = "vic/tim/data.bin";
    Client victim(server->Address());
    ASSERT_EQ(victim.SignIn("vic/tim", "his secret"), 200);
    const std::string number = victim.Call(pb::CLUserInfo(), "/mvc/").player().user_id();
    server->GiveAssets("vic/tim", "COPPER", 7);
    server->GiveReward("vic/tim", "r1", "a gift", "items", "Flower_1");
    EXPECT_EQ(victim.Post("/obj/uploadBody", "his camp", "JsonData: {}").status, 200);
    std::string path = number + "/1.save";
    ObjectStorage his = StorageOf(victim);
    Wait(his.Put("saves", file, "his cloud"));

    for (const std::string& name : {number, std::string("vic"), file, std::string("vic/tim/")}) {
        SCOPED_TRACE(name);
        Client stranger(server->Address());
        ASSERT_EQ(stranger.SignIn(name), 200);
        ObjectStorage storage = StorageOf(stranger);
        EXPECT_EQ(Wait(storage.Get("saves", file)).problem, StorageProblem::NoSuchObject);
        EXPECT_EQ(Wait(storage.Put("saves", file, "a stranger's")).problem, StorageProblem::NoSuchObject);
        EXPECT_EQ(stranger.Get("/obj/download_uid?id=" + path).status, 404);
        EXPECT_EQ(stranger.Get("/mvc/remove").body, "ok");

        EXPECT_EQ(victim.Assets()["COPPER"], 7);
        EXPECT_EQ(victim.Call(pb::CLPendingCheck()).list_size(), 1);
        EXPECT_EQ(victim.Get("/obj/download_uid?id=" + path).body, "his camp");
        EXPECT_EQ(Wait(his.Get("saves", file)).bytes, "his cloud");
        EXPECT_EQ(stranger.SignIn("vic/tim", "a guess"), 403);
    }
}

TEST_F(Server, ASessionSurvivesAFullDisk) {
    g_now += 3600;
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    auto handler = signal(SIGXFSZ, SIG_IGN);
    rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Client::Answer test = client->Get("/mvc/test");
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
    EXPECT_EQ(test.status, 500);
    EXPECT_EQ(test.body, "") << "if there is a text, the game ends the session";
    EXPECT_EQ(client->Get("/mvc/test").body.size(), 32u);
}

TEST_F(Server, ASecondDeviceEndsTheFirstOnesSession) {
    Client other(server->Address());
    EXPECT_EQ(client->Get("/mvc/test").status, 200);
    other.SignIn("me");
    EXPECT_EQ(client->Get("/mvc/test").body, "E_AUTH");
    EXPECT_EQ(other.Call(pb::CLUserInfo(), "/mvc/").player().game_id(), "1000000001");
    other.SignIn("you");
    EXPECT_EQ(other.Call(pb::CLUserInfo(), "/mvc/").player().game_id(), "1000000002");
    server->EndSessions("you");
    EXPECT_EQ(other.Get("/mvc/test").status, 401);
    EXPECT_EQ(other.Get("/ws").status, 400) << "it isn't a request for a web socket";
}

TEST_F(Server, RenewsATokenAndKeepsTheOldOneUntilTheNewOneIsUsed) {
    EXPECT_EQ(client->Get("/mvc/test").body, "");
    g_now += 3600;
    Client renewed = *client;
    renewed.token = client->Get("/mvc/test").body;
    EXPECT_EQ(renewed.token.size(), 32u);
    // The answer was lost: the game comes back with the old token, however late.
    g_now += 5000;
    EXPECT_EQ(client->Get("/mvc/test").body, renewed.token);
    EXPECT_EQ(renewed.Get("/mvc/test").status, 200);
    g_now += 59;
    EXPECT_EQ(client->Get("/mvc/test").status, 200);
    g_now += 1;
    EXPECT_EQ(client->Get("/mvc/test").status, 401);
    EXPECT_EQ(renewed.Get("/mvc/test").status, 200);
}

TEST_F(Server, KeepsCopiesOfSaves) {
    auto upload = [&](const std::string& save, const char* type = "") {
        return client->Post(
            "/obj/uploadBody", save,
            std::string("JsonData: {") + type + R"("gameData":["4","10"],"gameDataCap":["0"]})");
    };
    EXPECT_EQ(client->Get("/obj/fetch").body, R"({"list":[]})");
    EXPECT_EQ(client->Get("/obj/download?id=7&fileName=").body, "E0");
    EXPECT_EQ(client->Get("/obj/check?type=0").body, "0");
    EXPECT_FALSE(client->Call(pb::CLUserInfo(), "/mvc/").autosavedata());
    std::string first("1\0\xff", 3);
    EXPECT_EQ(upload(first).body, R"({"type":0,"path":"u1/1.save"})");
    EXPECT_TRUE(client->Call(pb::CLUserInfo(), "/mvc/").autosavedata());
    EXPECT_EQ(client->Get("/obj/check?type=0").body, "1700000300");
    EXPECT_EQ(client->Get("/obj/check?type=1").body, "0");
    g_now -= 86400;
    EXPECT_EQ(client->Get("/obj/check?type=0").body, "0") << "the clock was set back";
    g_now += 86400;
    EXPECT_EQ(upload("early").body, "E3");
    EXPECT_EQ(upload("", R"("type":"HAND_SAVE",)").body, "E4");
    EXPECT_EQ(upload("moved", R"("type":"HAND_SAVE",)").body, R"({"type":1,"path":"u1/2.save"})");
    for (int i = 2; i <= 8; i++) {
        g_now += 300;
        EXPECT_EQ(upload(std::to_string(i)).status, 200);
    }
    std::string list = client->Get("/obj/fetch").body;
    EXPECT_TRUE(list.starts_with(
        R"({"list":[{"id":1,"path":"u1/9.save","uTime":1700002100,"gameData":[4,10],"gameDataCap":[0]},{"id":2,)"));
    Start();
    struct {
        const char *path, *save;
    } cases[] = {
        {"/obj/download?id=7&fileName=", "8"},      {"/obj/download?id=2&fileName=", "7"},
        {"/obj/download?id=5&fileName=", "4"},      {"/obj/download?id=6&fileName=u1/2.save", "moved"},
        {"/obj/download?id=8&fileName=", "E0"},     {"/obj/download?id=7&fileName=u2/2.save", "E2"},
        {"/obj/download_uid?id=u1/9.save", "8"},    {"/obj/download_uid?id=u1/1.save", "E0"},
        {"/obj/download_uid?id=../server.db", "E0"}};
    for (auto& each : cases) EXPECT_EQ(client->Get(each.path).body, each.save) << each.path;
    EXPECT_EQ(client->Get("/obj/download?id=7&fileName=").Header("path"), "u1/9.save");
    EXPECT_EQ(client->Get("/app_GM/auto_savedata/download_savedata?uid=1&md=u1/9.save").body,
              R"({"Data":"{\"data\":\"OA==\",\"fullPath\":\"u1/9.save\"}","ErrCode":"","Success":true})");
    Client other(server->Address());
    other.SignIn("you");
    for (const char* path : {"/obj/download_uid?id=", "/app_GM/auto_savedata/download_savedata?uid=1&md="})
        EXPECT_EQ(other.Get(path + std::string("u1/9.save")).body, "E0");
}

TEST_F(Server, KeepsSavesForSupport) {
    EXPECT_EQ(client->Post("/app/uploadSavedataPost.lua", "xdata=0&fileName=form&data=a%2Bb&userID=1").body,
              "success");
    std::string large(100'000, 'x'), parts;
    for (auto& [name, content] :
         {std::pair<std::string, std::string>("one", "1"), {"two", large}, {"none", ""}})
        parts += "--b\r\nContent-Disposition: form-data; name=\"f\"; filename=\"" + name + "\"\r\n\r\n" +
                 content + "\r\n";
    EXPECT_EQ(client
                  ->Post("/app/uploadBinData.lua", parts + "--b--\r\n",
                         "Content-Type: multipart/form-data; boundary=b")
                  .body,
              "success");
    auto save = [&](const char* name) {
        return client->Post("/app/downloadBinData.lua", "", std::string("Path: ") + name).body;
    };
    EXPECT_EQ(save("form"), "ver:1:a+b");
    EXPECT_EQ(save("one"), "1");
    EXPECT_EQ(save("two"), large);
    EXPECT_EQ(save("none"), "");
    EXPECT_EQ(save("three"), "E0");
    // Searching for a long boundary takes seconds.
    std::string boundary(71, 'b');
    EXPECT_EQ(client
                  ->Post("/app/uploadBinData.lua", "--" + boundary + "--\r\n",
                         "Content-Type: multipart/form-data; boundary=" + boundary)
                  .body,
              "E_BODY");
    // A whole database isn't a packed save: it must not come back as the newest one.
    EXPECT_EQ(client
                  ->Post("/app/upload_save_file", parts + "--b--\r\n",
                         "Content-Type: multipart/form-data; boundary=b")
                  .body,
              "ok");
    EXPECT_EQ(save(""), "");
    EXPECT_EQ(save("one"), "1");
}

TEST_F(Server, DeletesAllDataOfAPlayer) {
    auto upload = [](Client& from, const std::string& save) {
        return from.Post("/obj/uploadBody", save, "JsonData: {}").status;
    };
    server->GiveAssets("me", "COPPER", 7);
    server->GiveReward("me", "r1", "a gift", "items", "Flower_1");
    EXPECT_EQ(upload(*client, "the camp of me"), 200);
    Client other(server->Address());
    other.SignIn("you");
    EXPECT_EQ(upload(other, "the camp of you"), 200);

    EXPECT_EQ(client->Get("/mvc/remove").body, "ok");
    EXPECT_EQ(upload(*client, "too late"), 401);
    EXPECT_EQ(other.Get("/obj/download?id=7&fileName=").body, "the camp of you");
    std::string file = Files::Read(data + "/server.db");
    for (const char* trace : {"the camp of me", "a gift", "too late"})
        EXPECT_EQ(file.find(trace), file.npos) << trace;
    client->SignIn("me");
    EXPECT_EQ(client->Get("/obj/fetch").body, R"({"list":[]})");
    EXPECT_EQ(client->Call(pb::CLUserInfo(), "/mvc/").player().assets().at("COPPER"), 0);
}

TEST_F(Server, RunsOneFeatureOfTheMagicPoolAtATime) {
    EXPECT_EQ(client->Refusal(Energy(pb::BY_SILVER)), "M1");
    server->GiveAssets("me", "SLIVER", 20);
    pb::CLBuyEnergy bought = client->Call(Energy(pb::BY_SILVER));
    EXPECT_EQ(bought.info().current_energy(), 5000);
    EXPECT_EQ(bought.assets().at("SLIVER"), 12);
    client->Call(Energy(pb::BY_ADVERT));
    EXPECT_EQ(client->Call(Energy(pb::BY_ADVERT)).info().current_energy(), 7200);
    EXPECT_EQ(client->Refusal(Energy(pb::BY_ADVERT)), "M5");

    EXPECT_EQ(client->Refusal(Use("a", 1, 4)), "M1");
    pb::CLStartFeature started = client->Call(StartOf(4, 2));
    EXPECT_EQ(started.remain(), 3600);
    EXPECT_EQ(started.info().current_energy(), 3600);
    EXPECT_EQ(started.info().expiration(), g_now + 3600);
    EXPECT_EQ(client->Refusal(StartOf(5, 1)), "M1");
    EXPECT_EQ(client->Refusal(Use("a", 1, 5)), "M2");

    pb::CLUseFeature use;
    use.set_id(4);
    std::string ticket = client->Call(use).info().tickets(0);
    EXPECT_NE(client->Call(use).info().tickets(0), ticket);
    use.set_ticket(ticket);
    EXPECT_EQ(client->Call(use).info().tickets(0), ticket);
    pb::CLConsumeTicket spend;
    spend.set_ticket(ticket);
    EXPECT_EQ(client->Call<pb::DBMagicPool>(spend).tickets_size(), 1);

    // One minute per egg; the last one takes the rest.
    EXPECT_EQ(client->Call(Use("a", 10, 4)).remain_time(), 3000);
    EXPECT_EQ(client->Call(Use("a", 10, 4)).remain_time(), 3000);
    g_now += 2910;
    EXPECT_EQ(client->Refusal(Use("b", 3, 4)), "M0");
    pb::CLUseFeatureOrder last = client->Call(Use("b", 2, 4));
    EXPECT_EQ(last.remain_time(), 0);
    EXPECT_EQ(last.pool_info().active_feature(), -1);
    EXPECT_EQ(client->Call(OrderOf<pb::CLRefundFeatureOrder>("b", 2, 4)).pool_info().current_energy(), 3690);

    EXPECT_EQ(client->Call<pb::DBMagicPool>(pb::CLRaiseCeiling()).current_energy(), 14400);
    EXPECT_NE(client->Refusal(pb::CLRaiseCeiling()), "");
    EXPECT_EQ(client->Call(StartOf(5, 1)).remain(), 1800);
    g_now += 1800;
    EXPECT_EQ(client->Call(pb::CLQueryMagicPool()).info().active_feature(), -1);
    client->Call(StartOf(5, 1));
    EXPECT_EQ(client->Call<pb::DBMagicPool>(pb::CLStopFeature()).active_feature(), -1);
    EXPECT_EQ(client->Refusal(StartOf(9, 1)), "M2");
}

TEST_F(Server, MagicStartedWithTheClockAheadLastsNoLonger) {
    constexpr int64_t k_year = 365 * 86400;
    server->GiveAssets("me", "SLIVER", 8);
    client->Call(Energy(pb::BY_SILVER));
    g_now += k_year;
    client->Call(StartOf(4, 2));
    g_now -= k_year;
    EXPECT_EQ(client->Call(pb::CLQueryMagicPool()).remain(), 3600);
    g_now += 1800;
    EXPECT_EQ(client->Call(pb::CLQueryMagicPool()).remain(), 1800);
    g_now += 1800;
    EXPECT_EQ(client->Call(pb::CLQueryMagicPool()).info().active_feature(), -1);
}

TEST_F(Server, RefundsOrdersWhoseEffectWasNeverSaved) {
    EXPECT_EQ(client->Refusal(OrderOf<pb::CLMakeOrb>("m1", 5)), "E4");
    server->GiveAssets("me", "STEAMS", 20);
    server->GiveAssets("me", "MACHIN", 100);
    EXPECT_EQ(client->Refusal(OrderOf<pb::CLMakeOrb>("m1", -5)), "E1");
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(client->Call(OrderOf<pb::CLMakeOrb>("m1", 5)).assets().at("STEAMS"), 15);
    EXPECT_EQ(client->Call(OrderOf<pb::CLMergeOrb>("m2", 60)).assets().at("MACHIN"), 40);
    pb::CLCostMachine sort;
    sort.set_flow_id("orb_sort_1");
    for (int i = 0; i < 2; i++) EXPECT_EQ(client->Call(sort).assets().at("MACHIN"), 30);
    server->GiveAssets("me", "SLIVER", 8);
    client->Call(Energy(pb::BY_SILVER));
    client->Call(StartOf(5, 1));
    EXPECT_EQ(client->Call(Use("o1", 6, 5)).remain_time(), 1440);

    Start();
    pb::CLUncompleteEggOrder settle;
    settle.add_make_orders("m1");
    settle.add_make_orders("late");
    settle.add_merge_orders("m2");
    settle.add_add_orders("o1");
    for (int i = 0; i < 2; i++) {
        pb::CLUncompleteEggOrder settled = client->Call(settle);
        EXPECT_EQ(settled.assets().at("STEAMS"), 20);
        EXPECT_EQ(settled.assets().at("MACHIN"), 90);
        EXPECT_EQ(settled.pool_info().expiration(), g_now + 1800);
    }
    EXPECT_EQ(client->Refusal(OrderOf<pb::CLMakeOrb>("late", 5)), "E1");
    pb::CLRecoveryFlow recover;
    recover.add_ids("orb_sort_1");
    EXPECT_EQ(client->Call(recover).assets().at("MACHIN"), 100);
    EXPECT_EQ(client->Refusal(sort), "E1");
}

TEST_F(Server, NeitherRefundsNorRepeatsCompletedOrders) {
    server->GiveAssets("me", "SLIVER", 8);
    client->Call(Energy(pb::BY_SILVER));
    client->Call(StartOf(4, 1));
    EXPECT_EQ(client->Call(Use("egg", 10, 4)).remain_time(), 1200);
    pb::CLCompleteEggOrder complete;
    complete.set_order_id("egg");
    pb::CLUncompleteEggOrder settle;
    settle.add_egg_orders("egg");
    for (int i = 0; i < 2; i++) client->Call<pb::DBMagicPool>(complete);
    EXPECT_EQ(client->Call(settle).pool_info().expiration(), g_now + 1200);
    EXPECT_EQ(client->Refusal(Use("egg", 10, 4)), "M1");
}

TEST_F(Server, OpensTheEggStorageCellByCell) {
    pb::CLUnlockCell cell;
    cell.set_cell_index(23);
    EXPECT_EQ(client->Refusal(cell), "E2");
    EXPECT_EQ(client->Refusal(pb::CLUnlockEggStorage()), "E4");
    server->GiveAssets("me", "STEAMS", 1250);
    server->GiveAssets("me", "ESTORE", 4);
    EXPECT_EQ(client->Call(pb::CLUnlockEggStorage()).assets().at("STEAMS"), 650);
    EXPECT_EQ(client->Call(pb::CLUnlockEggStorage()).assets().at("STEAMS"), 650);
    EXPECT_EQ(client->Call(pb::CLUnlockMachine()).assets().at("STEAMS"), 50);
    pb::CLUnlockCell opened = client->Call(cell);
    EXPECT_EQ(opened.storage().size(), 23);
    EXPECT_EQ(opened.assets().at("ESTORE"), 1);
    cell.set_cell_index(25);
    EXPECT_EQ(client->Refusal(cell), "E4");
    cell.set_cell_index(40);
    EXPECT_EQ(client->Refusal(cell), "E3");
    cell.set_cell_index(5);
    EXPECT_EQ(client->Call(cell).storage().size(), 23);

    server->GiveAssets("me", "ESTORE", 4);
    cell = OrderOf<pb::CLUnlockCell>("paid", 50);
    for (int size : {24, 25}) {
        cell.set_cell_index(size);
        EXPECT_EQ(client->Call(cell).storage().size(), 24) << "each order opens its cells only once";
    }
    pb::CLUnlockOrders known;
    known.add_orders("paid");
    known.add_orders("lost");
    EXPECT_EQ(client->Call(known).ret_orders_size(), 1);
    cell.mutable_order()->set_order_id("lost");
    EXPECT_EQ(client->Refusal(cell), "E1") << "it comes too late, so nobody pays for it";
}

TEST_F(Server, DeliversEachPurchaseOnce) {
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6", nullptr, "google"), "E01");
    EXPECT_EQ(Buy("", "Gold_6", "store.gold6"), "E01");
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gear"), "E02");
    pb::CLBillValidate first, again;
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6", &first), "");
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6", &again), "");
    EXPECT_FALSE(first.purchase().transaction_id().empty());
    EXPECT_EQ(again.purchase().transaction_id(), first.purchase().transaction_id());
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6", &again, "taptap"), "");
    EXPECT_EQ(again.purchase().transaction_id(), first.purchase().transaction_id());
    EXPECT_EQ(Buy("r1", "Gear", "store.gear"), "E03");
    Client other(server->Address());
    other.SignIn("you");
    std::swap(*client, other);
    EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6"), "E03");
    std::swap(*client, other);
    pb::CLBillComplete complete;
    complete.set_transaction_id(first.purchase().transaction_id());
    client->Call(complete);
    for (const char* store : {"fake", "local", "taptap"})
        EXPECT_EQ(Buy("r1", "Gold_6", "store.gold6", nullptr, store), "E03") << store;
    EXPECT_EQ(Buy("r2", "Gold_6", "store.gold6"), "");
    EXPECT_EQ(Buy("r3", "Gear", "store.gear"), "");
    EXPECT_EQ(client->Assets(),
              (Numbers{{"SLIVER", 25}, {"COPPER", 200}, {"STEAMS", 1000}, {"ESTORE", 200}, {"MACHIN", 100}}));
    EXPECT_EQ(Buy("r4", "MP_Upgrade", "store.pool"), "");
    EXPECT_EQ(client->Call(pb::CLQueryMagicPool()).info().current_energy(), 14400);
}

TEST_F(Server, MonthCardsPayOnceADay) {
    EXPECT_EQ(Buy("c1", "MoonCard_A", "store.card"), "");
    pb::CLMonthCardCollectAll paid = client->Call(pb::CLMonthCardCollectAll());
    ASSERT_EQ(paid.list_size(), 1);
    EXPECT_EQ(paid.assets().at("SLIVER"), 3);
    EXPECT_EQ(paid.db().list(0).collected(0), "2023-11-14");
    EXPECT_EQ(client->Call(pb::CLMonthCardCollectAll()).list_size(), 0);
    g_now += 2 * 3600;
    EXPECT_EQ(client->Call(pb::CLMonthCardCollectAll()).list_size(), 1);
    EXPECT_EQ(Buy("c2", "MoonCard_A", "store.card"), "");
    auto card = client->Call(pb::CLUserInfo(), "/mvc/").monthcard().list(0);
    EXPECT_EQ(card.bgn_time().seconds(), 1'700'000'000);
    EXPECT_EQ(card.end_time().seconds(), 1'699'920'000 + 60 * 86400);  // midnight
    g_now = card.end_time().seconds();
    EXPECT_EQ(client->Call(pb::CLMonthCardCollectAll()).list_size(), 0);
}

TEST_F(Server, SellsForTheCurrenciesItKeeps) {
    pb::CLBonusBuy buy;
    buy.set_id("silver");
    EXPECT_EQ(client->Refusal(buy), "E2");
    server->GiveAssets("me", "COPPER", 50);
    pb::CLBonusBuy bought = client->Call(buy);
    EXPECT_EQ(bought.assets().at("COPPER"), 45);
    EXPECT_EQ(bought.assets().at("SLIVER"), 7);
    EXPECT_EQ(client->Refusal(buy), "E3");  // for the next ten seconds
    g_now += 10;
    client->Call(buy);
    g_now += 10;
    EXPECT_EQ(client->Refusal(buy), "E3");  // forever
    auto player = client->Call(pb::CLUserInfo(), "/mvc/").player();
    EXPECT_EQ(player.counts().at("silver"), 2);
    EXPECT_EQ(player.stamps().at("silver"), 1'700'000'010);
    buy.set_id("none");
    EXPECT_EQ(client->Refusal(buy), "E1");

    std::string ticket = client->Call(pb::CLBuyAdvert()).ticket_id();
    EXPECT_TRUE(ticket.starts_with("ads_") && ticket.rfind('_') == 3);
    EXPECT_EQ(client->Assets()["COPPER"], 39);
    EXPECT_EQ(client->Call(pb::CLRetrieveTickets()).tickets(0), ticket);
    pb::CLDelTicket spend;
    spend.set_ticket_id(ticket);
    EXPECT_TRUE(client->Call(spend).result());
    EXPECT_FALSE(client->Call(spend).result());

    EXPECT_EQ(client->Call(pb::CLGetForbidTime()).left(), 0);
    for (int i = 1; i <= 7; i++)
        EXPECT_EQ(client->Call(pb::CLAddForbidTime()).left(), std::min(i, 6) * 8 * 3600);
}

TEST_F(Server, EachLandGivesCopperOnce) {
    pb::CLAddLandScore lands;
    (*lands.mutable_lands())["premium_land"] = true;
    (*lands.mutable_lands())["premium_land_2b"] = false;
    EXPECT_EQ(client->Call(lands).score(), 20);
    EXPECT_EQ(client->Call(lands).score(), 0);
    (*lands.mutable_lands())["premium_land_2b"] = true;
    EXPECT_EQ(client->Call(lands).score(), 20);
    EXPECT_EQ(client->Assets()["COPPER"], 40);
}

TEST_F(Server, APlayersListsDontGrowForever) {
    WriteTable("_Data_WelcomeBack",
               {{"Reward", "Days Away", "Object ID", "Amount", "Message"}, {"1", "1", "star", "2", "Hello"}});
    Start();
    server->GiveAssets("me", "STEAMS", 20);
    client->Call(OrderOf<pb::CLMakeOrb>("paid", 5));
    int known = 0;
    auto lands = [&](int count) {
        pb::CLAddLandScore request;
        while (count-- > 0)
            (*request.mutable_lands())[std::string(count > 0 ? 100 : 0, 'x') + std::to_string(known++)] =
                true;
        return request;
    };
    EXPECT_EQ(client->Refusal(lands(localserver::share::k_longestList + 1)), "E_BODY")
        << "other players would have to wait";
    const pb::CLAddLandScore first = lands(1);
    EXPECT_EQ(client->Call(first).score(), 20);
    for (int count : {1000, 50, 1}) {  // until there is no room at all
        std::string refusal;
        for (int i = 0; i < 1000 && refusal.empty(); i++) refusal = client->Refusal(lands(count));
        EXPECT_EQ(refusal, "E_FULL");
    }
    EXPECT_EQ(client->Call(first).score(), 0) << "this one has already been counted";
    g_now += 30 * 86400;
    client->SignIn("me");
    EXPECT_EQ(client->Assets()["STEAMS"], 15) << "the player can sign in";
    server->GiveAssets("me", "STEAMS", 1000);

    localserver::Database(Files::Join(data, "server.db"))
        .Run(
            "WITH RECURSIVE each(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM each WHERE n < ?)"
            " INSERT INTO orders SELECT 'u1', n, 0, 0, 0 FROM each",
            localserver::share::k_orders);
    EXPECT_EQ(client->Refusal(OrderOf<pb::CLMakeOrb>("new", 5)), "E1");
    pb::CLUncompleteEggOrder settle;
    for (const char* order : {"paid", "new"}) settle.add_make_orders(order);
    EXPECT_EQ(client->Call(settle).assets().at("STEAMS"), 1020)
        << "otherwise the game would ask again and again";
    EXPECT_EQ(client->Refusal(OrderOf<pb::CLMakeOrb>("paid", 5)), "E1");
}

TEST_F(Server, APlayersFilesCantTakeAllTheRoom) {
    ObjectStorage storage = StorageOf(*client);
    const std::string large(15 << 20, 'x');
    auto put = [&](const std::string& name) { return Wait(storage.Put("any", "me/" + name, large)).message; };
    for (const char* name : {"1", "2", "3", "4", "4"}) EXPECT_EQ(put(name), "");
    EXPECT_EQ(put("5"), "E_FULL");
    EXPECT_EQ(client->Post("/obj/uploadBody", large, "JsonData: {}").body, "E_FULL");
    EXPECT_EQ(client->Post("/obj/uploadBody", "a camp", "JsonData: {}").status, 200);
    EXPECT_EQ(Wait(storage.Get("any", "me/1")).bytes, large);
    Client other(server->Address());
    other.SignIn("me/too");
    EXPECT_EQ(Wait(StorageOf(other).Put("any", "me/too/1", large)).message, "");
}

TEST_F(Server, KeepsTheCurrencyOfAnEvent) {
    auto keyed = [](auto request, int64_t stamp = 5) {
        request.set_levelname("fair");
        request.set_eventid("fair_1");
        request.set_stamp(stamp);
        return request;
    };
    auto gain = keyed(pb::CLAddCurrency());
    gain.set_amount(100);
    gain.set_id("EC_1");
    EXPECT_EQ(client->Call(gain).data().amount(), 100);
    EXPECT_EQ(client->Refusal(gain), "E1");

    pb::CLBuyEventCharger charge;
    *charge.mutable_order() = keyed(pb::EventChargerOrder());
    charge.mutable_order()->set_orderid("Charger_1");
    charge.mutable_order()->set_route(3);
    for (int i = 0; i < 2; i++) {
        pb::CLBuyEventCharger charged = client->Call(charge);
        EXPECT_EQ(charged.error(), "");
        EXPECT_EQ(charged.score().amount(), 50);
        EXPECT_EQ(charged.score().count(), 1);
        EXPECT_EQ(charged.assets().at("STEAMS"), 700);
    }
    gain.set_id("EC_2");
    gain.set_amount(10);
    client->Call(gain);

    pb::CLBuyOrder buy;
    buy.mutable_order()->set_orderid("o1");
    buy.mutable_order()->set_eventid("fair_1");
    buy.mutable_order()->set_stamp(5);
    buy.mutable_order()->set_productid("none");
    EXPECT_EQ(client->Refusal(buy), "E1");
    buy.mutable_order()->set_productid("E2");
    EXPECT_EQ(client->Refusal(buy), "E2");
    buy.mutable_order()->set_productid("E1");
    for (int i = 0; i < 2; i++) {
        pb::CLBuyOrder bought = client->Call(buy);
        EXPECT_EQ(bought.order().orderstatus(), 1);
        EXPECT_EQ(bought.score().amount(), 30);
    }
    buy.mutable_order()->set_orderid("o2");
    EXPECT_EQ(client->Refusal(buy), "E3");
    EXPECT_EQ(client->Call(pb::CLGetOrders()).orders_size(), 1);
    pb::CLDelOrder done;
    done.set_order_id("o1");
    client->Call(done);  // not delivered
    EXPECT_EQ(client->Call(keyed(pb::CLGetCurrency())).data().amount(), 60);
    client->Call(buy);
    done.set_order_id("o2");
    done.set_success(true);
    client->Call(done);
    EXPECT_EQ(client->Assets()["COPPER"], 4);
    for (const char* over : {"o1", "o2"}) {  // a repeated request finally arrives
        buy.mutable_order()->set_orderid(over);
        buy.mutable_order()->set_productid("E2");
        EXPECT_EQ(client->Refusal(buy), "E1");
    }
    charge.mutable_order()->set_orderid("Charger_2");
    EXPECT_EQ(client->Call(charge).error(), "E2");
    EXPECT_EQ(client->Call(keyed(pb::CLGetCurrency(), 6)).data().amount(), 0);  // the event's next run
}

TEST_F(Server, AnEventRunsEveryDayAndRestocksEachWeek) {
    Files::MakeFolder(Files::Join(package, "events"));
    Files::Write(Files::Join(package, "events/Calendar.json"),
                 R"([{"from": 0, "days": 3, "record": {"Name": "fair", "MinGameCodeVer": 7}},
                     {"from": 3, "days": 2, "record": {"Name": "moon"}},
                     {"from": 5, "days": 2, "record": {"Name": "kettle"}}])");
    Start();
    constexpr int64_t k_day = 86400, k_monday = 1'699'833'600;  // 2023-11-13
    struct Case {
        int64_t now, start, end;
        const char *running, *announced;
    };
    for (const Case& each : {Case{k_monday, 0, 3, "fair_2023-11-13", "moon_2023-11-16"},
                             {k_monday + 3 * k_day - 1, 0, 3, "fair_2023-11-13", "moon_2023-11-16"},
                             {k_monday + 3 * k_day, 3, 5, "moon_2023-11-16", "kettle_2023-11-18"},
                             {k_monday + 7 * k_day - 1, 5, 7, "kettle_2023-11-18", "fair_2023-11-20"}}) {
        g_now = each.now;
        pb::CLEventListConfig events = client->Call(pb::CLEventListConfig(), "/mvc/");
        ASSERT_EQ(events.list_size(), 2);
        Json announced = Json::Parse(events.list(0)), running = Json::Parse(events.list(1));
        EXPECT_EQ(announced["ID"].AsText(), each.announced);
        EXPECT_EQ(announced["StartDateTimestamp"].AsInt(), k_monday + each.end * k_day);
        EXPECT_EQ(running["ID"].AsText(), each.running);
        EXPECT_EQ(running["TeaserStartDateTimestamp"].AsInt(), k_monday + (each.start - 1) * k_day);
        EXPECT_EQ(running["StartDateTimestamp"].AsInt(), k_monday + each.start * k_day);
        EXPECT_EQ(running["EndDateTimestamp"].AsInt(), k_monday + each.end * k_day);
    }
    pb::CLQueryEventByName named;
    named.set_name("fair");
    EXPECT_EQ(Json::Parse(client->Call(named, "/mvc/").data())["MinGameCodeVer"].AsInt(), 7);
    named.set_name("fairy");
    EXPECT_EQ(client->Call(named, "/mvc/").data(), "");

    auto buy = [&](int64_t start, const char* id) {
        pb::CLAddCurrency gain;
        gain.set_levelname("fair");
        gain.set_eventid("fair_" + std::to_string(start));
        gain.set_stamp(start);
        gain.set_amount(100);
        gain.set_id(id);
        if (std::string refusal = client->Refusal(gain); !refusal.empty()) return refusal;
        pb::CLBuyOrder order;
        order.mutable_order()->set_orderid(id);
        order.mutable_order()->set_eventid(gain.eventid());
        order.mutable_order()->set_stamp(start);
        order.mutable_order()->set_productid("E1");
        return client->Refusal(order);
    };
    auto bought = [&] { return client->Call(pb::CLUserInfo(), "/mvc/").player().counts().count("e1"); };
    EXPECT_EQ(buy(k_monday, "a"), "");
    EXPECT_EQ(buy(k_monday, "b"), "E3");
    EXPECT_EQ(bought(), 1u);
    g_now = k_monday + 7 * k_day;
    EXPECT_EQ(bought(), 0u);
    EXPECT_EQ(buy(k_monday + 7 * k_day, "c"), "");
    EXPECT_EQ(buy(k_monday, "d"), "E1") << "that run is over";
    EXPECT_EQ(buy(k_monday + 7 * k_day, "e"), "E3");

    auto points = [&](int64_t start) {
        pb::CLGetCurrency request;
        request.set_levelname("fair");
        request.set_eventid("fair_" + std::to_string(start));
        request.set_stamp(start);
        return client->Call(request).data().amount();
    };
    int earned = points(k_monday + 7 * k_day);
    ASSERT_GT(earned, 0);
    Client other(client->address);
    other.SignIn("other");
    for (const char* page :
         {"/app_GM/reset_event_currency?levelName=fair", "/app_GM/reset_event_currency?levelName=ball"})
        EXPECT_EQ(other.Get(page).status, 200);
    client->Get("/app_GM/reset_event_currency?levelName=ball");
    EXPECT_EQ(points(k_monday + 7 * k_day), earned) << "a reset for another player or level changes nothing";
    g_now = k_monday + 364 * k_day;  // the device's clock is ahead for a while
    EXPECT_EQ(points(k_monday + 364 * k_day), 0);
    g_now = k_monday + 8 * k_day;
    EXPECT_EQ(points(k_monday + 7 * k_day), earned);
    EXPECT_EQ(bought(), 1u);
    client->Get("/app_GM/reset_event_currency?levelName=fair");
    EXPECT_EQ(points(k_monday + 7 * k_day), 0);

    for (const char* damaged : {"[{", "{}", "7", R"([{"from": "x", "record": 7}, null])"}) {
        Files::Write(Files::Join(package, "events/Calendar.json"), damaged);
        Start();
        client->Call(pb::CLEventListConfig(), "/mvc/");
        EXPECT_EQ(client->Call(named, "/mvc/").data(), "") << damaged;
    }
}

TEST_F(Server, ServesThePicturesOfEventsAndNoOtherFiles) {
    Files::MakeFolder(Files::Join(package, "events"));
    Files::Write(Files::Join(package, "events/teaser_fair.png"), "a picture");
    Files::Write(Files::Join(package, "secret.png"), "a secret");
    EXPECT_EQ(client->Get("/events/teaser_fair.png").body, "a picture");
    for (const char* path : {"/events/none.png", "/events/../secret.png", "/events/%2e%2e/secret.png",
                             "/events/..%2fsecret.png", "/events/Calendar.json", "/events/.png", "/events/"})
        EXPECT_EQ(client->Get(path).status, 404) << path;
    std::string parts = "Range: bytes=0-";
    for (int i = 0; i < 1000; i++) parts += ",0-";  // the picture, a thousand times
    EXPECT_EQ(client->Post("/events/teaser_fair.png", "", parts).body, "a picture");
}

TEST_F(Server, ServesNewerTexts) {
    client->token.clear();  // the game asks before anyone signs in
    auto ask = [&](const std::string& build, const std::string& version) {
        return client
            ->Post("/obj/check_version_files", "hardCore=" + build + "&ver=" + version,
                   "Content-Type: application/x-www-form-urlencoded")
            .body;
    };
    EXPECT_EQ(ask("17", ""), "false");
    std::string folder = Files::Join(data, "translations/17");
    Files::MakeFolder(folder);
    Files::Write(Files::Join(folder, "Script.csv"), "Term,en,de\nPlay,Go,Los\n");
    std::string answer = ask("17", "old");
    ASSERT_TRUE(answer.starts_with("true;"));
    size_t end = answer.find(';', 5);
    std::string version = answer.substr(5, end - 5);
    auto tables = LocalizeUpdater::ReadPayload(*UnpackLz4(std::string_view(answer).substr(end + 1)));
    EXPECT_EQ(tables, (LocalizeUpdater::Tables{{"Script", "Term,en,de\nPlay,Go,Los\n"}}));
    EXPECT_EQ(ask("17", version), "false");
    for (const char* build : {"18", "", "../translations/17", "17/."})
        EXPECT_EQ(ask(build, ""), "false") << build;
    Files::Write(Files::Join(folder, "Misc.csv"), "Term,en\n");
    EXPECT_TRUE(ask("17", version).starts_with("true;"));
}

TEST_F(Server, ShowsItsPagesInTheVisitorsLanguage) {
    Files::MakeFolder(Files::Join(package, "terms"));
    Files::Write(Files::Join(package, "terms/Pages.csv"),
                 "Term,en,de,pt,zh-CN,zh-TW\nHints_1,Wait.,Warte.,Espere.,等,等等\nAges_1,8,8,8,8,8\n");
    struct {
        const char *language, *word;
    } cases[] = {{"de", "Warte."},       {"de-AT,de;q=0.9,en;q=0.8", "Warte."},
                 {"pt-BR", "Espere."},   {"zh", "等"},
                 {"zh-Hant-HK", "等等"}, {"zh-TW", "等等"},
                 {"fr", "Wait."},        {"", "Wait."}};
    for (auto& [language, word] : cases)
        EXPECT_TRUE(client->Post("/tips.html", "", std::string("Accept-Language: ") + language)
                        .body.ends_with("\n<p>" + std::string(word) + "</p>"))
            << language;
    EXPECT_EQ(client->Get("/none.html").status, 404);
}

TEST_F(Server, ListsRewardsUntilTheyAreConfirmed) {
    server->GiveReward("me", "r1", "Hello", "Item", R"([{"id":"tree","num":2}])");
    for (int i = 0; i < 2; i++) EXPECT_EQ(client->Call(pb::CLPendingCheck()).list(0).cmd(), "Item");
    pb::CLPendingDone done;
    done.set_id("r1");
    client->Call(done);
    EXPECT_EQ(client->Post("/api/pb.CLPendingCheck", "").body, "");
}

TEST_F(Server, RewardsPlayersWhoWereAwayForLong) {
    WriteTable("_Data_WelcomeBack", {{"Reward", "Days Away", "Object ID", "Amount", "Message"},
                                     {"1", "1", "star", "2", "Hello"},
                                     {"2", "14", "sun", "3", "Hello"},
                                     {"3", "14", "moon", "1", "Hello"}});
    Start();
    constexpr int64_t k_day = 86400, k_earlier = 8 * 3600;
    const char* who = "me";
    auto after = [&](int64_t seconds) {
        g_now += seconds;
        client->SignIn(who);
        client->Call(pb::CLUserInfo(), "/mvc/");
        std::string all;
        auto waiting = client->Call(pb::CLPendingCheck());
        for (const pb::ServerReward& reward : waiting.list()) all += reward.data();
        return all;
    };
    const std::string sun = R"([{"id":"sun","num":3}])", moon = R"([{"id":"moon","num":1}])",
                      star = R"([{"id":"star","num":2}])";
    EXPECT_EQ(after(k_day - k_earlier - 1), "");
    EXPECT_EQ(after(14 * k_day), sun);
    EXPECT_EQ(after(14 * k_day - k_earlier - 1), sun + star);
    EXPECT_EQ(after(k_day - k_earlier), sun + star) << "each gift is sent only once";
    EXPECT_EQ(after(20 * k_day), sun + star + moon);
    EXPECT_EQ(after(20 * k_day), sun + star + moon) << "the player has received all of them";
    who = "you";
    EXPECT_EQ(after(900 * k_day), "");
    EXPECT_EQ(after(-900 * k_day), "") << "the clock was ahead at the first visit";
    EXPECT_EQ(after(14 * k_day), sun);
    EXPECT_EQ(after(k_day / 2), sun);
    EXPECT_EQ(after(14 * k_day - k_earlier - 1), sun + star) << "the player came back that evening";
}

TEST_F(Server, GivesFrequentPlayersOnePresentPerDay) {
    WriteTable("_Data_WelcomeBack", {{"Reward", "Days Away", "Object ID", "Amount", "Message"},
                                     {"1", "1", "star", "2", "Hello"},
                                     {"2", "1", "sun", "3", "Hello"},
                                     {"3", "1", "moon", "1", "Hello"},
                                     {"4", "1", "tree", "1", "Hello"}});
    Start();
    for (int hours : {12, 8}) {
        client->SignIn("each " + std::to_string(hours));
        for (int passed = 0; passed <= 72; passed += hours) {
            auto info = client->Call(pb::CLUserInfo(), "/mvc/");
            EXPECT_EQ(info.player().last_login().seconds(), g_now);
            g_now += hours * 3600;
        }
        EXPECT_EQ(client->Call(pb::CLPendingCheck()).list_size(), 3) << hours;
    }
}

TEST_F(Server, KeepsObjectsForWhoeverHoldsTheKey) {
    EXPECT_EQ(client->Post("/cloud/query", "").status, 402) << "there is no key yet";
    ObjectStorage storage = StorageOf(*client);
    EXPECT_EQ(StorageOf(*client, "/cloud/query").keyId, storage.keyId);

    std::string name = "me/data.bin", bytes("a\0b", 3);
    EXPECT_EQ(Wait(storage.Get("saves", name)).problem, StorageProblem::NoSuchObject);
    std::string old = Wait(storage.Put("saves", name, "old", "", ObjectStorage::k_none)).version;
    EXPECT_EQ(Wait(storage.Put("saves", name, "other", "", ObjectStorage::k_none)).problem,
              StorageProblem::Changed);
    std::string version = Wait(storage.Put("saves", name, bytes, "new", old)).version;
    EXPECT_EQ(Wait(storage.Put("saves", name, "late", "", old)).problem, StorageProblem::Changed);
    EXPECT_EQ(Wait(storage.Get("saves", name)).bytes, bytes);
    StorageAnswer head = Wait(storage.Head("saves", name));
    EXPECT_EQ(head.bytes + head.note + head.version, "new" + version);
    EXPECT_EQ(Wait(storage.Get("others", name)).problem, StorageProblem::NoSuchObject);

    client->SignIn("somebody else");
    ObjectStorage other = StorageOf(*client);
    EXPECT_EQ(Wait(other.Get("saves", name)).problem, StorageProblem::NoSuchObject);
    other.keyId = storage.keyId;
    EXPECT_EQ(Wait(other.Get("saves", name)).problem, StorageProblem::BadKey);
    g_now += 3600;
    EXPECT_EQ(Wait(storage.Get("saves", name)).problem, StorageProblem::BadKey);
}

TEST_F(Server, LosesNothingIfItsFileIsDamagedOrGone) {
    std::string file = Files::Join(data, "server.db");
    const int64_t begun = time(nullptr);
    int copper = 0;
    EXPECT_FALSE(server->Restored());
    for (std::string damaged : {"no database", "", "gone"}) {
        SCOPED_TRACE(damaged);
        std::string save = "a save" + damaged;
        client->Post("/obj/uploadBody", save, "JsonData: {}");
        server->GiveAssets("me", "COPPER", 7);
        server.reset();
        damaged == "gone" ? Files::Delete(file) : Files::Write(file, damaged);
        Start();
        EXPECT_GE(server->Restored().value_or(0), begun);
        EXPECT_EQ(client->Get("/obj/download?id=7").body, save);
        EXPECT_EQ(client->Assets()["COPPER"], copper += 7) << "the session continues, too";
        EXPECT_EQ(Client(server->Address()).SignIn("me", "a guess"), 403);
        if (damaged == "no database") EXPECT_EQ(Files::Read(file + ".damaged"), damaged);
        g_now += 1000;  // time for the next save
    }
}

TEST_F(Server, WithoutACopyKeepsWhatCanStillBeRead) {
    std::string file = Files::Join(data, "server.db");
    server->GiveAssets("me", "COPPER", 5);
    for (auto& [table, copper] : {std::pair("saves", 5), std::pair("players", 0)}) {
        server.reset();
        Files::Delete(file + ".ok");
        int64_t page = 0;
        {
            localserver::Database database(file);
            localserver::Rows rows =
                database.Query("SELECT rootpage FROM sqlite_master WHERE name = ?", std::string(table));
            ASSERT_TRUE(rows.Next());
            page = rows.Int(0);
        }
        std::string bytes = Files::Read(file);
        Files::Write(file, bytes.replace(size_t(page - 1) * 4096, 4096, 4096, '\xff'));
        Start();
        EXPECT_EQ(server->Restored(), 0);
        EXPECT_EQ(client->SignIn("me"), 200) << table;
        EXPECT_EQ(client->Assets()["COPPER"], copper) << table;
    }
}

TEST_F(Server, SimulatesFaultsOnRequest) {
    server->AddFault({.route = "/mvc/", .status = 400, .body = "E9"});
    server->AddFault({.route = "/mvc/test", .drop = true});
    EXPECT_EQ(client->Get("/mvc/test").status, 0);
    EXPECT_EQ(client->Get("/mvc/ping").body, "E9");
    server->EndFaults();
    server->AddFault({.delay = 0.2});
    std::vector<std::thread> threads;
    std::atomic<int> answered = 0;
    for (int i = 0; i < 200; i++)
        threads.emplace_back([&] { answered += client->Get("/mvc/test").status == 200; });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(answered, 200);
    // Stopping does not wait for slow answers.
    server->AddFault({.delay = 25});
    std::thread waiting([&] { EXPECT_EQ(client->Get("/mvc/test").status, 0); });
    usleep(100'000);
    server.reset();
    waiting.join();
}

TEST(ServerProgram, LosesNothingWhenKilled) {
    ServerProcess server(Places::Data());
    Client client(server.Start());
    ASSERT_EQ(client.SignIn("me"), 200);
    client.Call(pb::CLAddForbidTime());
    EXPECT_EQ(client.Post("/obj/uploadBody", "save", "JsonData: {}").status, 200);
    server.Kill();
    EXPECT_EQ(client.Get("/mvc/test").status, 0);
    server.Start();
    EXPECT_EQ(client.Get("/mvc/test").status, 200);
    EXPECT_GT(client.Call(pb::CLGetForbidTime()).left(), 7 * 3600);
    EXPECT_EQ(client.Get("/obj/download?id=7&fileName=").body, "save");

    // Not even if its file is lost, as the copy is updated after each answer.
    std::string file = Files::Join(Places::Data(), "server.db");
    client.Call(pb::CLAddForbidTime());
    auto isCopied = [&] {
        localserver::Database copy(file + ".ok"), original(file);
        constexpr const char* k_info = "SELECT info FROM players";
        localserver::Rows copied = copy.Query(k_info), written = original.Query(k_info);
        return copied.Next() && written.Next() && copied.Text(0) == written.Text(0);
    };
    for (int i = 0; i < 3000 && !isCopied(); i++) usleep(10'000);
    server.Kill();
    Files::Delete(file);
    server.Start();
    EXPECT_GT(client.Call(pb::CLGetForbidTime()).left(), 15 * 3600);
}

TEST_F(Server, AcceptsMeasurementsFromAnybody) {
    Client stranger(server->Address());
    for (const char* log : {"/log/act/main", "/app/netlog", "/app/netlog_goal"})
        EXPECT_EQ(stranger.Post(log, "log=a&uid=u1").status, 200) << log;
    EXPECT_EQ(stranger.Post("/measures/events", R"({"e":"c","d":{"ev":"merge"},"p":{"level":"L1"}})").body,
              "ok");
    EXPECT_EQ(stranger.Post("/measures/events", R"({"e":"l","d":{}})").body, "ok");
    EXPECT_EQ(server->CountEvents("merge", "level", "L1"), 1);
    EXPECT_EQ(server->CountEvents("merge", "level", "L2"), 0);
    EXPECT_EQ(server->CountEvents("l"), 1);
    for (const char* body : {"", "[", "7", "{}", R"({"e":1,"d":{}})", R"({"e":"c","d":7})"})
        EXPECT_EQ(stranger.Post("/measures/events", body).status, 400) << body;
    EXPECT_EQ(stranger.Post("/measures/events", std::string(2 << 20, ' ')).status, 413);
    std::string device = R"({"device_id2":"abc"})",
                known = stranger.Post("/measures/api/user/init", device).body;
    EXPECT_GT(Json::Parse(known)["data"]["id"].AsInt(), 0);
    EXPECT_EQ(stranger.Post("/measures/api/user/init", device).body, known);
}

TEST_F(Server, KeepsEachPurchaseOnceAndOnlyTheNewestEvents) {
    localserver::Database database(Files::Join(data, "server.db"));
    localserver::Measures measures(database);
    localserver::Transaction transaction(database);
    for (int i = 0; i < 10'100; ++i) measures.Answer("/measures/events", R"({"e":"l","d":{}})");
    EXPECT_EQ(measures.Count("l", "", ""), 10'000);
    measures.Answer("/measures/api/product/pay_report", R"({"order_id":"a"})");
    measures.Answer("/measures/api/product/restore_pay_report", R"([{"order_id":"a"},{"order_id":"b"}])");
    auto kept = [&] {
        localserver::Rows rows = database.Query("SELECT COUNT(*) FROM measured_purchases");
        return rows.Next() ? rows.Int(0) : 0;
    };
    EXPECT_EQ(kept(), 2);
    transaction.Commit();
    // Anybody may send them.
    const std::string report = "/measures/api/product/restore_pay_report";
    EXPECT_EQ(client->Post(report, R"({"order_id":")" + std::string(10'000, 'x') + "\"}").status, 500);
    for (int i = 0; i < 11; i++) {
        std::string batch;
        for (int n = 0; n < 1000; n++)
            batch += (n ? "," : "") + (R"({"order_id":")" + std::to_string(i * 1000 + n)) + "\"}";
        EXPECT_EQ(client->Post(report, "[" + batch + "]").status, i < 9 ? 200 : 500);
    }
    EXPECT_EQ(kept(), 9002);
}
