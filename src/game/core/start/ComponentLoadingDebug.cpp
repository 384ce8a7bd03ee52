#include "core/start/ComponentLoadingDebug.h"

#include <fmt/format.h>

#include "engine/core/Waits.h"
#include "engine/templates/SceneLoader.h"
#include "save/support/Logger.h"

namespace {
Task<> Watch(std::string scene, double seconds, std::string report) {
    co_await DelayUnscaled(seconds);
    if (Scenes::Active() == scene)
        Logger::UploadException(report, fmt::format("{} still shows after {} s", scene, seconds), false);
}
}  // namespace

void ComponentLoadingDebug::EnterAppLoader() {
    Watch(Scenes::Active(), 6, "AppLoaderTimeout").Forget();
}
void ComponentLoadingDebug::EnterGameLoader() {
    Watch(Scenes::Active(), 13, "GameLoaderTimeout").Forget();
}
