#pragma once
#include "assets/AssetBundleNetLoader.h"
#include "core/services/AbstractService.h"
#include "engine/core/Map.h"

class AssetBundleMgr : public AbstractService, public IBundleMgr {
public:
    AssetBundleMgr(Shared<AssetBundleNetLoader> loader, const std::vector<std::string>& bundleNames);
    void Start() override;

    void SetBundleLoadTest(BundleLoadTest test) override { m_loadTest = test; }
    void AddBundleLoadedListener(const StateListener& listener) override { m_stateChange.Add(listener); }
    void RemoveBundleListener(const StateListener& listener) override { m_stateChange.Remove(listener); }
    void AddBundleLoadSuccess(const std::string& name,
                              const Callback<void(std::string name)>& callback) override;
    bool IsBundleLoaded(const std::string& name) const override;
    void LoadBundle(const std::string& name) override;
    Shared<Bundle> GetAssetBundle(const std::string& name) const override;
    void UnloadBundle(const std::string& name, bool unloadAllLoadedObjects) override;
    BundleLoadState QueryBundleLoadStatus(const std::string& name) const override {
        return Data(name)->Status;
    }
    float QueryBundleLoadProgress(const std::string& name) const override {
        return Data(name)->GetProgress();
    }
    Task<float> QueryBundleSize(const std::string& name) const override {
        return m_loader->QueryBundleSize(Data(name)->BundleName);
    }
    void ResolveState(const std::string& name) override;
    void ClearCache() override;
    BundleDownloaderQueue& GetDownloaderQueue() override;
    bool HasBundle(const std::string& name) const override { return m_bundles.Contains(name); }
    void SetBundleFailed(const std::string& name) override { Data(name)->SetStatus(BundleLoadState::Failed); }

private:
    const Shared<BundleData>& Data(const std::string& name) const { return m_bundles.At(name); }
    Task<> Run(Shared<BundleData> bundle);
    Task<> PlayTrouble(Shared<BundleData> bundle, BundleLoadTest test);
    Task<> AskForMobileData(Shared<BundleData> bundle);

    Shared<AssetBundleNetLoader> m_loader;
    Map<std::string, Shared<BundleData>> m_bundles;
    Event<std::string, BundleLoadState> m_stateChange;
    BundleLoadTest m_loadTest = BundleLoadTest::None;
};
