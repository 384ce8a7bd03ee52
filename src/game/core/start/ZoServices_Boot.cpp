// The boot of the services, and their end.
#include <vector>

#include "account/IUserService.h"
#include "ads/HalyardAds.h"
#include "ads/ReRir.h"
#include "assets/AssetBundleMgr.h"
#include "assets/DefaultResolutionService.h"
#include "assets/SpriteAtlasSettings.h"
#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/GlobalDefine.h"
#include "core/app/ZoApp.h"
#include "core/game/Game.h"
#include "core/game/LiveCalls.h"
#include "core/services/EventDispatcher.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "core/start/GameFlow.h"
#include "data/FCConsts.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Text.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/NativeSdk.h"
#include "foundation/TimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/PushNotificationService.h"
#include "reports/ZoAnalyticsHelper.h"
#include "rewards/RewardActions.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/IPersistencyService.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/PlayersNotes.h"
#include "save/store/StorageCard.h"
#include "server/client/GameServer.h"
#include "services/GameBackendService.h"
#include "services/GameStatsService.h"
#include "services/IAdvertising.h"
#include "services/IAnalyticsService.h"
#include "services/IPingService.h"
#include "services/policy/GDPRClientService.h"

namespace {
struct State : Object {
    bool isReady = false;
    TaskSource<> ready;
};
struct Holder {
    Shared<State> state = Make<State>();
};
State& Get() {
    return *Static<Holder>().state;
}

void WriteContexts() {
    const Deployment& deployment = Deployment::Get();
    Context::PutData("ctx/common", "shared_s", deployment.sharedSecret);
    Context::PutData("AnalyticsService", "ApplicationId", FablecrestAppConfig::APPLICATION_ID_SERVOQUILL);
    Context::PutData("AnalyticsService", "AdjustAppToken", FablecrestAppConfig::APPLICATION_TOKEN_ADJUST());
    Context::PutData("AnalyticsService", "BufferType", 1);  // events are sent in batches
    Context::PutData("AnalyticsService", "AdjustAttributionEventToken", "...");
    Context::PutData("AnalyticsService", "AdjustRevenueEventToken", deployment.revenueToken);
    Context::PutData("AnalyticsService", "AdjustCustomEventTokenMap", ToJson(deployment.eventTokens));
    Context::PutData("AnalyticsService", "PayloadExtras", Json::MakeObject());
    Context::PutData("GDPRClientService", "GDPRSkipConsentApproval", false);
    Context::PutData("GDPRClientService", "HashSecretCode", deployment.dataPolicySecret);
    Context::PutData("GDPRClientService", "RollbackTimeScaleValue", 1.0f);
    Context::PutData("ctx/gamebackend", "payload", Json::MakeObject());
    Context::PutData("SocialNetworkService", "FacebookDetailedProfileFlag", true);
    using C = FCConsts;
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::SETTINGS__KEY__IAP_VERIFICATION_POLICY, 2, true);
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::SETTINGS__KEY__IAP_ACTIVE_ITEMS_FILTER_ENABLED, false,
                     true);
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::SETTINGS__KEY__REWARDED_VIDEO_ENABLED, true, true);
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::AB_TEST_KEY__EGG_BANK, ToJson(GlobalDefine::Get().EggBank));
    // Chests for gems drop into the camp.
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::AB_TEST_KEY__PREMIUM_TIMED_BUNDLE_CHESTS_STATE, 1, true);
    // Less than a day, so that players who come at the same hour each day find a new errand.
    Context::PutData(C::SETTINGS__CONTEXT_KEY, C::AB_TEST_KEY__ZOZI_REFRESH_TIME, 20);
}

Shared<AssetBundleMgr> MakeBundleMgr() {
    std::vector<std::string> names = SpriteAtlasSettings::Load().BundleNames;
    AssetBundleNetLoader::NetLoaderSetting setting{
        .Version = GlobalDefine::Get().hardVersionCode,
        .StreamBundles = names,
        .OnStreamPath = "bindAB",
        .Url = "file://" + Places::Data() + "/AppBundles/AssetsPack"};
    return Make<AssetBundleMgr>(Make<AssetBundleNetLoader>(std::move(setting)), names);
}

/// Deletes all but notes about the device's other players, and what those have paid for and not yet received.
void DeletePreferences(const std::string& account, const SaveOwner& player) {
    IPersistencyService& store = ZoServices::GetDB();
    const std::string note = FCConsts::PERSISTENCY_KEY__BONUS_SHOP_KEY_PREFIX,
                      payments = NativeSdk::PaymentsOfOthers();
    if (!player.account.empty()) PlayersNotes::ChangeTo(player.account);  // they may not have played yet
    std::vector<std::string> others = store.GetKeys();
    std::erase_if(others, [&](const std::string& key) {
        bool isOwed = key.starts_with(note) && !key.starts_with(note + account + "_");
        return !isOwed && !PlayersNotes::IsWaiting(key);
    });
    store.DeleteAllBut(others);
    Preferences::SetText(NativeSdk::k_payments, payments);
    store.PersistData();
}

