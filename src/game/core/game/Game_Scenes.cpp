// From one scene to the next: the old one is saved to disk, the new one loads, play begins.
#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/friendcamp/ZoCamp.h"
#include "board/friendcamp/ZoFriendCamp.h"
#include "board/grid/Board.h"
#include "board/input/InputManager.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "core/game/SceneScript.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "core/start/GameLoader.h"
#include "core/start/SceneSheet.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Resources.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiEvents.h"
#include "foundation/ITimerService.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelUtils.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "loot/Currencies.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/LevelCurtain.h"
#include "worldmap/EventWorldMapMgr.h"
#include "worldmap/WorldMapManager.h"

namespace {
/// Where the game should go. A later request replaces this one, and so does the end of play.
class Request {
public:
    bool IsWanted() const {
        return m_number == Static<Last>().number && Game::S().GameState != GameStateID::Error;
    }

private:
    struct Last {
        int number = 0;
    };
    int m_number = ++Static<Last>().number;
};

bool IsStoreLost() {
    return ZoSyncManager::IsEnabled() && ZoSyncManager::Instance() &&
           !ZoSyncManager::Instance()->IsConnected();
}

void SetScene(SceneID scene) {
    Game::Statics& game = Game::S();
    if (game.m_currentScene != SceneID::SCENE_SWITCH) game.m_previousScene = game.m_currentScene;
    game.m_currentScene = scene;
    ++game.SceneChangedTime;
}

void ShowTransition(const std::string& text) {
    if (Ref<LevelCurtain> curtain = LevelCurtain::Current()) curtain->Close(text);
}
/// Once the old scene is covered, the new one may replace it.
void ShowProgress(SceneLoad& load) {
    if (Ref<LevelCurtain> curtain = LevelCurtain::Current()) {
        curtain->SetProgress(load.Progress());
        load.AllowActivation(curtain->IsClosed());
    } else if (GameLoader::Exists()) {
        float tables = LoadScript::GetTotalLoadProgress();
        GameLoader::Instance()->SetLoadProgressTo(tables + (1 - tables) * load.Progress());
    }
}

Task<> PreSceneChange(Request request, bool saveState) {
    constexpr int k_framesToLeave = 5;  // for code that reacts to the player leaving
    Game::S().IsChangingScenes = true;
    if (!saveState) co_return;
    if (Game::S().m_currentScene == SceneID::Scene_Level) {
        try {
            GameEventBeforeLeaveCamp::Fire();
        } catch (...) {
            ReportCaughtError("leaving a level");
        }
        UiEvents::IgnoreAll(true);
        co_await Frames(k_framesToLeave);
        UiEvents::IgnoreAll(false);
    }
    if (!request.IsWanted()) co_return;  // another save may have been loaded
    Game::SaveCurrentSceneAndPlayerData(true).Forget();
}

/// False if the request is outdated.
Task<bool> FlushAndLoadScene(Request request, std::string name, std::string loadText) {
    ShowTransition(loadText);
    if (ZoSyncManager::IsEnabled() && ZoSyncManager::Instance())
        co_await ZoSyncManager::Instance()->FlushAsync();
    Shared<SceneLoad> load;  // none while an earlier request's load continues
    while (request.IsWanted() && !(load = Scenes::LoadAsync(name))) co_await NextFrame();
    if (!request.IsWanted()) co_return false;
    SceneSheet::CoverBefore(load).Forget();
    SetScene(SceneID::SCENE_SWITCH);
    PopupManager::SceneExitCleanup();
    Game::S().CurrentLevel = nullptr;
    LevelDataManager::ReTallyNumStarsEarned();  // another save may have been loaded
    while (request.IsWanted() && !load->IsDone()) {
        ShowProgress(*load);
        co_await NextFrame();
    }
    load->AllowActivation(true);  // a later request must wait for this load
    co_return request.IsWanted();
}

/// The old scene is gone; nothing from it may affect the new one.
void SceneChangeCleanup() {
    Globals::GarbageCollect();
    if (ZoServices::IsReady()) ZoServices::GetTimerService().RemoveAllListeners();
    Game::S().NumModalsShowingOnWorldMap = 0;
    Game::S().OnSelectFilters.Clear();
    LevelUtils::Stats() = {};
    Game::S().IsChangingScenes = false;
}

/// Play can't go on, and the player is told.
void EndInErrorScene() {
    Request{};  // outdates all earlier requests
    Game::S().GameState = GameStateID::Error;
    Game::S().IsChangingScenes = true;
    Game::S().CurrentLevel = nullptr;
    PopupManager::SceneExitCleanup();
    Scenes::Load("Scene__Error");
}

void SetUpCamera(float zoomMin, float zoomMax, float residualDragTime, bool isWorldMap) {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera) return;
    camera->zoomMin = zoomMin;
    camera->zoomMax = zoomMax;
    camera->residualDragTime = residualDragTime;
    camera->LockedToHorizontal = isWorldMap;
    camera->isLocked = !isWorldMap && Game::ScrollLockActive();
    camera->CheckForZoom();
    camera->StayInBounds();
}

