#include "localserver/LocalServer.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>

#include "localserver/Call.h"
#include "localserver/CloudCalls.h"
#include "localserver/Copy.h"
#include "localserver/HttpServer.h"
#include "localserver/Measures.h"
#include "localserver/Pages.h"
#include "localserver/Repair.h"
#include "localserver/Saves.h"
#include "localserver/Sessions.h"
#include "localserver/Support.h"
#include "localserver/Translations.h"

using namespace localserver;

namespace {
constexpr size_t k_longestBody = 16 << 20;    // the largest thing sent is a save
constexpr size_t k_longestMessage = 1 << 20;  // all others wait while one is read
constexpr const char* k_newerTexts = "/obj/check_version_files";

// A column "player" always holds the id that the server assigned, "u12", never the one used to sign in:
// that one is chosen by the player, and may look like another player's id.
constexpr const char* k_schema = R"(
CREATE TABLE IF NOT EXISTS players (number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT UNIQUE, open_id TEXT UNIQUE,
                                    info BLOB, events BLOB);
CREATE TABLE IF NOT EXISTS secrets (player TEXT PRIMARY KEY, hash BLOB);
CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, player TEXT, since INTEGER, next TEXT, ends INTEGER);
CREATE TABLE IF NOT EXISTS saves (id INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT, type INTEGER, time INTEGER,
                                  data TEXT, caps TEXT, save BLOB);
CREATE TABLE IF NOT EXISTS support (id INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT, time INTEGER, isSave INTEGER,
                                    name TEXT, bytes BLOB);
CREATE TABLE IF NOT EXISTS orders (player TEXT, id TEXT, asset INTEGER, feature INTEGER, price INTEGER,
                                   PRIMARY KEY (player, id));
CREATE TABLE IF NOT EXISTS purchases (id INTEGER PRIMARY KEY AUTOINCREMENT, platform TEXT, receipt TEXT, player TEXT,
                                      product TEXT, done INTEGER DEFAULT 0, UNIQUE (platform, receipt));
CREATE TABLE IF NOT EXISTS rewards (player TEXT, id TEXT, message TEXT, command TEXT, argument TEXT,
                                    PRIMARY KEY (player, id));
CREATE TABLE IF NOT EXISTS cloud_keys (id TEXT PRIMARY KEY, token TEXT, player TEXT, ends INTEGER);
CREATE TABLE IF NOT EXISTS objects (bucket TEXT, name TEXT, bytes BLOB, PRIMARY KEY (bucket, name));
CREATE TABLE IF NOT EXISTS measured_purchases (order_id TEXT PRIMARY KEY, report TEXT);
CREATE TABLE IF NOT EXISTS measured_events (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT, report TEXT);
CREATE TABLE IF NOT EXISTS object_notes (bucket TEXT, name TEXT, note TEXT, PRIMARY KEY (bucket, name));
CREATE TABLE IF NOT EXISTS server (id TEXT PRIMARY KEY);
CREATE INDEX IF NOT EXISTS saves_by_player ON saves (player);
CREATE INDEX IF NOT EXISTS support_by_player ON support (player);
CREATE INDEX IF NOT EXISTS purchases_by_player ON purchases (player);
CREATE INDEX IF NOT EXISTS objects_by_name ON objects (name);
DROP TABLE IF EXISTS storage_keys;  -- older ones, by the wrong id; the game asks for others
)";

/// Requests that anybody may send, and whose answer never changes: nothing is newer, nothing is announced,
/// and the game's own films are shown.
const std::map<std::string, std::string> k_openAnswers = {
    {"/mvc/version/IsReview", "false"},
    {"/mvc/version/CheckRewardVideo", "1"},
    {"/mvc/ping", ""},
    {"/mvc/GameVersion.php", "0"},
    {"/mvc/notice/check", "0"},
    {"/fc_db_invalid.db",
     "SQLite format 3, but nothing else of it"},  // for developers: a file as a broken disk leaves it
};

