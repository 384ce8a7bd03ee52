#include "engine/motion/Animator.h"

#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/motion/Animatable.h"
#include "engine/motion/TweenComponent.h"
#include "engine/templates/Template.h"

namespace {
std::string heard;

/// Stands in for something drawn, and receives the events of its animations.
struct Face : Component, Animatable {
    void SetAlpha(float now) override { alpha = now; }
    void SetSprite(Ptr<Sprite> now) override { sprite = now->Name(); }
    void Top() { heard += "top "; }
    void Close() { heard += "close "; }
    void Leave() { DestroyNow(GetNode()); }
    float alpha = 1;
    std::string sprite;
    static void Describe(Fields<Face>& fields) {
        fields.Handler<&Face::Top>().Handler<&Face::Close>().Handler<&Face::Leave>();
    }
};

void RunFrames(int count) {
    while (count-- > 0) RunFrame();
}
Ref<Node> CreateFrom(const char* text) {
    RegisterComponent<Face>();
    ClearTemplates();
    heard.clear();
    std::string package = Places::Package();
    Places::SetPackage(Places::Data());
    Files::Write(Files::Join(Places::Package(), "Thing.node"), text);
    Ref<Node> node = FindTemplate("Thing")->Create();
    Places::SetPackage(package);
    return node;
}
constexpr const char* k_jumper = R"({"Face": {}, "Animator": {"start": "Idle", "clips": [
    {"name": "Idle", "loop": true, "tracks": [{"node": "Kid",
        "position": [{"at": 0, "value": [0, 0]}, {"at": 0.5, "value": [0, 6]}, {"at": 1, "value": [3, 0]}]}],
        "events": [{"at": 0, "call": [".:Close"]}, {"at": 0.5, "call": [".:Top"]}]},
    {"name": "Hide", "trigger": "End", "seconds": 0.5, "next": "Gone", "tracks": [
        {"node": ".", "alpha": [{"at": 0, "value": 1}, {"at": 0.5, "value": 0}]},
        {"node": "Kid", "visible": [{"at": 0, "value": true}, {"at": 0.25, "value": false}],
                        "rotation": [{"at": 0, "value": [0, 180, 0]}], "scale": [{"at": 0, "value": [2, 3]}]}]},
    {"name": "Gone", "events": [{"at": 0.1, "call": [".:Close"]}]},
    {"name": "Leave", "events": [{"at": 0, "call": [".:Leave", ".:Top"]}, {"at": 0, "call": [".:Top"]}]}]},
    "children": [{"name": "Kid", "position": [0, 0, 7]}]})";
}  // namespace

TEST(Animator, PlaysItsClips) {
    Ref<Node> node = CreateFrom(k_jumper), kid = node->Find("Kid");
    Ref<Animator> animator = node->GetComponent<Animator>();
    RunFrames(15);
    EXPECT_EQ(kid->LocalPosition(), Vector3(0, 3, 7));
    EXPECT_EQ(heard, "close ");
    RunFrames(60);
    EXPECT_EQ(kid->LocalPosition(), Vector3(0, 3, 7));
    EXPECT_EQ(heard, "close top close ");
    animator->SetSpeed(2);
    RunFrames(15);
    EXPECT_EQ(kid->LocalPosition(), Vector3(1.5f, 3, 7));
    animator->SetSpeed(0);
    RunFrames(5);
    animator->Advance(0.25f);
    EXPECT_EQ(kid->LocalPosition(), Vector3(0, 0, 7));

    heard.clear();
    Task<> idleEnded = animator->Ended();
    EXPECT_FALSE(idleEnded.IsDone());
    animator->SetSpeed(1);
    animator->Trigger("End");
    EXPECT_TRUE(idleEnded.IsDone());
    EXPECT_EQ(kid->LocalScale(), Vector3(2, 3, 1));
    EXPECT_NEAR(kid->LocalAngles().y, 180, 1e-3);
    RunFrames(15);
    EXPECT_FALSE(kid->IsActiveSelf());
    EXPECT_NEAR(node->GetComponent<Face>()->alpha, 0.5f, 1e-3);
    RunFrames(15);
    Task<> goneEnded = animator->Ended();
    EXPECT_EQ(node->GetComponent<Face>()->alpha, 0);
    RunFrames(6);
    EXPECT_EQ(heard, "close ");
    EXPECT_TRUE(goneEnded.IsDone());
    EXPECT_FALSE(animator->IsPlaying());
}

TEST(Animator, SurvivesUnknownClipsAndHandlersThatDestroyIt) {
    LogCapture log;
    Ref<Node> node = CreateFrom(k_jumper);
    Ref<Animator> animator = node->GetComponent<Animator>();
    animator->Play("Dance");
    animator->Trigger("");
    EXPECT_TRUE(log.Has("Thing(Clone), Animator: there is no clip Dance"));
    EXPECT_TRUE(animator->IsPlaying());
    animator->Play("Leave");
    Task<> ended = animator->Ended();
    RunFrames(2);
    EXPECT_FALSE(node);
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(ended.IsDone());
}

TEST(TweenComponent, MovesBetweenItsEnds) {
    Ref<Node> node = CreateFrom(R"({"position": [0, 0, 7], "Face": {},
        "PositionTween": {"enabled": false, "from": [6, 0], "to": [12, 0], "seconds": 0.5, "ease": "Linear"},
        "ScaleTween": {"from": [1, 1], "to": [3, 3], "seconds": 0.5, "ease": "Linear", "loop": "PingPong"},
        "RotationTween": {"from": 0, "to": 90, "seconds": 0.5, "delay": 0.5, "loop": "Loop", "ease": "Linear"},
        "AlphaTween": {"seconds": 0.5, "ease": "Linear"}})");
    EXPECT_EQ(node->GetComponent<Face>()->alpha, 0);
    RunFrames(45);
    EXPECT_EQ(node->LocalPosition(), Vector3(0, 0, 7));
    EXPECT_NEAR(node->LocalScale().x, 2, 1e-3);
    EXPECT_EQ(node->LocalScale().z, 1);
    EXPECT_NEAR(node->LocalAngles().z, 45, 1e-2);
    EXPECT_EQ(node->GetComponent<Face>()->alpha, 1);
    Ref<PositionTween> slide = node->GetComponent<PositionTween>();
    slide->SetEnabled(true);
    EXPECT_EQ(node->LocalPosition(), Vector3(6, 0, 7));
    RunFrames(60);
    EXPECT_EQ(node->LocalPosition(), Vector3(12, 0, 7));
    node->SetLocalPosition({1, 1, 7});
    RunFrame();
    EXPECT_EQ(node->LocalPosition(), Vector3(1, 1, 7)) << "a finished animation no longer controls the node";
    slide->to = {0, 30};
    slide->Restart();
    RunFrames(15);
    EXPECT_EQ(node->LocalPosition(), Vector3(3, 15, 7));
}
