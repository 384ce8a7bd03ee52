#include <gtest/gtest.h>

#include "engine/core/JsonCodec.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/picking/Collider.h"

namespace {
/// Returns the names of the nodes found, in order.
std::string At(Vector2 world) {
    std::string names;
    for (Ref<Collider> collider : Picking::All(world)) names += collider->GetNode()->Name();
    Ref<Collider> first = Picking::First(world);
    EXPECT_EQ(names.substr(0, 1), first ? first->GetNode()->Name() : "");
    return names;
}
Ref<BoxCollider> AddBox(const char* name, Vector3 position, Vector2 size = {2, 2}, Ref<Node> parent = {}) {
    Ref<Node> node = Node::Create(name, parent);
    node->SetLocalPosition(position);
    Ref<BoxCollider> box = node->AddComponent<BoxCollider>();
    box->SetSize(size);
    return box;
}
}  // namespace

TEST(Picking, FindsTheNearestThenTheNewest) {
    AddBox("a", {0, 0, 1});
    Ref<BoxCollider> b = AddBox("b", {0.5f, 0, -2});
    AddBox("c", {0, 0, 1});
    EXPECT_EQ(At({0, 0}), "bca");
    EXPECT_EQ(At({1.2f, 0}), "b");
    EXPECT_EQ(At({5, 5}), "");
    b->SetEnabled(false);
    EXPECT_EQ(At({0, 0}), "ca");
    b->SetEnabled(true);
    b->GetNode()->SetPosition({0, 0, 1});
    EXPECT_EQ(At({0, 0}), "cba") << "enabling it again doesn't make it newer";
    FindNode("c")->SetActive(false);
    DestroyNow(FindNode("a"));
    EXPECT_EQ(At({0, 0}), "b");
    AddBox("s", {0, 0, 9})->GetNode()->AddComponent<SpriteRenderer>()->SetSortingLayer("Signs");
    EXPECT_EQ(At({0, 0}), "sb") << "it is drawn in front of the others";
}

TEST(Picking, ShapesFollowTheirNodesAtOnce) {
    Ref<Node> parent = Node::Create("parent");
    Ref<BoxCollider> box = AddBox("b", {1, 0}, {4, 1}, parent);
    box->SetOffset({0, 1});
    Ref<Node> ball = Node::Create("o", parent);
    ball->SetLocalPosition({-4, 0});
    ball->AddComponent<CircleCollider>()->SetRadius(1);
    parent->SetPosition({10, 10});
    parent->SetLocalAngles({0, 0, 90});
    parent->SetLocalScale({2, 2, 1});
    // The box is now 2 to the left and 2 up, upright, 8 high and 2 wide; the ball is 8 below, of radius 2.
    for (Vector2 inside : {Vector2(8, 12), Vector2(7.1f, 15.9f), Vector2(8.9f, 8.1f)})
        EXPECT_EQ(At(inside), "b");
    for (Vector2 outside : {Vector2(6.9f, 12), Vector2(8, 16.1f), Vector2(9.1f, 12)})
        EXPECT_EQ(At(outside), "");
    EXPECT_EQ(At({10, 3.9f}), "o");
    EXPECT_EQ(At({11.5f, 3.5f}), "") << "a corner of its box";
    box->SetEnabled(false);
    EXPECT_EQ(box->WorldBounds().Center(), Vector3(8, 12));
    EXPECT_EQ(Vector2(box->WorldBounds().Size()), Vector2(2, 8));
    EXPECT_GT(box->WorldBounds().Size().z, 0);
    EXPECT_EQ(Vector2(ball->GetComponent<Collider>()->WorldBounds().Size()), Vector2(4, 4));
    box->SetEnabled(true);
    parent->SetLocalAngles({0, 90, 0});
    EXPECT_EQ(At({10.1f, 12}), "") << "seen from the side";
    parent->SetLocalAngles({0, 180, 0});
    EXPECT_EQ(At({8, 12}), "b") << "mirrored";
    box->SetSize({1, 1});
    EXPECT_EQ(At({9.5f, 12}), "");
    parent->SetLocalScale({0, 0, 0});
    EXPECT_EQ(At({10, 10}), "");
}

TEST(Picking, FindsOnlyWhatTheGameCameraDraws) {
    AddBox("a", {0, 0})->GetNode()->SetLayer(5);
    AddBox("b", {0, 0});
    EXPECT_EQ(At({0, 0}), "ba");
    Ref<Node> eye = Node::CreateInactive("camera");
    JsonReader().ReadFields(Json::Parse(R"({"main": true, "mask": [5]})"), FieldsOf<Camera>(),
                            eye->AddComponent<Camera>().Get());
    eye->SetActive(true);
    EXPECT_EQ(At({0, 0}), "a");
}