void BeginLevel(Level& level, int price) {
    using C = CameraManager;
    Game::Statics& game = Game::S();
    game.GameState = GameStateID::InLevel;
    if (price > 0)
        Currencies::Charge(CurrencyID::Energy, price, EnumEconSpendType::PLAY_LEVEL, {.level = level.ID});
    game.m_mostRecentLevelID = level.ID;
    LogInfo("Load Level Complete.");
    InputManager::S().allowDrag = true;
    InputManager::S().MuteMode = GameSettings::S().CameraFreeViewFeatureEnabled;
    SetUpCamera(
        C::k_zoomNarrowest_InLevel,
        Game::InAnEventArea_Type2_ScorePuzzle() ? C::k_zoomWidest_InPuzzleEvent : C::k_zoomWidest_InLevel,
        C::k_residualDragTime_InLevel, false);
    if (Game::InAHomeArea()) {
        game.m_mostRecentHomeID = level.ID;
        SceneScript::Run(SceneMoment::CampLoaded);
    }
    level.LoadComplete_StartPlaying();
    Board::Instance()->m_fogMap.AppearUnlockFogs();
    // Loaded objects count, too.
    GoalManager::HomeLoaded_RefreshHaveObjectGoals();
    if (Game::InAHomeArea()) SceneScript::Run(SceneMoment::CampBegun);
    GoalManager::DragonPowerChanged();
    if (InLevel_UIEventHandler::Exists()) InLevel_UIEventHandler::Instance()->CurrentLevelReady();
    if (level.LevelComplete)
        level.SetState(LevelStateID::Complete);  // the game was closed before the player got the rewards
    else if (level.Data.IsChallenge && ZoChallengeLevelController::Exists())
        ZoChallengeLevelController::Instance()->Begin();
    else
        level.ShowLevelStartTipAndStartMusic();
    level.TriggerLevelStart();
    SceneScript::Run(SceneMoment::LevelBegun);
}

Task<> OpenWorldMap(bool saveState, std::string failedLevelID = {});

