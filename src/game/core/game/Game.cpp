#include "core/game/Game.h"

#include <algorithm>
#include <cmath>

#include "ads/ReRir.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "board/input/InputManager.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/GlobalDefine.h"
#include "core/app/ZoAppVersionTracker.h"
#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "core/game/RemoteGameSettings.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "data/FCConsts.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/templates/SceneLoader.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "login/ChannelHelper.h"
#include "popups/CloseBox.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/IPersistencyService.h"
#include "ui/LevelExit.h"

namespace {
struct Current {
    Ref<Game> instance;
};
const Level* CurrentLevel() {
    return Game::S().CurrentLevel.Get();
}
/// When the game began, by the current setting of the device's clock: Unix seconds.
double ClockStart() {
    return double(DateTime::UtcNow().ToUnixSeconds()) - Time::FrameClock();
}
}  // namespace

Game::Statics::Statics() = default;
Game::Statics::~Statics() = default;
Game::Statics& Game::S() {
    return Static<Statics>();
}
Ref<Game> Game::Instance() {
    return Static<Current>().instance;
}

void Game::Describe(Fields<Game>& fields) {
    fields.Add<&Game::fatalFailurePopup>();
}

void Game::Awake() {
    if (Instance()) return Destroy(GetNode());  // a script has opened the game loader again
    Static<Current>().instance = this;
    m_clockStart = ClockStart();
    GameSettings::RegisterUISettings(this, &InLevelOrHome);
    Scenes::Loaded().Add({this, &Game::OnSceneLoaded});
    App::Paused().Add({this, &Game::OnPause});
    App::Quitting().Add({this, &Game::RunShutdownTasks});
    LoggerManager::GetLogger<Game>().Debug("启动存档WatchDog");
    GameEventFlushComplete::Listen({this, [this] { m_unsavedSeconds = 0; }});
    ChannelHelper& channel = ChannelHelper::Instance();
    channel.RegisterLoginStatusChanged({this, [] {
                                            if (!ZoSyncManagerSQLite::Player()) QuitByChangeOfUser();
                                        }});
    channel.RegisterSwitchAccount({this, [] {
                                       if (InWorld() || InAwayLevel()) QuitByChangeOfUser();
                                   }});
    channel.RegisterSessionTimeOut({this, [] { QuitGame("Script/Exit_OtherDeviceLogin"); }});
    GameSettings::S().CLOUD_SAVE_INTERVAL = GlobalDefine::Get().firestoreInterval;
}

void Game::Start() {
    if (!ZoServices::IsReady()) return;                               // scripts can get here without a login
    if (!ZoSyncManagerSQLite::Player()) return QuitByChangeOfUser();  // the player signed out on the way in
    ReRir::SetUserId(GameFlow::S().gameId);
    LogInfo("设置广告UserId:" + GameFlow::S().gameId);
    ZoServices::GetTimerService().UpdateRemoteTime();
    UpdateRemoteApplicationSettings().Forget();
}

/// They take effect at the next start, unless they arrive before the data is loaded.
Task<> Game::UpdateRemoteApplicationSettings() {
    auto settings = co_await RemoteGameSettings::GetRemoteSettings();
    if (!settings) co_return;
    IPersistencyService& store = ZoServices::GetDB();
    store.SetInt(FCConsts::AUTO_SAVE_INTERVAL_FIELD, settings->AUTO_SAVE_INTERVAL);
    store.SetBool(FCConsts::AUTO_SAVE_OPTIMISATION, settings->AUTO_SAVE_OPTIMISATION);
    store.SetBool(FCConsts::UPLOAD_ADS_LOG, settings->Upload_Ads_Log);
    store.SetBool(FCConsts::ENABLE_SERVER_CMD, settings->EnableServerCmd);
    if (!settings->LIVE_APP_VERSION.empty())
        store.SetString(ZoAppVersionConsts::LOCAL_DB_LIVE_APP_VERSION, settings->LIVE_APP_VERSION);
    store.PersistDataSoon();
    GameSettings::S().EnableOldServerCmd = settings->USE_OLD_SERVER_CMD;
    if (Build::IsDevelopment()) LogInfo("网络获取RemoteGameSettings配置成功!");
}

// ---- Each frame ----

void Game::Update() {
    bool isPlaying = S().GameState == GameStateID::WorldMap || S().GameState == GameStateID::InLevel;
    if (isPlaying && IsLoaded() && AndroidBackButtonOrESCPressed()) LevelExit::BackKeyPressed();
    if ((InWorld() || InAHomeArea()) && IsLoaded()) CountMinutes();
    if (S().GameState != GameStateID::InLevel || !IsLoaded()) return;
    if (!S().CurrentLevel) {
        LogError("Something has gone horribly wrong: GameState == InLevel but CurrentLevel == null!");
        return Request_LoadWorldMap_WithoutSave();
    }
    S().CurrentLevel->Update();
    WatchSaves();
}

void Game::CountMinutes() {
    m_openSeconds += Time::UnscaledDelta();
    if (m_openSeconds < 60) return;
    m_openSeconds = 0;
    SceneScript::Run(SceneMoment::StaysOpen);
}

void Game::WatchClock() {
    constexpr double k_jump = 10;  // seconds
    Ref<Game> game = Instance();
    if (!game) return;
    double start = ClockStart();
    if (std::abs(start - std::exchange(game->m_clockStart, start)) > k_jump) DistrustClock();
}

