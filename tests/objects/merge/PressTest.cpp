#include "Merging.h"
#include "core/objects/Globals.h"
#include "engine/input/Input.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/ObjectAnim.h"

namespace {
/// A board under a camera, and a finger.
struct Presses : Merging {
    void Play(const std::vector<std::string>& rows) {
        Node::Create("Game")->AddComponent<Game>();
        Ref<Node> node = Node::CreateInactive("Camera");
        camera = node->AddComponent<Camera>();
        camera->SetMain(true);
        node->AddComponent<CameraManager>()->isLocked = true;
        node->SetActive(true);
        Merging::Play(rows);
        camera->SetSize(6);
        node->SetPosition({board->CenterX(), board->CenterY(), -10});
        RunFrame();
    }
    void Tap(const Ref<DrawnObject>& object) {
        for (bool isDown : {true, false}) {
            inject::Mouse(camera->WorldToScreen({object->Position2D(), 0}), isDown);
            for (int frame = 0; frame < 3; ++frame) RunFrame();
        }
    }
    Ref<Camera> camera;
};
}  // namespace

TEST_F(Presses, ASecondTapSelectsOrChangesPlaces) {
    using Switches = MasterObjectMover::Switches;
    for (bool swaps : {false, true}) {
        Static<Switches>() = {.AllowTapTapToSwapObjects = swaps,
                              .MouseDownOnNewObjectAlwaysSelectsNewObject = !swaps};
        Play({"######"});
        Ref<DrawnObject> seed = Put("Seed", 1, 0), flower = Put("Flower", 4, 0);
        Tap(seed);
        ASSERT_EQ(MasterObjectMover::Instance().ActiveObject(), seed);
        Tap(flower);
        EXPECT_EQ(MasterObjectMover::Instance().ActiveObject(), swaps ? nullptr : flower);
        Wait(2);
        EXPECT_EQ(board->GetCell(4, 0)->m_occupant, swaps ? seed : flower);
        EXPECT_EQ(board->GetCell(1, 0)->m_occupant, swaps ? flower : seed);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, WhatIsGoneLeavesTheFingerAndTheStrip) {
    Play({"######"});
    auto strip = Node::Create("Bar")->AddComponent<Component_ObjectInfoBar>();
    Ref<DrawnObject> seed = Put("Seed", 1, 0), other = Put("Seed", 3, 0);
    Tap(seed);
    ASSERT_EQ(strip->ShownObject(), seed);
    other->DestroyDrawnObject(DeathReasonID::Debug);
    EXPECT_EQ(strip->ShownObject(), seed);
    seed->DestroyDrawnObject(DeathReasonID::ToHouse);
    EXPECT_TRUE(seed->IsJustHidden());
    EXPECT_FALSE(strip->ShownObject());
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
}

TEST_F(Presses, PartnersAreFoundWithoutBeingClaimed) {
    Play({"######"});
    Ref<DrawnObject> lone = Put("Seed", 5, 0);
    for (int x : {0, 1}) Put("Seed", x, 0);
    RunFrame();
    List<Ref<DrawnObject>> partners;
    lone->CheckForMatchPartnersInCell(MetaCell(2, 0, 1, 1), partners);
    EXPECT_EQ(partners.Count(), 2);
    for (const Ref<DrawnObject>& partner : partners) EXPECT_TRUE(partner->Idle());
    lone->SetStateForOffGridRematchTest();
    EXPECT_TRUE(lone->TryClaimForMatch(partners.First()));
}

TEST_F(Presses, WhoIsTargettedTremblesUntilItIsOver) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    ObjectAnim::PlayObjectTargettedByEnemy(seed);
    float farthest = 0;
    for (int frame = 0; frame < 120; ++frame) {
        RunFrame();
        if (frame > 60)
            farthest = std::max(
                farthest,
                (seed->m_localPositionAnimTarget->LocalPosition() - seed->m_originalPosition).Length());
    }
    EXPECT_GT(farthest, 0) << "a single one is over after 0.3 s";
    ObjectAnim::Stop_ObjectTargettedByEnemy(seed);
    Wait(1);
    EXPECT_EQ(seed->m_localPositionAnimTarget->LocalPosition(), seed->m_originalPosition);
}

TEST_F(Presses, AThingCanBecomeAMerePicture) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    Ref<Node> node = seed->GetNode();
    seed->DestroyComponent();
    RunFrame();
    EXPECT_FALSE(seed);
    EXPECT_TRUE(node);
}

TEST_F(Presses, ATapsTimeRunsOutUnderTheFinger) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    inject::Mouse(camera->WorldToScreen({seed->Position2D(), 0}), true);
    for (auto [seconds, left] : {std::pair(0.3f, 0.5f), {0.6f, 0.f}}) {
        Wait(seconds);
        EXPECT_NEAR(MasterObjectMover::Instance().TapTimerPercent(), left, 0.1f);
    }
    inject::Mouse(camera->WorldToScreen({seed->Position2D(), 0}), false);
}
