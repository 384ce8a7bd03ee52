#include "fx/motion/Tween.h"

#include "engine/drawing/FadeLayer.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "fx/motion/Component_LocalPositionFixer.h"
#include "tests/game/board/SmallBoard.h"

namespace {
void Wait(double seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5); ++i) RunFrame();
}

/// An object on the board that is larger than usual, and can idle in some way.
struct Idling : testing::Test {
    Ref<Node> body, moved;
    Ref<DrawnObject> object;
    Ref<Component_BaseAnimTween> idle;

    template <class F>
    void Make(F set) {
        body = Node::CreateInactive("Flower");
        body->SetLocalScale({2, 3, 1});
        object = body->AddComponent<DrawnObject>();
        idle = body->AddComponent<Component_BaseAnimTween>();
        object->SetEnabled(false);  // it isn't on a board
        set(*idle);
        body->SetActive(true);
        moved = object->m_localPositionAnimTarget;
    }
    void Make() {
        Make([](auto&) {});
        Tween::DisableBaseAnims(object);
    }
    void ExpectAtRest() {
        EXPECT_EQ(body->LocalScale(), object->m_restingScale);
        EXPECT_EQ(body->LocalRotation(), object->m_originalRotation);
        EXPECT_EQ(moved->LocalPosition(), object->m_originalPosition);
    }
};
}  // namespace

TEST_F(Idling, PunchesGrowFromTheRestingScale) {
    Make();
    body->SetLocalScale({1, 1, 1});
    EXPECT_FALSE(Tween::ObjectHasScaleAnimPlaying(object));
    Tween::PunchScale(object, "late", {.xGrowth = 0.5f, .yGrowth = 0, .resetToRestingScaleFirst = false});
    EXPECT_TRUE(Tween::ObjectHasScaleAnimPlaying(object));
    float widest = 0;
    for (int i = 0; i < 100; ++i) {
        RunFrame();
        widest = std::max(widest, body->LocalScale().x);
        EXPECT_FLOAT_EQ(body->LocalScale().y, 1);
    }
    EXPECT_GT(widest, 1.5f) << "half of the resting 2, not of the present 1";
    EXPECT_FALSE(Tween::ObjectHasScaleAnimPlaying(object));
    EXPECT_EQ(body->LocalScale(), Vector3(1, 1, 1));
    Tween::PunchScale(object, "fresh");
    Wait(1.6);
    ExpectAtRest();
    Tween::PunchScale(Ref<DrawnObject>(), "nobody");
}

TEST_F(Idling, StoppedObjectsComeToRestAtOnceOrEaseBack) {
    Make();
    auto disturb = [&] {
        Tween::MoveBy(object, "bob", 0.3f, 1, 1, TweenLoop::PingPong);
        Tween::RotateBy(object, "turn", 0.5f, 300, TweenLoop::None);
        Tween::ScaleBy(object, "grow", 0.3f, 2, TweenLoop::PingPong);
        Wait(0.4);
        EXPECT_FALSE(moved->LocalPosition() == object->m_originalPosition);
    };
    disturb();
    Tween::StopTweensOn(object);
    ExpectAtRest();
    disturb();
    Tween::StopTweensOfTypeOn(object, TweenTypeID::Move);
    EXPECT_EQ(Tweens::Count(moved), 0);
    EXPECT_EQ(Tweens::Count(body), 2);
    Wait(0.4);
    Tweens::StopAll(body);
    Tween::ScaleToZero(object, "shrink", 0.2f);
    Wait(0.3);
    EXPECT_EQ(body->LocalScale().x, 0);
    Tween::EaseBackToOriginalEverything(object);
    Wait(0.3);
    ExpectAtRest();
}

TEST_F(Idling, LoopLegsAndRootMovesCallTheirCallbacks) {
    Make();
    int legs = 0;
    Tween::RotateByWithCallback(object, "Harvest", 0.2f, 45, TweenLoop::PingPong, Ease::Linear,
                                {object, [&] { ++legs; }});
    object->m_root->SetLocalPosition({0, 0, 77});
    Tween::MoveTo_Root(object, "walk", 0.5f, 3, 4);
    Wait(0.7);
    EXPECT_EQ(legs, 3);
    EXPECT_EQ(object->Position2D(), Vector2(3, 4));
    EXPECT_NE(object->Z(), 77) << "its depth matches its position";
    Tween::ScaleTo_Root(object, "flatten", 0.2f, 4, 0.5f, TweenLoop::None);
    Wait(0.3);
    EXPECT_EQ(Vector2(object->m_root->LocalScale()), Vector2(4, 0.5f));
    EXPECT_EQ(moved->LocalPosition(), object->m_originalPosition);
}

