#include "assets/IBundleMgr.h"
#include "assets/Register.h"
#include "assets/SpriteAtlasResolver.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/templates/Template.h"

namespace {
struct Options {
    BundleLoadTest testStatus = BundleLoadTest::None;
    std::string SpriteAtlasName;
    int index = 0;  // index of the next template to show

    static Options& S() { return Static<Options>(); }
};

IBundleMgr& Bundles() {
    return ServiceLocator::Instance().GetService<IBundleMgr>();
}

/// Puts templates in front of the camera, ten per row.
void ShowTemplate() {
    Ref<Camera> camera = Camera::Main();
    Ptr<Template> shown = FindTemplate(Options::S().SpriteAtlasName);
    if (!camera || !shown) return;
    Ref<Node> node = shown->Create(camera->GetNode());
    if (!node) return;
    int index = Options::S().index++;
    node->SetLocalPosition({float(index % 10 - 5) * 3, float(index / 10) * -0.5f + 7, 3});
    node->SetLocalScale({0.5f, 0.5f, 0.5f});
}
/// Lists each picture of an atlas that can't be shown.
void CheckAtlas(const std::string& atlas) {
    if (atlas.empty()) return LogError("配置文件的 atlasName 为空");
    const std::string name = atlas + "_sprites";
    Ptr<Template> pictures = FindTemplate(name);
    if (!pictures || !pictures->Prototype()) return LogError(name + " 为空 没有该预制体");
    for (const Ref<SpriteRenderer>& renderer :
         pictures->Prototype()->GetComponentsInChildren<SpriteRenderer>(true))
        if (Ptr<Sprite> sprite = renderer->GetSprite(); sprite && !sprite->IsBound())
            LogError(name + "中的 " + sprite->Name() + " 的纹理为空. 需要检查");
}
void CheckAtlasBug() {
    LogError("开始检查");
    if (auto atlases = SpriteAtlasResolver::Instance())
        for (const auto& [tag, atlas] : atlases->GetAllAtlasConfig())
            CheckAtlas(atlas.Source ? atlas.Source->SpriteAtlasName : "");
    LogError("检查结束,若错误过多,请等待图片都加载完成之后.再次尝试检测");
}
}  // namespace

void AddAssetOptions() {
    using O = Options;
    DeveloperPanel::Add(
        "清晰度设置",
        {{"testStatus", "模拟下载失败", [] { return O::S().testStatus; },
          [](BundleLoadTest test) {
              O::S().testStatus = test;
              Bundles().SetBundleLoadTest(test);
          }},
         {"ShowAtlasInfo", "打印Atlas信息",
          [] {
              if (auto atlases = SpriteAtlasResolver::Instance()) atlases->PrintInfo();
          }},
         DeveloperOption("SetAtlasClear", "清除所有缓存", [] { Bundles().ClearCache(); }).EndsPlay()});
    DeveloperPanel::Add("测试", {{"CheckAtlasBug", "验证图集未显示的BUG", &CheckAtlasBug}});
    DeveloperPanel::Add("开发测试", {{"SpriteAtlasName", "图集名称", Field<&O::SpriteAtlasName>},
                                     {"LoadAtlasSprites", "加载指定图集的图片", [] { ShowTemplate(); }}});
}
