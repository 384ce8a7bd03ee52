#include <gtest/gtest.h>

#include "assets/ServerAssetBundleLoader.h"
#include "assets/StreamAssetBundleLoader.h"
#include "assets/TickMgr.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Hashes.h"

namespace {
/// Two bundles with a text: one belongs to the app, and one is version 7.
struct BundleLoaders : testing::Test {
    void SetUp() override {
        Put("/app/fonts", "app");
        Put("/server/7/events", "seven");
        loader->SetAssetVersion(7);
    }
    static void Put(const std::string& place, const std::string& text) {
        std::string folder = Places::Data() + place;
        Files::MakeFolder(folder);
        Files::Write(folder + "/text.txt", text);
        Files::Write(folder + "/index.json", R"([{"name":"text.txt","size":)" + std::to_string(text.size()) +
                                                 R"(,"sum":")" + Sha256Text(text) + "\"}]");
    }
    void Load(IAssetBundleLoader& from, const std::string& name, bool isBound = false) {
        from.LoadAssetBundle(name,
                             {listener.Get(),
                              [this](std::string name, Shared<Bundle> bundle) {
                                  heard += name + ":" +
                                           (bundle ? bundle->Text("text").value_or("?") : "none") + " ";
                              }},
                             {}, isBound);
    }
    void Wait() {
        for (int i = 0; i < 20; ++i) RunFrame();
    }

    std::string home = "file://" + Places::Data();
    Shared<ServerAssetBundleLoader> loader = Make<ServerAssetBundleLoader>(home + "/server", home + "/app");
    Shared<BundleLoad> listener = Make<BundleLoad>();
    std::string heard;
};
}  // namespace

TEST_F(BundleLoaders, SimultaneousRequestsShareOneLoad) {
    auto ticks = Node::Create("ticks")->AddComponent<TickMgr>();
    loader->LoadAssetBundle(
        "events", [](std::string, Shared<Bundle>) { throw FormatError("a fault"); }, {}, false);
    Load(*loader, "events");
    Load(*loader, "events");
    EXPECT_EQ(heard, "");
    ASSERT_TRUE(ticks->GetTick("events"));
    EXPECT_EQ(ticks->QueryDownloadingBundle()->GetProgress(), 0);
    Wait();
    EXPECT_EQ(heard, "events:seven events:seven ");
    EXPECT_FALSE(ticks->QueryDownloadingBundle());
    EXPECT_FALSE(loader->CheckAssetBundle("fonts"));
    Load(*loader, "fonts", true);
    Load(*loader, "nothing");
    LogCapture log;
    Wait();
    EXPECT_TRUE(log.Has("加载资源" + home + "/server/7/nothing失败"));
    EXPECT_EQ(heard, "events:seven events:seven nothing:none fonts:app ");
    EXPECT_TRUE(loader->CheckAssetBundle("fonts"));
    Files::Delete(Places::Data() + "/server");
    heard.clear();
    Load(*loader, "events");
    Wait();
    EXPECT_EQ(heard, "events:seven ") << "it was cached";
}

TEST_F(BundleLoaders, UnloadingAnswersPendingRequestsImmediately) {
    Load(*loader, "events");
    loader->Unload(true);
    EXPECT_EQ(heard, "events:none ");
    Load(*loader, "events");
    Wait();
    EXPECT_EQ(heard, "events:none events:none ");
}

TEST_F(BundleLoaders, ShippedBundlesLoadImmediately) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    auto shipped = Make<StreamAssetBundleLoader>("bindAB");
    Places::SetPackage(package);
    Put("/streaming/bindAB/main", "cfg");
    Load(*shipped, "main");
    Load(*shipped, "other");
    EXPECT_EQ(heard, "main:cfg other:none ");
}
