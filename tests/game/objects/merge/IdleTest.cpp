#include "Merging.h"
#include "engine/motion/Tweens.h"

TEST_F(Merging, PossiblePartnersStopIdlingUntilTheDragIsOver) {
    Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "BoxCollider": {"size": [0.8, 0.8]},
        "Component_BaseAnimTween": {"m_randomAnimDelayMax": 0.1, "m_TweenRot": 10, "m_animTimeRot": 0.5}})");
    Play({"########", "########"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0), dragged = Put("Seed", 7, 1);
    Put("Seed", 1, 0);
    auto sways = [&] { return !(seed->GetNode()->LocalRotation() == seed->m_originalRotation); };
    auto leans = [&] { return Tweens::Count(seed->m_localPositionAnimTarget) > 0; };
    Wait(3);
    EXPECT_TRUE(sways());
    dragged->Select();
    dragged->UpdateDragOrClickTargetCell(MetaCell(2, 0, 1, 1));
    Wait(0.3);
    EXPECT_TRUE(leans());
    EXPECT_FALSE(sways());
    dragged->UpdateDragOrClickTargetCell(MetaCell(6, 1, 1, 1));
    Wait(0.3);
    EXPECT_FALSE(leans());
    EXPECT_FALSE(sways());
    dragged->Deselect();
    Wait(0.7);
    EXPECT_TRUE(sways());
    Wait(2);  // it wobbled when it was grabbed
    EXPECT_TRUE(Tweens::IsRunning(dragged->GetNode(), "BaseAnimTween"));
    ExpectConsistent();
}