/// Browsers say so themselves. No web page may act for the player, not even one whose host name leads to this
/// machine. An address that the player typed, or that the game opened, doesn't come from a page.
bool IsFromWebPage(const Request& request) {
    std::string host = request.Header("Host"), site = request.Header("Sec-Fetch-Site");
    host.resize(std::min(host.rfind(':'), host.size()));
    return request.HasHeader("Origin") || (host != "127.0.0.1" && host != "localhost") ||
           (!site.empty() && site != "none");
}

/// "Tue, 14 Nov 2023 22:13:20 GMT"
std::string HttpDate(time_t seconds) {
    char text[40];
    tm date{};
    gmtime_r(&seconds, &date);
    return std::string(text, strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", &date));
}

std::vector<std::string> Packages(const LocalServer::Options& options) {
    std::vector<std::string> packages = options.overlays;
    packages.insert(packages.begin(), options.package);
    return packages;
}
}  // namespace

struct LocalServer::Http {
    explicit Http(const LocalServer::Options& options)
        : tables(Packages(options)),
          restored(Repair(FileIn(options.data), k_schema)),
          database(FileIn(options.data)),
          data(options.data),
          package(options.package),
          now(options.now) {
        database.Script(k_schema);
        database.Run("INSERT INTO server SELECT ? WHERE NOT EXISTS (SELECT 1 FROM server)", RandomText());
        copy.emplace(database, mutex, FileIn(options.data));
        http.emplace(HttpServer::Options{options.port, data},
                     [this](std::shared_ptr<Peer> peer) { return Serve(std::move(peer)); });
    }

    static std::string FileIn(const std::string& folder) {
        std::error_code problem;
        std::filesystem::create_directories(folder, problem);
        if (problem) throw std::runtime_error(folder + ": " + problem.message());
        return folder + "/server.db";
    }

    static size_t LongestBody(const std::string& path) {
        for (const char* route : {"/api/", "/mvc/", Measures::k_route, k_newerTexts})
            if (path.starts_with(route)) return k_longestMessage;
        return k_longestBody;
    }
    /// Anything else that strangers send is ignored.
    bool IsBodyWanted(const Request& request) {
        return request.path.starts_with(Measures::k_route) || request.path == k_newerTexts ||
               IsTokenKnown(TokenOf(request));
    }

    int64_t Now() const { return now ? now() : time(nullptr); }

    boost::asio::awaitable<void> Serve(std::shared_ptr<Peer> peer) {
        Response response;
        std::string path;
        std::optional<std::string> greeting;
        try {
            const Request request = co_await peer->ReadHead();
            path = request.path;
            if (IsFromWebPage(request)) throw Refusal{403, "E_HTTP"};
            if (request.HasHeader("Content-Encoding")) throw Refusal{415, "E_HTTP"};
            const Fault fault = FaultOf(path);
            if (fault.delay > 0 && !co_await peer->Wait(Peer::Seconds(fault.delay))) co_return;
            if (fault.drop) co_return;
            if (fault.status) {
                response.status = fault.status;
                response.body = fault.body;
            } else if (path == "/ws") {
                greeting = co_await peer->OpenSocket();
            } else {
                if (peer->HasBody() && IsBodyWanted(request)) co_await peer->ReadBody(LongestBody(path));
                // Otherwise many requests' changes would be read at once, while all wait.
                while (peer->Body().Size() > Spool::k_short && copy->IsBehind())
                    if (!co_await peer->Wait(Peer::Seconds(0.01))) co_return;
                Answer(request, response, peer->Body());
                if (fault.lose) co_return;
            }
        } catch (const Refusal& refusal) {
            response = {refusal.status, "text/plain", refusal.code, {}};
        } catch (const boost::system::system_error&) {
            throw;  // the client is gone
        } catch (const std::exception& error) {
            fprintf(stderr, "local server, %s: %s\n", path.c_str(), error.what());
            response = {500, "text/plain", "", {}};  // any text would make the game end its session
        }
        if (greeting) co_return co_await TellOfSessionsEnd(*peer, *greeting);
        response.headers.emplace_back("Date", HttpDate(Now()));
        co_await peer->Write(std::move(response));
    }

