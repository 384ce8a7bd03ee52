#include "assets/SpriteAtlasResolver.h"

#include "assets/AssetBundleNetLoader.h"
#include "assets/IBundleMgr.h"
#include "assets/IResolutionService.h"
#include "assets/SpriteAtlasSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/platform/Device.h"
#include "foundation/logging/LoggerManager.h"

namespace {
struct Current {
    Ref<SpriteAtlasResolver> resolver;
};
}  // namespace

Ref<SpriteAtlasResolver> SpriteAtlasResolver::Instance() {
    return Static<Current>().resolver;
}

void SpriteAtlasResolver::Awake() {
    if (Static<Current>().resolver) return;  // the first one serves all
    Static<Current>().resolver = this;
    auto& bundles = ServiceLocator::Instance().GetService<IBundleMgr>();
    auto& resolutions = ServiceLocator::Instance().GetService<IResolutionService>();
    m_defaultLevel = SpriteAtlasSettings::Load().defaultResolution;
    m_level = resolutions.GetResolutionPackage(resolutions.QueryCurrentResolution()).Level;
    resolutions.AddListener({this, [this](ResolutionEnum resolution) {
                                 auto& service = ServiceLocator::Instance().GetService<IResolutionService>();
                                 SetLevel(service.GetResolutionPackage(resolution).Level);
                             }});
    Shared<Bundle> settings = bundles.GetAssetBundle("main_cfg");
    auto text = settings ? settings->Text("AtlasConfig") : std::nullopt;
    auto atlases = text ? FromJsonText<Map<std::string, AssetBundleCfg>>(*text) : std::nullopt;
    if (!atlases) LoggerManager::Logger().Error("加载 atlasConfig 失败");
    for (const auto& [tag, source] : atlases.value_or(Map<std::string, AssetBundleCfg>()))
        m_atlases.GetOrAdd(tag).Source = source;
    std::optional<std::string> version = settings ? settings->Text("version") : std::nullopt;
    if (version)
        LogInfo("version = " + *version);
    else
        LogInfo("加载 version.txt 失败");
    m_version = version.value_or("");
    AtlasRequests::Listen({this, &SpriteAtlasResolver::AtlasRegister});
}

void SpriteAtlasResolver::AtlasRegister(std::string tag, AtlasRequests::Answer answer) {
    AtlasRequests::Answer& known = m_atlases.GetOrAdd(tag).AtlasRequestCallback;
    if (!known)
        known = std::move(answer);
    else if (known != answer)
        LogError(tag + "有多个回调函数");
    ApplyLevel(tag);
    if (m_version == "astc" && !Device::CanReadAstc()) LogWarning("不支持Astc");
}

void SpriteAtlasResolver::SetLevel(const std::string& level) {
    SetDefaultLevel(level);
    for (const auto& [tag, atlas] : m_atlases)
        if (atlas.AtlasRequestCallback) ApplyLevel(tag);
}

const SpriteAtlasResolver::AssetBundleInfo* SpriteAtlasResolver::Find(const std::string& tag,
                                                                      const std::string& level) const {
    const AtlasConfig* atlas = m_atlases.Find(tag);
    if (!atlas || !atlas->Source) return nullptr;
    const AssetBundleInfo* info = atlas->Source->Levels.Find(level);
    return info ? info : atlas->Source->Levels.Find(m_defaultLevel);
}

void SpriteAtlasResolver::ApplyLevel(const std::string& tag) {
    const AssetBundleInfo* info = Find(tag, m_level);
    if (!info) return;
    std::string place = info->Place();
    m_atlases.GetOrAdd(tag).Current = place;
    m_loader->LoadSpriteAtlas(info->AssetBundleName, info->SpriteAtlasName,
                              {this, [=, this](Shared<SpriteAtlas> atlas) {
                                   // The level may have changed since then.
                                   if (atlas && m_atlases.GetOrAdd(tag).Current == place)
                                       Show(tag, place, atlas);
                               }});
}

void SpriteAtlasResolver::LoadDefaultAtlas(const std::string& tag) {
    const AtlasConfig* config = m_atlases.Find(tag);
    if (!config || !config->Source) return LogError("当前AtlasConfig_" + tag + "为空");
    const AssetBundleInfo* info = config->Source->Levels.Find(m_defaultLevel);
    if (!info)
        return LogError(config->Source->SpriteAtlasName + "不包含随包的文件,使用默认[" + m_defaultLevel +
                        "]纹理");
    m_loader->LoadSpriteAtlas(info->AssetBundleName, info->SpriteAtlasName,
                              {this, [=, this, place = info->Place()](Shared<SpriteAtlas> atlas) {
                                   if (atlas && m_atlases.GetOrAdd(tag).ShownAtlasName.empty())
                                       Show(tag, place, atlas);
                               }});
}

void SpriteAtlasResolver::Show(const std::string& tag, const std::string& place,
                               const Shared<SpriteAtlas>& atlas) {
    AtlasConfig& config = m_atlases.GetOrAdd(tag);
    if (!config.AtlasRequestCallback) return LogError("atlas 回调 未注册");
    config.ShownAtlasName = atlas->Name();
    config.Taken.Set(place, atlas);
    config.AtlasRequestCallback(atlas);
}

void SpriteAtlasResolver::RemoveUnusedTexture(const std::string& tag, const std::string& level) {
    const AssetBundleInfo* info = Find(tag, level);
    if (!info) return;
    Map<std::string, Shared<SpriteAtlas>> kept;
    for (const auto& [place, atlas] : m_atlases.GetOrAdd(tag).Taken) {
        LogInfo("level = " + info->Place() + " - " + place);
        LogInfo("name = " + atlas->Name());
        if (place == info->Place()) {
            kept.Set(place, atlas);
        } else {
            LogInfo("尝试卸载 " + atlas->Name());
            atlas->Unbind();
        }
    }
    m_atlases.GetOrAdd(tag).Taken = std::move(kept);
}

void SpriteAtlasResolver::Clear() {
    m_loader->Unload();
    LogInfo(AssetBundleNetLoader::ClearCache() ? "清除全部成功" : "清除全部失败");
}

void SpriteAtlasResolver::PrintInfo() const {
    for (const auto& [tag, atlas] : m_atlases)
        LogInfo("图集:" + tag + "\n" +
                (atlas.ShownAtlasName.empty() ? "当前没有正在显示的Atlas"
                                              : "当前显示的Atlas:[" + atlas.ShownAtlasName + "]"));
}
