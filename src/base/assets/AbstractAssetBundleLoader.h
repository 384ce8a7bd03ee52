#pragma once
#include "assets/BundleOperation.h"
#include "engine/core/Map.h"

/// Shared by bundle loaders: each bundle has only one load at a time.
class AbstractAssetBundleLoader : public Object, public IAssetBundleLoader {
public:
    void LoadAssetBundle(const std::string& name, const Loaded& callback,
                         const ProgressRegistration& registerProgress, bool isBound) override;
    void Unload(bool clear) override;
    void SetAssetVersion(uint32_t version) override { AssetsVer = version; }

    bool debug = true;  // writes its steps to the log

protected:
    void Log(const std::string& text) const;
    virtual Shared<BundleLoad> CreateNewRequest(const std::string& name, bool isBound) = 0;
    virtual void Clear() {}

    uint32_t AssetsVer = 1;

private:
    Map<std::string, Shared<BundleOperation>> m_operations;  // the latest load of each bundle
    bool m_isUnloaded = false;
};
