#include "assets/ServerAssetBundleLoader.h"

#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
std::string Folder() {
    return Places::Data() + "/ab";
}
}  // namespace

ServerAssetBundleLoader::ServerAssetBundleLoader(std::string url, std::string bindPath)
    : m_url(std::move(url)),
      m_bindPath(std::move(bindPath)),
      m_cache(Folder() + "/server"),
      m_boundCache(Folder() + "/app") {}

bool ServerAssetBundleLoader::CheckAssetBundle(const std::string& name) const {
    return m_boundCache.IsCached(name, int(AssetsVer));
}

Shared<BundleLoad> ServerAssetBundleLoader::CreateNewRequest(const std::string& name, bool isBound) {
    if (isBound) return m_boundCache.Open(m_bindPath + "/" + name, name, int(AssetsVer));
    return m_cache.Open(m_url + "/" + std::to_string(AssetsVer) + "/" + name, name, int(AssetsVer));
}

void ServerAssetBundleLoader::Clear() {
    Files::Delete(Folder());
}
