#pragma once
#include "assets/AbstractAssetBundleLoader.h"
#include "engine/files/Places.h"

/// Loads bundles that the game was shipped with, from a folder of the package's "streaming".
/// Given; nothing in the game uses it.
class StreamAssetBundleLoader : public AbstractAssetBundleLoader {
public:
    explicit StreamAssetBundleLoader(const std::string& folder)
        : m_path(Places::Package() + "/streaming/" + folder) {}
    bool CheckAssetBundle(const std::string&) const override { return true; }

protected:
    Shared<BundleLoad> CreateNewRequest(const std::string& name, bool) override {
        return BundleLoad::FromFolder(m_path + "/" + name);
    }

private:
    std::string m_path;
};
