#include "localserver/LocalServer.h"

#include <httplib.h>
#include <malloc.h>
#include <sys/socket.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>
#include <thread>

#include "localserver/Call.h"
#include "localserver/CloudCalls.h"
#include "localserver/Connection.h"
#include "localserver/Copy.h"
#include "localserver/Measures.h"
#include "localserver/Pages.h"
#include "localserver/Push.h"
#include "localserver/Repair.h"
#include "localserver/Saves.h"
#include "localserver/Sessions.h"
#include "localserver/Spool.h"
#include "localserver/Support.h"
#include "localserver/Threads.h"
#include "localserver/Translations.h"

using namespace localserver;

namespace {
constexpr size_t k_longestBody = 16 << 20;    // the largest thing sent is a save
constexpr size_t k_longestMessage = 1 << 20;  // all others wait while one is read
constexpr const char* k_newerTexts = "/obj/check_version_files";
constexpr size_t k_mostParts = 16;  // in a form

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
bool IsFromWebPage(const httplib::Request& request) {
    std::string host = request.get_header_value("Host"), site = request.get_header_value("Sec-Fetch-Site");
    host.resize(std::min(host.rfind(':'), host.size()));
    return request.has_header("Origin") || (host != "127.0.0.1" && host != "localhost") ||
           (!site.empty() && site != "none");
}

/// Reads a form that was sent as "name=value&...".
std::string FormValue(const std::string& form, const std::string& name) {
    for (size_t from = 0, end; from < form.size(); from = end + 1) {
        end = std::min(form.find('&', from), form.size());
        size_t value = from + name.size() + 1;
        if (value <= end && form.compare(from, name.size() + 1, name + "=") == 0)
            return httplib::detail::decode_url(form.substr(value, end - value), true);
    }
    return "";
}

/// "Tue, 14 Nov 2023 22:13:20 GMT"
std::string HttpDate(time_t seconds) {
    char text[40];
    tm date{};
    gmtime_r(&seconds, &date);
    return std::string(text, strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", &date));
}

/// The thread's current connection, which the library hides from its handlers.
thread_local Connection* t_connection = nullptr;

std::vector<std::string> Packages(const LocalServer::Options& options) {
    std::vector<std::string> packages = options.overlays;
    packages.insert(packages.begin(), options.package);
    return packages;
}
}  // namespace

struct LocalServer::Http : httplib::Server {
    explicit Http(const LocalServer::Options& options)
        : tables(Packages(options)),
          restored(Repair(FileIn(options.data), k_schema)),
          database(FileIn(options.data)),
          data(options.data),
          package(options.package),
          now(options.now),
          patience(options.patience) {
        database.Script(k_schema);
        database.Run("INSERT INTO server SELECT ? WHERE NOT EXISTS (SELECT 1 FROM server)", RandomText());
        copy.emplace(database, mutex, FileIn(options.data));
        new_task_queue = [this] { return new Threads(isCrowded); };
        set_payload_max_length(k_longestBody);
        // Not the library's own options, which allow two servers to share a port.
        set_socket_options([](socket_t socket) {
            int on = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        });
        set_tcp_nodelay(true);
        set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
            // For a range request, the library builds every range, even if the same one is named many times.
            response.status = IsFromWebPage(request) ? 403 : request.ranges.empty() ? -1 : 416;
            return response.status == -1 ? HandlerResponse::Unhandled : HandlerResponse::Handled;
        });
        set_post_routing_handler([this](const httplib::Request&, httplib::Response& response) {
            response.set_header("Date", HttpDate(Now()));
        });
        // Refusals by the library itself have no code yet.
        set_error_handler([](const httplib::Request&, httplib::Response& response) {
            if (response.body.empty() && !response.has_header("Content-Type"))
                response.set_content("E_HTTP", "text/plain");
        });
        Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            Answer(request, response, nullptr);
        });
        Post(".*", [this](const httplib::Request& request, httplib::Response& response,
                          const httplib::ContentReader& read) { Answer(request, response, &read); });
        port = options.port ? (bind_to_port("127.0.0.1", options.port) ? options.port : -1)
                            : bind_to_any_port("127.0.0.1");
        if (port < 0) throw std::runtime_error("port " + std::to_string(options.port) + " isn't available");
        ::listen(svr_sock_, SOMAXCONN);  // the library lets only five wait
        thread = std::thread([this] { listen_after_bind(); });
        while (!is_running()) std::this_thread::yield();
    }

    ~Http() override {
        {
            std::lock_guard lock(faultMutex);
            stopping = true;
        }
        wake.notify_all();
        stop();
        thread.join();
        copy->Follow();
    }

    static std::string FileIn(const std::string& folder) {
        std::error_code problem;
        std::filesystem::create_directories(folder, problem);
        if (problem) throw std::runtime_error(folder + ": " + problem.message());
        return folder + "/server.db";
    }

    /// One request per connection, as an idle connection would block a thread.
    bool process_and_close_socket(int socket) override {
        bool isDone = false, isClosed = false;
        {
            Connection connection(socket, patience, stopping, isCrowded);
            t_connection = &connection;
            isDone = process_request(connection, true, isClosed, nullptr);
        }
        copy->Follow();  // after the answer, so nobody waits for it
        return isDone;
    }

    static size_t LongestBody(const std::string& path) {
        for (const char* route : {"/api/", "/mvc/", Measures::k_route, k_newerTexts})
            if (path.starts_with(route)) return k_longestMessage;
        return k_longestBody;
    }

    /// A file in a form.
    struct Part {
        std::string name;
        size_t from, size;  // position in the body, which has nothing else then
    };
    void Receive(const httplib::Request& request, const httplib::Response& response,
                 const httplib::ContentReader& read, Spool& body, std::vector<Part>& parts) {
        // Without a length, the library would wait until the connection ends.
        if (!request.has_header("Content-Length") && !request.has_header("Transfer-Encoding")) return;
        // Anything else that strangers send is ignored.
        const bool isForStrangers =
            request.path.starts_with(Measures::k_route) || request.path == k_newerTexts;
        const bool isKept = isForStrangers || IsTokenKnown(TokenOf(request));
        const size_t longest = LongestBody(request.path);
        t_connection->AllowBody();
        size_t size = 0;
        auto take = [&](const char* bytes, size_t count) {
            size += count;
            if (isKept && size <= longest) body.Append(bytes, count);
            if (!parts.empty()) parts.back().size = body.Size() - parts.back().from;
            return true;
        };
        auto takePart = [&](const httplib::MultipartFormData& part) {
            parts.push_back({part.filename, body.Size(), 0});
            return parts.size() <= k_mostParts;
        };
        bool isWhole = request.is_multipart_form_data() ? read(takePart, take) : read(take);
        if (!isWhole) throw Refusal{std::max(response.status, 400), "E_BODY"};
        if (size > longest) throw Refusal{413, "E_BODY"};  // the library only checks a declared length
    }

    /// A long answer is kept on disk until the peer has read it.
    void Give(httplib::Response& response, const std::string& answer, const char* type) const {
        if (answer.size() <= Spool::k_short) return response.set_content(answer, type);
        auto spool = std::make_shared<Spool>(data);
        spool->Append(answer.data(), answer.size());
        response.set_content_provider(
            answer.size(), type, [spool](size_t from, size_t left, httplib::DataSink& sink) {
                std::string piece = spool->Read(from, std::min(left, Spool::k_short));
                return !piece.empty() && sink.write(piece.data(), piece.size());
            });
    }

    int64_t Now() const { return now ? now() : time(nullptr); }

    void Answer(const httplib::Request& request, httplib::Response& response,
                const httplib::ContentReader* read) {
        try {
            if (Disturb(request, response)) return;
            if (request.path == "/ws") return TellOfSessionsEnd(request);
            Spool spool(data);
            std::vector<Part> parts;
            if (read) Receive(request, response, *read, spool, parts);
            std::unique_lock large(largeMutex, std::defer_lock);
            if (spool.Size() > Spool::k_short) {
                large.lock();
                copy->CatchUp();  // otherwise many requests' changes would be read at once, while all wait
                if (spool.Size() > k_longestMessage)
                    malloc_trim(0);  // each thread keeps the memory of its last request
            }
            std::lock_guard lock(mutex);  // from here on, only one request at a time is in memory
            const std::string body = spool.Read(0, spool.Size());
            if (body.size() < spool.Size()) throw std::runtime_error("the body can't be read back");
            Transaction transaction(database);
            std::string answer = Route(request, response, body, parts);
            transaction.Commit();
            Give(response, answer,
                 request.path.ends_with(".html") ? "text/html" : "application/octet-stream");
            std::lock_guard faultLock(faultMutex);
            const Fault* fault = FaultOf(request);
            if (fault && fault->lose) t_connection->Cut();
        } catch (const Refusal& refusal) {
            response.status = refusal.status;
            response.set_content(refusal.code, "text/plain");
        } catch (const std::exception& error) {
            fprintf(stderr, "local server, %s: %s\n", request.path.c_str(), error.what());
            response.status = 500;
            response.set_content("", "text/plain");  // any text would make the game end its session
        }
    }

    /// Uses a connection that stays open until the player signs in elsewhere, or others need its place.
    void TellOfSessionsEnd(const httplib::Request& request) {
        Push push(*t_connection, request.get_header_value("Sec-WebSocket-Key"));
        const std::string token = push.Login();
        while (!token.empty() && !stopping && !isCrowded) {
            if (!IsTokenKnown(token)) {
                pb::LoginEvent event;
                event.set_addr("127.0.0.1");
                event.set_time(Now());
                push.Send(event.GetTypeName(), event.SerializeAsString());
                break;
            }
            if (!push.IsThereAfter(100)) break;
        }
        push.Close();
        t_connection->Cut();  // otherwise the library would answer, too
    }

    /// The game's settings, if somebody has written any: "settings.json" next to the database.
    std::string Settings() const {
        std::ifstream file(data + "/settings.json");
        return file ? std::string(std::istreambuf_iterator<char>(file), {}) : "{}";
    }

    std::string Route(const httplib::Request& request, httplib::Response& response, const std::string& body,
                      const std::vector<Part>& parts) {
        const std::string& path = request.path;
        if (auto open = k_openAnswers.find(path); open != k_openAnswers.end()) return open->second;
        if (path == "/obj/load_json") return Settings();
        if (path == k_newerTexts)
            return NewerTexts(data + "/translations", FormValue(body, "hardCore"), FormValue(body, "ver"));
        if (path == "/mvc/version/QueryTimedBundle") return TimedBundles(Now());
        if (path == "/mvc/version/CheckWorldMapEvent") return WorldMapEvents(Now());
        if (path.ends_with("/checkVersion.php")) return "true";
        if (path.ends_with(".html"))
            return PageOf(package, path, request.get_header_value("Accept-Language"));
        if (path.starts_with("/events/")) return Picture(path);
        if (path.starts_with("/log/act/") || path.starts_with("/app/netlog")) return "";
        if (path.starts_with(Measures::k_route)) return Measures(database).Answer(path, body);
        if (path == "/time") return R"({"status":"ok","responseTimestamp":)" + std::to_string(Now()) + "}";
        if (path == std::string("/sdk/") + k_platform + "/login")
            return SessionsNow().SignIn(request.get_param_value("token"), tables);

        if (path.starts_with(CloudStorage::k_route))
            return CloudStorage(database, Now()).Answer(request, response, body);

        auto answer = playerAnswers.find(path);
        if (answer == playerAnswers.end() && !calls.Knows(path)) throw Refusal{404, "E_NOROUTE"};
        std::string token = TokenOf(request), player = SessionsNow().PlayerOf(token);
        if (answer != playerAnswers.end())
            return answer->second({request, response, body, parts, token, player});
        Call call(database, tables, Now(), player);
        bool isJson = request.get_header_value("Content-Type").starts_with("application/json");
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

    static std::string TokenOf(const httplib::Request& request) {
        std::string header = request.get_header_value("Authorization");
        return header.starts_with("Bearer ") ? header.substr(7) : "";
    }

    bool IsTokenKnown(const std::string& token) {
        std::lock_guard lock(mutex);
        return SessionsNow().IsKnown(token);
    }

    /// A request of a signed-in player.
    struct Visit {
        const httplib::Request& request;
        httplib::Response& response;
        const std::string& body;
        const std::vector<Part>& parts;
        const std::string &token, &player;
        std::string Value(const char* name) const { return request.get_param_value(name); }
        std::string Content(const Part& part) const { return body.substr(part.from, part.size); }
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
             return SavesOf(visit).Upload(visit.request.get_header_value("JsonData"), visit.body, Now());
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
             for (const Part& part : visit.parts)
                 SupportOf(visit).Keep(part.name, visit.Content(part), true, Now());
             return visit.parts.empty() ? "nothing came" : "success";
         }},
        {"/app/downloadBinData.lua",
         [this](const Visit& visit) {
             return SupportOf(visit).Save(visit.request.get_header_value("Path"));
         }},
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
        for (const Part& part : visit.parts)
            SupportOf(visit).Keep(part.name, visit.Content(part), false, Now());
        return "ok";
    }

    static std::string Download(const Visit& visit, const Saves::Stored& stored) {
        visit.response.set_header("path", stored.path);
        return stored.save;
    }

    const Fault* FaultOf(const httplib::Request& request) const {
        auto fault = std::find_if(faults.rbegin(), faults.rend(),
                                  [&](const Fault& each) { return request.path.starts_with(each.route); });
        return fault == faults.rend() ? nullptr : &*fault;
    }
    /// Whether a fault has answered or cut off the request.
    bool Disturb(const httplib::Request& request, httplib::Response& response) {
        std::unique_lock lock(faultMutex);
        const Fault* fault = FaultOf(request);
        if (!fault) return false;
        Fault found = *fault;
        bool stopped = wake.wait_for(lock, std::chrono::duration<double>(found.delay),
                                     [this] { return stopping.load(); });
        if (found.drop || stopped) {
            t_connection->Cut();
            return true;
        }
        if (!found.status) return false;
        response.status = found.status;
        response.set_content(found.body, "application/octet-stream");
        return true;
    }

    const Calls calls;
    const Tables tables;
    const std::optional<int64_t> restored;
    std::mutex largeMutex;  // held while a long body is stored, one at a time
    std::mutex mutex;       // guards the database
    Database database;
    std::optional<Copy> copy;
    const std::string data, package;
    int64_t (*const now)();
    const std::chrono::duration<double> patience;
    int port;

    std::mutex faultMutex;
    std::condition_variable wake;
    std::atomic<bool> stopping = false, isCrowded = false;
    std::vector<Fault> faults;
    std::thread thread;
};

LocalServer::LocalServer(const Options& options) : m_http(std::make_unique<Http>(options)) {}
LocalServer::~LocalServer() = default;
int LocalServer::Port() const {
    return m_http->port;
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
