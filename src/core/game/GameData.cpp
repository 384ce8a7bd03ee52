#include "core/game/GameData.h"

#include "core/app/GlobalDefine.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "data/ConfigMgr.h"
#include "data/FileUtils.h"
#include "engine/files/Files.h"
#include "level/NecessaryLevelData.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"
#include "worldmap/DragonBreedLoader.h"

namespace {
/// The tables of levels are read piece by piece from copies in the player's data.
Task<> LoadLevels() {
    auto files = FileUtils::Instance();
    files->SetVersion(GlobalDefine::Get().hardVersionCode, GlobalDefine::Get().buildTime);
    for (const char* name : {"lb/goals.bytes", "lb/levels.bytes", "lb/matchobjectspritedefs.bytes",
                             "lb/drawnobjectspriteconfigs.bytes", NecessaryLevelData::BinPath})
        files->RegisterPath(name);
    co_await files->TrySave2DataPath();
    ConfigMgr::Instance()->Init();
    NecessaryLevelData::Deserialize(Files::Read(files->GetFilePath(NecessaryLevelData::BinPath)));
}
}  // namespace

Task<> GameData::Load() {
    if (Game::S().IsDataLoaded) co_return;
    TableValues::Load();
    LootTable::LoadLootTables();
    LootListDefinition::LoadPredefinedBundles();
    co_await LootAdsDefinition::LoadPredefinedBundlesStep(500);
    co_await MatchRecipe::LoadRecipes(500);
    co_await MatchObjectDefinition::LoadMatchObjectDefs(2000);
    co_await LoadLevels();
    DragonBreedLoader::Load();
    Game::S().IsDataLoaded = true;
}