/// Names the player whose data are being deleted, until it is done: if the game is closed, the next
/// start goes on with it.
std::string DeletionNote() {
    return Files::Join(Places::Data(), "deleting");
}
/// Deletes the player's files, wherever they are on this device.
void DeleteFiles(const std::string& account, const SaveOwner& player) {
    if (!player.account.empty()) LocalBinaryDBMgr::GetInstance().DeleteAllFile(player.BackupName());
    if (!account.empty()) Files::Delete(Files::Join(Places::Data(), account));
    if (!player.account.empty()) SaveFolders(player, account).DeleteElsewhere();
    DeletePreferences(account, player);
}
void GoOnDeleting() {
    std::optional<std::string> note = Files::TryRead(DeletionNote());
    if (!note) return;
    try {
        const std::vector<std::string_view> words = Split(*note, '\n');
        const std::string account(words.at(0));
        const SaveOwner player{std::string(words.at(1)), std::string(words.at(2))};
        DeleteFiles(account, player);
        StorageCard::Delete(account, player);
    } catch (...) {
        LogError("the player's data can't all be deleted: " + CurrentErrorText());
    }
    Files::Delete(DeletionNote());
}

Task<> BootSecondStage(std::string, EventDispatcher::Payload) {
    GoOnDeleting();
    ZoAnalyticsHelper::SendLoadEvent("core_services_init", 1);
    Shared<AssetBundleMgr> bundles = MakeBundleMgr();
    auto ads = Make<HalyardAds>();
    ads->RegisterProvider(ZoServices::GetAnalytics());
    co_await ServiceLocator::LoadServicesCoroutine(
        {ServiceLocator::Of<IBundleMgr>(bundles),
         ServiceLocator::Of<IResolutionService>(Make<DefaultResolutionService>(*bundles)),
         ServiceLocator::Of<IAdvertising>(ads),
         ServiceLocator::Of<IGameBackendService>(Make<GameBackendService>()),
         ServiceLocator::Of<IPushNotification>(Make<PushNotificationService>()),
         ServiceLocator::Of<IGameStatsService>(Make<GameStatsService>()),
         LiveCalls::Get().MakeBundleService(), ServiceLocator::Of<ITimerService>(Make<TimerService>())});
    ReRir::Init();
    CrashReports::SetUserId(ZoServices::GetUserService().GetUserID());
    Get().isReady = true;
    ZoAnalyticsHelper::SendLoadEvent("additional_services_init", 2);
    Get().ready.Set();
}
}  // namespace

bool ZoServices::IsReady() {
    return Get().isReady;
}

Task<> ZoServices::Init() {
    State* state = &Get();
    EventDispatcher::AddEventListener(
        "zoapp-init-complete",
        {state,
         [](std::string type, EventDispatcher::Payload payload) { BootSecondStage(type, payload).Forget(); }},
        true);
    AnalyticsUtils::Debug2ServerTimeStamp("START CONTEXT INITIALIZER");
    WriteContexts();
    AnalyticsUtils::Debug2ServerTimeStamp("END CONTEXT INITIALIZER");
    ZoApp::Init(
        {.ZoAppID = FablecrestAppConfig::APPLICATION_ID_SERVOQUILL,
         .DataPolicy = {.isServerReachable = &GameServer::IsReachable,
                        .deleteServerData = [] { return AutoSaveDataMgr::Ins().DeleteUserSaveData(); },
                        .deleteDeviceData = &ZoServices::OnDeleteDataFromDevice}});
    AnalyticsUtils::Debug2ServerTimeStamp("ZoApp Init Complete");
    return state->ready.GetTask();
}

Task<> ZoServices::OnDeleteDataFromDevice() {
    ZoSyncManager::EndSaving();
    const SaveOwner player = ZoSyncManagerSQLite::Player().value_or(SaveOwner());
    const std::string account = GameFlow::S().gameId;
    try {
        Files::Replace(DeletionNote(), account + "\n" + player.account + "\n" + player.server);
    } catch (const FileError& error) {  // if the disk is full, go on without the note
        LogError(error.what());
    }
    if (ZoSaveLoad::S().localManager) ZoSaveLoad::S().localManager->DeleteAllBinaryFiles();
    if (auto saves = ZoSyncManager::Instance().As<ZoSyncManagerSQLite>()) saves->ClearAllDataAndDelete();
    DeleteFiles(account, player);
    Game::S().IsPlayingGame = false;
    Game::S().InLoginMode = true;
    RewardActions::S().LogoutAccount();
    LogError("删除所有数据");
    std::exception_ptr onCard;  // what stays on the card is reported once everything else is deleted
    try {
        StorageCard::Delete(account, player);
    } catch (...) {
        onCard = std::current_exception();
    }
    Files::Delete(DeletionNote());
    constexpr double k_patience = 10;  // seconds
    auto isAllSent = +[] { return !GetAnalytics().HasPendingEvents(); };
    if (!isAllSent()) co_await WhenAny(Until(isAllSent), DelayUnscaled(k_patience));
    GetAnalytics().DestroyAnalyticsData();
    if (onCard) std::rethrow_exception(onCard);
}
