#include "creatures/EnemyDirector.h"

#include <fmt/format.h>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Enemy.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "level/Level.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/GuiManager.h"
#include "sound/AudioManager.h"

using Normal = EnemyDirectorSpawnStateID;
using Onslaught = OnslaughtStateID;

// ---- Scenarios ----

namespace {
struct Loaded {
    UberDictionary<std::string, std::shared_ptr<EnemyScenarioDefinition>> Scenarios{
        "Enemy Scenarios", "EnemyScenarioDefinition.cs"};
    bool isLoaded = false;
};

/// The levels of all caves, added up.
int CavesLeft() {
    int total = 0;
    if (const auto* caves = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::ZomblinSpawner))
        for (const Ref<DrawnObject>& cave : *caves)
            if (cave) total += cave->Definition->ItemLevel;
    return total;
}
}  // namespace

void EnemyScenarioDefinition::LoadEnemyScenarioDefs() {
    Loaded& loaded = Static<Loaded>();
    if (std::exchange(loaded.isLoaded, true)) return;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kEnemyScenarios)) {
        if (!row["Scenario ID"].HasValue()) continue;
        auto scenario = std::make_shared<EnemyScenarioDefinition>(ReadRow<EnemyScenarioDefinition>(row));
        if (!loaded.Scenarios.ContainsKey(scenario->ID)) loaded.Scenarios.Set(scenario->ID, scenario);
    }
}
Ptr<const EnemyScenarioDefinition> EnemyScenarioDefinition::Find(const std::string& id) {
    const auto* known = id.empty() ? nullptr : Static<Loaded>().Scenarios.TryGetValue(id);
    return known ? known->get() : nullptr;
}
void EnemyScenarioDefinition::Describe(Fields<EnemyScenarioDefinition>& fields) {
    using S = EnemyScenarioDefinition;
    fields.Add("Scenario ID", &S::ID).Add("Total Enemies", &S::TotalEnemiesAllowed);
    fields.Add("Max Concurrent Enemies", &S::MaxConcurrentEnemies)
        .Add("Enemy Level Range", &S::EnemyLevelsRange);
    fields.Add("Spawn Timer Range", &S::SpawnTimerRange).Add("Spawn At Once Range", &S::SpawnAtOnceRange);
    fields.Add("Onslaught: Every Time Range", &S::Onslaught_BetweenWaveTimeRange)
        .Add("Onslaught: Lasts For Seconds", &S::Onslaught_WaveDurationTimeRange)
        .Add("Onslaught: Num Enemies Range", &S::Onslaught_NumEnemiesRange)
        .Add("Onslaught: Enemy Count Additional Multiplier Per Wave",
             &S::Onslaught_WaveEnemyAdditiveMutliplier);
}

// ---- The director ----

void EnemyDirector::Update() {
    Shared<Level> level = Game::S().CurrentLevel;
    if (!level || !level->LoadComplete) return;
    if (!Scenario) {
        if (++m_firstFrameCount >= 6) Setup();
        return;
    }
    if (Game::IsSimulationPaused() || level->m_state == LevelStateID::Complete || DEBUG::S().EnemiesOff)
        return;
    UpdateNormalSpawns();
    if (Scenario->HasOnslaughts()) UpdateOnslaughts();
}

void EnemyDirector::Setup() {
    const Level& level = *Game::S().CurrentLevel;
    Scenario = EnemyScenarioDefinition::Find(level.Data.EnemyScenarioID);
    if (!Scenario) return Destroy(Ref<Component>(this));
    if (m_loadedFromSave) return;
    m_state.m_initialSpawnPointItemLevelTotal = CavesLeft();
    if (m_state.m_initialSpawnPointItemLevelTotal == 0)
        GuiManager::Message(
            "EnemyDirector exists for this level, but there are no Zomblin Caves. (Maybe they're under "
            "clouds, in which case cool. Either way, this doesn't cause any problems, just making sure you "
            "meant to do it.");
    if (Scenario->HasOnslaughts()) {
        float good = level.Data.TimeTarget_Good();
        RangeF between = *Scenario->Onslaught_BetweenWaveTimeRange;
        m_state.m_onslaughtTimeRange = {between.Min * good, between.Max * good};
        PrepareWave();
    }
    m_state.m_normalSpawnIntervalSeconds = Scenario->SpawnTimerRange.Random();
    m_spawnTimer = Timer(Scenario->SpawnTimerRange);
}

