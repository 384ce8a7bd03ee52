#include "creatures/Component_MonsterHome.h"
#include "creatures/Enemy.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "loot/LootTable.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/OwnedMonstersRecord.h"
#include "tests/objects/merge/Merging.h"
#include "ui/GUI_InWorld.h"

/// Dragons, a zomblin, bushes that bear seeds, and a house, in the camp or away from it.
struct Creatures : Merging {
    void SetUp() override {
        Merging::SetUp();
        Add<MonsterDefinition>("Dragon", "Monster");
        auto& dragon = static_cast<MonsterDefinition&>(Kind("Dragon"));
        dragon.WorkCapacity = 3;
        dragon.WalkSpeed = dragon.CarrySpeed = dragon.FastSpeed = 4;
        dragon.HarvestSpeedMultiplier = dragon.BuildSpeedMultiplier = 1;
        Add<EnemyDefinition>("Zomblin", "Enemy");
        auto& zomblin = static_cast<EnemyDefinition&>(Kind("Zomblin"));
        zomblin.WalkSpeed = zomblin.FastSpeed = 4;
        zomblin.IdleTimeRange = {1, 1};
        zomblin.OnDefeated_Loot1Name = "Seed";
        Add<MatchObjectDefinition>("Bush", "DrawnObject");
        Kind("Bush").HarvestLootName = "Seed";
        Kind("Bush").HarvestSeconds = 1;
        Kind("Bush").MaxConcurrentHarvesters = 1;
        Add<MatchObjectDefinition>("House", "DrawnObject");
        Kind("House").Categories.Add(CategoryID::MonsterHouse);
        OwnedMonsterManager::Init({});
    }
    template <class T>
    void Add(const char* name, const std::string& component) {
        Put(std::string(name) + ".node", R"({"name": ")" + std::string(name) + R"(", ")" + component +
                                             R"(": {}, "BoxCollider": {"size": [0.8, 0.8]}})");
        auto kind = std::make_unique<T>();
        kind->PrefabName = name;
        kind->Draggable = kind->Selectable = kind->Saves = true;
        kind->RequiresCellPlacement = component == "DrawnObject";
        kind->StartingHP = 30;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    }
    void Play(const std::vector<std::string>& rows, bool isCamp) {
        Merging::Play(rows);
        level->Data.IsAHomeArea = isCamp;
        level->m_state = LevelStateID::Playing;
        Ref<Node> signs = Node::Create("Signs", board->GetNode());
        signs->AddComponent<GUI_InWorld>()->m_overWorldUIRoot = signs;
    }
    Ref<Monster> NewDragon(int x, int y) {
        auto dragon = Put("Dragon", x, y)->AsMonster();
        RunFrame();
        return dragon;
    }
};

TEST_F(Creatures, ADragonHarvestsAndGrowsTired) {
    Play({"####", "####", "####"}, true);
    Ref<DrawnObject> bush = Put("Bush", 0, 0);
    Ref<Monster> dragon = NewDragon(2, 2);
    dragon->m_workCapacityLeft = 1;
    Monster::TrySendDragonToInteractWithTarget_FromDoubleTap(bush);
    EXPECT_EQ(dragon->MonsterState, MonsterStateID::Harvest);
    EXPECT_FALSE(bush->Harvest_IsAvailable(AutonomyLevelID::Autonomous));
    for (int i = 0; i < 1200 && Count("Seed") == 0; ++i) RunFrame();
    Wait(3);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(BoardFaults(), "");
    EXPECT_EQ(dragon->m_workCapacityLeft, 0);
    EXPECT_TRUE(bush->Harvest_IsAvailable(AutonomyLevelID::Autonomous));
}

TEST_F(Creatures, TheCampsDragonsAreSavedOnceAndApartFromTheirLand) {
    const std::vector<std::string> rows{"####", "####"};
    for (bool isCamp : {true, false}) {
        Play(rows, isCamp);
        Ref<Monster> dragon = NewDragon(1, 1);
        dragon->FirstName = "Button";
        SaveData_OwnedMonsters owned;
        OwnedMonsterManager::Save(owned);
        EXPECT_EQ(owned.OwnedMonsters.Count(), isCamp ? 1 : 0);
        auto save = Save();
        EXPECT_EQ(save->m_drawnObjectsData.size(), isCamp ? 0u : 1u);

        OwnedMonsterManager::Init(owned);
        Reopen(rows, save);
        RunFrame();
        ASSERT_EQ(Monster::NumMonsters(), 1);
        EXPECT_EQ(Monster::S().Monsters[0]->FirstName, "Button");
        Leave();
        OwnedMonsterManager::Init({});
    }
}

TEST_F(Creatures, AHouseGivesBackWhoItTookIn) {
    Play({"####", "####"}, true);
    auto home = Put("House", 0, 0)->AddComponent<Component_MonsterHome>();
    RunFrame();
    Ref<Monster> dragon = NewDragon(2, 1);
    uint64_t guid = dragon->m_guid;
    dragon->m_workCapacityLeft = 0;
    home->EnterHome(dragon, MonsterStateID::Sleep, false);
    RunFrame();
    EXPECT_EQ(Monster::S().Monsters.Count(), 0);
    EXPECT_EQ(Monster::NumMonsters(), 1);
    EXPECT_EQ(home->WakeAllSleepers(), 1);
    RunFrame();
    ASSERT_EQ(Monster::S().Monsters.Count(), 1);
    EXPECT_EQ(Monster::S().Monsters[0]->m_guid, guid);
    EXPECT_GE(Monster::S().Monsters[0]->m_workCapacityLeft, 3);
    EXPECT_EQ(Monster::NumMonsters(), 1);
}

TEST_F(Creatures, AZomblinPaintsLandDeadUntilItIsBeaten) {
    auto& kind = static_cast<EnemyDefinition&>(Kind("Zomblin"));
    kind.Chance_EvilAction = 1;
    kind.Weight_KillTile = 1;
    kind.KillTile_UpToLevel = 1;
    kind.KillTile_Seconds = 1;
    kind.AttackObjectRange = 1;
    Play({"####", "####", "####"}, false);
    Ref<DrawnObject> zomblin = Put("Zomblin", 1, 1);
    for (int i = 0; i < 1200 && board->DeadCells.IsEmpty(); ++i) RunFrame();
    EXPECT_FALSE(board->DeadCells.IsEmpty());
    EXPECT_FALSE(zomblin->DoDamage(29));
    EXPECT_TRUE(zomblin->DoDamage(1));
    Wait(3);
    EXPECT_EQ(Enemy::GetNumLivingEnemies(), 0);
    EXPECT_EQ(Count("Seed"), 1);
}