    void Answer(const Request& request, Response& response, const Spool& spool) {
        if (auto open = k_openAnswers.find(request.path); open != k_openAnswers.end()) {
            response.body = open->second;
            return;
        }
        std::lock_guard lock(mutex);
        const std::string body = spool.Read(0, spool.Size());
        if (body.size() < spool.Size()) throw std::runtime_error("the body can't be read back");
        Transaction transaction(database);
        response.body = Route(request, response, body);
        transaction.Commit();
        if (request.path.ends_with(".html")) response.type = "text/html";
        if (database.HasChanges()) copy->Follow(spool.Size() > Spool::k_short);
    }

    /// Keeps a WebSocket open until the player signs in elsewhere, or others need its place. It begins with
    /// the session's token; the server's messages consist of their full name, "|", and their bytes.
    boost::asio::awaitable<void> TellOfSessionsEnd(Peer& peer, const std::string& greeting) {
        const std::string start = "application/proto|";
        bool isOver = !greeting.starts_with(start);
        while (!isOver && IsTokenKnown(greeting.substr(start.size())))
            isOver = !co_await peer.Wait(Peer::Seconds(0.1));
        if (!isOver) {
            pb::LoginEvent event;
            event.set_addr("127.0.0.1");
            event.set_time(Now());
            co_await peer.Send(event.GetTypeName() + "|" + event.SerializeAsString());
        }
        co_await peer.CloseSocket();
    }

    /// The game's settings, if somebody has written any: "settings.json" next to the database.
    std::string Settings() const {
        std::ifstream file(data + "/settings.json");
        return file ? std::string(std::istreambuf_iterator<char>(file), {}) : "{}";
    }

    std::string Route(const Request& request, Response& response, const std::string& body) {
        const std::string& path = request.path;
        if (path == "/obj/load_json") return Settings();
        if (path == k_newerTexts)
            return NewerTexts(data + "/translations", FormValue(body, "hardCore"), FormValue(body, "ver"));
        if (path == "/mvc/version/QueryTimedBundle") return TimedBundles(Now());
        if (path == "/mvc/version/CheckWorldMapEvent") return WorldMapEvents(Now());
        if (path.ends_with("/checkVersion.php")) return "true";
        if (path.ends_with(".html")) return PageOf(package, path, request.Header("Accept-Language"));
        if (path.starts_with("/events/")) return Picture(path);
        if (path.starts_with("/log/act/") || path.starts_with("/app/netlog")) return "";
        if (path.starts_with(Measures::k_route)) return Measures(database).Answer(path, body);
        if (path == "/time") return R"({"status":"ok","responseTimestamp":)" + std::to_string(Now()) + "}";
        if (path == std::string("/sdk/") + k_platform + "/login")
            return SessionsNow().SignIn(request.Value("token"), tables);

        if (path.starts_with(CloudStorage::k_route))
            return CloudStorage(database, Now()).Answer(request, response, body);

        auto answer = playerAnswers.find(path);
        if (answer == playerAnswers.end() && !calls.Knows(path)) throw Refusal{404, "E_NOROUTE"};
        std::string token = TokenOf(request), player = SessionsNow().PlayerOf(token);
        if (answer != playerAnswers.end()) return answer->second({request, response, body, token, player});
        Call call(database, tables, Now(), player);
        bool isJson = request.Header("Content-Type").starts_with("application/json");
        std::string message = calls.Answer(path, call, body, isJson);
        call.Save();
        return message;
    }

