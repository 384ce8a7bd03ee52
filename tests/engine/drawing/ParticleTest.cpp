#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"

namespace {
void RunFor(float seconds) {
    for (int frame = int(seconds * 60 + 0.5f); frame > 0; --frame) RunFrame();
}
Ref<ParticleSystem> MakeSystem() {
    Ref<Node> node = Node::CreateInactive("particles");
    return node->AddComponent<ParticleSystem>();
}
}  // namespace

TEST(ParticleSystem, LivesFromItsCreationToItsLastParticle) {
    Ref<ParticleSystem> system = MakeSystem();
    system->delay = 0.5f;
    system->duration = 0.2f;
    system->rate = 0;
    system->bursts = {{0, 7}, {0.1f, 3}};
    system->life = {0.5f, 0.5f};
    EXPECT_TRUE(system->IsAlive());
    system->GetNode()->SetActive(true);
    RunFor(0.4f);
    EXPECT_TRUE(system->IsAlive());
    EXPECT_EQ(system->ParticleCount(), 0);
    RunFor(0.15f);
    EXPECT_EQ(system->ParticleCount(), 7);
    system->GetNode()->SetActive(false);
    system->GetNode()->SetActive(true);  // begins again
    EXPECT_EQ(system->ParticleCount(), 0);
    RunFor(0.55f);
    EXPECT_EQ(system->ParticleCount(), 7);
    RunFor(0.3f);
    EXPECT_EQ(system->ParticleCount(), 10);
    EXPECT_GT(system->WorldBounds().Size().x, 0.3f);
    RunFor(0.6f);
    EXPECT_FALSE(system->IsAlive());
    system->Play();
    EXPECT_TRUE(system->IsAlive());
}

TEST(ParticleSystem, EmitsAtItsRateUntilItIsStopped) {
    Ref<ParticleSystem> system = MakeSystem();
    system->loop = true;
    system->duration = 0.3f;
    system->rate = 20;
    system->life = {2, 2};
    system->maximum = 25;
    system->GetNode()->SetActive(true);
    RunFor(1);
    EXPECT_NEAR(system->ParticleCount(), 20, 1);
    Time::SetScale(0);
    RunFor(1);
    EXPECT_NEAR(system->ParticleCount(), 20, 1);
    Time::SetScale(1);
    RunFor(0.5f);
    EXPECT_EQ(system->ParticleCount(), 25);
    system->Stop();
    RunFor(0.6f);
    EXPECT_TRUE(system->IsAlive());
    system->Clear();
    EXPECT_FALSE(system->IsAlive());
    system->Emit(4);
    EXPECT_EQ(system->ParticleCount(), 4);
}

TEST(ParticleSystem, ParticlesFollowTheirNodeOrStayInTheWorld) {
    for (bool inWorld : {false, true}) {
        Ref<ParticleSystem> system = MakeSystem();
        system->inWorld = inWorld;
        system->playsAtOnce = false;
        system->speed = {0, 0};
        system->GetNode()->SetActive(true);
        system->GetNode()->SetPosition({10, 0});
        system->Emit(1);
        system->GetNode()->SetPosition({30, 0});
        EXPECT_FLOAT_EQ(system->WorldBounds().Center().x, inWorld ? 10 : 30);
    }
}

TEST(ParticleSystem, ParticlesSlowDownAndGrow) {
    Ref<ParticleSystem> system = MakeSystem();
    system->playsAtOnce = false;
    system->speed = {3, 3};
    system->drag = 3;
    system->size = {0.2f, 0.2f};
    system->sizes = {0, 2};
    system->life = {10, 10};
    system->GetNode()->SetActive(true);
    system->Emit(1);
    EXPECT_FLOAT_EQ(system->WorldBounds().Size().x, 0.4f);  // room for its largest size
    RunFor(5);
    Vector3 place = system->WorldBounds().Center();
    EXPECT_NEAR(Vector2(place).Length(), 1, 0.05f);  // it gets as far as speed / drag
}
