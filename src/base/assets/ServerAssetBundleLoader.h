#pragma once
#include "assets/AbstractAssetBundleLoader.h"

/// Downloads bundles and keeps them by version: the app's own from one address, all others from another.
class ServerAssetBundleLoader : public AbstractAssetBundleLoader {
public:
    ServerAssetBundleLoader(std::string url, std::string bindPath);
    /// Only for the app's own bundles.
    bool CheckAssetBundle(const std::string& name) const override;

protected:
    Shared<BundleLoad> CreateNewRequest(const std::string& name, bool isBound) override;
    void Clear() override;

private:
    std::string m_url, m_bindPath;
    BundleCache m_cache, m_boundCache;
};
