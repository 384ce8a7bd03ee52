#include "core/game/RemoteGameSettings.h"

#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "server/client/SimpleHttpRequestMgr.h"

namespace {
struct Fetched {
    std::optional<RemoteGameSettings> settings;
};
}  // namespace

Task<std::optional<RemoteGameSettings>> RemoteGameSettings::GetRemoteSettings() {
    auto& settings = Static<Fetched>().settings;
    if (settings) co_return settings;
    auto text = co_await SimpleHttpRequestMgr::Instance().QueryGameConfig();
    if (!text || text->empty() || *text == "null") co_return std::nullopt;
    settings = FromJsonText<RemoteGameSettings>(*text);
    if (!settings) LogError("the remote settings can't be read: " + *text);
    co_return settings;
}
