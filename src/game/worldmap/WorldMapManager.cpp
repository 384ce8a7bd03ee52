#include "worldmap/WorldMapManager.h"

#include <cmath>
#include <utility>

#include "board/camera/CameraManager.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "data/FileUtils.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiWidget.h"
#include "fx/motion/Tween.h"
#include "level/ConfigMgr.h"
#include "level/NecessaryLevelData.h"
#include "loot/views/VictoryChestRoom.h"
#include "popups/GuiManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/WorldMapRecord.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "text/ScriptLocalization.h"
#include "ui/HUDButtonSpotManager.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/MapLocationViewMgr.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMap_UIEventHandler.h"
#include "worldmap/tips/ZoRaziHud.h"

namespace Texts = ScriptLocalization::Script;

namespace {
struct Worlds {
    Map<std::string, bool> _levelLoaded;
    std::optional<Map<std::string, std::string>> towers;  // the level with which each one falls
};

MapLocationMgr& Locations() {
    return MapLocationMgr::Ins();
}
Ref<Component_NGUI_LevelInfoPanel> InfoPanel() {
    return WorldMap_UIEventHandler::Exists() ? WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript
                                             : nullptr;
}
/// The panel's width, whether it is open or not.
int CoveredPixels() {
    Ref<Component_NGUI_LevelInfoPanel> panel = InfoPanel();
    Ref<UiWidget> cover = panel ? panel->CameraScreenOffsetWidthMarker : nullptr;
    return cover ? ToInt(GuiManager::GuiPixelsToScreenPixels(cover->Size().x)) : 0;
}
void PlaySelectSound(bool isSecret) {
    AudioManager::Play(isSecret ? "SFX_SelectSecretLevel" : "SFX_Bundle_PageFlipSound");
}
std::string SaveFile() {
    return (Game::IsLegacyWorld() ? "" : GameSettings::S().worldMapName) + ZoSaveLoad::WORLD_MAP;
}
bool IsSecret(const std::string& levelId) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    return level && level->IsSecret;
}
}  // namespace

void WorldMapManager::Describe(Fields<WorldMapManager>& fields) {
    fields.Add<&WorldMapManager::cameraManager>().Add<&WorldMapManager::bounds>();
    fields.Add<&WorldMapManager::markerPawn>();
    fields.Add<&WorldMapManager::levelContainer>();
    fields.Handler<&WorldMapManager::OnRaziHudTap>();
}

// ---- The worlds ----

bool WorldMapManager::IsSecondVersion() {
    return Game::IsLegacyWorld() && FablecrestAppConfig::RERAR_ENABLED();
}

Task<> WorldMapManager::TryLoadLevels(std::string worldName) {
    auto& loaded = Static<Worlds>()._levelLoaded;
    if (loaded.Get(worldName)) co_return;
    std::string file = worldName + ".json";
    auto levels =
        FromJsonText<std::vector<std::string>>(Files::Read(FileUtils::Instance()->GetFilePath(file)));
    if (!levels) throw FormatError(file + " isn't a list of levels");
    co_await ConfigMgr::Instance()->LoadWorldMapLevel(*levels);
    loaded.Set(worldName, true);
}

void WorldMapManager::Awake() {
    m_saveFile = SaveFile();
    m_aspect = Screen::Aspect();
    if (levelContainer) worldMapLocations = levelContainer->GetComponentsInChildren<WorldMapLocation>();
    LogInfo("当前地图的MapLocations数量为：" + std::to_string(worldMapLocations.Count()));
    for (const Ref<WorldMapLocation>& marker : worldMapLocations)
        if (marker->IsAHomeArea()) marker->Init();
    EnableTaps().Forget();
    CrashReports::SetKey("InWorld", "true");
}

Task<> WorldMapManager::EnableTaps() {
    co_await Delay(0.2, GetDestroyToken());
    SceneLoaded = true;
}

void WorldMapManager::Start() {
    std::string guide = MapLocationViewMgr::Exists() ? MapLocationViewMgr::Instance()->VarorLevelId : "";
    bool isGuideMet = IsLevelCompleted(guide);
    Show(markerPawn, isGuideMet);
    Update();
    if (WorldMap_UIEventHandler::Exists()) WorldMap_UIEventHandler::Instance()->ShowArrows(!isGuideMet);
    OnLevelComplete().Forget();
}

/// Moves the last places out from behind the panel.
void WorldMapManager::Update() {
    if (!cameraManager) return;
    Ref<Component_NGUI_LevelInfoPanel> panel = InfoPanel();
    bool isCovered = panel && !panel->ShownLevel().empty();
    float room = isCovered ? cameraManager->ScreenLengthToWorldLength(float(CoveredPixels())) : 0;
    cameraManager->bounds.min = {bounds.x, bounds.y};
    cameraManager->bounds.max = {bounds.x + bounds.width + room, bounds.y + bounds.height};
    ToastMgr::StayLeftOf(isCovered ? panel->CameraScreenOffsetWidthMarker->Size().x : 0);
    // A resized window would cut the chosen place off, or hide it behind the panel.
    if (!cameraManager->IsIdle() || std::exchange(m_aspect, Screen::Aspect()) == Screen::Aspect()) return;
    if (Location chosen = isCovered ? GetLocationForLevelID(panel->ShownLevel()) : nullptr)
        MoveCameraTo(GetLocationDefinitionPosition(chosen));
}
void WorldMapManager::OnDestroy() {
    ToastMgr::StayLeftOf(0);
}

