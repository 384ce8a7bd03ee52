// Commands for dragons and zomblins.
#include "board/grid/Board.h"
#include "core/app/DEBUG.h"
#include "core/game/Game.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Enemy.h"
#include "creatures/EnemyDirector.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "level/GoalManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "worldmap/DragonBreedLoader.h"

// ---- Dragons ----

void ConsoleCommands::RelaxAll(bool on) {
    DEBUG::S().ForceAllMonstersToRelax = on;
}
void ConsoleCommands::SleepAll(bool on) {
    DEBUG::S().ForceAllMonstersToSleep = on;
}
void ConsoleCommands::ForceSleep() {
    Monster::ForceAllToSleep();
}
void ConsoleCommands::WakeAll() {
    RelaxAll(false);
    SleepAll(false);
    const auto* homes = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse);
    if (!homes) return;
    for (const Ref<DrawnObject>& object : List(*homes)) {
        Ref<Component_MonsterHome> home = object ? object->m_homeComponent : nullptr;
        if (!home) continue;
        home->WakeAllSleepers();
        home->EjectAllMonstersWithoutRest();
    }
}
void ConsoleCommands::ToggleAutonomy() {
    DEBUG::S().Cheat_AllAutonomyOn ^= true;
}

namespace {
void SpawnAllDragons_Confirmed() {
    const List<DragonBreed>& breeds = DragonBreedLoader::S().breeds;
    for (const auto& [name, kind] : MatchObjectDefinition::S().Definitions) {
        if (!kind->CanSpawnDirectly || !(kind->IsAMonsterDef() || kind->IsEgg)) continue;
        auto isItsBreed = [&](const DragonBreed& breed) { return breed.id == kind->m_locKey_Chain; };
        if (breeds.FindIndex(isItsBreed) < 0) continue;
        DrawnObject::CreateAtPointAndSwoopToFreeCell(name, Board::Instance()->Center(),
                                                     CreateReason::Default);
        kind->m_discoveryState = DiscoveryItemStateID::Discovered;
    }
}

/// Doesn't count for goals.
Task<> SpawnDragon() {
    ToastMgr::Toast("准备生成所有精灵");
    co_await Delay(0.1f);
    if (!Game::InLevelOrHome()) co_return;
    Ref<Board> board = Board::Instance();
    GoalManager::DisableGoalProgression();
    SpawnAllDragons_Confirmed();
    ToastMgr::Toast("等待3秒...");
    co_await Delay(3);
    if (!board) co_return;  // the next level has removed the lock
    GoalManager::EnableGoalProgression();
    ToastMgr::Toast("生成完成");
}
}  // namespace

void ConsoleCommands::SpawnAllDragons() {
    if (!Game::InLevelOrHome()) return;
    auto question = ModalGeneric2ButtonDefinition::Create("生成精灵", "确定生成[所有]精灵吗?", "Do it!");
    question->ConfirmCallback = {this, [] { SpawnDragon().Forget(); }};
    PopupManager::Show(question);
}

// ---- Zomblins ----

namespace {
/// None (logged) if the level has no scenario.
Ref<EnemyDirector> Director() {
    if (EnemyDirector::Exists() && EnemyDirector::Instance()->SetupComplete())
        return EnemyDirector::Instance();
    LogInfo("This level has no Enemy Scenario Director!");
    return nullptr;
}
}  // namespace

void ConsoleCommands::SpawnNextEnemy() {
    if (Ref<EnemyDirector> director = Director()) director->Cheat_SpawnNextEnemy();
}
void ConsoleCommands::NextOnslaught() {
    if (Ref<EnemyDirector> director = Director()) director->ForceNextOnslaught();
}
void ConsoleCommands::ForceAnEnemy() {
    if (Ref<EnemyDirector> director = Director()) director->ForceAnEnemy();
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
