#pragma once
#include <string>
#include <vector>

#include "assets/BundleData.h"

/// Where bundles come from: those shipped with the game from its own folder, all others from an address, of
/// which each version is kept.
class AssetBundleNetLoader : public Object {
public:
    struct NetLoaderSetting {
        int Version = 0;
        std::vector<std::string> StreamBundles;  // shipped with the game
        std::string OnStreamPath;                // their folder below the package's "streaming"
        std::string Url;                         // address of the other bundles
    };

    explicit AssetBundleNetLoader(NetLoaderSetting setting);

    /// Whether it can be loaded without a download.
    bool IsBundleCached(const std::string& name) const;
    /// Ends in `Success` with the bundle in memory, or in `Failed`.
    Task<> LoadBundle(Shared<BundleData> bundle);
    /// The megabytes to download; for a shipped bundle, its size on disk.
    Task<float> QueryBundleSize(std::string name) const;
    std::string GetAssetBundleUrl(const std::string& name) const;
    void ClearCache(const std::string& name) const;
    /// Deletes all cached bundles, whoever fetched them; false if that fails.
    static bool ClearCache();

private:
    bool IsShipped(const std::string& name) const;

    NetLoaderSetting m_setting;
    BundleCache m_cache;
};