TEST_F(Idling, ItContinuesOnceTheObjectHasBeenAtRest) {
    Make([](Component_BaseAnimTween& idle) {
        idle.m_TweenPosY = 0.1f;
        idle.m_animTimePos = 1;
        idle.m_TweenRot = 360;
        idle.m_animTimeRot = 1.5f;
        idle.m_RotLoop = TweenLoop::Loop;
        idle.m_TweenScale = 2;
        idle.m_animTimeScale = 1;
    });
    auto framesUntilItMoves = [&](int most) {
        int frames = 0;
        while (Tweens::Count(moved) == 0 && frames < most) {
            RunFrame();
            ++frames;
        }
        return frames;
    };
    EXPECT_NEAR(framesUntilItMoves(999), 3 * 60 + 5, 2);
    EXPECT_FALSE(Tween::ObjectHasScaleAnimPlaying(object)) << "objects never pulse";
    Wait(0.3);
    Quaternion before = body->LocalRotation();
    Wait(0.75);
    EXPECT_NEAR((before.Inverse() * body->LocalRotation()).Angles().z, 180, 0.1) << "an even spin";
    EXPECT_NEAR(moved->LocalPosition().y, 0.1f, 0.01f);

    Tween::StopBaseAnims(object);
    Wait(1);
    EXPECT_EQ(Tweens::Count(moved), 0);
    Tween::EaseBackToOriginalEverything(object);
    Wait(0.25);
    EXPECT_NEAR(framesUntilItMoves(999), 3 * 60 + 5, 4) << "the time it took to come to rest doesn't count";

    Tween::DisableBaseAnims(object);
    Tween::StopTweensOn(object);
    EXPECT_EQ(framesUntilItMoves(300), 300);
    Tween::EnableBaseAnims(object);
    EXPECT_LT(framesUntilItMoves(300), 200);
}

TEST_F(Idling, JitterContinuesUntilItIsStopped) {
    Make([](Component_BaseAnimTween& idle) {
        idle.m_randomAnimDelayMax = 0.1f;
        idle.m_jitterAmount = {0.1f, 0};
        idle.m_jitterDelayRange = {0.5f, 1};
    });
    Wait(0.3);
    EXPECT_FALSE(idle->IsAnimationStopped());
    int jitters = 0;
    for (int i = 0; i < 600; ++i) {
        bool wasStill = Tweens::Count(moved) == 0;
        RunFrame();
        jitters += wasStill && Tweens::Count(moved) == 1;
    }
    EXPECT_GE(jitters, 6);
    EXPECT_LE(jitters, 20);
    Tween::DisableBaseAnims(object);
    Tween::StopTweensOn(object);
    EXPECT_TRUE(idle->IsAnimationStopped());
    Wait(2);
    ExpectAtRest();
}

TEST_F(Idling, ItReturnsFromOutsideItsRange) {
    Make([](Component_BaseAnimTween& idle) {
        idle.m_TweenPosY = -0.3f;
        idle.m_animTimePos = 1;
        idle.GetNode()->AddComponent<Component_LocalPositionFixer>();
    });
    Wait(0.2);
    moved->SetLocalPosition({2, -1, 5});
    RunFrame();
    EXPECT_EQ(moved->LocalPosition(), Vector3(0, -0.3f, 5));
}

TEST(Shakes, MoveTheCameraAndBringItBack) {
    Tween::ShakeCamera();  // nothing to shake
    Ref<Node> view = Node::CreateInactive("Camera");
    view->AddComponent<Camera>();
    view->AddComponent<CameraManager>();
    view->SetActive(true);
    Tween::ShakeCamera_VerticalImpact();
    EXPECT_EQ(Tweens::Count(view), 1) << "without a handler, the camera itself is shaken";
    Tween::ShakeCamera_Defeated();
    bool moved = false;
    for (int i = 0; i < 5.1 * 60; ++i) {
        RunFrame();
        moved |= view->LocalPosition().Length() > 0.01f;
        EXPECT_LT(std::abs(view->LocalPosition().x), 0.121f);
    }
    EXPECT_TRUE(moved);
    EXPECT_EQ(view->LocalPosition(), Vector3());
}

TEST(Shakes, FadesStartFromTheRightOpacity) {
    Tween::FadeCameraIn(1);
    auto layer = Tween::S().s_cameraFadeObject->GetComponent<FadeLayer>();
    EXPECT_EQ(layer->Opacity(), 1);
    Wait(0.5);
    EXPECT_NEAR(layer->Opacity(), 0.5f, 0.05f);
    Tween::FadeCameraOut(0.5f);
    EXPECT_NEAR(layer->Opacity(), 0.5f, 0.05f);
    Wait(0.6);
    EXPECT_EQ(layer->Opacity(), 1);
}
