#include "core/services/ServiceLocator.h"
#include "creatures/Enemy.h"
#include "events/features/ChineseLongData.h"
#include "foundation/TimerService.h"
#include "save/records/LevelCompanionRecords.h"
#include "tests/game/objects/merge/Merging.h"

namespace {
/// A board with beasts that appear in its second column, in the second row from the near edge.
struct YearBeasts : Merging {
    void SetUp() override {
        Merging::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        for (const char* name : {"Small", "Great"}) {
            Put(std::string(name) + ".node", R"({"name": "Beast", "Enemy": {}, "BoxCollider": {}})");
            auto kind = std::make_unique<EnemyDefinition>();
            kind->PrefabName = name;
            MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        }
        Play({"####", "####", "####", "####"});
    }
    static Shared<ChineseLongData> Beasts() {
        ChineseLongData::Config config{.EnemyPrefabName = "Small", .EnemyPrefabNameV2 = "Great"};
        config.Positions = {{1, 1}, {1, 1}};
        return Make<ChineseLongData>(config, "Toys");
    }
};
}  // namespace

TEST_F(YearBeasts, ComeEveryHourOfPlayAndLaterWhenCalled) {
    auto beasts = Beasts();
    for (int minute = 0; minute < 121; ++minute) beasts->Update(60);
    RunFrame();
    ASSERT_EQ(Count("Small"), 2);
    Ref<DrawnObject> beast = DrawnObject::Here().DrawnObjectLists[&Kind("Small")].First();
    EXPECT_EQ(beast->Position2D(), Board::MapGridToWorld(1, 2));

    EXPECT_FALSE(beasts->SpawnEnemy2());
    beasts->ToPhaseV2();
    EXPECT_TRUE(beasts->SpawnEnemy2());
    EXPECT_FALSE(beasts->SpawnEnemy2());  // its only charge was used
    beasts->Update(7200);
    RunFrame();
    EXPECT_EQ(Count("Small"), 2);
    EXPECT_EQ(Count("Great"), 1);
}

TEST_F(YearBeasts, ContinueWhereTheyWereSaved) {
    auto beasts = Beasts();
    beasts->Update(600);
    auto next = Beasts();
    next->LoadFromSaveData(beasts->GetSaveData());
    EXPECT_EQ(next->GetTimerV1(), 3000);
    next->ToPhaseV2();
    next->SpawnEnemy2();
    auto last = Beasts();
    last->LoadFromSaveData(next->GetSaveData());
    EXPECT_EQ(last->GetPhase(), 1);
    EXPECT_FALSE(last->SpawnEnemy2());
}
