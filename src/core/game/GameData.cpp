#include "core/game/GameData.h"

#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MatchRecipe.h"

Task<> GameData::Load() {
    if (Game::S().IsDataLoaded) co_return;
    TableValues::Load();
    LootTable::LoadLootTables();
    LootListDefinition::LoadPredefinedBundles();
    co_await LootAdsDefinition::LoadPredefinedBundlesStep(500);
    co_await MatchRecipe::LoadRecipes(500);
    co_await MatchObjectDefinition::LoadMatchObjectDefs(2000);
    Game::S().IsDataLoaded = true;
}
