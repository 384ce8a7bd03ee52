#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "fx/Component_MaintainScale.h"
#include "fx/motion/Component_AnimationEvent.h"
#include "fx/motion/Component_Blinker.h"
#include "fx/motion/Component_GameObjBaseAnimTween.h"
#include "fx/motion/Component_RotatesWithMovement.h"
#include "fx/motion/GameObjectTouchScale.h"
#include "fx/motion/ZoFlying.h"
#include "tests/game/board/SmallBoard.h"

namespace {
void Wait(double seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5); ++i) RunFrame();
}
}  // namespace

TEST(Motions, AnIconMovesUntilItIsSwitchedOff) {
    Ref<Node> node = Node::CreateInactive("icon");
    node->SetLocalScale({2, 2, 1});
    auto idle = node->AddComponent<Component_GameObjBaseAnimTween>();
    idle->m_TweenPosX = 0.5f;
    idle->m_animTimePos = idle->m_animTimeScale = 0.5f;
    idle->m_TweenScale = 1.5f;
    idle->m_pullOverallMovementScaleFactorFromRoot = true;
    node->SetActive(true);
    Wait(0.5);
    EXPECT_NEAR(node->LocalPosition().x, 1, 0.01f);
    EXPECT_NEAR(node->LocalScale().x, 3, 0.01f);
    idle->StopAnim();
    RunFrame();
    EXPECT_EQ(Tweens::Count(node), 2) << "without a delay it continues immediately";
    idle->DisableAnim();
    Wait(1);
    EXPECT_EQ(Tweens::Count(node), 0);
}

TEST(Motions, EyesOpenSoonAndBlinkBriefly) {
    Ref<Node> node = Node::Create("eyelids");
    auto eyelids = node->AddComponent<SpriteRenderer>();
    node->AddComponent<Component_Blinker>();
    RunFrame();
    RunFrame();
    EXPECT_TRUE(eyelids->IsEnabled());
    RunFrame();
    int blinks = 0, longest = 0, closed = 0;
    for (int i = 0; i < 60 * 120; ++i) {
        EXPECT_FALSE(i < 6 && eyelids->IsEnabled());
        RunFrame();
        closed = eyelids->IsEnabled() ? closed + 1 : 0;
        blinks += closed == 1;
        longest = std::max(longest, closed);
    }
    EXPECT_GT(blinks, 9);
    EXPECT_LT(blinks, 120);
    EXPECT_NEAR(longest, 12, 1);
    Ref<Node> blind = Node::Create("blind");
    blind->AddComponent<Component_Blinker>();
    Wait(0.1);
    EXPECT_FALSE(blind->GetComponent<Component_Blinker>());
}

TEST(Motions, AnAnimationReportsWhenItCloses) {
    using Event = Component_AnimationEvent;
    auto relay = Node::Create("chest")->AddComponent<Event>();
    int told = 0;
    Event::Listener listener{relay, [&](Event::EventTime) {
                                 ++told;
                                 relay->RemoveListener(listener);
                             }};
    relay->AddListener(listener);
    relay->AddListener(listener);
    Task<bool> waiting = relay->WaitComplete();
    relay->OnEvent(Event::EventTime::Middle);
    relay->OnEvent(Event::EventTime::Middle);
    Wait(0.1);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(waiting.IsDone());
    relay->OnEvent(Event::EventTime::Close);
    RunFrame();
    EXPECT_FALSE(waiting.Result());
    relay->OnEvent(Event::EventTime::Start);
    Task<bool> interrupted = relay->WaitComplete();
    Destroy(relay->GetNode());
    Wait(0.1);
    EXPECT_TRUE(interrupted.Result());
}

TEST(Motions, AFlyingObjectComesDownWhenItStops) {
    Ref<Node> node = Node::Create("kite");
    auto flying = node->AddComponent<ZoFlying>();
    flying->Init(1, 0.5f, {0.2f, 0.4f});
    flying->StartFlying();
    Wait(0.15);
    EXPECT_EQ(node->LocalPosition().y, 0);
    float highest = 0;
    for (int i = 0; i < 100; ++i) {
        RunFrame();
        highest = std::max(highest, node->LocalPosition().y);
    }
    EXPECT_NEAR(highest, 1, 0.01f);
    flying->StopFlying();
    Wait(1.1);
    EXPECT_EQ(Tweens::Count(node), 0);
    EXPECT_NEAR(node->LocalPosition().y, 0, 1e-4f);
}

