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
        std::string Url;                         // of the others
    };

    explicit AssetBundleNetLoader(NetLoaderSetting setting);

    /// Whether it can be loaded without a download.
    bool IsBundleCached(const std::string& name) const;
    /// Ends in `Success` with the bundle in memory, or in `Failed`.
    Task<> LoadBundle(Shared<BundleData> bundle);
    /// Megabytes that its download takes; of one that was shipped, those that it has.
    Task<float> QueryBundleSize(std::string name) const;
    std::string GetAssetBundleUrl(const std::string& name) const;
    void ClearCache(const std::string& name) const;
    /// Of all bundles, whoever fetched them; false when that fails.
    static bool ClearCache();

private:
    bool IsShipped(const std::string& name) const;

    NetLoaderSetting m_setting;
    BundleCache m_cache;
};
