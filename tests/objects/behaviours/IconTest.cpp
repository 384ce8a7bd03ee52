#include "engine/ui/UiWidget.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "tests/objects/merge/Merging.h"

TEST_F(Merging, AnIconFillsItsWidgetAndGivesWayToTheNext) {
    for (const char* name : {"Seed", "Sprout"})
        Merging::Put(
            std::string(name) + ".node",
            R"({"name": ")" + std::string(name) + R"(", "DrawnObject": {}, "TextMesh": {"text": "wide"}})");
    Ref<Node> node = Node::Create("Slot");
    node->SetPosition({10, 20, 0});
    auto widget = node->AddComponent<UiWidget>();
    widget->SetSize({60, 60});
    auto slot = node->AddComponent<Component_NGUI_DrawnObjectIcon>();
    IconOptions options{.container = slot, .anchorToBottomOfBounds = true};
    Ref<DrawnObject> seed = DrawnObject::CreateIcon_ForNGUI("Seed", options);
    RunFrame();
    ASSERT_EQ(slot->DrawnObj(), seed);
    Bounds drawn = seed->DrawnBounds();
    EXPECT_NEAR(drawn.Size().x, 60, 0.1f);
    EXPECT_LT(drawn.Size().y, 60);
    EXPECT_NEAR(drawn.min.y, -10, 0.1f);
    EXPECT_NEAR(drawn.Center().x, 10, 0.1f);
    EXPECT_EQ(DrawnObject::CreateIcon_ForNGUI("Seed", options), seed);
    EXPECT_NE(DrawnObject::CreateIcon_ForNGUI("Sprout", options), seed);
    RunFrame();
    EXPECT_FALSE(seed);
    EXPECT_EQ(slot->PrefabNameOfDrawnObject(), "Sprout");
    EXPECT_EQ(Count("Seed") + Count("Sprout"), 0);
}
