// Commands for dragons and zomblins.
#include "core/game/Game.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/DEBUG.h"
#include "engine/core/Log.h"
#include "level/Level.h"

void ConsoleCommands::ForceSleep() {
    for (const Ref<Monster>& dragon : List(Monster::S().Monsters))
        if (dragon) dragon->ForceSleep();
}
void ConsoleCommands::WakeAll() {
    DEBUG::S().ForceAllMonstersToRelax = DEBUG::S().ForceAllMonstersToSleep = false;
    const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    if (!homes) return;
    for (const Ref<DrawnObject>& object : List(*homes))
        if (Ref<Component_MonsterHome> home = object ? object->m_homeComponent : nullptr) {
            home->WakeAllSleepers();
            home->EjectAllMonstersWithoutRest();
        }
}

namespace {
/// None, logged, where no zomblins come.
Ref<EnemyDirector> Director() {
    if (Game::InLevelOrHome() && !Game::S().CurrentLevel->Data.EnemyScenarioID.empty() &&
        EnemyDirector::Exists())
        return EnemyDirector::Instance();
    LogInfo("This level has no Enemy Scenario Director!");
    return nullptr;
}
}  // namespace

void ConsoleCommands::SpawnNextEnemy() {
    if (auto director = Director()) director->FastForwardSpawn();
}
void ConsoleCommands::NextOnslaught() {
    if (auto director = Director()) director->FastForwardWave();
}
void ConsoleCommands::ForceAnEnemy() {
    if (auto director = Director()) director->ForceAnEnemy();
}
void ConsoleCommands::EnemiesOff() {
    if (!Director()) return;
    DEBUG::S().EnemiesOff = true;
    LogInfo("Enemies are OFF.");
    for (const Ref<Enemy>& enemy : List(Enemy::S().Enemies))
        if (enemy) enemy->TrySetToSetToDying(DeathReasonID::CheatUsed);
}
void ConsoleCommands::EnemiesOn() {
    if (!Director()) return;
    DEBUG::S().EnemiesOff = false;
    LogInfo("Enemies are back ON again.");
}