    /// An event's picture: "/events/teaser_toys.png" is a file of the package.
    std::string Picture(const std::string& path) const {
        size_t name = path.rfind('/') + 1;
        bool isName = path.find_first_not_of("abcdefghijklmnopqrstuvwxyz_", name) == path.size() - 4;
        std::ifstream file;
        if (isName && path.ends_with(".png")) file.open(package + path, std::ios::binary);
        if (!file.is_open() || name != strlen("/events/")) throw Refusal{404, "E_NOROUTE"};
        return {std::istreambuf_iterator<char>(file), {}};
    }

    static std::string TokenOf(const Request& request) {
        std::string header = request.Header("Authorization");
        return header.starts_with("Bearer ") ? header.substr(7) : "";
    }

    bool IsTokenKnown(const std::string& token) {
        std::lock_guard lock(mutex);
        return SessionsNow().IsKnown(token);
    }

    /// A request of a signed-in player.
    struct Visit {
        const Request& request;
        Response& response;
        const std::string& body;
        const std::string &token, &player;
        std::string Value(const char* name) const { return request.Value(name); }
        std::vector<FormFile> Files() const { return FormFiles(request.Header("Content-Type"), body); }
    };
    const std::map<std::string, std::function<std::string(const Visit&)>> playerAnswers = {
        {"/mvc/test", [this](const Visit& visit) { return SessionsNow().Renew(visit.token); }},
        {"/mvc/error",
         [](const Visit&) -> std::string {
             throw Refusal{400, "E_TEST"};
         }},
        {"/sdk/order/list_undo", [this](const Visit& visit) { return OpenOrders(database, visit.player); }},
        {"/obj/check",
         [this](const Visit& visit) {
             return std::to_string(SavesOf(visit).NextTime(visit.Value("type") == "1", Now()));
         }},
        {"/obj/uploadBody",
         [this](const Visit& visit) {
             return SavesOf(visit).Upload(visit.request.Header("JsonData"), visit.body, Now());
         }},
        {"/obj/fetch", [this](const Visit& visit) { return SavesOf(visit).List(); }},
        {"/obj/download",
         [this](const Visit& visit) {
             int slot = std::atoi(visit.Value("id").c_str());
             return Download(visit, SavesOf(visit).Download(slot, visit.Value("fileName")));
         }},
        {"/obj/download_uid",
         [this](const Visit& visit) { return Download(visit, SavesOf(visit).Download(visit.Value("id"))); }},
        {"/cloud/query",
         [this](const Visit& visit) { return CloudStorage(database, Now()).FindKey(visit.player); }},
        {"/cloud/request",
         [this](const Visit& visit) { return CloudStorage(database, Now()).MakeKey(visit.player); }},
        {"/obj/complete", [](const Visit&) { return "ok"; }},
        {"/mvc/remove",
         [this](const Visit& visit) {
             ForgetPlayer(database, visit.player);
             return "ok";
         }},
        // Player support. The session, not the form, says whose save it is.
        {"/app/checkUploadSavedata.lua",
         [this](const Visit& visit) { return SupportOf(visit).Check(Now()); }},
        {"/app/uploadSavedataPost.lua",
         [this](const Visit& visit) {
             std::string save = FormValue(visit.body, "data");
             if (save.empty()) return "success: there is no save";
             SupportOf(visit).Keep(FormValue(visit.body, "fileName"), "ver:1:" + save, true, Now());
             return "success";
         }},
        {"/app/uploadBinData.lua",
         [this](const Visit& visit) {
             const std::vector<FormFile> files = visit.Files();
             for (const FormFile& file : files)
                 SupportOf(visit).Keep(file.name, std::string(file.content), true, Now());
             return files.empty() ? "nothing came" : "success";
         }},
        {"/app/downloadBinData.lua",
         [this](const Visit& visit) { return SupportOf(visit).Save(visit.request.Header("Path")); }},
        {"/app/upload_exception", [this](const Visit& visit) { return KeepReport(visit); }},
        {"/app/upload_save_file", [this](const Visit& visit) { return KeepReport(visit); }},
        {"/app_GM/uploadFile", [this](const Visit& visit) { return KeepReport(visit); }},
        {"/app_GM/get_user_platform", [](const Visit&) { return std::string(k_platform); }},
        {"/app_GM/auto_savedata/download_savedata",
         [this](const Visit& visit) { return SavesOf(visit).DownloadForDevelopers(visit.Value("md")); }},
        {"/app_GM/reset_event_currency",
         [this](const Visit& visit) {
             Call call(database, tables, Now(), visit.player);
             ClearPoints(call, visit.Value("levelName"));
             call.Save();
             return "ok";
         }},
    };