TEST(Motions, ASpriteFacesTheWayItMoves) {
    Ref<Node> node = Node::Create("bird");
    node->SetLocalAngles({0, 0, 20});
    auto rotator = node->AddComponent<ZoRotator>();
    RunFrame();
    auto move = [&](float way, int frames) {
        for (int i = 0; i < frames; ++i) {
            node->SetPosition(node->Position() + Vector3(way, 0));
            RunFrame();
        }
    };
    move(0.1f, 6);
    EXPECT_TRUE(rotator->InTheMiddleOfAFlip());
    EXPECT_NEAR(node->LocalAngles().y, 90, 0.1f);
    move(-0.1f, 4);
    EXPECT_NEAR(node->LocalAngles().y, 30, 0.1f) << "it returns from the current angle";
    move(0.1f, 1);
    Wait(0.2);  // a flip continues when the bird stands still
    EXPECT_EQ(rotator->m_facing, FacingDirectionID::Right);
    EXPECT_EQ(node->LocalRotation(), Quaternion::FromAngles({0, 180, 20}));
    rotator->Enabled = false;
    move(-0.1f, 20);
    EXPECT_EQ(rotator->m_facing, FacingDirectionID::Right);
}

TEST(Motions, ACreatureFacesItsTarget) {
    auto make = [](const char* name) {
        auto object = Node::Create(name)->AddComponent<DrawnObject>();
        object->SetEnabled(false);
        return object;
    };
    Ref<DrawnObject> dragon = make("dragon"), flower = make("flower");
    auto flip = dragon->GetNode()->AddComponent<Component_RotatesWithMovement>();
    flower->m_root->SetPosition({9, 0});
    flip->FlipTarget = flower;
    auto moveLeft = [&] {
        for (int i = 0; i < 20; ++i) {
            dragon->m_root->SetPosition(dragon->m_root->Position() - Vector3(0.1f, 0));
            RunFrame();
        }
    };
    moveLeft();
    EXPECT_EQ(flip->m_facing, FacingDirectionID::Right);
    DestroyNow(flower->m_root);
    dragon->SetMatchState(MatchStateID::BeingCarried);
    dragon->SetEnabled(false);
    moveLeft();
    EXPECT_EQ(flip->m_facing, FacingDirectionID::Right) << "it hangs from a claw";
    EXPECT_FALSE(dragon->CanDieFromTimeoutRightNow());
    dragon->SetMatchState(MatchStateID::Idle);
    dragon->SetEnabled(false);
    moveLeft();
    EXPECT_EQ(flip->m_facing, FacingDirectionID::Left);
}

TEST(Motions, SizesFollowTouchesAndTheZoom) {
    Ref<Node> view = Node::CreateInactive("Camera"), sign = Node::Create("sign"),
              place = Node::Create("place");
    view->AddComponent<Camera>()->SetSize(4);
    auto camera = view->AddComponent<CameraManager>();
    view->SetActive(true);
    sign->SetLocalScale({2, 3, 1});
    sign->AddComponent<Component_MaintainScale>();
    RunFrame();
    EXPECT_EQ(sign->LocalScale(), Vector3(2, 3, 1));
    camera->SetZoom(8);
    RunFrame();
    EXPECT_EQ(sign->LocalScale(), Vector3(4, 6, 2));
    sign->GetComponent<Component_MaintainScale>()->SetNewScale({1, 2, 1});
    RunFrame();
    EXPECT_EQ(sign->LocalScale(), Vector3(2, 4, 2));

    auto touch = place->AddComponent<GameObjectTouchScale>();
    Wait(0.1);
    EXPECT_FALSE(touch->IsEnabled());
    for (int i = 0; i < 30; ++i) {
        touch->Pressed();
        RunFrame();
    }
    EXPECT_EQ(place->LocalScale(), Vector3(1.35f, 1.35f, 1.35f));
    RunFrame();
    EXPECT_EQ(place->LocalScale(), Vector3(1.35f, 1.35f, 1.35f)) << "a short pause doesn't count";
    Wait(0.3);
    EXPECT_EQ(place->LocalScale(), Vector3(1, 1, 1));
    EXPECT_FALSE(touch->IsEnabled());
}
