#include "objects/behaviours/LifeTimer.h"

#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "foundation/TimerService.h"
#include "tests/game/objects/merge/Merging.h"

/// Flowers live for a minute.
struct Lives : Merging {
    void SetUp() override {
        Merging::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Kind("Flower").ExtraTime = RangeF{60, 60};
    }
    Ref<LifeTimer> Begin(Ref<DrawnObject> flower) {
        auto life = flower->AddComponent<LifeTimer>();
        life->AddOnTimeExpired({this->board, [this] { ++ends; }});
        return life;
    }
    int ends = 0;
};

TEST_F(Lives, ALifeContinuesWhereItWasAndEndsOnce) {
    Play({"####"});
    Ref<DrawnObject> flower = Put("Flower", 1, 0);
    Ref<LifeTimer> life = Begin(flower);
    EXPECT_TRUE(life->IsExecuting());
    EXPECT_EQ(life->SpeedUp(0.5), 30);
    DestroyNow(Ref<Component>(life));

    life = Begin(flower);  // like after loading the board again
    EXPECT_NEAR(life->TimeRemaining(), 30, 1);
    life->SpeedUpTotal();
    Wait(2);
    EXPECT_EQ(ends, 1);
    life->AddOnTimeExpired({board, [this] { ++ends; }});
    EXPECT_EQ(ends, 2) << "late listeners are called immediately";

    life->SetToDie();
    Wait(2);
    EXPECT_FALSE(flower);
    EXPECT_TRUE(ZoServices::GetTimerService().GetTimerIDList().IsEmpty());
}

TEST_F(Lives, AnObjectInUseWhenItsTimeIsUpDiesAfterwards) {
    Play({"####"});
    Ref<DrawnObject> flower = Put("Flower", 1, 0);
    Ref<LifeTimer> life = Begin(flower);
    flower->SetMatchState(MatchStateID::ReservedByEnemy);
    life->SetToDie();
    Wait(1);
    ASSERT_TRUE(flower);
    flower->UnclaimByEnemy();
    Wait(1);
    EXPECT_FALSE(flower);
}

TEST_F(Lives, TimeOnDeadLandDoesntCount) {
    Play({"1###"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    RunFrame();
    ASSERT_TRUE(flower->Dead());
    Ref<LifeTimer> life = Begin(flower);
    Wait(5);
    EXPECT_EQ(life->TimeRemaining(), 60);
    board->GetCell(0, 0)->TryInstantHeal();
    Wait(3);
    ASSERT_FALSE(flower->Dead());
    EXPECT_NEAR(life->TimeRemaining(), 58, 2);
}

TEST_F(Lives, MergedOrSoldObjectsLeaveNoTimer) {
    Kind("Seed").ExtraTime = RangeF{60, 60};
    Play({"######"});
    List<Ref<DrawnObject>> objects{Put("Seed", 0, 0), Put("Seed", 1, 0), Put("Seed", 3, 0),
                                   Put("Flower", 5, 0)};
    RunFrame();
    for (const Ref<DrawnObject>& object : objects) Begin(object);
    auto timers = [] { return ZoServices::GetTimerService().GetTimerIDList().Count(); };
    EXPECT_EQ(timers(), 4);
    Drop(objects[2], 2, 0);
    Wait(3);
    EXPECT_EQ(timers(), 1);
    objects[3]->DestroyDrawnObject(DeathReasonID::Sold);
    EXPECT_EQ(timers(), 0);
}