float EnemyDirector::SpawnChance() const {
    int all = m_state.m_initialSpawnPointItemLevelTotal;
    return all > 0 ? float(CavesLeft()) / float(all) : 0;
}

// ---- A few at a time ----

void EnemyDirector::UpdateNormalSpawns() {
    if (m_state.m_spawnState == Normal::FinishedNormalSpawns) return;
    m_spawnTimer.Update(Time::Delta());
    if (!m_spawnTimer.Done()) return;
    if (m_state.m_spawnState == Normal::LeadInToSpawnZone) {
        PrepareInterval();
        m_state.m_spawnState = Normal::InSpawnZone;
        return;
    }
    if (m_state.m_spawnState != Normal::InSpawnZone)
        return ReportFault("Hey dude. You aren't handling a state in the EnemeyDirector Update: " +
                           EnumText(m_state.m_spawnState));
    m_rapidSpawnTimer.Update(Time::Delta());
    if (!m_rapidSpawnTimer.Done()) return;
    if (float(Enemy::GetNumLivingEnemies()) > Scenario->MaxConcurrentEnemies) PrepareInterval();
    if (float chance = SpawnChance(); chance > 0 && Globals::Chance(chance)) {
        SpawnNexus();
        ++m_state.m_totalSpawned_Normal;
    }
    ++m_state.m_numSpawnedThisInterval;
    m_rapidSpawnTimer.Reset();
    if (m_state.m_totalSpawned_Normal >= Scenario->TotalEnemiesAllowed)
        m_state.m_spawnState = Normal::FinishedNormalSpawns;
    else if (m_state.m_numSpawnedThisInterval >= m_state.m_numToSpawnThisInterval)
        PrepareInterval();
}

void EnemyDirector::PrepareInterval() {
    m_spawnTimer.Reset();
    m_state.m_numSpawnedThisInterval = 0;
    m_state.m_numToSpawnThisInterval = std::min(
        Scenario->SpawnAtOnceRange.Random(), Scenario->TotalEnemiesAllowed - m_state.m_totalSpawned_Normal);
}

// ---- Waves ----

void EnemyDirector::PrepareWave() {
    m_state.m_numSpawned_thisOnslaught = 0;
    int wave = ++m_state.m_onslaughtWave;
    m_state.m_onslaughtState = Onslaught::BetweenWaves;
    m_onslaughtTimer = Timer(RangeF{m_state.m_onslaughtTimeRange.m_min, m_state.m_onslaughtTimeRange.m_max});
    int first = Scenario->Onslaught_NumEnemiesRange.Random();
    int count =
        first + ToInt(Scenario->Onslaught_WaveEnemyAdditiveMutliplier * float(wave - 1) * float(first));
    m_state.m_numToSpawnThisOnslaught = count;
    float gap = Scenario->Onslaught_WaveDurationTimeRange.Random() / float(std::max(count, 1));
    m_onslaughtRapidSpawnTimer = Timer(RangeF{std::max(gap - 1.5f, 0.f), gap + 1.5f}.Random());
}

void EnemyDirector::UpdateOnslaughts() {
    m_onslaughtTimer.Update(Time::Delta());
    if (m_state.m_onslaughtState == Onslaught::BetweenWaves && m_onslaughtTimer.Done())
        m_state.m_onslaughtState = Onslaught::Wave;
    if (m_state.m_onslaughtState == Onslaught::NoOnslaughts ||
        m_state.m_onslaughtState == Onslaught::BetweenWaves)
        return;
    if (m_state.m_onslaughtState != Onslaught::Wave)
        return ReportFault("Hey bro. You aren't handling a state in the EnemeyDirector Update: " +
                           EnumText(m_state.m_onslaughtState));
    m_onslaughtRapidSpawnTimer.Update(Time::Delta());
    if (!m_onslaughtRapidSpawnTimer.Done()) return;
    if (float chance = SpawnChance(); chance > 0 && Globals::Chance(chance)) SpawnNexus();
    m_onslaughtRapidSpawnTimer.Reset();
    if (++m_state.m_numSpawned_thisOnslaught >= m_state.m_numToSpawnThisOnslaught) PrepareWave();
}

// ---- One of them ----

void EnemyDirector::ForceAnEnemy() {
    if (SetupComplete()) SpawnNexus();
}

