#include "core/game/Game.h"

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/input/InputManager.h"
#include "core/app/GlobalDefine.h"
#include "core/game/GameData.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "data/FablecrestAppConfig.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/App.h"
#include "engine/templates/SceneLoader.h"
#include "fx/particles/ParticleManager.h"
#include "fx/sound/MusicManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "objects/merge/ChainMatchInfo.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/ZoAnalyticsHelper.h"
#include "ui/popups/PopupManager.h"

namespace {
const Level* Current() {
    return Game::S().CurrentLevel.Get();
}
}  // namespace

Game::Statics::Statics() = default;
Game::Statics::~Statics() = default;
Game::Statics& Game::S() {
    return Static<Statics>();
}

namespace {
constexpr const char *k_levelScene = "Scene_Level", *k_errorScene = "Scene__Error";

/// Of the tables that the first level needs.
struct DataLoad {
    Task<> task;
};

/// The old scene is gone; nothing of it may reach into the new one.
void SceneChangeCleanup() {
    Game::S().IsChangingScenes = false;
    ++Game::S().SceneChangedTime;
    Game::S().NumModalsShowingOnWorldMap = 0;
    Game::S().OnSelectFilters.Clear();
}

/// Play can't go on; the player is told so.
void EndInErrorScene() {
    Game::Statics& game = Game::S();
    game.GameState = GameStateID::Error;
    game.IsChangingScenes = true;
    game.SceneBeingLoaded = nullptr;
    game.CurrentLevel = nullptr;
    PopupManager::SceneExitCleanup();
    Scenes::Load(k_errorScene);
}

void FinishLevelLoad() {
    SceneChangeCleanup();
    Game::Statics& game = Game::S();
    if (!Game::IsLoaded() || !Level::Load(game.m_nextLevelID)) {
        LogError("the level can't be opened: " + game.m_nextLevelID);
        return EndInErrorScene();
    }
    game.GameState = GameStateID::InLevel;
    Board::Instance()->m_fogMap.AppearUnlockFogs();
    GoalManager::DragonPowerChanged();  // what was loaded counts, too
    InputManager::S().allowDrag = true;
    InputManager::S().MuteMode = GameSettings::S().CameraFreeViewFeatureEnabled;
    if (Ref<CameraManager> camera = CameraManager::Instance()) {
        camera->zoomMin = CameraManager::k_zoomNarrowest_InLevel;
        camera->zoomMax = CameraManager::k_zoomWidest_InLevel;
        camera->LockedToHorizontal = camera->isLocked = false;
        camera->residualDragTime = CameraManager::k_residualDragTime_InLevel;
        camera->CheckForZoom();
        camera->StayInBounds();
    }
    if (MusicManager::Exists()) MusicManager::Instance()->StartTrack();
}
}  // namespace

void Game::Awake() {
    GameSettings::RegisterUISettings(this);
    GameSettings::S().CLOUD_SAVE_INTERVAL = GlobalDefine::Get().firestoreInterval;
    App::Paused().Add({this, [](bool isPaused) {
                           if (isPaused) SaveScene(SyncType::Synchronous);
                       }});
    App::Quitting().Add({this, [] { SaveScene(SyncType::Synchronous); }});
}

void Game::SaveScene(SyncType syncType) {
    const Shared<Level>& level = S().CurrentLevel;
    if (!S().IsPlayingGame || S().GameState != GameStateID::InLevel || !level || !level->Data.Saves()) return;
    ZoSaveLoad::SaveLevel(*level, syncType);
}

/// The level that is played is saved every now and then.
void Game::UpdateAutoSave() {
    if (!S().IsPlayingGame || S().GameState != GameStateID::InLevel) return;
    m_secondsSinceSave += Time::Delta();
    if (m_secondsSinceSave <= float(FablecrestAppConfig::AUTO_SAVE_INTERVAL())) return;
    m_secondsSinceSave = 0;
    if (S().CurrentLevel->Data.Saves()) ZoSaveLoad::AutoSaveLevel();
}

void Game::Update() {
    UpdateAutoSave();
    Shared<SceneLoad> scene = S().SceneBeingLoaded;
    if (S().GameState != GameStateID::LoadingLevel || !scene || !scene->IsDone()) return;
    if (!Static<DataLoad>().task.IsDone()) return;
    S().SceneBeingLoaded = nullptr;
    FinishLevelLoad();
}

void Game::LateUpdate() {
    GameStateID state = S().GameState;
    if (state < GameStateID::WorldMap) return;  // something loads
    if (state == GameStateID::InLevel) InputManager::LateUpdate_PlayingState();
    if (state == GameStateID::WorldMap) InputManager::LateUpdate_WorldMap();
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->LateUpdate_Custom();
    InputManager::FinalUpdate();
}

void Game::Request_LoadLevel(const std::string& levelID) {
    SaveScene(SyncType::Synchronous);
    Shared<SceneLoad> scene = S().SceneBeingLoaded ? nullptr : Scenes::LoadAsync(k_levelScene);
    if (!scene) return LogError("another scene is loading; the level isn't opened: " + levelID);
    S().SceneBeingLoaded = scene;
    S().m_nextLevelID = levelID;
    S().GameState = GameStateID::LoadingLevel;
    S().IsChangingScenes = true;
    Static<DataLoad>().task = GameData::Load();
    Static<DataLoad>().task.Forget();
    PopupManager::SceneExitCleanup();
    S().CurrentLevel = nullptr;
}

void Game::ReloadFromSave() {
    S().reloadActions.CallEach("reading the save again");
    LoadScript::RestoreAll();
}

void Game::OnSyncError() {
    ZoAnalyticsHelper::SendSaveEvent("sync_error_event");
    SetEnabled(false);
    EndInErrorScene();
}

void Game::Defeated() {
    Ref<Level> level = S().CurrentLevel;
    if (level && level->m_state != LevelStateID::Complete && level->m_state != LevelStateID::Defeat)
        level->m_state = LevelStateID::Defeat;
}

bool Game::InAHomeArea() {
    return Current() && Current()->Data.IsAHomeArea;
}
bool Game::InAwayLevel() {
    return Current() && !Current()->Data.IsAHomeArea;
}
bool Game::InHomeCampArea() {
    return Current() && Current()->IsHomeLevel();
}
bool Game::InAnEventArea() {
    return Current() && Current()->Data.EventType != 0;
}
bool Game::InAnEventArea_Type2_ScorePuzzle() {
    return Current() && Current()->Data.EventType == 2;
}
bool Game::IsModalShowingInLevel() {
    return Current() && !Current()->ActivePausers.IsEmpty();
}
bool Game::InAChallengeArea() {
    return Current() && Current()->Data.IsChallenge;
}
bool Game::CanMakePurchase() {
    return !FablecrestAppConfig::CHILD_MODE_ON() && !GameSettings::S().NoPurchaseModeOn;
}
Vector3 Game::GetRewardPosition() {
    constexpr Vector3 Reward_Position{58, 21.5f, 10};
    return Reward_Position + Vector3(EngineRandom::Float(-2, 2), EngineRandom::Float(-0.8f, 0.8f));
}
bool Game::AndroidBackButtonOrESCPressed() {
    return Input::WentUp("Back") || ConsoleCommands::S().TEST_SimulateAndroidBackButtonPress;
}
