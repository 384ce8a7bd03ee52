#pragma once
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "foundation/Ranges.h"
#include "foundation/Timer.h"
#include "objects/merge/ISavedPart.h"

class DrawnObject;
class LevelData;
class LootTable;

/// What the wind brings into a level: things that appear beyond the left of the screen, in waves, and drift
/// over the board until somebody takes them.
class WindLoot {
public:
    /// While all dragons of the camp are asleep, the wind comes sooner.
    static constexpr RangeF s_campAllAsleepWaveTimerRange{6, 120};  // seconds

    /// None if the level has no wind.
    static std::optional<WindLoot> Of(const LevelData& level);
    WindLoot(const std::string& lootTable, RangeF speed, RangeF secondsBetweenSpawns, RangeI countPerWave,
             RangeF secondsBetweenWaves);

    /// Call it when the level starts.
    void InitForNewLevel();
    /// Call it in each frame of play.
    void Update();
    void AllCampMonstersAsleep();

private:
    void Spawn();

    Ptr<LootTable> m_loot;
    RangeF m_speed_Range, m_secondDelayBetweenSpawns_Range;
    RangeI m_countPerWave_Range;
    RangeF m_secondDelayBetweenWaves_Range;
    int m_spawnsLeftThisWave = 0;
    Timer m_spawnTimer, m_waveTimer;
    bool m_inWaveDelay = false;
};

/// Carries an object to the right while nobody holds it, and removes it far beyond the board.
class Component_WindCarried : public Component, public ISavedPart {
public:
    static constexpr Vector2 k_WindDirection{1, 0};
    static constexpr float k_killWhenThisFarPastBoardRatio = 0.35f;  // as a share of the board's width

    void Init(float speed) { m_speed = speed; }
    void Awake() override;
    void Update() override;
    /// Saves a place at the board's edge, because there is no wind when the player returns.
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject&) override {}

private:
    Ref<DrawnObject> m_drawnObject;
    float m_speed = 0;  // units per second
};
