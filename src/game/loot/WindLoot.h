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

/// What the wind brings into a level: things that come from beyond the left of the screen, in waves, and
/// drift over the board until somebody takes them.
class WindLoot {
public:
    /// While every dragon of the camp sleeps, the wind doesn't keep the player waiting.
    static constexpr RangeF s_campAllAsleepWaveTimerRange{6, 120};  // seconds

    /// None for a level without wind.
    static std::optional<WindLoot> Of(const LevelData& level);
    WindLoot(const std::string& lootTable, RangeF speed, RangeF secondsBetweenSpawns, RangeI countPerWave,
             RangeF secondsBetweenWaves);

    /// When the level begins to be played.
    void InitForNewLevel();
    /// Each frame of play.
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

/// Carries an object to the right as long as nobody holds it, and takes it away far beyond the board.
class Component_WindCarried : public Component, public ISavedPart {
public:
    static constexpr Vector2 k_WindDirection{1, 0};
    static constexpr float k_killWhenThisFarPastBoardRatio = 0.35f;  // of the board's width

    void Init(float speed) { m_speed = speed; }
    void Awake() override;
    void Update() override;
    /// At the board's edge, where the player finds it: no wind blows when he comes back.
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject&) override {}

private:
    Ref<DrawnObject> m_drawnObject;
    float m_speed = 0;  // units a second
};
