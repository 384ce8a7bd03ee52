#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/platform/MotionSensors.h"
#include "engine/script/Console.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Accelerometer.h"
#include "fx/motion/AccelerometerParallaxLayer.h"
#include "fx/motion/GyroReflectionOffsetController.h"
#include "fx/motion/GyroscopeEffect_TransformMovement.h"

TEST(Tilt, LayersFollowItFromTheCamerasRestingPlace) {
    Ref<Node> view = Node::Create("Camera");
    view->AddComponent<Camera>()->SetMain(true);
    auto tilt = Node::Create("tilt")->AddComponent<Accelerometer>();
    Ref<Node> layer = Node::Create("hills");
    layer->SetLocalPosition({5, 5, 3});
    layer->AddComponent<AccelerometerParallaxLayer>()->m_acclerometerSensitivity = 2;
    MotionSensors& sensors = MotionSensors::Get();
    sensors.acceleration = {0.5f, 0, 0};
    auto rest = [&](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    rest(35);
    EXPECT_TRUE(tilt->CameraConsideredStill());
    EXPECT_EQ(layer->LocalPosition(), Vector3(5, 5, 3)) << "the device's first position counts as level";
    sensors.acceleration = {0.6f, -3, 0};
    rest(5);
    EXPECT_NEAR(layer->LocalPosition().x, 5.1f, 0.001f) << "smoothed";
    rest(10);
    EXPECT_EQ(layer->LocalPosition(), Vector3(5.2f, 3, 3)) << "never more than the full tilt";
    view->SetPosition({1, 0, 0});
    RunFrame();
    EXPECT_NEAR(layer->LocalPosition().y, 5 - 2 * 0.7f, 0.001f) << "back home while the camera moves";
    rest(40);
    EXPECT_EQ(layer->LocalPosition(), Vector3(5, 5, 3));
}

TEST(Tilt, TheCommandTiltsTheDeviceAndTurnsItOnce) {
    MotionSensors& sensors = MotionSensors::Get();
    RunFrame();
    EXPECT_FALSE(sensors.hasGyroscope) << "headless runs have no sensors";
    Console::Run({"tilt", "0.2", "-0.1"});
    RunFrame();
    EXPECT_EQ(sensors.acceleration, Vector3(0.2f, -1.1f, 0));
    EXPECT_NEAR(sensors.RollRate() * Time::Delta(), 11.46f, 0.01f) << "degrees";
    EXPECT_NEAR(sensors.PitchRate() * Time::Delta(), -5.73f, 0.01f);
    EXPECT_NEAR(sensors.GyroAngles().x, 360 - 5.73f, 0.01f);
    EXPECT_NEAR(sensors.GyroAngles().y, 360 - 11.46f, 0.01f);
    RunFrame();
    EXPECT_EQ(sensors.rotationRate, Vector3());
    EXPECT_EQ(sensors.acceleration, Vector3(0.2f, -1.1f, 0));
}

TEST(Tilt, TurningTheDeviceMovesReflections) {
    Ref<Node> idle = Node::Create("shine");
    EXPECT_FALSE(idle->AddComponent<GyroscopeEffect_TransformMovement>()->IsEnabled())
        << "there is no sensor";
    MotionSensors& sensors = MotionSensors::Get();
    sensors.hasGyroscope = true;
    Ref<Node> card = Node::Create("card"), frame = Node::Create("frame"), plain = Node::Create("plain");
    auto picture = frame->AddComponent<UiPicture>();
    auto shine = card->AddComponent<GyroReflectionOffsetController>();
    auto moving = Node::Create("moving")->AddComponent<GyroscopeEffect_TransformMovement>();
    shine->InitTextures({frame, plain});
    sensors.rotationRate = {10 / 57.29578f, 0, 0};  // 10 degrees in a second
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_NEAR(picture->Area().y, 0.2f, 0.001f);
    EXPECT_NEAR(moving->GetNode()->LocalPosition().y, 10, 0.01f);
    shine->DisableGyroscope();
    RunFrame();
    EXPECT_NEAR(picture->Area().y, 0.2f, 0.001f);
}
