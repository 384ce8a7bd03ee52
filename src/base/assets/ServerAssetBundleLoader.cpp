#include "assets/ServerAssetBundleLoader.h"

#include "engine/core/Log.h"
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
      m_boundCache(Folder() + "/app") {
    Log(Files::Exists(Folder()) ? "缓存有效" : "无效->创建");
}

bool ServerAssetBundleLoader::CheckAssetBundle(const std::string& name) const {
    return m_boundCache.IsCached(name, int(AssetsVer));
}

Shared<BundleLoad> ServerAssetBundleLoader::CreateNewRequest(const std::string& name, bool isBound) {
    const BundleCache& cache = isBound ? m_boundCache : m_cache;
    std::string url = (isBound ? m_bindPath : m_url + "/" + std::to_string(AssetsVer)) + "/" + name;
    Log("请求" + name);
    Log(name + (cache.IsCached(name, int(AssetsVer)) ? "已缓存" : "未缓存"));
    LogError("url" + url);
    return cache.Open(url, name, int(AssetsVer));
}

void ServerAssetBundleLoader::Clear() {
    try {
        Files::Delete(Folder());
        Log("缓存清空成功");
    } catch (const FileError& error) {
        Log(std::string("缓存清空失败") + error.what());
    }
}
