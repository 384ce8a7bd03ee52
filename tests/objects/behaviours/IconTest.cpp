#include "engine/ui/UiWidget.h"
#include "fx/ShadowCompanion.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "tests/objects/merge/Merging.h"

TEST_F(Merging, AnIconFillsItsWidgetAndGivesWayToTheNext) {
    for (const char* name : {"Seed", "Sprout"})
        Merging::Put(std::string(name) + ".node", R"({"name": ")" + std::string(name) +
                                                      R"(", "DrawnObject": {}, "TextMesh": {"text": "wide"},
                "children": [{"name": "Shadow", "ShadowCompanion": {}}]})");
    Ref<Node> node = Node::Create("Slot");
    node->SetPosition({10, 20, 0});
    auto widget = node->AddComponent<UiWidget>();
    widget->SetSize({60, 60});
    auto slot = node->AddComponent<Component_NGUI_DrawnObjectIcon>();
    IconOptions options{.container = slot, .anchorToBottomOfBounds = true};
    Ref<DrawnObject> seed = DrawnObject::CreateIcon_ForNGUI("Seed", options);
    RunFrame();
    ASSERT_EQ(slot->DrawnObj(), seed);
    EXPECT_FALSE(seed->GetComponentInChildren<ShadowCompanion>(true)->GetNode()->IsActiveSelf());
    Bounds drawn = seed->DrawnBounds();
    EXPECT_NEAR(drawn.Size().x, 60, 0.1f);
    EXPECT_LT(drawn.Size().y, 60);
    EXPECT_NEAR(drawn.min.y, -10, 0.1f);
    EXPECT_NEAR(drawn.Center().x, 10, 0.1f);
    slot->SetIconScale(0.5f);
    RunFrame();
    EXPECT_NEAR(seed->DrawnBounds().Size().x, 30, 0.1f);
    EXPECT_EQ(DrawnObject::CreateIcon_ForNGUI("Seed", options), seed);
    EXPECT_NE(DrawnObject::CreateIcon_ForNGUI("Sprout", options), seed);
    RunFrame();
    EXPECT_FALSE(seed);
    EXPECT_EQ(slot->PrefabNameOfDrawnObject(), "Sprout");
    EXPECT_EQ(Count("Seed") + Count("Sprout"), 0);
}

TEST_F(Merging, AWidgetSaysWhereItsIconStands) {
    Merging::Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "TextMesh": {"text": "wide"},
                                  "children": [{"name": "Head", "position": [0, 0.1]}],
                                  "Component_DrawnPositionHelper": {"Top": "Head"}})");
    for (auto [align, useHelper] : {std::pair(DrawnObjectAlign::Center, false),
                                    {DrawnObjectAlign::Bottom, false},
                                    {DrawnObjectAlign::Top, false},
                                    {DrawnObjectAlign::Top, true}}) {
        Ref<Node> node = Node::CreateInactive("Slot");
        node->AddComponent<UiWidget>()->SetSize({60, 60});
        node->AddComponent<Component_NGUI_DrawnObjectIconNew>();
        auto setting = node->AddComponent<DrawnObjectIconSetting>();
        setting->Align = align;
        setting->UseHelperPoint = useHelper;
        node->SetActive(true);
        auto slot = node->GetComponent<Component_NGUI_DrawnObjectIcon>();
        Ref<DrawnObject> seed = DrawnObject::CreateIcon_ForNGUI("Seed", {.container = slot});
        RunFrame();
        Bounds drawn = seed->DrawnBounds();
        float place = align == DrawnObjectAlign::Center   ? drawn.Center().y
                      : align == DrawnObjectAlign::Bottom ? drawn.min.y + 30
                      : useHelper                         ? seed->m_top->Position().y - 30
                                                          : drawn.max.y - 30;
        EXPECT_NEAR(place, 0, 0.1f) << EnumText(align) << useHelper;
    }
}

TEST_F(Merging, AnUnknownThingsIconGivesWayToTheRealOne) {
    Merging::Put("Temporary_Object_1x1.node",
                 R"({"name": "?", "DrawnObject": {}, "TextMesh": {"text": "?"}})");
    auto unknown = std::make_unique<MatchObjectDefinition>();
    unknown->PrefabName = "Temporary_Object_1x1";
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(unknown));
    Ref<Node> node = Node::Create("Slot");
    node->AddComponent<UiWidget>()->SetSize({60, 60});
    auto slot = node->AddComponent<Component_NGUI_DrawnObjectIcon>();
    Ref<DrawnObject> icon = DrawnObject::CreateIcon_ForNGUI("Novelty", {.container = slot});
    ASSERT_TRUE(icon->IsTemporary);
    EXPECT_FALSE(icon->SwapWithOriginal());
    Merging::Put("Novelty.node", R"({"name": "Novelty", "DrawnObject": {}})");
    auto novelty = std::make_unique<MatchObjectDefinition>();
    novelty->PrefabName = "Novelty";
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(novelty));
    Ref<DrawnObject> real = icon->SwapWithOriginal();
    ASSERT_TRUE(real);
    EXPECT_FALSE(real->IsTemporary);
    EXPECT_EQ(slot->DrawnObj(), real);
}
