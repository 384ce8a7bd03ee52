#include <gtest/gtest.h>

#include "assets/ProgressItem.h"
#include "engine/core/Frame.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/ui/UiProgressBar.h"
#include "objects/PrefabDB.h"

TEST(Prefabs, DownloadRowsShowTheStateOfTheirDownload) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Places::Data() + "/Row.node", R"({"name": "Row",
        "ProgressItem": {"progress": "Bar", "loadingProgress": "Fill", "resumeButton": "Go", "DownloadButton": "Get"},
        "children": [{"name": "Bar", "UiProgressBar": {"fill": "../Fill"}}, {"name": "Fill", "UiSprite": {}},
                     {"name": "Go"}, {"name": "Get"}]})");
    Ref<Node> row, canvas = Node::Create("canvas");
    int found = 0;
    PrefabDB::GetPrefabsAsync({"Row", "Nothing", "Row"}, {canvas, [&](const PrefabDB::Prefabs& prefabs) {
                                                              found = prefabs.Count();
                                                              row = prefabs.At("Row")->Create(canvas);
                                                          }});
    EXPECT_EQ(found, 1);
    auto item = row->GetComponent<ProgressItem>();
    int begun = 0, resumed = 0;
    item->Init("pack", {canvas, [&] { ++begun; }}, {canvas, [&] { ++resumed; }});
    item->Register({canvas, [] { return 0.25f; }}, "pack 2");
    item->OnDownLoad();
    RunFrame();
    EXPECT_EQ(row->Find("Bar")->GetComponent<UiProgressBar>()->Value(), 0.25f);
    item->SetValue(0.5f, true, true);
    EXPECT_TRUE(row->Find("Go")->IsActiveSelf());
    EXPECT_FALSE(row->Find("Get")->IsActiveSelf());
    item->OnClick();
    EXPECT_FALSE(row->Find("Go")->IsActiveSelf());
    EXPECT_EQ(begun + resumed, 2);
    Places::SetPackage(package);
}

TEST(Prefabs, AreShownByTheirMarkedPicture) {
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    std::string children = R"("children": [{"name": "Shade", "SpriteRenderer": {}}, {"name": "Body", )";
    Files::Write(Places::Data() + "/Plain.node", "{" + children + R"("SpriteRenderer": {}}]})");
    Files::Write(Places::Data() + "/Marked.node",
                 "{" + children + R"("SpriteRenderer": {}, "VezOrb": {}}]})");
    Files::Write(Places::Data() + "/Itself.node",
                 R"({"SpriteRenderer": {}, )" + children + R"("SpriteRenderer": {}, "VezOrb": {}}]})");
    auto picture = [](const char* name) {
        return PrefabDB::GetSpriteRendererFromPrefab(name)->GetNode()->Name();
    };
    EXPECT_EQ(picture("Plain"), "Shade");
    EXPECT_EQ(picture("Marked"), "Body");
    EXPECT_EQ(picture("Itself"), "Itself");
    Places::SetPackage(package);
}