Task<> OpenLevel(std::string levelID, bool saveState, int price = 0) {
    Request request;
    Game::Statics& game = Game::S();
    co_await PreSceneChange(request, saveState);
    if (!request.IsWanted()) co_return;
    game.GameState = GameStateID::LoadingLevel;
    LogWarning(fmt::format("Load Level from XML Started: {}[{}]", levelID, Time::FrameNumber()));
    game.m_nextLevelID = levelID;
    const LevelData* data = ConfigMgr::Instance()->GetLevels().Get(levelID);
    bool isAway = data && !data->IsAHomeArea, isEvent = data && data->IsEventLevel();
    std::string text = Localization::Get(isAway ? "Script/Load_EnteringLevel" : "Script/Load_EnteringCamp");
    if (!co_await FlushAndLoadScene(request, "Scene_Level", text)) co_return;

    SceneChangeCleanup();
    GoalManager::DisableGoalProgression();
    Shared<Level> level = Level::Load(levelID);
    if (GameDebugHelper::S().isDebugMode && SROptions::S().OnApplicationPauseBug && isAway)
        Game::SaveCurrentSceneAndPlayerData(false).Forget();
    GoalManager::EnableGoalProgression();
    Track::Tell(level ? "LevelLoadSuccessful" : "ErrorLoadingLevel", levelID);
    if (level) co_return BeginLevel(*level, price);
    game.CurrentLevel = nullptr;
    ZoAnalyticsHelper::SendLoadFailedEvent(levelID);
    ReportFault("Error when loading level: " + levelID +
                ". Returning to world map. If it isn't a camp level, its save will also be deleted.");
    OpenWorldMap(false, levelID).Forget();
    if (isAway && !isEvent) Level::DeleteSaveFileAndBackup(levelID);
}

bool IsWorldOpen() {
    return Game::IsLegacyWorld() || EventWorldMapMgr::MapEnabled(GameSettings::S().worldMapName);
}

/// The scene of the player's current world, once its levels are read; empty if it can't be shown.
Task<std::string> WorldMapScene() {
    const std::string& world = GameSettings::S().worldMapName;
    std::string scene = "Scene_WorldMap";
    if (!Game::IsLegacyWorld())
        scene += world;
    else if (FablecrestAppConfig::RERAR_ENABLED())
        scene += "_v2";
    if (!Resources::Exists(scene, Resources::k_scene)) co_return "";
    try {
        co_await WorldMapManager::TryLoadLevels(Game::IsLegacyWorld() ? Game::LegacyWorldName : world);
        co_return scene;
    } catch (...) {
        ReportCaughtError("the levels of the world map");
    }
    co_return "";
}

void BeginWorldMap() {
    using C = CameraManager;
    SceneChangeCleanup();
    LogInfo("*World Map Load Complete.*");
    Game::S().GameState = GameStateID::WorldMap;
    InputManager::S().allowDrag = true;
    SetUpCamera(C::k_zoomNarrowest_WorldMap, C::k_zoomWidest_WorldMap, C::k_residualDragTime_WorldMap, true);
    WorldMapManager::Restore();
    if (WorldMapManager::Exists()) WorldMapManager::Instance()->OnWorldFinishedLoading();
    SceneScript::Run(SceneMoment::MapBegun);
}

/// If a world can't be shown, this opens the usual one, and failing that, the camp.
Task<> OpenWorldMap(bool saveState, std::string failedLevelID) {
    Request request;
    if (!request.IsWanted()) co_return;
    Game::S().IsChangingScenes = true;
    if (!saveState) Game::S().GameState = GameStateID::LoadingWorldMap;  // don't save the old scene now
    std::string text = Localization::Get("Script/Load_FlyingToWorldMap");
    if (!IsWorldOpen()) {
        ShowTransition(text);  // otherwise the player could go on playing while the game waits
        if (saveState) Game::SaveCurrentSceneAndPlayerData(true).Forget();  // in case it is killed meanwhile
        co_await EventWorldMapMgr::WaitForAnswer();
        if (!request.IsWanted()) co_return;
    }
    if (!IsWorldOpen()) GameSettings::S().worldMapName = Game::LegacyWorldName;
    std::string scene = co_await WorldMapScene();
    if (scene.empty() && !Game::IsLegacyWorld()) {
        GameSettings::S().worldMapName = Game::LegacyWorldName;
        scene = co_await WorldMapScene();
    }
    if (!request.IsWanted()) co_return;
    if (scene.empty()) {
        if (failedLevelID == Globals::k_homeLevelID) co_return EndInErrorScene();
        co_return co_await OpenLevel(Globals::k_homeLevelID, saveState);
    }

    co_await PreSceneChange(request, saveState);
    if (!request.IsWanted()) co_return;
    Game::S().GameState = GameStateID::LoadingWorldMap;
    if (!co_await FlushAndLoadScene(request, scene, text)) co_return;
    BeginWorldMap();
    if (failedLevelID == Globals::k_homeLevelID) ToastMgr::Toast(Localization::Get("Script/Load_NoCamp"));
}

