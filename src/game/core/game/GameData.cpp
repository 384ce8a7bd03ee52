#include "core/game/GameData.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/app/GlobalDefine.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/LoadScript.h"
#include "core/services/ZoServices.h"
#include "core/start/AppLoader.h"
#include "data/FileUtils.h"
#include "data/PackedCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/DateTime.h"
#include "features/orders/ServerOrderMgr.h"
#include "foundation/logging/LoggerManager.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "loot/Currencies.h"
#include "reports/AdjustEvents.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/IPersistencyService.h"
#include "save/support/Logger.h"
#include "server/client/Fen_Server.h"
#include "shop/ShopSaveManager.h"
#include "text/LaterTerms.h"

namespace {
constexpr const char* k_dataFiles[] = {"lb/goals.bytes",
                                       "lb/levels.bytes",
                                       "lb/matchobjectspritedefs.bytes",
                                       "lb/drawnobjectspriteconfigs.bytes",
                                       "Legacy.json",
                                       "XMas.json",
                                       "World/MapLocation.bytes",
                                       "XMas/MapLocation.bytes",
                                       "pregenerate.bytes"};
}  // namespace

/// They are copied again for every new package. A package rebuilt on this machine keeps its version, so the
/// files' own time counts as the build's.
Task<> GameData::CopyFiles() {
    Shared<FileUtils> files = FileUtils::Instance();
    int64_t newest = 0;
    for (const char* name : k_dataFiles)
        if (int64_t changed = Files::ChangeTicks(Files::Join(Places::Package(), name))) {
            files->RegisterPath(name);
            newest = std::max(newest, changed);
        }
    files->SetVersion(GlobalDefine::Get().hardVersionCode, int(DateTime(newest).ToUnixSeconds()));
    return files->TrySave2DataPath();
}

namespace {
bool CanReadCopies() {
    if (!FileUtils::Instance()->AreCopiesSound()) return false;
    try {
        ConfigMgr::Instance()->Init();
        std::string levels = Files::Read(FileUtils::Instance()->GetFilePath(NecessaryLevelData::BinPath));
        ByteReader bytes(levels);
        ReadPacked<NecessaryLevelData::File>(bytes);
        return true;
    } catch (const std::exception& error) {
        LogError(std::string("the copied tables can't be read: ") + error.what());
        return false;
    }
}

/// The server gives copper for each land that the player bought.
Task<> UpdateLand() {
    constexpr const char* names[] = {"premium_land",   "premium_land_2b", "premium_land_3", "premium_land_4",
                                     "premium_land_5", "premium_land_6",  "premium_land_7"};
    // Balances that arrive in the meantime may or may not include the bonus.
    if (auto& settling = ServerOrderMgr::S().settling) co_await WhenAny(settling);
    Map<std::string, bool> lands;
    for (int land = 1; land <= int(std::size(names)); ++land)
        lands.Set(names[land - 1], ShopSaveManager::DidPurchasePremiumLand(land));
    int bonus = co_await Fen_Server::GetInstance().ConfirmLandBonus(std::move(lands));
    if (bonus > 0) Currencies::Credit(CurrencyID::Copper, bonus);
}

/// Once per device.
void ReportOnce(const char* key, void (*report)()) {
    if (!ZoServices::IsReady() || ZoServices::GetDB().GetBool(key)) return;
    report();
    ZoServices::GetDB().SetBool(key, true, true);
}
}  // namespace

