#include "assets/AssetBundleMgr.h"
#include "assets/BundleDownloaderQueue.h"
#include "assets/Component_ResolutionDownload.h"
#include "assets/DefaultResolutionService.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Errors.h"
#include "engine/files/Files.h"
#include "engine/platform/App.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "save/store/IPersistencyService.h"
#include "tests/game/ui/UiTesting.h"

namespace {
/// A game whose best pictures are on a server: 2.5 megabytes.
struct Quality : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        Localization::Import("Script", "Term,en\nResourcePackDownload_5,{0}: {1} MB\n");
        FindTemplate("ToastManager")->Create(screen);
        ZoServices::Init().Forget();
        Run(40);
        std::string folder = Places::Data() + "/server/100/pack_high", text(2'621'440, 'x');
        Files::MakeFolder(folder);
        Files::Write(folder + "/version.txt", text);
        Files::Write(folder + "/index.json",
                     R"([{"name":"version.txt","size":2621440,"sum":")" + Sha256Text(text) + "\"}]");
        bundles = Make<AssetBundleMgr>(Make<AssetBundleNetLoader>(AssetBundleNetLoader::NetLoaderSetting{
                                           .Version = 100,
                                           .StreamBundles = {"pack_low", "pack_mid"},
                                           .OnStreamPath = "bindAB",
                                           .Url = "file://" + Places::Data() + "/server"}),
                                       std::vector<std::string>{"pack_low", "pack_mid", "pack_high"});
        auto& services = ServiceLocator::Instance();
        services.ReplaceService(ServiceLocator::Of<IBundleMgr>(bundles));
        services.ReplaceService(
            ServiceLocator::Of<IResolutionService>(Make<DefaultResolutionService>(*bundles)));
        Resolutions().DeterminedResolution();
    }
    static IResolutionService& Resolutions() {
        return ServiceLocator::Instance().GetService<IResolutionService>();
    }
    static void Choose(const char* quality) {
        PopupManager::Show("ModalDialogResolutionChange");
        Run();
        Press(quality);
        Press("Yes");
    }
    static std::string Text(const char* label) {
        return View()->Find(label)->GetComponent<UiLabel>()->Text();
    }
    static std::string Open() { return View() ? PopupManager::GetCurrentDefinition()->PrefabName : ""; }
    static constexpr const char *k_prompt = "ModalDialogResourcePackDownload",
                                *k_question = "ModalDialogGeneric1Button";
    Shared<AssetBundleMgr> bundles;
};
}  // namespace

TEST_F(Quality, TakesEffectWhenThePlayerHasConfirmedIt) {
    struct Listener : Object {
        void Hear(ResolutionEnum resolution) { heard += EnumText(resolution) + " "; }
        std::string heard;
    };
    auto listener = Make<Listener>();
    Resolutions().AddListener({listener.Get(), &Listener::Hear});
    Choose("Middle");
    EXPECT_EQ(Open(), "") << "it is the current one";
    Choose("Low");
    ASSERT_EQ(Open(), k_question);
    Press("Close");
    EXPECT_EQ(Resolutions().QueryCurrentResolution(), ResolutionEnum::Middle);
    EXPECT_EQ(ZoServices::GetDB().GetInt("_user_resolution"), 0);
    Choose("Low");
    Press("Buttons/Plain");
    EXPECT_EQ(Resolutions().QueryCurrentResolution(), ResolutionEnum::Low);
    EXPECT_EQ(ZoServices::GetDB().GetInt("_user_resolution"), 1);
    EXPECT_EQ(listener->heard, "Low ");
    EXPECT_FALSE(App::IsQuitting());
    Game::S().IsDataLoaded = true;
    Choose("Middle");
    Press("Buttons/Plain");
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Quality, IsLowestInMemorySavingMode) {
    IPersistencyService& store = ZoServices::GetDB();
    PopupManager::Show("ModalSettings");
    Run();
    auto toggle = [] {
        View()->Find("Game/Cells/Memory/Switch")->GetComponent<UiToggle>()->OnUiClick();
        Run();
        ASSERT_EQ(Open(), k_question);
    };
    toggle();
    Press("Close");
    ASSERT_EQ(Open(), "ModalSettings");
    EXPECT_FALSE(View()->Find("Game/Cells/Memory/Switch")->GetComponent<UiToggle>()->IsChosen());
    EXPECT_FALSE(store.GetBool(ZoServices::LowMemoryUseUnity, false));
    toggle();
    Press("Buttons/Plain");
    EXPECT_TRUE(App::IsQuitting());

    Resolutions().DeterminedResolution();  // as the next start does
    EXPECT_EQ(Resolutions().QueryCurrentResolution(), ResolutionEnum::Low);
    Resolutions().SetCurrentLoadedResolution(ResolutionEnum::Middle);
    Resolutions().DeterminedResolution();
    EXPECT_EQ(Resolutions().QueryCurrentResolution(), ResolutionEnum::Middle)
        << "the player has chosen it since";
}

