#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "devtools/ConsoleCommands.h"
#include "foundation/TimerService.h"
#include "objects/behaviours/ProgressionDupe.h"
#include "save/store/PersistencyService.h"
#include "tests/game/level/LevelLife.h"

using Dupes = ZoProgressionDupeController;

namespace {
/// In the camp, where each merge leaves one.
struct GlassCases : LevelLife {
    void SetUp() override {
        LevelLife::SetUp();
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        GameSettings::S().TutorialOn = false;  // a tip would block the board
        Play();
        ConsoleCommands::S().TEST_ALWAYS_PROGRESSION_DUPE = true;
    }
    static ITimerService& Clock() { return ZoServices::GetTimerService(); }
};
}  // namespace

TEST_F(GlassCases, HoldWhatAMergeMade) {
    List<Ref<DrawnObject>> flowers;
    for (int i = 0; i < 5; ++i) flowers.Add(Put("Flower_3"));
    for (int i = 0; i < 60; ++i) RunFrame();
    Ref<DrawnObject> leader = flowers.First();
    flowers.RemoveAt(0);
    ASSERT_TRUE(leader->MergeWith(flowers));
    for (int i = 0; i < 120; ++i) RunFrame();
    EXPECT_EQ(Count("ProgressionDupe_Case_1x1"), 2) << "one for the result, and one for the bonus";
    EXPECT_EQ(CountInBubbles("Flower_4"), 2);
}

TEST_F(GlassCases, DisappearWhenTheirTimeIsUpUnlessTheyAreBought) {
    auto find = [](const char* name) {
        auto* cases = DrawnObject::Here().DrawnObjectLists.TryGetValue(MatchObjectDefinition::Find(name));
        return cases && !cases->IsEmpty() ? cases->First() : nullptr;
    };
    for (const char* inside : {"Flower_4", "MonsterHouse_4"}) Dupes::CreateCase(Put(inside));
    for (int i = 0; i < 60; ++i) RunFrame();
    Ref<DrawnObject> small = find("ProgressionDupe_Case_1x1"), large = find("ProgressionDupe_Case_2x2");
    ASSERT_TRUE(small && large);
    EXPECT_EQ(Dupes::GetLoot(*large), "MonsterHouse_4");
    Dupes::Purchased(large);
    Clock().GetTimer(Dupes::GetDupeId(*small))->SpeedUpValue(3590);
    Go("Level_1");
    frameclock::SetUtcStart(Time::UtcTicks() + 20 * 10'000'000);
    Go("Level_Home");
    for (int i = 0; i < 90; ++i) RunFrame();
    EXPECT_EQ(Count("ProgressionDupe_Case_1x1"), 0);
    Ref<DrawnObject> cracked = find("ProgressionDupe_Case_Purchased_2x2");
    ASSERT_TRUE(cracked);
    EXPECT_EQ(Dupes::GetLoot(*cracked), "MonsterHouse_4");

    Dupes::CreateCase(Put("Flower_4"));
    for (int i = 0; i < 60; ++i) RunFrame();
    Go("Level_1");
    Go("Level_Home");
    small = find("ProgressionDupe_Case_1x1");
    ASSERT_TRUE(small);
    Clock().GetTimer(Dupes::GetDupeId(*small))->SpeedUpValue(3599);
    for (int i = 0; i < 180; ++i) RunFrame();
    EXPECT_FALSE(small) << "it disappears in front of the player";
}
