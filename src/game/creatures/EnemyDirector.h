#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"
#include "foundation/Timer.h"
#include "objects/merge/ISavedPart.h"
#include "save/records/LevelRecords.h"

class DrawnObject;

/// How zomblins come into a level: a row of the table "Data_EnemyScenarios".
struct EnemyScenarioDefinition {
    std::string ID;
    int TotalEnemiesAllowed = 0;
    float MaxConcurrentEnemies = 0;
    RangeI EnemyLevelsRange, SpawnAtOnceRange;
    RangeF SpawnTimerRange;  // seconds between two groups
    // Endless waves, each larger than the last. The time between them is relative to the level's good times.
    std::optional<RangeF> Onslaught_BetweenWaveTimeRange;
    RangeF Onslaught_WaveDurationTimeRange;
    RangeI Onslaught_NumEnemiesRange;
    float Onslaught_WaveEnemyAdditiveMutliplier = 0;

    bool HasOnslaughts() const { return Onslaught_BetweenWaveTimeRange.has_value(); }
    static void LoadEnemyScenarioDefs();
    static Ptr<const EnemyScenarioDefinition> Find(const std::string& id);
    static void Describe(Fields<EnemyScenarioDefinition>& fields);
};

/// Sends zomblins out of their caves, following the level's scenario: fewer if fewer caves are left.
class EnemyDirector : public Singleton<EnemyDirector> {
public:
    void Update() override;
    bool SetupComplete() const { return bool(Scenario); }
    /// Sends one more at once.
    void ForceAnEnemy();
    // For developers: sends the next group now.
    void Cheat_SpawnNextEnemy();
    void ForceNextOnslaught() { m_onslaughtTimer.TimeTravelTo(0); }

    SaveData_EnemyDirector GetSaveDataObject() const;
    /// Call it before the level plays.
    void InitFromSaveData(const SaveData_EnemyDirector& record);

private:
    void Setup();
    float SpawnChance() const;
    void UpdateNormalSpawns();
    void PrepareInterval();
    void UpdateOnslaughts();
    void PrepareWave();
    void SpawnNexus();
    void TrySpawnNexus();

    Ptr<const EnemyScenarioDefinition> Scenario;
    bool m_loadedFromSave = false;
    int m_firstFrameCount = 0;
    SaveData_EnemyDirector m_state;  // all that is saved except the timers
    Timer m_rapidSpawnTimer{0.3f}, m_spawnTimer, m_onslaughtTimer, m_onslaughtRapidSpawnTimer;
};

/// A hole out of which one zomblin climbs.
class EnemySpawnNexus : public Component, public ISavedPart {
public:
    void InitZomblinType_NoPositionChange(const std::string& prefabName) { m_enemyPrefabName = prefabName; }
    void Update() override;
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    std::string m_enemyPrefabName;
    Timer m_spawnDelay{RangeF{2, 4}};
    bool m_spawned = false;
};
