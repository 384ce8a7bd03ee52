#include <gtest/gtest.h>

#include <utility>

#include "assets/AssetBundleMgr.h"
#include "assets/DefaultResolutionService.h"
#include "assets/Register.h"
#include "assets/SpriteAtlasResolver.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/Device.h"
#include "engine/script/Console.h"
#include "save/store/PersistencyService.h"

namespace {
/// A package with toys in two qualities, bells in the middle one, and balls in the low one.
struct Atlases : testing::Test {
    void SetUp() override {
        Places::SetPackage(Files::Join(Places::Data(), "package"));
        Put("SpriteAtlasSettings.json",
            R"({"ResolutionPackName": ["", "pack_low", "pack_mid", "pack_high"],
            "ResolutionLevel": ["", "low", "mid", "high"], "defaultResolution": "mid"})");
        Put("streaming/bindAB/main_cfg/version.txt", "astc");
        Put("streaming/bindAB/main_cfg/AtlasConfig.json", R"({
            "toys": {"SpriteAtlasName": "toys", "Levels": {
                "low": {"AssetBundleName": "pack_low", "SpriteAtlasName": "toys"},
                "mid": {"AssetBundleName": "pack_mid", "SpriteAtlasName": "toys"}}},
            "bells": {"SpriteAtlasName": "bells", "Levels": {
                "low": {"AssetBundleName": "pack_low", "SpriteAtlasName": "bells"},
                "mid": {"AssetBundleName": "pack_mid", "SpriteAtlasName": "bells"}}},
            "balls": {"SpriteAtlasName": "balls", "Levels": {
                "low": {"AssetBundleName": "pack_low", "SpriteAtlasName": "balls"}}}})");
        for (const char* file : {"pack_low/toys", "pack_low/bells", "pack_mid/toys", "pack_mid/bells"})
            for (const char* ending : {".json", ".png"})
                Put("streaming/bindAB/" + std::string(file) + ending, "{}");

        std::vector<std::string> names{"main_cfg", "pack_low", "pack_mid", "pack_high"};
        bundles = Make<AssetBundleMgr>(Make<AssetBundleNetLoader>(AssetBundleNetLoader::NetLoaderSetting{
                                           .StreamBundles = names, .OnStreamPath = "bindAB"}),
                                       names);
        auto& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<IBundleMgr>(bundles));
        services.BootService(
            ServiceLocator::Of<IResolutionService>(Make<DefaultResolutionService>(*bundles)));
        services.GetService<IResolutionService>().DeterminedResolution();
        Load("main_cfg");
        resolver = Node::Create("resolver")->AddComponent<SpriteAtlasResolver>();
    }
    void TearDown() override { Places::SetPackage(shipped); }
    static void Put(const std::string& file, const std::string& text) {
        std::string path = Files::Join(Places::Package(), file);
        Files::MakeFolder(Files::FolderOf(path));
        Files::Write(path, text);
    }
    void Load(const char* bundle) {
        bundles->LoadBundle(bundle);
        for (int i = 0; i < 5; ++i) RunFrame();
    }
    AtlasRequests::Answer Hear(const std::string& who) {
        return {bundles.Get(), [=, this](Shared<SpriteAtlas> atlas) { heard += who + atlas->Name() + " "; }};
    }
    std::string Heard() { return std::exchange(heard, ""); }

    std::string shipped = Places::Package(), heard;
    Shared<AssetBundleMgr> bundles;
    Ref<SpriteAtlasResolver> resolver;
};
}  // namespace

TEST_F(Atlases, ArriveWhenTheirBundleIsLoaded) {
    LogCapture log;
    resolver->AtlasRegister("toys", Hear(""));
    EXPECT_EQ(Heard(), "");
    Load("pack_mid");
    EXPECT_EQ(Heard(), "toys ");
    EXPECT_NE(log.Has("不支持Astc"), Device::CanReadAstc());
    resolver->AtlasRegister("toys", Hear("second "));
    EXPECT_TRUE(log.Has("toys有多个回调函数"));
    EXPECT_EQ(Heard(), "toys ") << "the first one stays registered";

    // Another quality: each tag switches to it as soon as it can.
    resolver->SetLevel("low");
    EXPECT_EQ(Heard(), "");
    resolver->RemoveUnusedTexture("toys", "mid");
    EXPECT_FALSE(log.Has("尝试卸载"));
    Load("pack_low");
    EXPECT_EQ(Heard(), "toys ");
    resolver->RemoveUnusedTexture("toys", "low");
    EXPECT_TRUE(log.Has("level = pack_low/toys - pack_mid/toys"));
    EXPECT_TRUE(log.Has("尝试卸载 toys"));
    EXPECT_EQ(resolver->GetAllAtlasConfig().Find("toys")->Taken.Count(), 1);
}

