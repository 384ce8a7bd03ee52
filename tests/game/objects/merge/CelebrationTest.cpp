#include "board/camera/CameraManager.h"
#include "core/game/GameSettings.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MergeCelebration.h"
#include "popups/PopupManager.h"
#include "tests/game/level/LevelLife.h"
#include "worldmap/tips/ZoCinematicController.h"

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

TEST_F(LevelLife, ACelebrationIsNotHiddenByAWindowThatWaitedForTheSameDrag) {
    Play();
    Ref<DrawnObject> wonder = Put("Flower_5"), dragged = Put("Flower_1");
    GameSettings::S().TutorialOn = false;
    CameraManager::Instance()->CenterOn(dragged);
    for (int frame = 0; frame < 180; ++frame) RunFrame();
    auto press = [&](float way, bool isDown) {
        inject::Mouse(Camera::Main()->WorldToScreen({dragged->Position2D(), 0}) + Vector3(way, 0), isDown);
        RunFrame();
    };
    press(0, true);
    press(40, true);
    ASSERT_TRUE(MasterObjectMover::Instance().IsDraggingObject());
    CelebrateMerge(wonder, true);
    PopupManager::Show("ModalCoinsInfo");
    press(0, false);
    for (int frame = 0; frame < 30; ++frame) RunFrame();
    auto isFilm = [] { return ZoCinematicController::Instance()->IsInCinematic(); };
    ASSERT_TRUE(PopupManager::GetCurrentTransition());
    EXPECT_FALSE(isFilm());
    PopupManager::HideCurrent();
    for (int frame = 0; frame < 30; ++frame) RunFrame();
    EXPECT_TRUE(isFilm());
}
