#include "worldmap/Register.h"

#include "core/objects/Globals.h"
#include "data/ContentForms.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/picking/Collider.h"
#include "engine/script/Console.h"
#include "engine/script/ScriptLine.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "save/engine/SaveFileKind.h"
#include "worldmap/Component_MapStarSet.h"
#include "worldmap/Component_NGUI_ChallengeUIHolder_v1.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/Component_XMasEntrance.h"
#include "worldmap/Component_ZomblinTower.h"
#include "worldmap/DragonBreedLoader.h"
#include "worldmap/EventLevelList.h"
#include "worldmap/EventWorldMapMgr.h"
#include "worldmap/LevelInfoDialog.h"
#include "worldmap/MapLocationViewMgr.h"
#include "worldmap/MapScenery.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/book/Register.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"
#include "worldmap/tips/CinematicsData.h"
#include "worldmap/tips/Component_TomeTipObj.h"
#include "worldmap/tips/FirstSteps.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoCinematicController.h"
#include "worldmap/tips/ZoRaziHud.h"
#include "worldmap/tips/ZoScreenTakeoverAnimation.h"

namespace {
Vector2 PlaceOfMarker(const std::vector<std::string>& words) {
    for (const Ref<Collider>& shape : FindComponents<Collider>()) {
        if (shape->GetNode()->Name() != words[0]) continue;
        Vector2 pixels = Camera::Main()->WorldToScreen(shape->WorldBounds().Center());
        Ref<Node> hit = Globals::GetGameObjectUnderScreenPoint(int(pixels.x), int(pixels.y));
        if (hit == shape->GetNode()) return pixels;
        throw InvalidOperation(hit ? "covered by " + hit->Name() : "it is out of sight");
    }
    throw InvalidOperation("there is none");
}
/// The camp's marker is part of the scene.
bool HasMarker(const MapLocationDefinition& place) {
    Ref<Node> marker = MapLocationViewMgr::Instance()->GetNode()->Find(place.LevelId);
    return place.IsAHomeArea() || (marker && marker->IsActiveInTree());
}
void ExpectMarkers(const std::vector<std::string>&) {
    Rect view = Camera::Main()->View();
    Ref<Node> map = MapLocationViewMgr::Instance()->GetNode();
    for (const auto& place : MapLocationMgr::Ins().GetLocationsInBounds(-1e6f, 1e6f))
        if (place->ShouldBeVisible() && view.Contains(map->ToWorld(Vector3(place->Position))) &&
            !HasMarker(*place))
            throw InvalidOperation(place->LevelId + " has no marker");
}
}  // namespace

void RegisterWorldMap() {
    DragonBreedLoader::Register();
    RegisterDragonBook();
    TomeTip::Register();
    CinematicsData::Register();
    Menu_ItemsDiscovered::Register();
    EventWorldMapMgr::Register();
    Component_XMasEntrance::Register();
    RegisterComponent<Component_TomeTipObj>();
    CustomCalls::Register("CustomCall_TomeTipTapped", [](Ref<DrawnObject> object, CallDetails) {
        Ref<Component_TomeTipObj> tip = object->GetComponent<Component_TomeTipObj>();
        if (tip) tip->DrawnObjectTapped();
        return bool(tip);
    });
    RegisterComponent<NGUI_TomeTipDialog>();
    RegisterComponent<FirstSteps>();
    RegisterComponent<ZoCinematicController>();
    RegisterComponent<ZoScreenTakeoverAnimation>();
    RegisterComponent<ZoRaziHud>();
    RegisterComponent<WorldMapManager>();
    RegisterSettings<MapLocationDisplayDefinitions>("config/MapLocationDisplayDefinition");
    RegisterSettings<MapLocationChallengeDisplayDefinitions>("config/MapLocationChallengeDisplayDefinition");
    RegisterComponent<WorldMapLocation>();
    RegisterComponent<MapLocationView>();
    RegisterComponent<MapLocationViewMgr>();
    RegisterComponent<Component_ZomblinTower>();
    RegisterComponent<Component_ZomblinTower_Anim>();
    RegisterComponent<MapStitches>();
    RegisterComponent<MapCloud>();
    RegisterComponent<MapEnd>();
    RegisterComponent<WorldMap_PlaceZ>();
    RegisterComponent<Component_MapStarPair>();
    RegisterComponent<Component_MapStarSet>();
    RegisterComponent<CampMapStarTally>();
    RegisterComponent<Component_NGUI_ToUnlockCamp>();
    RegisterComponent<Component_NGUI_LevelInfoPanel>();
    RegisterComponent<Component_NGUI_ChallengeUIHolder_v1>();
    RegisterComponent<LevelInfoDialog>();
    RegisterComponent<JumpLevelBtn>();
    RegisterComponent<Component_LevelListPanel>();
    RegisterComponent<EventLevelListPanel>();
    RegisterComponent<ShowLevelPanelBtn>();
    RegisterComponent<Component_UnlockLevelIndex>();
    Component_LevelListPanel::RegisterCall();
    RegisterComponent<WorldMap_UIEventHandler>();
    // tip ID: shows it as the game would.
    Console::AddCommand("tip",
                        [](const std::vector<std::string>& words) { TomeTip::ShowDialog(words.at(0)); });
    Console::AddValue("tip", [] {
        return NGUI_TomeTipDialog::IsAnyShowing() ? NGUI_TomeTipDialog::Instance()->ShownTip()
                                                  : std::string("none");
    });
    Console::AddValue("finds",
                      [] { return std::to_string(Menu_ItemsDiscovered::S().NewDiscoveryList.Count()); });
    // marker NAME: a place or tower on the guide's map, by its level or id.
    ScriptLine::AddPlace("marker", 1, PlaceOfMarker);
    Console::AddValue("towers", [] {  // the fallen ones, by type
        std::string text;
        for (const char* type : {"camp", "chest", "star", "levelrewards", "zozi"})
            text += (text.empty() ? "" : " ") + std::string(type) + " " +
                    WorldMapManager::GetTowersDestroyedProgress(type);
        return text;
    });
    // place LEVEL: taps a place on the map.
    Console::AddCommand("place", [](const std::vector<std::string>& words) {
        WorldMapManager::Instance()->LevelClicked(words.at(0));
    });
    // marked: checks that each place in view has its marker.
    Console::AddCommand("marked", &ExpectMarkers);
}
