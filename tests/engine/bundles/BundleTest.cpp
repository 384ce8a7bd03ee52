#include "engine/bundles/Bundle.h"

#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/Hashes.h"

namespace {
/// A folder with an atlas of one sprite, "a", and a text.
std::string MakeFolder(const std::string& name, int size, const std::string& atlas = "board") {
    std::string folder = Places::Data() + "/" + name;
    Files::MakeFolder(folder);
    Files::Write(folder + "/" + atlas + ".png", Image(size, size).EncodePng());
    std::string area = "[0,0," + std::to_string(size) + "," + std::to_string(size) + "]";
    Files::Write(folder + "/" + atlas + ".json", R"({"picture":")" + atlas +
                                                     R"(.png","pixelsPerUnit":100,"sprites":{"a":{"area":)" +
                                                     area + R"(,"size":[200,100],"pivot":[0.5,0]}}})");
    Files::Write(folder + "/version.txt", "plain");
    return folder;
}

void WriteIndex(const std::string& folder) {
    Json index = Json::MakeArray();
    for (const std::string& file : Files::List(folder)) {
        Json entry;
        entry.Set("name", file);
        entry.Set("size", (long long)Files::Size(folder + "/" + file));
        entry.Set("sum", Sha256Text(Files::Read(folder + "/" + file)));
        index.Add(entry);
    }
    Files::Write(folder + "/index.json", index.Text());
}

void RunUntilDone(const Shared<BundleLoad>& load) {
    for (int i = 0; i < 100 && !load->IsDone(); ++i) RunFrame();
}
std::string asked;
}  // namespace

TEST(Atlases, BindLateAndKeepTheirSizeWhenTheyChange) {
    asked.clear();
    Ptr<Sprite> sprite = FindSprite("board/a");
    EXPECT_EQ(sprite->Size(), Vector2());
    static AtlasRequests::Answer answer;
    AtlasRequests::Listen([](std::string tag, AtlasRequests::Answer later) {
        asked += tag;
        answer = later;
    });
    FindSprite("board/b");
    RunFrame();
    EXPECT_EQ(asked, "board");
    Shared<SpriteAtlas> atlas;
    for (int size : {64, 32}) {
        Shared<SpriteAtlas> last =
            std::exchange(atlas, Make<SpriteAtlas>(MakeFolder("pack" + std::to_string(size), size), "board"));
        answer(atlas);
        if (last) last->Unbind();
        EXPECT_EQ(sprite->IsBound(), bool(last)) << "it keeps the last picture until the next one is loaded";
        RunFrame();
        RunFrame();
        EXPECT_EQ(sprite->Size(), Vector2(2, 1));
        EXPECT_EQ(sprite->Pivot(), Vector2(0.5f, 0));
    }
    LogCapture log;
    Files::Delete(Places::Data() + "/pack32/board.png");
    answer(Make<SpriteAtlas>(Places::Data() + "/pack32", "board"));
    RunFrame();
    RunFrame();
    EXPECT_EQ(log.Text(), "") << "it isn't read again";
    atlas->Unbind();
    EXPECT_TRUE(sprite->IsBound()) << "it belongs to the later one";
    std::string broken = MakeFolder("broken", 16);
    Files::Write(broken + "/board.png", "no picture");
    answer(Make<SpriteAtlas>(broken, "board"));
    RunFrame();
    RunFrame();
    EXPECT_TRUE(log.Has("can't be decoded"));
    EXPECT_TRUE(sprite->IsBound());
    asked.clear();
    AtlasRequests::Listen([](std::string tag, AtlasRequests::Answer) { asked += tag; });
    EXPECT_EQ(asked, "board") << "a new listener can replace it";
    answer = nullptr;
}

TEST(Bundles, AreDownloadedOnceAndVerified) {
    std::string source = MakeFolder("source", 16);
    WriteIndex(source);
    BundleCache cache(Places::Data() + "/ABNet");
    Shared<BundleLoad> load = cache.Open("file://" + source, "main", 3);
    EXPECT_FALSE(cache.IsCached("main", 3));
    RunUntilDone(load);
    ASSERT_EQ(load->Error(), "");
    EXPECT_EQ(load->Result()->Text("version"), "plain");
    EXPECT_FALSE(load->Result()->Text("../preferences"));
    EXPECT_TRUE(load->Result()->Atlas("board"));
    EXPECT_FALSE(load->Result()->Atlas("other"));

    Files::Write(source + "/board.png", "other bytes");
    load = cache.Open("file://" + source, "main", 3);
    RunUntilDone(load);
    EXPECT_EQ(load->Error(), "");
    load = cache.Open("file://" + source, "main", 4);
    RunUntilDone(load);
    EXPECT_NE(load->Error().find("board.png is damaged"), std::string::npos) << load->Error();
    EXPECT_FALSE(load->Result());
    EXPECT_FALSE(cache.IsCached("main", 4));
    load = cache.Open("file:///nowhere", "main", 5);
    RunUntilDone(load);
    EXPECT_NE(load->Error(), "");
    cache.RemoveAll("main");
    EXPECT_FALSE(cache.IsCached("main", 3));
}