void EnemyDirector::Cheat_SpawnNextEnemy() {
    if (m_state.m_spawnState == Normal::FinishedNormalSpawns) return ForceAnEnemy();
    m_spawnTimer.TimeTravelTo(0);
}

void EnemyDirector::SpawnNexus() {
    try {
        TrySpawnNexus();
    } catch (const std::exception& error) {
        LogError(fmt::format("SpawnAnEnemy error:{}", error.what()));  // reported, so the others still come
    }
}
void EnemyDirector::TrySpawnNexus() {
    Ref<Board> board = Board::Instance();
    const auto* caves = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::ZomblinSpawner);
    Ref<DrawnObject> cave = caves ? Globals::RandomElement(*caves) : nullptr;
    Vector2 place;
    if (cave && cave->Footprint()) {
        place = cave->Footprint().Center;
    } else {
        const auto& ring =
            board->OutterRingDeadCells.IsEmpty() ? board->OutterRingCells : board->OutterRingDeadCells;
        if (ring.IsEmpty()) return;
        place = ring[Globals::RandomInt(0, ring.Count() - 1)]->Center();
    }
    std::string name = fmt::format("Nexus_Zomblin{}_Root", Scenario->EnemyLevelsRange.Random());
    if (Ref<DrawnObject> nexus = DrawnObject::Create(name, CreateReason::SpawnEnemy))
        nexus->SetRootPosition(place);
    else
        LogError(fmt::format("{}创建[{}]失败,结果为null", Scenario->ID, name));
}

// ---- Saving ----

SaveData_EnemyDirector EnemyDirector::GetSaveDataObject() const {
    SaveData_EnemyDirector record = m_state;
    record.m_spawnTimer = m_spawnTimer.GetSaveDataObject();
    record.m_onslaughtTimer = m_onslaughtTimer.GetSaveDataObject();
    record.m_onslaughtRapidSpawnTimer = m_onslaughtRapidSpawnTimer.GetSaveDataObject();
    return record;
}
void EnemyDirector::InitFromSaveData(const SaveData_EnemyDirector& record) {
    if (record.m_normalSpawnIntervalSeconds <= 0) return;  // the player left before the level's first frames
    m_loadedFromSave = true;
    m_state = record;
    m_spawnTimer.InitFromSaveData(record.m_spawnTimer);
    m_onslaughtTimer.InitFromSaveData(record.m_onslaughtTimer);
    m_onslaughtRapidSpawnTimer.InitFromSaveData(record.m_onslaughtRapidSpawnTimer);
}

// ---- The hole ----

void EnemySpawnNexus::Update() {
    if (m_spawned || Game::IsSimulationPaused()) return;
    m_spawnDelay.Update(Time::Delta());
    if (!m_spawnDelay.Done()) return;
    m_spawned = true;
    SetEnabled(false);
    Ref<DrawnObject> object = DrawnObject::Create(m_enemyPrefabName, CreateReason::SpawnEnemy);
    Ref<Enemy> enemy = object ? object->AsEnemy() : nullptr;
    if (!enemy) return;
    enemy->SetRootPosition(GetComponent<DrawnObject>()->Position2D());
    enemy->SpawnInit();
    AudioManager::PlayAt(AudioManager::GetClip("SFX_Bundle_EnemyAppear", BundlePlayTypeID::BasedOnItemLevel,
                                               enemy->Definition->ItemLevel),
                         GetNode());
    if (Globals::Chance(0.25f)) AudioManager::PlayAt("SFX_Bundle_EnemyLaugh", GetNode());
    ObjectAnim::PlayNewEnemyAppear(enemy);
}

void EnemySpawnNexus::SavePart(SaveData_DrawnObject& record) const {
    record.m_enemyNexus = SaveData_EnemyNexus{.m_enemyPrefabName = m_enemyPrefabName, .m_spawned = m_spawned};
}
void EnemySpawnNexus::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_enemyNexus)  // it starts over
        return ReportFault(
            "Destroying object marked as having EnemyNexus in its definition, but the save data for it had "
            "no Nexus entry: " +
            GetComponent<DrawnObject>()->ToString());
    m_enemyPrefabName = record.m_enemyNexus->m_enemyPrefabName;
    m_spawned = record.m_enemyNexus->m_spawned;
    // Its delay starts over, so the hole must stay open for a whole one again.
    if (auto& lifetime = GetComponent<DrawnObject>()->m_deathTimer; lifetime && !m_spawned) lifetime->Reset();
}