Task<> GameData::Load() {
    if (Game::IsLoaded()) co_return;
    try {
        co_await CopyFiles();
        if (!CanReadCopies()) {
            FileUtils::Instance()->DropCopies();
            co_await CopyFiles();
            ConfigMgr::Instance()->Init();
        }
    } catch (...) {
        ReportCaughtError("the copies of the tables");
        co_return Game::EndPlay("NO_TABLES", "the copied tables can't be read");
    }
    co_await LoadScript::Run();
    if (Game::S().GameState == GameStateID::Error) co_return;
    ZoAnalyticsHelper::SendLoadEvent("all_data_loaded", 10);
    // The server says how often to save. After five minutes without a save, play would end.
    constexpr int k_seldomest = 240, k_oftenest = 10;  // seconds
    Level::S().autoSaveInterval =
        float(std::clamp(FablecrestAppConfig::AUTO_SAVE_INTERVAL(), k_oftenest, k_seldomest));
    Game::S().IsDataLoaded = true;
    CrashReports::SetKey("IsDebugMode", GameDebugHelper::S().isDebugMode ? "True" : "False");
    if (GameDebugHelper::S().isDebugMode) {
        DatabaseCheck::S().OnTrack = [](const std::string& text) { LogInfo(text); };
        LaterTerms::Register();
    }
    DatabaseCheck::StartCheckDBWatchDog();
    if (ZoServices::IsReady()) UpdateLand().Forget();
    LoggerManager::GetLogger<GameData>().Debug(fmt::format("Game On Game Load {}", Time::FrameClock()));
    AppLoader::RemoveSceneChanged();
    ReportOnce("no_purchase_mode_state_sent",
               [] { ZoAnalyticsHelper::SendNoPurchaseModeEvent(GameSettings::S().NoPurchaseModeOn); });
    ReportOnce("device_info_event_sent", &ZoAnalyticsHelper::SendDeviceInfoEvent);
    ZoSaveLoad::CloudSavePending();
    ZoAnalyticsHelper::SendLoadEvent("game_data_load_finish", 11);
    AdjustEvents::OnLaunch();
}

namespace {
/// Also ends play.
void ReportLackOfSaves(const char* name, const std::string& problem, bool withDatabase) {
    CrashReports::Custom(name, problem, "");
    Logger::UploadException(name, problem, withDatabase);
    LogError("加载存档发生错误:" + problem + ",存档可能已损坏,无法进入游戏:");
    Game::ShowFatalFailurePopup();
}

bool IsStoreEmpty() {
    try {
        auto store = ZoSyncManager::Instance().As<ZoSyncManagerSQLite>();
        return store && store->IsConnected() && store->IsEmpty();
    } catch (const Error&) {
        return false;
    }
}
}  // namespace

Task<> GameData::LoadSaves() {
    if (Game::S().InLoginMode) co_return;  // a script got here without a login: no saves are open
    if (!ZoSyncManager::IsEnabled()) {
        ZoAnalyticsHelper::SendSaveEvent("syncmanager_disabled");
        co_return LogError("ZoSyncManager is not enabled! Is this intentional?");
    }
    try {
        co_await ZoSyncManagerSQLite::CheckAndRepairDB();
    } catch (...) {
        co_return ReportLackOfSaves("load12error", CurrentErrorText(), true);
    }
    std::string problem;
    try {
        if (!co_await ZoSyncManager::Instance()->LoadGameState()) problem = "the saves can't be opened";
    } catch (...) {
        problem = CurrentErrorText();
    }
    if (!problem.empty()) {
        bool isEmpty = IsStoreEmpty();
        if (isEmpty) ReportFault("Failed to migrate game data: " + problem);
        ZoAnalyticsHelper::SendSaveEvent(isEmpty ? "migrate_exception" : "load_exception");
        co_return ReportLackOfSaves(isEmpty ? "loadEmptySaveFileError" : "LoadGameState_exception", problem,
                                    false);
    }
    if (ZoSaveLoad::HasGameData(ZoSaveLoad::PLAYER)) ZoAnalyticsHelper::SendSaveEvent("already_migrated");
    LogInfo("[Game] Initialized game state from local database.");
}

Task<> GameData::SaveEssentials() {
    if (!Game::S().IsPlayingGame) co_return;
    ZoSaveLoad::SaveEssentials();
    if (ZoSyncManager::IsEnabled()) co_await ZoSyncManager::Instance()->FlushAsync();
}
