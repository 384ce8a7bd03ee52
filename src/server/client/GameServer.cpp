#include "server/client/GameServer.h"

#include <memory>

#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/Launch.h"
#include "engine/text/DateTime.h"
#include "localserver/LocalServer.h"
#include "server/client/FenServerCfg.h"

namespace {
struct State {
    State() : address(LaunchOptions::Get().server) {
        if (address.empty() && FenServerCfg::Get()) address = FenServerCfg::Get()->Current().NewServer;
        while (address.ends_with('/')) address.pop_back();
        if (!address.empty()) return;
        // By the game's clock: in a headless run that isn't the machine's.
        inside = std::make_unique<LocalServer>(LocalServer::Options{
            .data = Files::Join(Places::Data(), "server"), .package = Places::Package(), .now = [] {
                return DateTime::UtcNow().ToUnixSeconds();
            }});
        address = inside->Address();
    }
    std::string address;
    std::unique_ptr<LocalServer> inside;
};
}  // namespace

const std::string& GameServer::Address() {
    return Static<State>().address;
}
std::string GameServer::AddressOf(std::string_view pathOrAddress) {
    return pathOrAddress.starts_with('/') ? Address() + std::string(pathOrAddress)
                                          : std::string(pathOrAddress);
}
LocalServer* GameServer::Inside() {
    return Static<State>().inside.get();
}
