#include "engine/core/Log.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/picking/Collider.h"
#include "engine/ui/UiWidget.h"
#include "fx/ShadowCompanion.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "tests/game/objects/merge/Merging.h"

TEST_F(Merging, AnIconFillsItsWidgetAndIsReplacedByTheNext) {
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
    auto shadow = seed->GetComponentInChildren<ShadowCompanion>(true);
    EXPECT_FALSE(shadow->GetNode()->IsActiveSelf());
    shadow->TurnOnShadow();
    EXPECT_TRUE(shadow->GetNode()->IsActiveSelf());
    shadow->TurnOffShadow();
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

TEST_F(Merging, AnIconWaitsForItsWidgetToUnfold) {
    Merging::Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "TextMesh": {"text": "wide"}})");
    Ref<Node> node = Node::Create("Slot");
    node->SetLocalScale({1, 0, 1});
    node->AddComponent<UiWidget>()->SetSize({60, 60});
    auto slot = node->AddComponent<Component_NGUI_DrawnObjectIcon>();
    LogCapture log;
    Ref<DrawnObject> seed = DrawnObject::CreateIcon_ForNGUI("Seed", {.container = slot});
    RunFrame();
    EXPECT_EQ(log.Text(), "");
    node->SetLocalScale({1, 1, 1});
    RunFrame();
    EXPECT_NEAR(seed->DrawnBounds().Size().x, 60, 0.1f);
}

TEST_F(Merging, AWidgetDecidesHowItsIconIsAligned) {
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

TEST_F(Merging, AnIconsSizeCanFollowAFrameAndBeCorrected) {
    Merging::Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "TextMesh": {"text": "wide"},
        "Component_UIColliderBounds": {"UICollider": "Frame"},
        "children": [{"name": "Frame", "position": [0, 0.5], "BoxCollider": {"size": [1, 4]}}]})");
    struct Case {
        const char *name, *settings, *fix;
        float width, bottom;  // of the picture's frame
    };
    for (const Case& each :
         {Case{"Whole", R"("m_useObjUIColliderSize": true)", "", 60, -30},
          {"Half", R"("m_useObjUIColliderSize": true, "m_scale": 0.5)", "", 30, -30},
          {"Smaller", R"("m_useObjUIColliderSize": true)", R"("FixScale": 0.5)", 30, -10},
          {"Higher", R"("m_useObjUIColliderSize": true)", R"("FixBottomDistance": 5)", 60, -25}}) {
        std::string fix = *each.fix ? std::string(R"(, "NGUIIconFix": {)") + each.fix + "}" : "";
        Merging::Put(std::string(each.name) + ".node",
                     std::string(R"({"name": "Slot", "UiWidget": {"size": [60, 60]},
                                     "Component_NGUI_DrawnObjectIcon": {)") +
                         each.settings + "}" + fix + "}");
        auto slot = FindTemplate(each.name)->Create()->GetComponent<Component_NGUI_DrawnObjectIcon>();
        Ref<DrawnObject> seed =
            DrawnObject::CreateIcon_ForNGUI("Seed", {.container = slot, .anchorToBottomOfBounds = true});
        RunFrame();
        Bounds frame = seed->GetComponentInChildren<BoxCollider>(true)->WorldBounds();
        EXPECT_NEAR(frame.Size().x, each.width, 0.1f) << each.name;
        EXPECT_NEAR(frame.min.y, each.bottom, 0.1f) << each.name;
        DestroyNow(slot->GetNode());
    }
}

TEST_F(Merging, ParticlesShrinkWithTheirIcon) {
    Merging::Put("Seed.node",
                 R"({"name": "Seed", "DrawnObject": {}, "TextMesh": {"text": "wide"}, "children": [
        {"name": "Own", "ParticleSystem": {"size": [1, 2], "speed": [3, 4], "radius": 5, "gravity": 6}},
        {"name": "Tied", "ParticleSystem": {"size": [1, 2], "scalesWithNode": true}}]})");
    Ref<Node> node = Node::Create("Slot");
    node->AddComponent<UiWidget>()->SetSize({60, 60});
    auto slot = node->AddComponent<Component_NGUI_DrawnObjectIcon>();
    Ref<DrawnObject> seed = DrawnObject::CreateIcon_ForNGUI("Seed", {.container = slot});
    for (float share : {1.f, 0.25f, 0.5f}) {
        slot->SetIconScale(share);
        RunFrame();
        float scale = seed->m_root->LocalScale().x;
        auto own = seed->GetNode()->Find("Own")->GetComponent<ParticleSystem>();
        EXPECT_NEAR(own->size.max, 2 * scale, 1e-3f * scale);
        EXPECT_NEAR(own->speed.min, 3 * scale, 1e-3f * scale);
        EXPECT_NEAR(own->radius, 5 * scale, 1e-3f * scale);
        EXPECT_NEAR(own->gravity, 6 * scale, 1e-3f * scale);
        EXPECT_EQ(seed->GetNode()->Find("Tied")->GetComponent<ParticleSystem>()->size.max, 2);
    }
}

TEST_F(Merging, AnObjectsFootStaysInPlaceWhileItIsScaled) {
    Merging::Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "BoxCollider": {"size": [0.8, 0.8]},
        "PivotHelper": {"scalePoint": "Foot", "positionOffset": [0.1, -0.2]},
        "children": [{"name": "Foot", "position": [0.1, -0.4]}]})");
    Play({"###"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    Wait(2);
    Vector3 foot = seed->GetNode()->Find("Foot")->Position();
    EXPECT_LT((foot - seed->m_root->Position() - Vector3{0, -0.2f}).Length(), 2e-3f);
    for (float scale : {0.5f, 1.3f}) {
        seed->Test_UpdateScale(scale);
        RunFrame();
        EXPECT_LT((seed->GetNode()->Find("Foot")->Position() - foot).Length(), 2e-3f) << scale;
    }
}

TEST_F(Merging, AnUnknownObjectsIconIsReplacedByTheRealOne) {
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