/// If play can no longer be saved, it must not go on for long.
void Game::WatchSaves() {
    constexpr float k_tooLong = 300;  // seconds
    const Level& level = *S().CurrentLevel;
    bool isCounted = S().IsPlayingGame && level.m_state == LevelStateID::Playing && level.Data.Saves() &&
                     !GameSettings::S().LongTimeNoSaveWarningDisabled;
    if (!isCounted) return;
    m_unsavedSeconds += Time::Delta();
    if (m_unsavedSeconds >= k_tooLong) EndPlay("LongTimeNotSave", "LongTimeNotSave");
}

void Game::LateUpdate() {
    if (S().GameState < GameStateID::WorldMap) return;  // something is loading
    if (DeveloperPanel::IsShown()) return;
    Ref<CameraManager> camera = CameraManager::Instance();
    if (ReRir::IsPlayingRewardVideo()) {
        if (camera) camera->LetGo();  // otherwise the tap that closes the film would end a drag from before
        return;
    }
    if (S().GameState == GameStateID::InLevel) InputManager::LateUpdate_PlayingState();
    if (S().GameState == GameStateID::WorldMap || S().GameState == GameStateID::InFriendCamp)
        InputManager::LateUpdate_WorldMap();
    if (camera) camera->LateUpdate_Custom();
    InputManager::FinalUpdate();

    constexpr int k_framesBetween = 61;
    if (Time::FrameNumber() - m_lastSaveFrame < k_framesBetween || !ZoServices::IsReady()) return;
    m_lastSaveFrame = Time::FrameNumber();
    // The time alone isn't worth waking the disk for every second.
    constexpr double k_secondsBetween = 60;
    if (Time::FrameClock() >= m_nextTime) {
        m_nextTime = Time::FrameClock() + k_secondsBetween;
        ZoServices::GetDB().SetString("LastUpdateTime", ZoServices::GetTimerService().GetLocalTimeString());
    }
    ZoServices::GetDB().PersistDataSoon();
}

// ---- Questions from all over the game ----

bool Game::InAHomeArea() {
    return CurrentLevel() && CurrentLevel()->Data.IsAHomeArea;
}
bool Game::InAwayLevel() {
    return CurrentLevel() && !CurrentLevel()->Data.IsAHomeArea;
}
bool Game::InHomeCampArea() {
    return CurrentLevel() && CurrentLevel()->IsHomeLevel();
}
bool Game::InAnEventArea() {
    return CurrentLevel() && CurrentLevel()->Data.IsEventLevel();
}
bool Game::InAnEventArea_Type1_ResourceCollection() {
    return CurrentLevel() && CurrentLevel()->Data.IsEventLevel_Type1_ResourceCollection();
}
bool Game::InAnEventArea_Type2_ScorePuzzle() {
    return CurrentLevel() && CurrentLevel()->Data.IsEventLevel_Type2_ScorePuzzle();
}
bool Game::InAChallengeArea() {
    return CurrentLevel() && CurrentLevel()->Data.IsChallenge;
}
bool Game::IsModalShowingInLevel() {
    return CurrentLevel() && !CurrentLevel()->ActivePausers.IsEmpty();
}
bool Game::IsSimulationPaused() {
    return S().PausedByPlayer || (CurrentLevel() && !CurrentLevel()->ShouldSimulateLevel());
}
bool Game::IsLegacyWorld() {
    const std::string& world = GameSettings::S().worldMapName;
    return world.empty() || world == LegacyWorldName;
}
bool Game::ScrollLockActive() {
    return S().ScrollLock_SavedState || InAnEventArea_Type2_ScorePuzzle();
}
bool Game::IsSettled() {
    if (S().IsChangingScenes) return false;
    return S().GameState == GameStateID::WorldMap ||
           (S().GameState == GameStateID::InLevel && !S().DeleteCurrentLevel);
}
bool Game::CanMakePurchase() {
    return !FablecrestAppConfig::CHILD_MODE_ON() && !GameSettings::S().NoPurchaseModeOn;
}
Vector3 Game::GetRewardPosition() {
    Vector3 Reward_Position{58, 21.5f, 10};
    if (Board::Exists()) {  // most boards end before it
        Vector3 corner = Board::Instance()->WorldBounds().max;
        Reward_Position.x = std::min(Reward_Position.x, corner.x);
        Reward_Position.y = std::min(Reward_Position.y, corner.y);
    }
    return Reward_Position + Vector3(EngineRandom::Float(-2, 2), EngineRandom::Float(-0.8f, 0.8f));
}
bool Game::AndroidBackButtonOrESCPressed() {
    // A film covers everything that it would close.
    if (ReRir::IsPlayingRewardVideo() || CloseBox::HasTakenBackKey()) return false;
    return Input::WentUp("Back") || ConsoleCommands::IsBackPressSimulated();
}

namespace {
void Decide(LevelStateID state) {
    Ref<Level> level = Game::S().CurrentLevel;
    if (level && level->m_state != LevelStateID::Complete && level->m_state != LevelStateID::Defeat)
        level->SetState(state);
}
}  // namespace
void Game::LevelCompleted() {
    Decide(LevelStateID::Complete);
}
void Game::Defeated() {
    Decide(LevelStateID::Defeat);
}
