#include <google/protobuf/util/json_util.h>

#include "account/AuthMgr.h"
#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "devtools/Register.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/script/Console.h"
#include "engine/text/Codecs.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "server/client/WebSocketManager.h"
#include "server/messages/player.pb.h"

namespace {
void SetUnreachable(bool on) {
    if (!SROptions::SetUnreachableServer(on)) return;
    on ? Fen_Server::GetInstance().SetUnreachable() : Fen_Server::GetInstance().SetNormalMode();
}

std::string Since(double start) {
    return ToText(int((Time::Reading() - start) * 1000)) + "ms  ";
}

/// Only the game's own server: no other may see the session's token.
Task<> MeasureServer() {
    const RequestManager& server = RequestManager::Instance();
    double start = Time::Reading();
    auto [page, error] = co_await server.SendHttpGetRequest("/mvc/ping");
    LogInfo(error ? "HTTP ping failed: " + *error : "HTTP ping success: " + Since(start) + *page);
    pb::Ping ping;
    ping.set_time((Time::UtcTicks() - Time::k_unixEpochTicks) / 10000);
    HttpRequest request{.url = server.Host + "/api/pb.Ping",
                        .headers = {{"Content-Type", "application/json"}}};
    if (!server.Token.empty()) request.headers.emplace_back("Authorization", "Bearer " + server.Token);
    google::protobuf::util::MessageToJsonString(ping, &request.body.emplace());
    start = Time::Reading();
    HttpAnswer pong = co_await SendHttp(std::move(request));
    if (pong.error)
        LogError(Format("HTTP POST failed err={0} ret={1}", *pong.error, pong.body));
    else
        LogInfo("HTTP POST success: " + Since(start) + " " + pong.body);
}

/// Checks whether the pages for developers answer, and what they say about the player's platform.
Task<> AskForPlatform(std::string server, std::string host) {
    bool isOwn = server.empty();  // no other server may see the session's token
    HttpRequest request{.url = GameServer::AddressOf(server + "/app_GM/get_user_platform?uid=") +
                               EscapeUrl(AuthMgr::Instance().GetGameAccount().GetPureGameId())};
    if (isOwn) request.headers.emplace_back("Authorization", "Bearer " + RequestManager::Instance().Token);
    if (!host.empty()) request.headers.emplace_back("Host", host);
    HttpAnswer answer = co_await SendHttp(std::move(request));
    LogInfo(answer.error ? "request: " + *answer.error : "request: Success " + answer.body);
}
/// An address's "HOST:PORT".
std::string HostOf(const std::string& address) {
    size_t start = address.find("://");
    start = start == std::string::npos ? 0 : start + 3;
    return address.substr(start, address.find('/', start) - start);
}

/// Causes trouble with the built-in server: "server refuse /obj/ 500 E2", "server delay /sdk/ 2", "server
/// drop /", "server lose /api/", and "server works" to stop it; "server late 3" delays all good answers by
/// three seconds of play, and "server elsewhere" signs the player in on another device. Also "server give
/// STEAMS 600", which the game sees with the next balances, and "server send Flower_3 2", which waits for the
/// player when the camp opens, like any other reward: "server reward COMMAND DATA".
void TroubleServer(const std::vector<std::string>& words) {
    LocalServer& server = *GameServer::Inside();
    const std::string& what = words.at(0);
    RequestManager& requests = RequestManager::Instance();
    if (what == "works") {
        requests.DelayTime = -1;
        return server.EndFaults();
    }
    if (what == "late") return void(requests.DelayTime = Parse<float>(words.at(1)));
    if (what == "give")
        return server.GiveAssets(AuthMgr::Instance().GetUserId(), words.at(1), Parse<int>(words.at(2)));
    if (what == "send") {
        std::string objects = "[{\"id\":\"" + words.at(1) + "\",\"num\":" + words.at(2) + "}]";
        return server.GiveReward(AuthMgr::Instance().GetUserId(), words.at(1), words.at(1), "Item", objects);
    }
    if (what == "reward") {
        const std::string &command = words.at(1), data = words.size() > 2 ? words[2] : "";
        return server.GiveReward(AuthMgr::Instance().GetUserId(), command + data, command, command, data);
    }
    if (what == "elsewhere") return server.EndSessions(AuthMgr::Instance().GetUserId());
    LocalServer::Fault fault{.route = words.at(1), .drop = what == "drop", .lose = what == "lose"};
    if (what == "delay") fault.delay = Parse<double>(words.at(2));
    if (what == "refuse") {
        fault.status = Parse<int>(words.at(2));
        fault.body = words.at(3);
    }
    server.AddFault(fault);
}
}  // namespace

void AddServerOptions() {
    Console::AddCommand("server", &TroubleServer);
    using S = SROptions;
    DeveloperPanel::Add("401_网络测试",
                        {{"NetworkPlaceholder", "占位用,无作用", [] {}},
                         {"UseGoogleServer", "使用谷歌作为服务器,模拟国内网络异常",
                          [] { return S::UseUnreachableServer(); }, [](bool on) { SetUnreachable(on); }},
                         {"ConnectPushChannel", "连接推送通道", [] {
                              const std::string& token = RequestManager::Instance().Token;
                              WebSocketManager::Instance().ConnectToServer(token);
                          }}});
    DeveloperPanel::Add("204_精灵", {{"TestHttpDelay", "测试http延迟", [] { return MeasureServer(); }}});
    DeveloperPanel::Add("开发测试_网络延迟", {{"NetworkLag", "延迟开启", [] { return S::S().NetworkLag; },
                                               [](bool on) { S::S().SetNetworkLag(on); }},
                                              {"NetWorkLagTime", "延迟时间", Field<&S::NetWorkLagTime>},
                                              {"Placement_devnet", "占位", [] {}}});
    DeveloperPanel::Add(
        "开发测试",
        {{"RequestGameFen", "请求测试服", [] { return AskForPlatform(Deployment::Get().testServer, ""); }},
         {"RequestGameFenWithHost", "请求测试服_Host",
          [] { return AskForPlatform(Deployment::Get().testServer, HostOf(Deployment::Get().adminServer)); }},
         {"EnterEmptyScene", "请求管理服",
          [] { return AskForPlatform(Deployment::Get().adminServer, ""); }}});
}
