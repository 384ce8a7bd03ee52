#pragma once
#include <memory>
#include <optional>

#include "data/RowReader.h"
#include "engine/core/Component.h"

class Component_ProgressMeter;
class DrawnObject;
class SpriteRenderer;

/// What an object spawns by itself: the "Loot Spawn ..." columns of its row.
struct SpawnBehaviorDefinition {
    /// None for a row without a table to spawn from.
    static std::unique_ptr<SpawnBehaviorDefinition> CreateIfSpawns(const ExcelRow& row, bool isRandom);
    static void Describe(Fields<SpawnBehaviorDefinition>& fields);

    bool SpawnNearby_Random = false;  // anywhere on the board, not beside the object
    LootTableName SpawnNearby;
    std::optional<RangeF> SpawnPulseSecondsRange;
    int SpawnRadius = 0;  // cells
    bool SuppressSpawnSwoop = false;
    SoundName SFX_SpawnItem;
    RangeI SpawnCountPerPulse{1, 1};
    int SpawnCycleCharges = -1;  // number of pulses; negative for no limit
    bool ShowProgressBar = false;

    bool HasInfiniteSpawns() const { return SpawnCycleCharges < 0; }
};

/// Throws something out now and then. The object stores how often it still can.
class Component_Spawner : public Component {
public:
    void Start() override;
    void Update() override;
    /// One pulse. It ends at the first thing without room, and then costs no charge.
    void TrySpawn() { Pulse(Kind().SpawnNearby_Random); }
    void TrySpawnRandom() { Pulse(true); }  // anywhere on the board

private:
    const SpawnBehaviorDefinition& Kind() const;
    void ResetSpawnTimer();
    void Pulse(bool isAnywhere);
    bool SpawnSomething(bool isAnywhere);

    Ref<DrawnObject> m_drawnObject;
    Ref<Component_ProgressMeter> m_progressMeter;
    float m_timeToNextSpawn = 0, m_initialTimeToNextSpawn = 0;  // seconds
};

/// On a child of a spawner: a picture for each remaining pulse.
class SpawnVisualizer : public Component {
public:
    void Start() override;
    void Update() override;

private:
    void Remove(const std::string& reason);

    Ref<DrawnObject> m_drawnObject;
    List<Ref<SpriteRenderer>> m_visualizers;
    int m_visualsEnabled = 0;
};
