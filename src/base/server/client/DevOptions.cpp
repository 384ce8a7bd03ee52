#include <google/protobuf/util/json_util.h>

#include "account/AuthMgr.h"
#include "core/app/Deployment.h"
#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Codecs.h"
#include "engine/text/Format.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/Register.h"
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

/// The game's own server: no other may hear the session's token.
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

/// Whether the pages for developers answer, and what they say of the player's platform.
Task<> AskForPlatform(std::string server, std::string host) {
    bool isOwn = server.empty();  // no other may learn the session's token
    HttpRequest request{.url = GameServer::AddressOf(server + "/app_GM/get_user_platform?uid=") +
                               EscapeUrl(AuthMgr::Instance().GetGameAccount().GetPureGameId())};
    if (isOwn) request.headers.emplace_back("Authorization", "Bearer " + RequestManager::Instance().Token);
    if (!host.empty()) request.headers.emplace_back("Host", host);
    HttpAnswer answer = co_await SendHttp(std::move(request));
    LogInfo(answer.error ? "request: " + *answer.error : "request: Success " + answer.body);
}
/// "HOST:PORT" of an address.
std::string HostOf(const std::string& address) {
    size_t start = address.find("://");
    start = start == std::string::npos ? 0 : start + 3;
    return address.substr(start, address.find('/', start) - start);
}
}  // namespace

void AddServerOptions() {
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