TEST_F(Atlases, FallBackToTheDefaultLevel) {
    LogCapture log;
    Load("pack_mid");
    resolver->SetDefaultLevel("low");
    resolver->AtlasRegister("bells", Hear(""));
    EXPECT_EQ(Heard(), "") << "the bells of this level aren't loaded yet";
    resolver->LoadDefaultAtlas("bells");
    EXPECT_EQ(Heard(), "bells ");
    resolver->LoadDefaultAtlas("bells");
    EXPECT_EQ(Heard(), "");
    Load("pack_low");
    EXPECT_EQ(Heard(), "bells ");

    for (const char* tag : {"nothing", "balls", "toys"}) resolver->LoadDefaultAtlas(tag);
    EXPECT_TRUE(log.Has("当前AtlasConfig_nothing为空"));
    EXPECT_TRUE(log.Has("balls不包含随包的文件,使用默认[mid]纹理"));
    EXPECT_TRUE(log.Has("atlas 回调 未注册")) << "nobody has requested the toys";
}

TEST_F(Atlases, BundlesLoadedElsewhereReachTheirCallbacks) {
    auto loader = Make<LoadAtlasFromBundle>();
    auto listen = [&](std::string name, bool isLoading, bool isLoaded) {
        heard += name + (isLoading ? " loads " : "") + (isLoaded ? " is there " : "");
    };
    auto take = [&](Shared<Bundle> bundle) { heard += bundle ? "taken " : "none "; };
    loader->AddBundleLoadedListener("fair", {loader.Get(), listen});
    loader->OnAssetBundleLoad("fair", Make<Bundle>(""));
    EXPECT_FALSE(loader->IsBundleLoaded("fair")) << "nobody has requested it";
    loader->AddCallback("fair", {loader.Get(), take});
    loader->AddCallback("fair", {loader.Get(), take});
    EXPECT_EQ(Heard(), "fair loads ");
    loader->OnAssetBundleLoad("fair", Make<Bundle>(""));
    EXPECT_EQ(Heard(), "taken taken fair is there ");
    loader->AddCallback("fair", {loader.Get(), take});
    loader->AddBundleLoadedListener("fair", {loader.Get(), listen});
    EXPECT_EQ(Heard(), "taken fair is there ");
    loader->AddCallback("moon", {loader.Get(), take});
    loader->Unload();
    EXPECT_EQ(Heard(), "moon loads none ");
    EXPECT_FALSE(loader->GetAssetBundle("fair"));
}

TEST_F(Atlases, DevelopersCanListPicturesThatCantBeShown) {
    Put("toys_sprites.node", R"({"children": [{"SpriteRenderer": {"sprite": "toys/ball"}}]})");
    AddAssetOptions();
    LogCapture log;
    DeveloperPanel::Use("CheckAtlasBug");
    EXPECT_TRUE(log.Has("toys_sprites中的 toys/ball 的纹理为空. 需要检查")) << log.Text();
    EXPECT_TRUE(log.Has("bells_sprites 为空 没有该预制体"));
}

TEST_F(Atlases, DevelopersCanSwitchToPicturesThatArentLoadedYet) {
    Load("pack_mid");
    resolver->AtlasRegister("toys", Hear(""));
    Heard();
    Console::Run({"SetAtlasLevel", "low"});
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(Heard(), "toys ");
}

TEST_F(Atlases, DownloadedBundlesCanBeDeleted) {
    LogCapture log;
    std::string fetched = Files::Join(Places::Data(), "ABNet/pack_high");
    Files::MakeFolder(fetched);
    resolver->Clear();
    EXPECT_TRUE(log.Has("清除全部成功"));
    EXPECT_FALSE(Files::Exists(fetched));
}

TEST_F(Atlases, DevelopersCanSimulateALongDownloadThatFails) {
    LogCapture log;
    bundles->SetBundleLoadTest(BundleLoadTest::DownloadFailLongTime);
    Load("pack_low");
    for (int i = 0; i < 59 * 60; ++i) RunFrame();
    EXPECT_EQ(bundles->QueryBundleLoadStatus("pack_low"), BundleLoadState::Loading);
    for (int i = 0; i < 2 * 60; ++i) RunFrame();
    EXPECT_EQ(bundles->QueryBundleLoadStatus("pack_low"), BundleLoadState::Failed);
    EXPECT_TRUE(log.Has("模拟加载失败LongTime"));
}
