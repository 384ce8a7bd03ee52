#include "core/start/GameLoader.h"

#include "account/AuthMgr.h"
#include "core/app/Faults.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameData.h"
#include "core/game/LiveCalls.h"
#include "core/services/ZoServices.h"
#include "core/start/ComponentLoadingDebug.h"
#include "core/start/ZoStartupLogging.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/Device.h"
#include "engine/platform/Launch.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "reports/ZoAnalyticsHelper.h"

namespace {
constexpr float k_secondsPerText = 3.2f;
constexpr int k_texts = 24;
}  // namespace

void GameLoader::Describe(Fields<GameLoader>& fields) {
    using T = GameLoader;
    fields.Require<&T::m_loadProgressBar>().Require<&T::m_label_loadProgress>().Require<&T::m_loadingText>();
    fields.Require<&T::m_debugLoadText>().Add<&T::_enableAfterLoading>();
}

void GameLoader::Awake() {
    m_loadingTextTimer.Set(k_secondsPerText);
    SetLoadProgressTo(0);
}

void GameLoader::Start() {
    if (!LaunchOptions::Get().IsAutomatic()) ComponentLoadingDebug::EnterGameLoader();
    ZoStartupLogging::DisplayUserId(AuthMgr::Instance().GetGameId());
    ZoStartupLogging::DisplayAppVersion(Build::VersionWithNumber());
    for (const Ref<Node>& node : _enableAfterLoading) Show(node, false);
    GameData::Load().Forget();
}

void GameLoader::SetLoadProgressTo(float progress) {
    SetLoadProgressTo(progress, "");
}
void GameLoader::SetLoadProgressTo(float progress, std::string_view append) {
    SetSceneLoadProgress(progress);
    std::string text = std::to_string(int(progress * 100)) + "%";
    if (!append.empty()) text += " " + std::string(append);
    SetText(m_label_loadProgress, text);
}
void GameLoader::SetSceneLoadProgress(float progress) {
    m_loadProgressBar->SetValue(progress);
}

void GameLoader::SetLoadingText(std::string_view text) {
    SetText(m_loadingText, m_loadingTextOverride.empty() ? text : m_loadingTextOverride);
}
void GameLoader::SetLoadingTextOverride(std::string text) {
    m_loadingTextOverride = std::move(text);
    SetLoadingText(m_loadingTextOverride);
}

bool GameLoader::UseAspect16x9() {
    constexpr float k_leastWide = 1.6777778f;
    return Screen::Aspect() >= k_leastWide;
}

void GameLoader::TryShowDebugLoadText(std::string_view descriptor) {
    if (GameDebugHelper::S().isDebugMode) SetText(m_debugLoadText, "Loading: " + std::string(descriptor));
}

void GameLoader::Update() {
    if (Game::IsLoaded()) {
        if (std::exchange(loadToGame, true)) return;
        for (const Ref<Node>& node : _enableAfterLoading) Show(node, true);
        return LoadLevelOrWorld().Forget();
    }
    if (!ZoServices::IsReady() || Game::S().GameState == GameStateID::Error) return;
    m_loadingTextTimer.Update(Time::UnscaledDelta());
    if (!m_loadingTextTimer.Done()) return;
    int text = GlobalHelpers::RandomInt(0, k_texts - 1);
    SetLoadingText(Localization::Get("LoadText/Load_" + std::to_string(text)));
    m_loadingTextTimer.Reset();
}

namespace {
/// Whether the level can be opened where the player left it. A save of an away level is useless
/// if its map has changed.
bool CanReopen(const std::string& id) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(id);
    if (!level || (level->IsEventLevel() && !LiveCalls::Get().IsEventStillRunning(id).value_or(false)))
        return false;
    if (Level::IsSaveFileMapVersionCurrent(id)) return true;
    if (level->IsAHomeArea)
        ReportFault(
            "Either the home area was not present, or it was an outdated version. Either way, we will not "
            "delete the save file or backup if either exist.");
    else
        Level::DeleteSaveFileAndBackup(id);
    Game::S().GamePreviouslyExitedOnLevelID.clear();
    return false;
}
}  // namespace

/// Only the calendar knows whether the player's event is still running, and it may still be on its way.
Task<> GameLoader::WaitForEventOf(std::string levelId) {
    constexpr double k_patience = 5;
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level || !level->IsEventLevel()) co_return;
    auto isKnown = [=, end = Time::FrameClock() + k_patience] {
        return LiveCalls::Get().IsEventStillRunning(levelId) || Time::FrameClock() >= end;
    };
    co_await Until({this, isKnown});
}

Task<> GameLoader::LoadLevelOrWorld() {
    // A script names the level that it needs.
    if (!Game::S().m_nextLevelID.empty()) co_return Game::LoadLevel(Game::S().m_nextLevelID);
    std::string id = Game::S().GamePreviouslyExitedOnLevelID;
    bool isReopening = false;
    try {
        co_await WaitForEventOf(id);
        isReopening = !id.empty() && CanReopen(id);
    } catch (...) {
        ReportCaughtError("the choice of the first scene");
        isReopening = Level::IsHomeLevel(id);  // that will fail too, but then the player is told
    }
    ZoStartupLogging::Log(isReopening ? "Opening " + id : "Opening the world map");
    ZoAnalyticsHelper::SendLoadEvent(isReopening ? "load_into_level" : "load_into_world", 12);
    if (isReopening)
        Game::LoadLevel(id);
    else
        Game::Request_LoadWorldMap();
}
