#include "worldmap/WorldMapManager.h"

#include "data/ConfigMgr.h"
#include "data/FileUtils.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"

namespace {
struct LoadedWorlds {
    Map<std::string, bool> _levelLoaded;
};
}  // namespace

Task<> WorldMapManager::TryLoadLevels(std::string worldName) {
    auto& loaded = Static<LoadedWorlds>()._levelLoaded;
    if (loaded.Get(worldName)) co_return;
    std::string file = worldName + ".json";
    auto levels =
        FromJsonText<std::vector<std::string>>(Files::Read(FileUtils::Instance()->GetFilePath(file)));
    if (!levels) throw FormatError(file + " is no list of levels");
    co_await ConfigMgr::Instance()->LoadWorldMapLevel(*levels);
    loaded.Set(worldName, true);
}
