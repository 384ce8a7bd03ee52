#include "assets/SpriteAtlasResolver.h"

#include "assets/IBundleMgr.h"
#include "assets/SpriteAtlasSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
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
    if (Static<Current>().resolver) return;  // the first one answers for all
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
    if (atlases)
        m_atlases = std::move(*atlases);
    else
        LoggerManager::Logger().Error("加载 atlasConfig 失败");
    std::optional<std::string> version = settings ? settings->Text("version") : std::nullopt;
    if (version)
        LogInfo("version = " + *version);
    else
        LogInfo("加载 version.txt 失败");
    AtlasRequests::Listen({this, &SpriteAtlasResolver::AtlasRegister});
}

void SpriteAtlasResolver::AtlasRegister(std::string tag, AtlasRequests::Answer answer) {
    m_answers.Set(tag, std::move(answer));
    ApplyLevel(tag);
}

void SpriteAtlasResolver::SetLevel(const std::string& level) {
    m_level = level;
    for (const auto& entry : m_answers) ApplyLevel(entry.key);
}

void SpriteAtlasResolver::ApplyLevel(const std::string& tag) {
    const AssetBundleCfg* atlas = m_atlases.Find(tag);
    if (!atlas) return;
    const AssetBundleInfo* info = atlas->Levels.Find(m_level);
    if (!info) info = atlas->Levels.Find(m_defaultLevel);
    if (!info) return;
    std::string source = info->AssetBundleName + "/" + info->SpriteAtlasName;
    m_current.Set(tag, source);
    auto& bundles = ServiceLocator::Instance().GetService<IBundleMgr>();
    bundles.AddBundleLoadSuccess(
        info->AssetBundleName,
        {this, [=, this, name = info->SpriteAtlasName](std::string bundle) {
             if (m_current.Get(tag) != source) return;  // another level was chosen since
             Shared<Bundle> loaded =
                 ServiceLocator::Instance().GetService<IBundleMgr>().GetAssetBundle(bundle);
             Shared<SpriteAtlas> found = loaded ? loaded->Atlas(name) : nullptr;
             if (!found) return;
             m_shown.Set(tag, name);
             m_answers.Get(tag)(found);
         }});
}

void SpriteAtlasResolver::PrintInfo() const {
    for (const auto& entry : m_atlases) {
        std::string shown = m_shown.Get(entry.key);
        LogInfo("图集:" + entry.key + "\n" +
                (shown.empty() ? "当前没有正在显示的Atlas" : "当前显示的Atlas:[" + shown + "]"));
    }
}