TEST_F(Quality, MayNeedADownloadFirst) {
    bundles->SetBundleLoadTest(BundleLoadTest::DownloadFail);
    Choose("High");
    ASSERT_EQ(Open(), k_prompt);
    EXPECT_NE(Text("Asking/Text").find("2.50"), std::string::npos) << Text("Asking/Text");
    Press("Asking/Yes");
    EXPECT_TRUE(View()->Find("Loading/Hide")->IsActiveInTree());
    Run(200);
    EXPECT_TRUE(View()->Find("Loading/Again")->IsActiveInTree());
    EXPECT_FALSE(View()->Find("Loading/Hide")->IsActiveInTree());

    Resolutions().SetResolutionState(ResolutionEnum::Low, ResolutionStatue::Unload);
    Choose("Low");
    EXPECT_EQ(Open(), "ModalDialogResolutionChange")
        << "the failed download still occupies the queue's only place";
    Press("Close");
    bundles->SetBundleLoadTest(BundleLoadTest::None);
    screen->Find("Interface/Downloads/Indicator/Button")->GetComponent<UiButton>()->Click();
    Run();
    ASSERT_EQ(Open(), k_prompt);
    Press("Loading/Again");
    Run(100);
    ASSERT_EQ(Open(), k_question);
    Press("Buttons/Plain");
    EXPECT_EQ(Resolutions().QueryCurrentResolution(), ResolutionEnum::High);
    EXPECT_FALSE(screen->Find("Interface/Downloads/Indicator/Button")->IsActiveSelf());

    PopupManager::Show(Make<ResolutionDownloadDefinition>(ResolutionDownloadDefinition::Status::Complete,
                                                          Resolutions().GetPackName(ResolutionEnum::High)));
    Run();
    EXPECT_TRUE(View()->Find("Loading")->IsActiveInTree());
}

TEST_F(Quality, DownloadsResumeAtTheNextStart) {
    struct Case {
        const char *saved, *downloading, *kept;
        bool isFailed;  // the best pictures, as shown
    };
    for (Case each : {
             Case{R"([{"BundleName":"pack_high","State":0}])", "", "[]", false},
             Case{R"([{"BundleName":"pack_high","State":2}])", "pack_high",
                  R"([{"BundleName":"pack_high","State":2}])", true},
             Case{R"([{"BundleName":"of another version","State":2}])", "",
                  R"([{"BundleName":"of another version","State":2}])", false},
             Case{R"([{"BundleName":"pack_hi)", "", R"([{"BundleName":"pack_hi)", false},
             Case{R"({"State":"none"})", "", R"({"State":"none"})", false},
         }) {
        bundles->ClearCache();
        ZoServices::GetDB().SetString("_downloadingStatus", each.saved);
        auto queue = Make<BundleDownloaderQueue>();
        queue->Init(*bundles);
        queue->LoadStatus();
        Run(30);
        std::string names;
        for (const auto& entry : queue->GetDownloadingList()) names += entry.BundleName;
        EXPECT_EQ(names, each.downloading) << each.saved;
        EXPECT_EQ(ZoServices::GetDB().GetString("_downloadingStatus"), each.kept);
        EXPECT_EQ(bundles->QueryBundleLoadStatus("pack_high") == BundleLoadState::Failed, each.isFailed);
    }
}

TEST_F(Quality, PackSizesAreKnownAfterClearingTheCache) {
    std::string folder = Places::Package() + "/streaming/bindAB/pack_low";
    int64_t size = 0;
    for (const std::string& file : Files::List(folder)) size += Files::Size(folder + "/" + file);
    bundles->ClearCache();
    Task<float> shipped = bundles->QueryBundleSize("pack_low"),
                fetched = bundles->QueryBundleSize("pack_high");
    Run();
    EXPECT_GT(size, 0);
    EXPECT_FLOAT_EQ(shipped.Result(), float(size) / (1 << 20));
    EXPECT_FLOAT_EQ(fetched.Result(), 2.5f);
}

TEST_F(Quality, AFailingListenerDoesNotBlockOthers) {
    static int told;
    told = 0;
    bundles->AddBundleLoadedListener([](std::string, BundleLoadState) { throw FormatError("a fault"); });
    bundles->AddBundleLoadSuccess("pack_low", [](std::string) { throw FormatError("a fault"); });
    bundles->AddBundleLoadSuccess("pack_low", [](std::string) { ++told; });
    for (int i = 0; i < 2; ++i) {
        bundles->LoadBundle("pack_low");
        Run();
        EXPECT_TRUE(bundles->IsBundleLoaded("pack_low"));
        bundles->UnloadBundle("pack_low", false);
    }
    EXPECT_EQ(told, 1);
}

TEST_F(Quality, RemovedListenersHearNoMoreAboutPacks) {
    static std::string heard;
    heard.clear();
    IBundleMgr::StateListener listener = [](std::string name, BundleLoadState state) {
        heard += name + " " + EnumText(state) + "\n";
    };
    bundles->AddBundleLoadedListener(listener);
    bundles->LoadBundle("pack_high");
    Run(30);
    bundles->RemoveBundleListener(listener);
    bundles->ClearCache();
    EXPECT_EQ(heard, "pack_high Loading\npack_high Success\n");

    bundles->SetBundleLoadTest(BundleLoadTest::DownloadFail);
    bundles->LoadBundle("pack_high");
    Run();
    EXPECT_EQ(bundles->QueryBundleLoadStatus("pack_high"), BundleLoadState::Loading);
    EXPECT_EQ(bundles->QueryBundleLoadProgress("pack_high"), 0) << "the progress of the previous download";
}
