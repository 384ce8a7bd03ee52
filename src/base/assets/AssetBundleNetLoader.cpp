#include "assets/AssetBundleNetLoader.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "foundation/logging/LoggerManager.h"

namespace {
void Debug(const std::string& text) {
    LoggerManager::GetLogger<AssetBundleNetLoader>().Debug(text);
}
std::string CacheFolder() {
    return Files::Join(Places::Data(), "ABNet");
}
}  // namespace

AssetBundleNetLoader::AssetBundleNetLoader(NetLoaderSetting setting)
    : m_setting(std::move(setting)), m_cache(CacheFolder()) {
    Debug("cache path" + CacheFolder());
}

bool AssetBundleNetLoader::IsShipped(const std::string& name) const {
    return std::ranges::count(m_setting.StreamBundles, name) > 0;
}

std::string AssetBundleNetLoader::GetAssetBundleUrl(const std::string& name) const {
    if (IsShipped(name)) return Places::Package() + "/streaming/" + m_setting.OnStreamPath + "/" + name;
    return m_setting.Url + "/" + std::to_string(m_setting.Version) + "/" + name;
}

bool AssetBundleNetLoader::IsBundleCached(const std::string& name) const {
    bool isKept = m_cache.IsCached(name, m_setting.Version), isShipped = IsShipped(name);
    Debug(name + (isKept ? "已缓存" : "未缓存"));
    if (!isKept && isShipped) Debug(name + "在streaming目录下,直接加载");
    return isKept || isShipped;
}

Task<> AssetBundleNetLoader::LoadBundle(Shared<BundleData> bundle) {
    const std::string& name = bundle->BundleName;
    std::string url = GetAssetBundleUrl(name), problem;
    Shared<Bundle> loaded;
    if (IsShipped(name)) {
        bundle->SetStatus(BundleLoadState::Loading);
        if (Files::Exists(url))
            loaded = Make<Bundle>(url);
        else
            problem = "the game was shipped without " + name;
    } else {
        bundle->Download = m_cache.Open(url, name, m_setting.Version);
        bundle->SetStatus(BundleLoadState::Loading);
        co_await bundle->Download->Done();
        loaded = bundle->Download->Result();
        problem = bundle->Download->Error();
    }
    if (loaded) {
        bundle->LoadAssetBundle(loaded);
    } else {
        Debug("下载失败" + problem);
        bundle->SetStatus(BundleLoadState::Failed);
    }
}

Task<float> AssetBundleNetLoader::QueryBundleSize(std::string name) const {
    const std::string url = GetAssetBundleUrl(name);
    int64_t size = 0;
    if (IsShipped(name))  // may happen once a developer has cleared the cache
        for (const std::string& file : Files::List(url)) size += Files::Size(Files::Join(url, file));
    else if (!IsBundleCached(name))
        size = co_await BundleCache::SizeOf(url);
    co_return float(size) / (1 << 20);
}

bool AssetBundleNetLoader::ClearCache() {
    try {
        Files::Delete(CacheFolder());
        return true;
    } catch (const FileError& error) {
        LogError(error.what());
        return false;
    }
}
void AssetBundleNetLoader::ClearCache(const std::string& name) const {
    bool wasKept = m_cache.RemoveAll(name);
    Debug(std::string("清除缓存") + (wasKept ? "True" : "False") + name);
}
