#include "objects/merge/MergeCelebration.h"
#include "tests/game/level/LevelLife.h"

TEST_F(LevelLife, TheCelebrationOfAWonderEndsWithAShine) {
    Play();
    Ref<DrawnObject> flower = Put("Flower_5");
    CelebrateMerge(flower, true);
    auto shines = [&] { return bool(flower->m_root->Find("ParticleRoot_ShopBuyImpact(Clone)")); };
    for (int frame = 0; frame < 7 * 60; ++frame) RunFrame();
    EXPECT_FALSE(shines());
    for (int frame = 0; frame < 70; ++frame) RunFrame();
    EXPECT_TRUE(shines());
}