Task<> OpenFriendCamp(std::shared_ptr<const ZoFriendCamp> camp) {
    using C = CameraManager;
    Request request;
    co_await PreSceneChange(request, true);
    if (!request.IsWanted()) co_return;
    Game::S().GameState = GameStateID::LoadingFriendCamp;
    std::string text = Localization::Get("Script/Load_EnteringCamp");
    if (!co_await FlushAndLoadScene(request, "Scene_Camp", text)) co_return;
    SceneChangeCleanup();
    Game::S().GameState = GameStateID::InFriendCamp;
    InputManager::S().allowDrag = false;
    ZoCamp::Instance()->Show(std::move(camp));
    SetUpCamera(C::k_zoomNarrowest_InLevel, C::k_zoomWidest_InLevel, C::k_residualDragTime_InLevel, false);
}
}  // namespace

void Game::LoadLevel(const std::string& levelID, int price) {
    if (IsStoreLost()) {
        ReportFault("Refusing to load level: ZoSyncManager is disconnected!");
        return Request_LoadWorldMap();
    }
    if (S().IsChangingScenes)
        return LogError("Tried to load a level while already loading a level! sceneId=" +
                        EnumText(S().m_currentScene));
    if (ConfigMgr::Instance()->HasLevelData(levelID)) {
        LevelUtils::LeaveCurrentLevel();
        return OpenLevel(levelID, true, price).Forget();
    }
    ReportFault("there is no level " + levelID);
    Request_LoadWorldMap();
}

void Game::Request_LoadWorldMap() {
    if (S().IsShuttingDown) return;
    LevelUtils::LeaveCurrentLevel();
    OpenWorldMap(true).Forget();
}
void Game::Request_LoadFriendCamp(std::shared_ptr<const ZoFriendCamp> camp) {
    if (S().IsChangingScenes) return;
    LevelUtils::LeaveCurrentLevel();
    OpenFriendCamp(std::move(camp)).Forget();
}
void Game::Request_LoadWorldMap_WithoutSave() {
    OpenWorldMap(false).Forget();
}

void Game::Request_LoadHome(bool fallbackToWorld) {
    if (IsStoreLost())
        ReportFault("Refusing to load home: ZoSyncManager is disconnected!");
    else if (IsCampUnlocked())
        return LoadLevel(S().m_mostRecentHomeID);
    else if (!fallbackToWorld)
        return ReportFault("Requested to load recent Home level, but m_mostRecentHomeID is an empty string.");
    LogInfo("Cannot load camp, defaulting to world map");
    Request_LoadWorldMap();
}

void Game::OnSceneLoaded(std::string name, int index) {
    if (S().m_currentScene != SceneID::SCENE_SWITCH && S().GameState != GameStateID::Error) {
        S().GameState = GameStateID::GameLoad;  // a script got here directly
        S().CurrentLevel = nullptr;
    }
    SetScene(name == "Scene__GameLoader"          ? SceneID::GAME_LOADER
             : name.starts_with("Scene_WorldMap") ? SceneID::Scene_WorldMap
                                                  : ParseEnum<SceneID>(name).value_or(SceneID::APP_LOADER));
    if (S().m_currentScene == SceneID::GAME_LOADER) return;
    if (!std::exchange(m_didFirstSceneLoad, true)) ZoAnalyticsHelper::SendLoadEvent("finish", 13);
    LogInfo("Scene finished loading: " + EnumText(S().m_currentScene) + " with ID: " + std::to_string(index));
    GameSettings::S().TriggeredEventEligibilityPopup = GameSettings::S().TriggeredEventEntryPopup = false;
}

void Game::OnSyncError() {
    ZoAnalyticsHelper::SendSaveEvent("sync_error_event");
    if (Instance()) Instance()->SetEnabled(false);
    EndInErrorScene();
}
