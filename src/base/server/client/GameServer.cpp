#include "server/client/GameServer.h"

#include <memory>

#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/Device.h"
#include "engine/platform/Launch.h"
#include "engine/text/DateTime.h"
#include "localserver/LocalServer.h"
#include "platform/AndroidBridage.h"
#include "popups/RestoreNotice.h"
#include "server/client/FenServerCfg.h"
#include "server/client/RequestManager.h"

namespace {
struct State {
    State() : address(LaunchOptions::Get().server) {
        if (address.empty() && FenServerCfg::IsDev()) {
            AndroidBridage::TryLoadDebugInfo();
            address = GameDebugHelper::S().Debug_Server_Url;
        }
        if (address.empty() && FenServerCfg::Get()) address = FenServerCfg::Get()->Current().NewServer;
        while (address.ends_with('/')) address.pop_back();
        if (address.empty()) Start();
    }
    void Start() {
        DateTime::UtcNow();  // creates the game's clock first, so that it outlives the server, which uses it
        problem.clear();
        try {
            // Uses the game's clock, which in a headless run isn't the machine's.
            inside = std::make_unique<LocalServer>(
                LocalServer::Options{.data = Files::Join(Places::Data(), "server"),
                                     .package = Places::Package(),
                                     .overlays = Places::Overlays(),
                                     .now = [] { return DateTime::UtcNow().ToUnixSeconds(); }});
            address = inside->Address();
            if (auto time = inside->Restored()) RestoreNotice::AddServer(*time);
        } catch (const std::exception& error) {
            problem = error.what();
            address = GameServer::k_nowhere;
            LogError("the game's server can't start: " + problem);
        }
    }
    std::string address, problem;
    std::unique_ptr<LocalServer> inside;
};
}  // namespace

const std::string& GameServer::Address() {
    return Static<State>().address;
}
std::string GameServer::AddressOf(std::string_view pathOrAddress) {
    if (!pathOrAddress.starts_with('/')) return std::string(pathOrAddress);
    const std::string& inUse = RequestManager::Instance().Host;  // empty until the client is created
    return (inUse.empty() ? Address() : inUse) + std::string(pathOrAddress);
}
const std::string& GameServer::Problem() {
    return Static<State>().problem;
}
void GameServer::TryAgain() {
    if (!Problem().empty()) Static<State>().Start();
}
bool GameServer::IsReachable() {
    return !SROptions::UseUnreachableServer() && (Inside() || Device::IsNetworkReachable());
}
Ptr<LocalServer> GameServer::Inside() {
    return Static<State>().inside.get();
}
