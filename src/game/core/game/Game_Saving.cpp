// The player's state is saved whenever they leave, and play ends if it can't be.
#include "account/IChannel.h"
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "core/services/ZoServices.h"
#include "core/start/AppLoader.h"
#include "core/start/InitializeServices.h"
#include "creatures/Component_MonsterHome.h"
#include "engine/core/Log.h"
#include "engine/platform/App.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "platform/NativeMgr.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "ui/notices/ZoNotifications.h"
#include "worldmap/WorldMapManager.h"

void Game::SaveCurrentScene(SyncType syncType) {
    if (!S().IsPlayingGame || S().GameState == GameStateID::Error) return;
    switch (S().m_currentScene) {
        case SceneID::APP_LOADER:
        case SceneID::GAME_LOADER: return;
        case SceneID::Scene_Level:
            if (S().GameState != GameStateID::InLevel &&
                !(GameDebugHelper::S().isDebugMode && SROptions::S().OnApplicationPauseBugReProduct))
                return LogError("尝试在关卡加载时,保存场景!");
            return TrySaveLevel_OrResetCompletedLevel(syncType);
        case SceneID::Scene_WorldMap:
        case SceneID::Scene_WorldMapXMas:
            if (S().GameState == GameStateID::WorldMap) WorldMapManager::Save();
            [[fallthrough]];
        default: ZoSaveLoad::SaveEssentials();
    }
}

Task<> Game::SaveCurrentSceneAndPlayerData(bool asyncSave) {
    SaveCurrentScene(asyncSave ? SyncType::Asynchronous : SyncType::Synchronous);
    // Includes what was only queued, now or earlier.
    Ref<ZoSyncManager> saves = ZoSyncManager::IsEnabled() ? ZoSyncManager::Instance() : nullptr;
    if (saves && asyncSave)
        co_await saves->FlushAsync();
    else if (saves)
        saves->Flush(SyncType::Synchronous, {});
}

namespace {
/// Players who leave now may never see the end of the healing.
void FinishHealing() {
    try {
        Board::Instance()->FinishHealing();
    } catch (...) {
        ReportCaughtError("healing the land before a save");
    }
}
}  // namespace

void Game::TrySaveLevel_OrResetCompletedLevel(SyncType syncType) {
    const Shared<Level>& level = S().CurrentLevel;
    if (!level) return;
    // If deleted, it stays current until the next one opens: the player may minimise the game on the way out.
    if (S().DeleteCurrentLevel) DeleteCurrentLevelNow(*level);
    if (!S().DeleteCurrentLevel && level->Data.Saves()) {
        FinishHealing();
        ZoSaveLoad::SaveLevel(level, syncType).Forget();
    }
    LevelDataManager::ReTallyNumStarsEarned();
}

void Game::DeleteCurrentLevelNow(Level& level) {
    if (level.Data.IsAHomeArea) {
        S().DeleteCurrentLevel = false;
        return ReportFault(
            "Trying to call DeleteCurrentLevelNow() on a Camp area. This is currently prevented right here "
            "so we don't ever delete a camp. If this is what you really intend, please update this code.");
    }
    level.Data.Stats().m_timesExitedWithoutEnd = 0;
    if (S().IsChangingScenes) GoalManager::ResetCurrentGoals();  // otherwise it is still being played
    ZoSaveLoad::SaveOutcome(level);
    LoggerManager::Logger().Debug("ClearLevelData " + level.ID + "[DeleteCurrentLevelNow]",
                                  LoggerManager::NetWorkEventID);
}

void Game::ReloadFromSave() {
    if (S().GameState == GameStateID::Error) return;
    if (IsLoaded()) {  // the board belongs to the old save
        S().IsChangingScenes = true;
        S().GameState = GameStateID::LoadingWorldMap;
    }
    if (S().CurrentLevel) S().CurrentLevel->TriggerLevelEnd(EnumLevelEndStatus::LEAVE);
    S().reloadActions.CallEach("reading the save again");
    if (!IsLoaded()) return;  // the data load will read it
    LoadScript::RestoreAll();
    NecessaryLevelData::Reset();
    Request_LoadWorldMap_WithoutSave();
}

void Game::OnPause(bool isPaused) {
    if (isPaused) {
        SaveCurrentSceneAndPlayerData(false).Forget();
        ZoCloudSaveManager::Instance().OnPause();
        if (IsLoaded() && ZoServices::IsReady()) ZoNotifications::ScheduleNotifications();
        if (ZoServices::IsReady()) ZoServices::GetTimerService().MarkRemoteTimeDirty();
        return;
    }
    ZoNotifications::ClearAllNotifications();
    if (S().GameState == GameStateID::InLevel) Component_MonsterHome::Application_UnSuspended();
    DistrustClock();
}

/// Only the server knows how far the clock was changed.
void Game::DistrustClock() {
    if (!ZoServices::IsReady()) return;
    ZoServices::GetTimerService().MarkRemoteTimeDirty();
    ZoServices::GetTimerService().UpdateRemoteTime();
}

// ---- The end ----

void Game::RunShutdownTasks() {
    if (std::exchange(S().IsShuttingDown, true)) return;
    LoggerManager::GetLogger<Game>().Debug("Shutting Down...");
    // A popup saves the choices made in it when it leaves the screen.
    if (Ref<Component_NGUI_UITransition> window = PopupManager::GetCurrentTransition())
        window->GetNode()->SetActive(false);
    SaveCurrentSceneAndPlayerData(false).Forget();
    ZoCloudSaveManager::Instance().OnPause();
}

Task<> Game::AskToQuit() {
    auto question = ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Script/Android_BackExitConfirm_Header"),
        Localization::Get("Script/Android_BackExitConfirm_Body"), Localization::Get("Script/Button_Exit"));
    if (co_await PopupManager::ShowAsync(question)) App::Quit();
}
void Game::Quit() {
    AppLoader::GameChannel().TryExit(+[] { AskToQuit().Forget(); });
}

Task<> Game::TellAndQuit(std::string reason) {
    co_await NativeMgr::Ins().ShowDialog(Localization::Get("Dialogs/Settings_OpenTipsButton"),
                                         Localization::Get(reason), Localization::Get("Script/Button_Exit"),
                                         Localization::Get("Script/Button_Okay"));
    App::Quit();
}
void Game::QuitGame(const std::string& reason) {
    TellAndQuit(reason).Forget();
}
void Game::QuitByChangeOfUser() {
    if (std::exchange(S().InLoginMode, true)) return;  // no saves are open
    SaveCurrentSceneAndPlayerData(false).Forget();     // it still belongs to the player who signed out
    S().IsPlayingGame = false;
    QuitGame("Script/SwitchAccountInGame");
}

void Game::ShowFatalFailurePopup() {
    ZoAnalyticsHelper::SendSaveEvent("fatal_error");
    S().GameState = GameStateID::Error;
    if (!Instance()) return;
    Instance()->SetEnabled(false);
    Show(Instance()->fatalFailurePopup, true);
}

void Game::EndPlay(const std::string& code, const std::string& message) {
    if (Ref<InitializeServices> services = InitializeServices::Instance())
        services->OnSyncError(code, message);
    else
        OnSyncError();
}
