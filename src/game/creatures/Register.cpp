#include "creatures/Register.h"

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/LoadScript.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "creatures/Component_DragonSleepControl.h"
#include "creatures/Component_FirstDragonAnimation.h"
#include "creatures/Component_LifeAppointment.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/Component_SleepingBar.h"
#include "creatures/DragonPuppet.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/MonsterScale.h"
#include "creatures/OwnedMonsterManager.h"
#include "creatures/ProjectileDefinition.h"
#include "creatures/SetDragonName.h"
#include "creatures/Shouts.h"
#include "creatures/SleepingTimeData.h"
#include "creatures/VadivevoMonument.h"
#include "data/RowReader.h"
#include "engine/script/Console.h"
#include "objects/behaviours/CustomCalls.h"
#include "save/records/OwnedMonstersRecord.h"
#include "save/records/SettingsRecord.h"
#include "worldmap/tips/ZoRaziHud.h"

namespace {
/// Prepares the hole for its zomblin.
template <int Level>
bool InitEnemyNexus(Ref<DrawnObject> object, CallDetails) {
    std::string zomblin = Level > 0 ? "Zomblin_" + std::to_string(Level) + "_Root"
                                    : std::string(object->OriginalDefinition->Event_CreatedParams);
    if (auto nexus = object->GetComponent<EnemySpawnNexus>()) {
        nexus->InitZomblinType_NoPositionChange(zomblin);
        ZoRaziHud::SetExpression(ZoRaziHud::Expression::Worried);
        return true;
    }
    ReportFault("Enemy Spawn Nexus is null on an object that should have one: " + object->GetNode()->Name() +
                " -- a nexus for " + zomblin);
    return false;
}

bool TapMonsterHome(Ref<DrawnObject> object, CallDetails) {
    auto home = object->GetComponent<Component_MonsterHome>();
    if (home) home->Tapped();
    return bool(home);
}
bool TapMonument(Ref<DrawnObject> object, CallDetails) {
    auto monument = object->GetComponent<VadivevoMonument>();
    if (monument) monument->Tapped();
    return bool(monument);
}
bool DestroyMonsterHome(Ref<DrawnObject> object, CallDetails) {
    if (auto home = object->GetComponent<Component_MonsterHome>()) {
        home->EjectAllMonstersWithoutRest();
        return true;
    }
    ReportFault(
        "Could not find Component_MonsterHome on what is supposed to be a Monster Home in the custom "
        "Destroyed_MonsterHome method. " +
        object->GetNode()->Name());
    return false;
}
}  // namespace

void RegisterCreatures() {
    AddCreatureOptions();
    CustomCalls::Register("CustomCall_MonsterHomeTapped", &TapMonsterHome);
    CustomCalls::Register("CustomCall_TapMonument", &TapMonument);
    CustomCalls::Register("Destroyed_MonsterHome", &DestroyMonsterHome);
    CustomCalls::Register("Created_EnemyNexus", &InitEnemyNexus<0>);
    CustomCalls::Register("Created_EnemyNexus_Zomblin1", &InitEnemyNexus<1>);
    CustomCalls::Register("Created_EnemyNexus_Zomblin2", &InitEnemyNexus<2>);
    CustomCalls::Register("Created_EnemyNexus_Zomblin3", &InitEnemyNexus<3>);
    CustomCalls::Register("Created_EnemyNexus_Zomblin4", &InitEnemyNexus<4>);

    RegisterComponent<Monster>();
    RegisterComponent<DragonPuppet>();
    RegisterComponent<Enemy>();
    RegisterComponent<Component_MonsterHome>();
    RegisterComponent<Component_DragonSleepControl>();
    RegisterComponent<Component_FirstDragonAnimation>();
    RegisterComponent<Component_LifeAppointment>();
    RegisterComponent<Component_ProjectileLauncher>();
    RegisterComponent<Component_Projectile>();
    RegisterComponent<Component_SleepingBar>();
    RegisterComponent<MonsterScale>();
    RegisterSettings<MonsterScale::Settings>("MonsterScaleDefine");
    RegisterComponent<Modal_SetDragonName>();
    RegisterComponent<VadivevoMonument>();
    RegisterComponent<EnemyDirector>();
    RegisterComponent<EnemySpawnNexus>();
    RegisterTable<MonsterDefinition>(ExcelTextDatabase::kMonsterDefine);
    RegisterTable<EnemyDefinition>(ExcelTextDatabase::kEnemyDefine);
    RegisterTable<EnemyScenarioDefinition>(ExcelTextDatabase::kEnemyScenarios);
    RegisterTable<ProjectileDefinition>(ExcelTextDatabase::kProjectiles);

    SavedParts<SaveData_Settings>::Add(
        [](SaveData_Settings& saved) { saved.m_vezSizeIndex = MonsterScale::ChosenLevel(); },
        [](const SaveData_Settings& saved) { MonsterScale::SetLevel(saved.m_vezSizeIndex); });
    using OwnedMonsters = SavedParts<SaveData_OwnedMonsters>;
    OwnedMonsters::Register(LoadScriptID::LoadAllOwnedMonsters, ZoSaveLoad::MONSTERS);
    OwnedMonsters::Add(&OwnedMonsterManager::Save, &OwnedMonsterManager::Init);
    LoadScript::Read(LoadScriptID::LoadAllOwnedMonsters, [] {
        GameEvent_LevelClearData::Listen(
            +[](std::string level) { OwnedMonsterManager::ResetLevelMonsters(level); });
    });

    LoadScript::Read(LoadScriptID::ProjectileDefinitions, &ProjectileDefinition::LoadProjectileDefinitions);
    LoadScript::Read(LoadScriptID::MonsterDefinitions,
                     [] { return MonsterDefinition::LoadMonsterDefs(500); });
    LoadScript::Read(LoadScriptID::EnemyDefinitions, &EnemyDefinition::LoadEnemyDefs);
    LoadScript::Read(LoadScriptID::EnemyScenarioDefinitions, &EnemyScenarioDefinition::LoadEnemyScenarioDefs);
    RegisterTable<SleepingTimeData>(ExcelTextDatabase::kSleepTime);
    LoadScript::Read(LoadScriptID::SleepingTimeData, &SleepingTimeData::LoadData);
    SceneScript::At(SceneMoment::CampBegun, &Monster::ResumeFirstCelebration);
    Shouts::Register();
    Console::AddValue("dragons", [] { return std::to_string(Monster::NumMonsters()); });
    Console::AddValue("awake", [] { return std::to_string(Monster::S().ActiveMonsters.Count()); });
    Console::AddValue("zomblins", [] { return std::to_string(Enemy::GetNumLivingEnemies()); });
}
