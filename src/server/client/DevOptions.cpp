#include "devtools/SROptions.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeveloperPanel.h"
#include "server/client/Fen_Server.h"
#include "server/client/Register.h"
#include "server/client/RequestManager.h"
#include "server/messages/player.pb.h"

namespace {
void SetUnreachable(bool on) {
    if (!SROptions::SetUnreachableServer(on)) return;
    on ? Fen_Server::GetInstance().SetUnreachable() : Fen_Server::GetInstance().SetNormalMode();
}

Task<> MeasureServer() {
    const RequestManager& server = RequestManager::Instance();
    auto report = [](const char* what, double since, const std::optional<std::string>& error) {
        std::string time = std::to_string(int((Time::Reading() - since) * 1000)) + "ms";
        error ? LogError(std::string("HTTP ") + what + " failed: " + *error + " " + time)
              : LogInfo(std::string("HTTP ") + what + " success: " + time);
    };
    double start = Time::Reading();
    auto page = co_await server.SendHttpGetRequest("/mvc/ping");
    report("ping", start, page.error);
    pb::Ping ping;
    ping.set_time((Time::UtcTicks() - Time::k_unixEpochTicks) / 10000);
    start = Time::Reading();
    auto pong = co_await server.SendMessageErr<pb::Pong>("api", ping);
    report("POST", start, pong.error);
}
}  // namespace

void AddServerOptions() {
    using S = SROptions;
    DeveloperPanel::Add("401_网络测试",
                        {{"UseGoogleServer", "使用谷歌作为服务器,模拟国内网络异常",
                          [] { return S::UseUnreachableServer(); }, [](bool on) { SetUnreachable(on); }}});
    DeveloperPanel::Add("204_精灵", {{"TestHttpDelay", "测试http延迟", [] { return MeasureServer(); }}});
    DeveloperPanel::Add("开发测试_网络延迟", {{"NetworkLag", "延迟开启", [] { return S::S().NetworkLag; },
                                               [](bool on) { S::S().SetNetworkLag(on); }},
                                              {"NetWorkLagTime", "延迟时间", Field<&S::NetWorkLagTime>}});
}
