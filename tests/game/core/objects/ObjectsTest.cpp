#include <gtest/gtest.h>

#include "core/objects/Component_SurvivesBetweenScenes.h"
#include "core/objects/DetectDestroy.h"
#include "core/objects/GameObjectContainer.h"
#include "core/objects/Globals.h"
#include "core/objects/LateUpdateDirtyController.h"
#include "core/objects/TimescaleOverride.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/files/Places.h"
#include "engine/picking/Collider.h"
#include "engine/templates/SceneLoader.h"
#include "engine/templates/TreeBuilder.h"
#include "foundation/TransformExtensions.h"

TEST(DetectDestroy, CallsItsOwnerOnce) {
    static int calls;
    calls = 0;
    Ref<Node> node = Node::Create("Icon");
    Ref<DetectDestroy> detector = node->AddComponent<DetectDestroy>();
    detector->callback = +[] { ++calls; };
    Destroy(node);
    EXPECT_FALSE(detector->IsDestoryed) << "it exists until the end of the frame";
    RunFrame();
    EXPECT_EQ(calls, 1);
}

TEST(LateUpdateDirtyController, UpdatesWhatHasChangedOncePerFrame) {
    struct Counter : Object, IDirtyable {
        bool IsDirty() const override { return isDirty; }
        void LateUpdate() override { ++updates; }
        void ResetDirty() override { isDirty = false; }
        void SetDirty() override { isDirty = true; }
        bool isDirty = true;
        int updates = 0;
    };
    auto counter = Make<Counter>();
    Ref<IDirtyable> dirtyable = counter.Get();
    LogCapture log;
    LateUpdateDirtyController::Register(dirtyable);
    EXPECT_TRUE(log.Has("LaterUpdateDirtyController is not initialized"));
    Node::Create("Controller")->AddComponent<LateUpdateDirtyController>();
    LateUpdateDirtyController::Register(dirtyable);
    LateUpdateDirtyController::Register(dirtyable);
    RunFrame();
    RunFrame();
    EXPECT_EQ(counter->updates, 1);
    LateUpdateDirtyController::UnRegister(dirtyable);
    counter->SetDirty();
    RunFrame();
    EXPECT_EQ(counter->updates, 2) << "it was registered twice";
}

TEST(TransformExtensions, AffectTheDirectChildren) {
    Ref<Node> top = Node::Create("top"), child = Node::Create("child", top),
              deep = Node::Create("deep", child);
    top->SetPosition({3, 4, 0});
    EXPECT_TRUE(Vector3Extensions::IsInRange(top->Position(), {}, 5));
    TransformExtensions::ResetToOrigin(top);
    EXPECT_EQ(deep->Position(), Vector3());
    TransformExtensions::SetChildrenActive(top, false);
    EXPECT_TRUE(!child->IsActiveSelf() && deep->IsActiveSelf());
    TransformExtensions::DestroyChildren(top);
    EXPECT_FALSE(child || deep);
}

TEST(Globals, TheBlackMaterialIsPackaged) {
    Places::SetPackage("build/package");
    EXPECT_EQ(Globals::HSV_BLACK_Material()->Value(), 0);
    EXPECT_FALSE(Globals::Exists());
    Node::Create("Globals")->AddComponent<Globals>();
    EXPECT_TRUE(Globals::Exists());
    EXPECT_EQ(Globals::k_minDragonPowerMultiplierToDropT2ProxyChest(), 2);
}

TEST(Globals, MeasureAndChangeWholeTrees) {
    Ref<Node> top = Node::Create("top"), left = Node::Create("left", top), right = Node::Create("right", top);
    {
        LogCapture log;
        EXPECT_EQ(Globals::GetTotalColliderBounds(top).Size(), Vector3());
        EXPECT_TRUE(log.Has("Trying to get the bounds of something"));
    }
    left->SetPosition({-3, 0, 0});
    right->SetPosition({0, 4, 9});
    for (const Ref<Node>& node : {left, right}) node->AddComponent<BoxCollider>()->SetSize({2, 2});
    Bounds bounds = Globals::GetTotalColliderBounds(top);
    EXPECT_EQ(Vector2(bounds.min), Vector2(-4, -1));
    EXPECT_EQ(Vector2(bounds.max), Vector2(1, 5));
    EXPECT_EQ(Globals::DistanceBetween(left, right), 5) << "depth doesn't count";

    Ref<SpriteRenderer> first = left->AddComponent<SpriteRenderer>(),
                        second = right->AddComponent<SpriteRenderer>();
    auto before = Material::Plain()->Copy(), after = before->Copy();
    first->SetSharedMaterial(before);
    EXPECT_EQ(Globals::SetMaterialOnAll(top, after), before);
    EXPECT_TRUE(first->SharedMaterial() == after && second->SharedMaterial() == after);
    Globals::SetVisibility(top, VisibilityID::Invisible);
    EXPECT_FALSE(first->IsEnabled() || second->IsEnabled());
    Globals::SetVisibility(top, VisibilityID::Visible);
    EXPECT_TRUE(first->IsEnabled() && second->IsEnabled());
}

TEST(Component_SurvivesBetweenScenes, KeepsItsNode) {
    Places::SetPackage("build/package");
    Ref<Node> kept = Node::Create("kept"), other = Node::Create("other");
    kept->AddComponent<Component_SurvivesBetweenScenes>();
    RunFrame();
    Scenes::Load("Scene__Login");
    RunFrame();
    EXPECT_TRUE(kept && !other);
}

TEST(SceneMarks, ReadTheirFieldsFromTheScene) {
    TreeBuilder builder("marks", [](std::string_view) { return Json(); });
    Ref<Node> top = builder.Build(Json::Parse(R"({"name": "Top", "children": [{"name": "A"}, {"name": "B"}],
        "GameObjectContainer": {"GameObject1": "B", "GameObject3": "A"},
        "TimescaleOverride": {"ShouldLogTime": true}})"),
                                  nullptr);
    auto nodes = top->GetComponent<GameObjectContainer>();
    EXPECT_EQ(nodes->GameObject1, top->Find("B"));
    EXPECT_FALSE(nodes->GameObject2);
    EXPECT_EQ(nodes->GameObject3, top->Find("A"));
    EXPECT_TRUE(top->GetComponent<TimescaleOverride>()->ShouldLogTime);
}
