#include "worldmap/Register.h"

#include "engine/core/ComponentType.h"
#include "engine/script/Console.h"
#include "save/engine/SaveFileKind.h"
#include "worldmap/Component_MapStarSet.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/DragonBreedLoader.h"
#include "worldmap/MapLocationViewMgr.h"
#include "worldmap/MapScenery.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

void RegisterWorldMap() {
    DragonBreedLoader::Register();
    RegisterComponent<WorldMapManager>();
    RegisterComponent<WorldMapLocation>();
    RegisterComponent<MapLocationView>();
    RegisterComponent<MapLocationViewMgr>();
    RegisterComponent<MapStitches>();
    RegisterComponent<MapCloud>();
    RegisterComponent<Component_MapStarPair>();
    RegisterComponent<Component_MapStarSet>();
    RegisterComponent<CampMapStarTally>();
    RegisterComponent<Component_NGUI_ToUnlockCamp>();
    RegisterComponent<Component_NGUI_LevelInfoPanel>();
    RegisterComponent<WorldMap_UIEventHandler>();
    // place LEVEL: taps a place of the map.
    Console::AddCommand("place", [](const std::vector<std::string>& words) {
        WorldMapManager::Instance()->LevelClicked(words.at(0));
    });
}
