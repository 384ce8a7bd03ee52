#pragma once
#include <string>

#include "engine/bundles/Bundle.h"
#include "engine/core/Enum.h"

class BundleDownloaderQueue;

ENUM(BundleLoadState, None, Loading, WaitingWifi, Unload, Success, Failed)
/// Troubles that developers play through.
ENUM(BundleLoadTest, None, DownloadFail, NeedWiFi, DownloadFailLongTime)

/// The asset bundles by name. `Unload` are those at hand but not in memory, `None` those that must be
/// fetched. A name that is not configured throws.
struct IBundleMgr {
    using StateListener = Callback<void(std::string name, BundleLoadState state)>;

    virtual ~IBundleMgr() = default;
    virtual void SetBundleLoadTest(BundleLoadTest test) = 0;
    /// Hears of every change of every bundle.
    virtual void AddBundleLoadedListener(const StateListener& listener) = 0;
    virtual void RemoveBundleListener(const StateListener& listener) = 0;
    /// Called once, when the bundle reaches memory; at once when it is there.
    virtual void AddBundleLoadSuccess(const std::string& name,
                                      const Callback<void(std::string name)>& callback) = 0;
    virtual bool IsBundleLoaded(const std::string& name) const = 0;
    /// Does nothing while it is loading or in memory; else also the retry after a failure.
    virtual void LoadBundle(const std::string& name) = 0;
    virtual Shared<Bundle> GetAssetBundle(const std::string& name) const = 0;  // none unless in memory
    virtual void UnloadBundle(const std::string& name, bool unloadAllLoadedObjects) = 0;
    virtual BundleLoadState QueryBundleLoadStatus(const std::string& name) const = 0;
    virtual float QueryBundleLoadProgress(const std::string& name) const = 0;
    /// Megabytes that its download takes; fails when nobody answers.
    virtual Task<float> QueryBundleSize(const std::string& name) const = 0;
    /// Lets a bundle that waits for Wi-Fi load all the same, if the player agrees.
    virtual void ResolveState(const std::string& name) = 0;
    virtual void ClearCache() = 0;
    virtual BundleDownloaderQueue& GetDownloaderQueue() = 0;
    virtual bool HasBundle(const std::string& name) const = 0;
    /// Shows one as failed whose download an earlier run could not finish.
    virtual void SetBundleFailed(const std::string& name) = 0;
};