void WorldMapManager::OnWorldFinishedLoading() {
    if (MusicManager::Exists()) MusicManager::Instance()->StartTrack();
    HUDButtonSpotManager::UpdateButtonVisibility();
    Component_NGUI_VictoryChestsEntryButton::ShowChestHUD(false);
    ForcePawnToMostRecentLevel();
    m_hasPawnMoved = false;
    ShowWhole(Locations().NewestToWin);
}

void WorldMapManager::Save() {
    if (!Exists()) return;
    SaveData_Map_World record;
    if (Instance()->cameraManager) record.m_cameraData = Instance()->cameraManager->GetSaveDataObject();
    record.m_mostRecentLevelID = Instance()->mostRecentLevelId;
    ZoSaveLoad::Save(record, Instance()->m_saveFile);
}
void WorldMapManager::Restore() {
    if (!Exists()) return;
    Ref<WorldMapManager> map = Instance();
    auto record = ZoSaveLoad::LoadIfSound<SaveData_Map_World>(map->m_saveFile)
                      .value_or(SaveData_Map_World::GetNewData());
    if (record.m_cameraData && map->cameraManager) map->cameraManager->InitFromSaveData(*record.m_cameraData);
    map->mostRecentLevelId = record.m_mostRecentLevelID;
    if (!map->mostRecentLevelId.empty()) map->TeleportPawnTo(map->mostRecentLevelId);
}

// ---- Going to a place ----

void WorldMapManager::LevelClicked(const std::string& levelId) {
    if (!SceneLoaded) return LogInfo("场景还未加载完成" + levelId);
    if (WorldMap_UIEventHandler::Exists()) WorldMap_UIEventHandler::Instance()->HideArrowsAt(levelId);
    Ref<Component_NGUI_LevelInfoPanel> panel = InfoPanel();
    if (!panel) return;
    if (panel->IsShowingFor(levelId)) {
        if (Time::SeenClock() - lastClickTime <= k_DOUBLE_CLICK_TIME) panel->PlayLevelButtonClicked();
        return;
    }
    lastClickTime = Time::SeenClock();
    MoveToLevel(levelId);
}
void WorldMapManager::LevelClicked(const Location& location) {
    LevelClicked(location->LevelId);
}
void WorldMapManager::LevelClickHome() {
    if (Locations().HomeLocation) LevelClicked(Locations().HomeLocation);
}

void WorldMapManager::MoveToLevel(const std::string& levelId, bool onlyMove) {
    if (Location location = GetLocationForLevelID(levelId)) {
        Vector2 place = GetLocationDefinitionPosition(location);
        MovePawnTo(place);
        MoveCameraTo(place);
    }
    if (onlyMove) return;
    ShowLevel(levelId);
    PlaySelectSound(IsSecret(levelId));
}
void WorldMapManager::ShowLevel(const std::string& levelId) {
    if (Ref<Component_NGUI_LevelInfoPanel> panel = InfoPanel()) panel->ShowForLevel(levelId, 0);
    Update();  // before the camera starts to move
}

void WorldMapManager::JumpToHighestUnlockedLevel() {
    const Location& highest = Locations().HighestUnlockLevel;
    if (!highest) return;
    Vector2 place = GetLocationDefinitionPosition(highest);
    MovePawnTo(place);
    MoveCameraTo(place);
    ShowLevel(highest->LevelId);
    PlaySelectSound(highest->IsSecret());
}

void WorldMapManager::ForcePawnToMostRecentLevel() {
    const Location& home = Locations().HomeLocation;
    if (!Locations().HasCompletedLevelPath() && home && IsPawnAtLocation(home)) JumpToHighestUnlockedLevel();
}

void WorldMapManager::TeleportPawnTo(const std::string& levelId) {
    Location location = GetLocationForLevelID(levelId);
    if (!location || !markerPawn) return;
    Vector2 place = GetLocationDefinitionPosition(location);
    markerPawn->SetPosition({place.x, place.y, markerPawn->Position().z});
}

void WorldMapManager::MovePawnTo(Vector2 world) {
    m_hasPawnMoved = true;
    if (!markerPawn || !markerPawn->IsActiveSelf()) return;
    Vector2 place = markerPawn->Parent() ? Vector2(markerPawn->Parent()->ToLocal(Vector3(world))) : world;
    Tween::MoveTo(markerPawn, "WorldPawnMoveToLevel", true, k_newLevelSlideOutAndPawnMoveSeconds, place.x,
                  place.y);
}

