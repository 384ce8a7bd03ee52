#include "core/game/GameData.h"

#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/start/AppLoader.h"
#include "data/ConfigMgr.h"
#include "data/FileUtils.h"
#include "data/PackedCodec.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/DateTime.h"
#include "level/NecessaryLevelData.h"
#include "save/store/DatabaseCheck.h"

namespace {
constexpr const char* k_dataFiles[] = {"lb/goals.bytes",
                                       "lb/levels.bytes",
                                       "lb/matchobjectspritedefs.bytes",
                                       "lb/drawnobjectspriteconfigs.bytes",
                                       "Legacy.json",
                                       "XMas.json",
                                       "World/MapLocation.bytes",
                                       "XMas/MapLocation.bytes",
                                       "pregenerate.bytes"};
}  // namespace

/// They are copied again for every new package. One that was packed anew on this machine keeps its version,
/// so the files' own time counts as the build's.
Task<> GameData::CopyFiles() {
    Shared<FileUtils> files = FileUtils::Instance();
    int64_t newest = 0;
    for (const char* name : k_dataFiles)
        if (int64_t changed = Files::ChangeTicks(Files::Join(Places::Package(), name))) {
            files->RegisterPath(name);
            newest = std::max(newest, changed);
        }
    files->SetVersion(GlobalDefine::Get().hardVersionCode, int(DateTime(newest).ToUnixSeconds()));
    return files->TrySave2DataPath();
}

namespace {
bool CanReadCopies() {
    try {
        ConfigMgr::Instance()->Init();
        std::string levels = Files::Read(FileUtils::Instance()->GetFilePath(NecessaryLevelData::BinPath));
        ByteReader bytes(levels);
        ReadPacked<NecessaryLevelData::File>(bytes);
        return true;
    } catch (const std::exception& error) {
        LogError(std::string("the copied tables can't be read: ") + error.what());
        return false;
    }
}
}  // namespace

Task<> GameData::Load() {
    if (Game::S().IsDataLoaded) co_return;
    co_await CopyFiles();
    if (!CanReadCopies()) {
        FileUtils::Instance()->DropCopies();
        co_await CopyFiles();
        ConfigMgr::Instance()->Init();
    }
    co_await LoadScript::Run();
    Game::S().IsDataLoaded = true;
    DatabaseCheck::StartCheckDBWatchDog();
    AppLoader::RemoveSceneChanged();
}
