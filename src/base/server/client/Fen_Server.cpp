#include "server/client/Fen_Server.h"

#include <google/protobuf/map.h>

#include <algorithm>

#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"
#include "server/client/FenServerCfg.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "server/client/SimpleHttpRequestMgr.h"
#include "server/client/WebSocketManager.h"

namespace {
constexpr int k_pings = 5;
constexpr double k_pingTimeout = 15, k_slow = 50;  // seconds, the latter for all pings together

struct State {
    Shared<Fen_Server> instance;
};

/// Returns the seconds until an answer of any kind, 0 if none came.
Task<double> Ping(std::string address) {
    double start = Time::Reading();
    HttpAnswer answer = co_await SendHttp({.url = std::move(address), .timeout = k_pingTimeout});
    co_return answer.HasCome() ? Time::Reading() - start : 0;
}
}  // namespace

Fen_Server& Fen_Server::GetInstance() {
    auto& instance = Static<State>().instance;
    if (!instance) {
        if (!FenServerCfg::Get()) throw InvalidOperation("没有配置网络服务的CONFIG");
        instance = Shared<Fen_Server>::Own(new Fen_Server);
        instance->CheckRRT().Forget();
    }
    return *instance;
}

Fen_Server::Fen_Server()
    : m_newServerCDN(FenServerCfg::Get()->Current().NewCDN), m_isDev(FenServerCfg::IsDev()) {
    RequestManager::Instance().Host = GameServer::Address();
    RequestManager::Instance().Version = std::to_string(GlobalDefine::Get().hardVersionCode);
    WebSocketManager::S().Host = WebSocketManager::AddressOn(GameServer::Address());
    if (GameDebugHelper::S().isDebugMode && SROptions::InitServerTest()) SetUnreachable();
}

void Fen_Server::SetCDNMode() {
    if (m_newServerCDN.empty()) return;
    RequestManager::Instance().Host = m_newServerCDN;
    LoggerManager::Logger().Debug("切换到CDN模式", LoggerManager::NetWorkEventID);
}
void Fen_Server::SetNormalMode() {
    RequestManager::Instance().Host = GameServer::Address();
    LoggerManager::Logger().Debug("切换到正常模式");
}
bool Fen_Server::TryToStart() {
    GameServer::TryAgain();
    if (!GameServer::Problem().empty()) return false;
    SetNormalMode();
    SimpleHttpRequestMgr::Instance().SetHost(GameServer::Address());
    WebSocketManager::S().Host = WebSocketManager::AddressOn(GameServer::Address());
    return true;
}
void Fen_Server::SetUnreachable() {
    RequestManager::Instance().Host = GameServer::k_nowhere;
    LoggerManager::Logger().Debug("切换到谷歌.模拟无法连接的问题");
}

Task<> Fen_Server::CheckRRT() {
    if (m_newServerCDN.empty()) co_return;
    AnalyticsUtils::Debug2ServerTimeStamp("Start CheckRRT");
    double total = 0;
    for (int i = 0; i < k_pings; ++i) {
        double seconds = co_await Ping(RequestManager::Instance().Host + "/mvc/ping");
        if (seconds == 0) {
            SetCDNMode();
            break;
        }
        total += seconds;
    }
    AnalyticsUtils::Debug2ServerTimeStamp("Complete CheckRRT" + ToText(total * 1000));
    if (total > k_slow) SetCDNMode();
}

int64_t Fen_Server::AssetValue(const Assets& assets, std::string name) {
    auto found = assets.find(name);
    if (found == assets.end()) {
        std::ranges::transform(name, name.begin(), toupper);
        found = assets.find(name);
    }
    return found == assets.end() ? 0 : found->second;
}

ServerBalances Fen_Server::AssetsToCurrency(const Assets& assets) {
    auto balance = [&](const char* name) { return int(AssetValue(assets, name)); };
    return {.Sliver = balance("Sliver"),
            .Copper = balance("Copper"),
            .Steam = balance("Steams"),
            .EggStorage = balance("Estore"),
            .Orbs = balance("Machin")};
}
