#include "server/client/FenServerCfg.h"

#include "core/app/SROptions.h"
#include "engine/core/Static.h"
#include "engine/files/Resources.h"

namespace {
struct Loaded {
    std::optional<FenServerCfg> value = Resources::LoadSettings<FenServerCfg>("config/FenServerCfg");
};
}  // namespace

const std::optional<FenServerCfg>& FenServerCfg::Get() {
    return Static<Loaded>().value;
}
bool FenServerCfg::IsDev() {
    return GameDebugHelper::S().isDebugMode && GameDebugHelper::S().isEventDevelopMode;
}
