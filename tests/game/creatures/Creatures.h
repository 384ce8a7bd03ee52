#pragma once
#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "foundation/TimerService.h"
#include "save/records/OwnedMonstersRecord.h"
#include "tests/game/objects/merge/Merging.h"

/// Dragons, a zomblin, bushes that bear seeds, and a house, in the camp or away from it.
struct Creatures : Merging {
    void SetUp() override {
        Places::SetPackage("build/package");
        TableValues::Load();
        EnemyScenarioDefinition::LoadEnemyScenarioDefs();
        Merging::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Add<MonsterDefinition>("Dragon", "Monster");
        auto& dragon = static_cast<MonsterDefinition&>(Kind("Dragon"));
        dragon.WorkCapacity = 3;
        dragon.Harvests = true;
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
        Kind("House").FloatRegister2 = 20;  // minutes of sleep
        Put("House.node", R"({"name": "House", "DrawnObject": {}, "Component_MonsterHome": {},
                              "BoxCollider": {"size": [0.8, 0.8]}})");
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
        AddSigns(board);
    }
    /// The next play continues with the save.
    void LeaveToComeBack() {
        SaveData_OwnedMonsters owned;
        OwnedMonsterManager::Save(owned);
        auto save = Save();
        OwnedMonsterManager::Init(owned);
        Leave();
        SaveData_Level::S().CurrentLoadedData = save;
    }
    Ref<Monster> NewDragon(int x, int y) {
        auto dragon = Put("Dragon", x, y)->AsMonster();
        RunFrame();
        return dragon;
    }
};