void WorldMapManager::MoveCameraTo(Vector2 world) {
    if (cameraManager) cameraManager->SwoopTo(world.x, world.y, {.right = -CoveredPixels()});
}

void WorldMapManager::ShowWhole(const Location& location) {
    constexpr float k_halfWidth = 1, k_buttons = 1.6f;  // including the place's name, and the buttons' times
    if (!location || !cameraManager || !cameraManager->IsIdle()) return;
    float place = GetLocationDefinitionPosition(location).x;
    auto [left, right] = cameraManager->LastCameraBoundsSize();
    if (place < left - k_halfWidth || place > right + k_halfWidth) return;
    float way =
        std::max(place + k_halfWidth + k_buttons - right, 0.f) + std::min(place - k_halfWidth - left, 0.f);
    if (way != 0) cameraManager->CenterAt(cameraManager->Position().x + way, cameraManager->Position().y);
}

bool WorldMapManager::IsPawnAtLocation(const Location& location) const {
    if (!markerPawn) return false;
    Vector2 way = Vector2(markerPawn->Position()) - GetLocationDefinitionPosition(location);
    return std::abs(way.x) < 0.05f && std::abs(way.y) < 0.05f;
}
Vector2 WorldMapManager::GetLocationDefinitionPosition(const Location& location) {
    if (!MapLocationViewMgr::Exists()) return location->Position;
    return MapLocationViewMgr::Instance()->GetNode()->ToWorld(Vector3(location->Position));
}
WorldMapManager::Location WorldMapManager::GetLocationForLevelID(const std::string& levelId) {
    return Locations().GetLocationForLevelID(levelId);
}
bool WorldMapManager::IsLevelCompleted(const std::string& levelId) {
    const NecessaryLevelData* level = NecessaryLevelData::S().NecessaryLevelDataDictionary.Find(levelId);
    return level && level->EverCompleted();
}

void WorldMapManager::OpenLevel(Ref<WorldMapLocation> marker) {
    if (worldMapLocations.Contains(marker)) return;
    worldMapLocations.Add(marker);
    marker->Init();
}

// ---- Towers ----

namespace {
const Map<std::string, std::string>& Towers() {
    auto& towers = Static<Worlds>().towers;
    if (towers) return *towers;
    Map<std::string, std::string> found;
    ConfigMgr::Instance()->GetLevels().LoadAll([&](const std::string& id, const LevelData& level) {
        if (level.HasZomblinTower()) found.Set(level.ZomblinTowerID, id);
    });
    return towers.emplace(std::move(found));
}

struct TowerCount {
    int total = 0, destroyed = 0;
};
TowerCount CountTowers(const std::string& type) {
    TowerCount count;
    for (const auto& [tower, level] : Towers()) {
        if (tower.substr(0, tower.rfind('_')) != type) continue;
        ++count.total;
        count.destroyed += WorldMapManager::IsLevelCompleted(level);
    }
    return count;
}
}  // namespace

std::string WorldMapManager::GetLevelOfTower(const std::string& tower) {
    return Towers().Get(tower);
}
int WorldMapManager::GetRemainingTowers(const std::string& type) {
    TowerCount towers = CountTowers(type);
    return towers.total - towers.destroyed;
}
std::string WorldMapManager::GetTowersDestroyedProgress(const std::string& type) {
    TowerCount towers = CountTowers(type);
    return std::to_string(towers.destroyed) + "/" + std::to_string(towers.total);
}

void WorldMapManager::ShowRaziQuestBubble() {
    if (!ZoRaziHud::Exists()) return;
    struct Quest {
        const char* towers;
        std::string text;
        const char* icon;
    };
    const Quest quests[] = {{"camp", Texts::ToUnlockCampV2(), "worldmap/tower_camp"},
                            {"levelrewards", Texts::ToUnlockRewards(), "worldmap/tower_gift"},
                            {"star", Texts::ToUnlockLevelQuests(), "worldmap/tower_star"},
                            {"zozi", Texts::ToSaveZozi(), "worldmap/tower_boat"}};
    ZoRaziHud::Instance()->HideGenericBubble();
    for (const Quest& quest : quests) {
        if (AreAllTowersDestroyed(quest.towers)) continue;
        if (std::string_view(quest.towers) == "zozi" && !IsLevelCompleted("Level_Outskirts_1")) return;
        return ZoRaziHud::Instance()->ShowGenericBubble(quest.icon,
                                                        Format(quest.text, GetRemainingTowers(quest.towers)),
                                                        GetTowersDestroyedProgress(quest.towers));
    }
}

void WorldMapManager::OnRaziHudTap() {
    if (!ZoRaziHud::Exists()) return;
    if (ZoRaziHud::Instance()->IsGenericBubbleShowing())
        ZoRaziHud::Instance()->HideGenericBubble();
    else
        ShowRaziQuestBubble();
    ZoRaziHud::PlayRandomSound(ZoRaziHud::Expression::Happy);
}