    Sessions SessionsNow() { return Sessions(database, Now()); }
    Saves SavesOf(const Visit& visit) { return Saves(database, visit.player); }
    Support SupportOf(const Visit& visit) { return Support(database, visit.player); }

    std::string KeepReport(const Visit& visit) {
        for (const FormFile& file : visit.Files())
            SupportOf(visit).Keep(file.name, std::string(file.content), false, Now());
        return "ok";
    }

    static std::string Download(const Visit& visit, const Saves::Stored& stored) {
        visit.response.headers.emplace_back("path", stored.path);
        return stored.save;
    }

    Fault FaultOf(const std::string& path) {
        std::lock_guard lock(faultMutex);
        auto fault = std::find_if(faults.rbegin(), faults.rend(),
                                  [&](const Fault& each) { return path.starts_with(each.route); });
        return fault == faults.rend() ? Fault() : *fault;
    }

    const Calls calls;
    const Tables tables;
    const std::optional<int64_t> restored;
    std::mutex mutex;  // guards the database
    Database database;
    std::optional<Copy> copy;
    const std::string data, package;
    int64_t (*const now)();
    std::mutex faultMutex;
    std::vector<Fault> faults;
    std::optional<HttpServer> http;
};

LocalServer::LocalServer(const Options& options) : m_http(std::make_unique<Http>(options)) {}
LocalServer::~LocalServer() = default;
int LocalServer::Port() const {
    return m_http->http->Port();
}
std::string LocalServer::Address() const {
    return "http://127.0.0.1:" + std::to_string(Port());
}

std::optional<int64_t> LocalServer::Restored() const {
    return m_http->restored;
}

void LocalServer::AddFault(Fault fault) {
    std::lock_guard lock(m_http->faultMutex);
    m_http->faults.push_back(std::move(fault));
}

void LocalServer::EndFaults() {
    std::lock_guard lock(m_http->faultMutex);
    m_http->faults.clear();
}

void LocalServer::EndSessions(const std::string& openId) {
    std::lock_guard lock(m_http->mutex);
    Sessions sessions = m_http->SessionsNow();
    sessions.End(sessions.FindPlayer(openId));
}

void LocalServer::GiveAssets(const std::string& openId, const std::string& asset, int64_t amount) {
    pb::AssetName name;
    if (!pb::AssetName_Parse(asset, &name)) throw std::runtime_error("there is no asset " + asset);
    std::lock_guard lock(m_http->mutex);
    Transaction transaction(m_http->database);
    Call call(m_http->database, m_http->tables, m_http->Now(), m_http->SessionsNow().FindPlayer(openId));
    call.Give(name, amount);
    call.Save();
    transaction.Commit();
}

void LocalServer::GiveReward(const std::string& openId, const std::string& id, const std::string& message,
                             const std::string& command, const std::string& argument) {
    std::lock_guard lock(m_http->mutex);
    AddReward(m_http->database, m_http->SessionsNow().FindPlayer(openId), id, message, command, argument);
}

int64_t LocalServer::CountEvents(const std::string& event, const std::string& key, const std::string& value) {
    std::lock_guard lock(m_http->mutex);
    return Measures(m_http->database).Count(event, key, value);
}
