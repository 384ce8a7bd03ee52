#include "creatures/Register.h"

#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "creatures/ProjectileDefinition.h"
#include "creatures/Shouts.h"
#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "save/records/OwnedMonstersRecord.h"

void RegisterCreatures() {
    RegisterComponent<Monster>();
    RegisterComponent<Enemy>();
    RegisterComponent<Component_MonsterHome>();
    RegisterComponent<Component_ProjectileLauncher>();
    RegisterComponent<Component_Projectile>();
    RegisterComponent<EnemyDirector>();
    RegisterComponent<EnemySpawnNexus>();
    RegisterTable<MonsterDefinition>(ExcelTextDatabase::kMonsterDefine);
    RegisterTable<EnemyDefinition>(ExcelTextDatabase::kEnemyDefine);
    RegisterTable<EnemyScenarioDefinition>(ExcelTextDatabase::kEnemyScenarios);
    RegisterTable<ProjectileDefinition>(ExcelTextDatabase::kProjectiles);

    using OwnedMonsters = SavedParts<SaveData_OwnedMonsters>;
    OwnedMonsters::Register(LoadScriptID::LoadAllOwnedMonsters, ZoSaveLoad::MONSTERS);
    OwnedMonsters::Add(&OwnedMonsterManager::Save, &OwnedMonsterManager::Init);

    LoadScript::Read(LoadScriptID::ProjectileDefinitions, &ProjectileDefinition::LoadProjectileDefinitions);
    LoadScript::Read(LoadScriptID::MonsterDefinitions,
                     [] { return MonsterDefinition::LoadMonsterDefs(500); });
    LoadScript::Read(LoadScriptID::EnemyDefinitions, &EnemyDefinition::LoadEnemyDefs);
    LoadScript::Read(LoadScriptID::EnemyScenarioDefinitions, &EnemyScenarioDefinition::LoadEnemyScenarioDefs);
    LoadScript::Read(LoadScriptID::Shouts, &Shouts::LoadShouts);
    Console::AddValue("dragons", [] { return std::to_string(Monster::NumMonsters()); });
    Console::AddValue("zomblins", [] { return std::to_string(Enemy::GetNumLivingEnemies()); });
}
