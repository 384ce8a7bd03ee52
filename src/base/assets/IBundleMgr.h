#pragma once
#include <string>

#include "engine/bundles/Bundle.h"
#include "engine/core/Enum.h"

class BundleDownloaderQueue;

ENUM(BundleLoadState, None, Loading, WaitingWifi, Unload, Success, Failed)
/// Problems that developers can simulate.
ENUM(BundleLoadTest, None, DownloadFail, NeedWiFi, DownloadFailLongTime)

/// The asset bundles by name. `Unload` means available but not in memory, `None` not downloaded yet. A name
/// that isn't configured throws.
struct IBundleMgr {
    using StateListener = Callback<void(std::string name, BundleLoadState state)>;

    virtual ~IBundleMgr() = default;
    virtual void SetBundleLoadTest(BundleLoadTest test) = 0;
    /// Notified of every change of every bundle.
    virtual void AddBundleLoadedListener(const StateListener& listener) = 0;
    virtual void RemoveBundleListener(const StateListener& listener) = 0;
    /// Called once, when the bundle is in memory; at once if it already is.
    virtual void AddBundleLoadSuccess(const std::string& name,
                                      const Callback<void(std::string name)>& callback) = 0;
    virtual bool IsBundleLoaded(const std::string& name) const = 0;
    /// Does nothing if it is loading or in memory; after a failure it tries again.
    virtual void LoadBundle(const std::string& name) = 0;
    virtual Shared<Bundle> GetAssetBundle(const std::string& name) const = 0;  // none if it isn't in memory
    virtual void UnloadBundle(const std::string& name, bool unloadAllLoadedObjects) = 0;
    virtual BundleLoadState QueryBundleLoadStatus(const std::string& name) const = 0;
    virtual float QueryBundleLoadProgress(const std::string& name) const = 0;
    /// The megabytes to download; fails if there is no answer.
    virtual Task<float> QueryBundleSize(const std::string& name) const = 0;
    /// If the player agrees, loads a bundle that is waiting for Wi-Fi without it.
    virtual void ResolveState(const std::string& name) = 0;
    virtual void ClearCache() = 0;
    virtual BundleDownloaderQueue& GetDownloaderQueue() = 0;
    virtual bool HasBundle(const std::string& name) const = 0;
    /// Shows a bundle as failed if an earlier run could not finish its download.
    virtual void SetBundleFailed(const std::string& name) = 0;
};
