#include "assets/AssetBundleMgr.h"

#include "assets/BundleDownloaderQueue.h"
#include "assets/SpriteAtlasSettings.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Resources.h"
#include "platform/NativeMgr.h"

SpriteAtlasSettings SpriteAtlasSettings::Load() {
    return Resources::LoadSettings<SpriteAtlasSettings>("SpriteAtlasSettings")
        .value_or(SpriteAtlasSettings());
}

void BundleData::LoadAssetBundle(Shared<Bundle> bundle) {
    AB = std::move(bundle);
    LogInfo("资源包" + BundleName + "加载完成");
    SetStatus(BundleLoadState::Success);
    Completed.CallEach("BundleData::Completed", BundleName);  // each listener has its own picture to bind
    Completed.Clear();
}

void BundleData::UnloadAssetBundle(bool unloadAllLoadedObjects) {
    if (!AB) return;
    AB->Unload(unloadAllLoadedObjects);
    AB = nullptr;
    SetStatus(BundleLoadState::Unload);
}

AssetBundleMgr::AssetBundleMgr(Shared<AssetBundleNetLoader> loader,
                               const std::vector<std::string>& bundleNames)
    : m_loader(std::move(loader)) {
    for (const std::string& name : bundleNames) {
        auto bundle = Make<BundleData>(name);
        if (m_loader->IsBundleCached(name)) bundle->Status = BundleLoadState::Unload;
        bundle->OnStateChange.Add({this, [this](std::string changed, BundleLoadState state) {
                                       m_stateChange.CallEach("AssetBundleMgr::BundleStateChange", changed,
                                                              state);
                                   }});
        m_bundles.Add(name, bundle);
    }
}

void AssetBundleMgr::Start() {
    GetDownloaderQueue().Init(*this);
}

BundleDownloaderQueue& AssetBundleMgr::GetDownloaderQueue() {
    return BundleDownloaderQueue::GetInstance();
}

void AssetBundleMgr::AddBundleLoadSuccess(const std::string& name,
                                          const Callback<void(std::string)>& callback) {
    const Shared<BundleData>* bundle = m_bundles.Find(name);
    if (!bundle)
        LogError("[资源加载模块]Error:没有该资源包" + name + "的数据");
    else if ((*bundle)->AB)
        callback(name);
    else
        (*bundle)->Completed.Add(callback);
}

bool AssetBundleMgr::IsBundleLoaded(const std::string& name) const {
    return Data(name)->Status == BundleLoadState::Success;
}

Shared<Bundle> AssetBundleMgr::GetAssetBundle(const std::string& name) const {
    return IsBundleLoaded(name) ? Data(name)->AB : nullptr;
}

void AssetBundleMgr::LoadBundle(const std::string& name) {
    const Shared<BundleData>& bundle = Data(name);
    if (bundle->IsAsked || bundle->Status == BundleLoadState::Success) return;
    bundle->IsAsked = true;
    Run(bundle).Forget();
}

Task<> AssetBundleMgr::Run(Shared<BundleData> bundle) {
    BundleLoadTest test = m_loadTest;
    co_await NextFrame();
    if (test != BundleLoadTest::None) co_await PlayTrouble(bundle, test);
    if (test == BundleLoadTest::None || test == BundleLoadTest::NeedWiFi)
        co_await m_loader->LoadBundle(bundle);
    bundle->IsAsked = false;
}

Task<> AssetBundleMgr::PlayTrouble(Shared<BundleData> bundle, BundleLoadTest test) {
    bundle->Download = nullptr;  // nothing has arrived yet
    bundle->SetStatus(BundleLoadState::Loading);
    co_await Delay(test == BundleLoadTest::DownloadFailLongTime ? 60 : 3);
    if (test != BundleLoadTest::NeedWiFi) {
        bool isLong = test == BundleLoadTest::DownloadFailLongTime;
        LogInfo(std::string("[资源加载模块]模拟加载失败") + (isLong ? "LongTime" : ""));
        bundle->SetStatus(BundleLoadState::Failed);
        co_return;
    }
    LogInfo("[资源加载模块]模拟需要WiFi");
    bundle->SetStatus(BundleLoadState::WaitingWifi);
    BundleData* waiting = bundle.Get();
    co_await Until({waiting, [waiting] { return waiting->Status != BundleLoadState::WaitingWifi; }});
}

void AssetBundleMgr::ResolveState(const std::string& name) {
    if (QueryBundleLoadStatus(name) == BundleLoadState::WaitingWifi) AskForMobileData(Data(name)).Forget();
}

Task<> AssetBundleMgr::AskForMobileData(Shared<BundleData> bundle) {
    if (co_await NativeMgr::Ins().ShowDialog("测试需要WiFi", "资源包过大,是否允许使用 数据流量进行下载",
                                             "允许", "等待WiFi"))
        bundle->SetStatus(BundleLoadState::Loading);
}

void AssetBundleMgr::UnloadBundle(const std::string& name, bool unloadAllLoadedObjects) {
    Data(name)->UnloadAssetBundle(unloadAllLoadedObjects);
}

void AssetBundleMgr::ClearCache() {
    for (auto& [name, bundle] : m_bundles) {
        bundle->UnloadAssetBundle(true);
        bundle->SetStatus(BundleLoadState::None);
        m_loader->ClearCache(name);
    }
}
