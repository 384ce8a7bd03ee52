#include "core/start/InitializeServices.h"

#include "assets/BundleDownloaderQueue.h"
#include "assets/IResolutionService.h"
#include "assets/SpriteAtlasResolver.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "foundation/logging/LoggerManager.h"
#include "platform/ShareSDKHelper.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSyncManager.h"
#include "save/store/IPersistencyService.h"
#include "save/support/Logger.h"

namespace {
struct Current {
    Ref<InitializeServices> instance;
};
}  // namespace

Ref<InitializeServices> InitializeServices::Instance() {
    return Static<Current>().instance;
}

void InitializeServices::Describe(Fields<InitializeServices>& fields) {
    using T = InitializeServices;
    fields.Require<&T::fatalFailurePopup>().Require<&T::UIRoot>();
    fields.Require<&T::Panel>().Require<&T::progress>();
}

void InitializeServices::Awake() {
    GetNode()->KeepAcrossScenes();
    Static<Current>().instance = this;
    ZoSyncManager::SetEnabled(true);
    Show(progress, false);
}

void InitializeServices::Start() {
    ShareSDKHelper::Start();
    Boot().Forget();
}

Task<> InitializeServices::Boot() {
    LoginContainer = Panel->CreateInactive(UIRoot);
    LoginContainer->SetLayerInTree(UIRoot->Layer());
    Show(progress, true);
    ServiceLocator::Instance().LoadProgress.Add({this, &InitializeServices::OnInitalizeServiceProgress});
    AnalyticsUtils::Debug2ServerTimeStamp("start initializeServices!");
    Task<> services = ZoServices::Init();
    AnalyticsUtils::Debug2ServerTimeStamp("initializeServices started!");
    AnalyticsUtils::Debug2ServerTimeStamp("Start_InitializeServices Complete!");
    co_await services;
    co_await LoadBundles();
    AnalyticsUtils::Debug2ServerTimeStamp("初始化Services成功");
    Show(progress, false);
    ServiceLocator::Instance().LoadProgress.Remove({this, &InitializeServices::OnInitalizeServiceProgress});
    AddComponent<SpriteAtlasResolver>();
    if (Ref<ToastMgr> toasts = ToastMgr::Instance())
        toasts->SetNotchUI(ZoServices::GetDB().GetBool(ToastMgr::NotchedStr, true));
    Show(LoginContainer, true);
}

Task<> InitializeServices::LoadBundles() {
    auto& bundles = ServiceLocator::Instance().GetService<IBundleMgr>();
    auto& resolutions = ServiceLocator::Instance().GetService<IResolutionService>();
    resolutions.DeterminedResolution();
    std::string pack = resolutions.GetPackName(resolutions.QueryCurrentResolution());
    for (const std::string& name : {std::string("main_cfg"), pack}) {
        bundles.LoadBundle(name);
        co_await NextFrame();
        while (!bundles.IsBundleLoaded(name)) {
            if (bundles.QueryBundleLoadStatus(name) == BundleLoadState::Failed) {
                co_await PopupManager::ShowAsync(
                    ModalGeneric1ButtonDefinition::CreatePlain(Localization::Get("Script/BundleLoadFailed")));
                bundles.LoadBundle(name);
            }
            co_await NextFrame();
        }
    }
    bundles.GetDownloaderQueue().LoadStatus();
}

void InitializeServices::OnInitalizeServiceProgress(std::string text) {
    SetText(progress, Localization::Get("Script/InitializeServices") + text);
}

void InitializeServices::ShowFatalFailurePopup() {
    PopupManager::SceneExitCleanup();  // what is open would cover it
    Show(fatalFailurePopup, true);
}

void InitializeServices::OnSyncError(std::string code, std::string message) {
    CrashReports::Custom("EnterErrorScene", code + ":" + message, StackText());
    Logger::UploadException("EnterErrorScene", code + ":" + message, false);
    LoggerManager::Logger().Debug("EnterErrorScene:ErrorCode:" + code + " errorMessage:" + message,
                                  LoggerManager::NetWorkEventID);
    if (Ref<Game> game = FindComponent<Game>()) return game->OnSyncError();
    SetEnabled(false);
    Game::S().GameState = GameStateID::Error;
    ShowFatalFailurePopup();
}
