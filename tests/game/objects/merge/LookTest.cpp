#include "objects/merge/LookCheck.h"

#include "engine/drawing/SpriteRenderer.h"
#include "engine/motion/Tweens.h"
#include "fx/HSV.h"
#include "objects/merge/ObjectAnim.h"
#include "tests/game/objects/merge/Merging.h"

namespace {
/// Seeds that sway in the wind.
struct Looks : Merging {
    void SetUp() override {
        Merging::SetUp();
        Merging::Put("Resource_Material_HSV.material", R"({"_Hue": 0, "_Saturation": 1, "_Value": 1})");
        Merging::Put(
            "Seed.node",
            R"({"name": "Seed", "scale": 1.2, "DrawnObject": {}, "SpriteRenderer": {"material": "Resource_Material_HSV"},
            "Component_BaseAnimTween": {"m_randomAnimDelayMax": 0.1, "m_TweenPosY": 0.1, "m_animTimePos": 0.7,
                                        "m_TweenRot": -2, "m_animTimeRot": 1},
            "children": [{"name": "Bud", "SpriteRenderer": {"order": 1}}]})");
        Play({"####", "1###"});
    }
    /// Returns what looks wrong about resting objects in the meantime.
    std::string Watch(float seconds) {
        std::string odd;
        for (int i = 0; i < int(seconds * 60); ++i) {
            RunFrame();
            odd += OddLooksAtRest();
        }
        return odd;
    }
};
}  // namespace

TEST_F(Looks, FaultsThatAPlayerWouldNoticeAreNamed) {
    using Object = Ref<DrawnObject>;
    auto picture = [](const Object& seed) { return seed->GetComponent<SpriteRenderer>(); };
    struct {
        const char* seen;
        std::function<void(const Object&)> spoil;
    } const faults[] = {
        {": width 0.6 instead of 1.2",
         [](const Object& seed) {
             seed->GetNode()->SetLocalScale({0.6f, 1.2f, 1});
         }},
        {": angle 30 instead of 0",
         [](const Object& seed) {
             seed->GetNode()->SetLocalAngles({0, 0, 30});
         }},
        {": place across 1 instead of 0",
         [](const Object& seed) {
             seed->m_localPositionAnimTarget->SetLocalPosition({1, 0});
         }},
        {": depth",
         [](const Object& seed) { seed->m_root->SetPosition(seed->m_root->Position() + Vector3(0, 0, 1)); }},
        {": motions 1", [](const Object& seed) { ObjectAnim::PlayObjectTargettedByEnemy(seed); }},
        {": brightness 10 instead of 1",
         [&](const Object& seed) { HSV::BrightWhite.ApplyTo(*picture(seed)->OwnMaterial()); }},
        {": green 0 instead of 1",
         [&](const Object& seed) {
             picture(seed)->SetColor({1, 0, 1});
         }},
        {": layer", [&](const Object& seed) { picture(seed)->SetSortingLayer("Signs"); }},
        {"/Bud: order 7 instead of 1",
         [](const Object& seed) {
             seed->GetNode()->Find("Bud")->GetComponent<SpriteRenderer>()->SetOrder(7);
         }},
    };
    for (const auto& fault : faults) {
        Object seed = Put("Seed", 1, 0);
        Wait(2);
        EXPECT_GT(Tweens::Count(seed->GetNode()), 0);  // it sways
        EXPECT_EQ(OddLook(*seed), "");
        Tweens::StopAll(seed->GetNode());
        Tweens::StopAll(seed->m_localPositionAnimTarget);
        seed->RestoreLocalPositionScaleRotation();
        fault.spoil(seed);
        EXPECT_EQ(OddLook(*seed).find(seed->ToString() + fault.seen), 0) << OddLook(*seed);
        seed->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
    }
}

TEST_F(Looks, OnlyFaultsThatPersistAtRestAreReported) {
    Ref<DrawnObject> seed = Put("Seed", 1, 0), dead = Put("Seed", 0, 0);
    RunFrame();
    EXPECT_TRUE(dead->Dead());
    ObjectAnim::PlayHitBoundary(seed);
    EXPECT_EQ(Watch(6), "");
    seed->GetNode()->SetLocalAngles({0, 0, 30});
    EXPECT_EQ(Watch(2), "");
    EXPECT_NE(Watch(4).find("angle"), std::string::npos);
}
