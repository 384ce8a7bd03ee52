#pragma once
#include <optional>
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Shared.h"
#include "foundation/Timer.h"
#include "foundation/TimerData.h"

struct SaveData_LevelChineseLong;

/// The year beasts of an event's level. At first one appears now and then while the level is played; later
/// the player calls the great ones, each for a charge. Charges come back even while the player is away.
class ChineseLongData : public Object {
public:
    struct GridPoint {
        float x = 0, y = 0;
        static void Describe(Fields<GridPoint>& fields) { fields.Add<&GridPoint::x>().Add<&GridPoint::y>(); }
    };
    struct Config {
        int SpawnEnemyTime = 3600, SpawnEnemyTimeV2 = 28800;  // seconds
        ObjectName EnemyPrefabName = "Yearbeast_4_Root", EnemyPrefabNameV2 = "Yearbeast_5_Root";
        // Where each phase's beasts appear, in cells from the upper left; (0, 0) is where the player looks.
        std::vector<GridPoint> Positions{{0, 0}, {34, 35}};
        static void Describe(Fields<Config>& fields);
    };

    ChineseLongData(Config config, const std::string& levelName);
    void LoadFromSaveData(const SaveData_LevelChineseLong& record);
    SaveData_LevelChineseLong GetSaveData() const;

    int GetPhase() const { return m_phase; }
    void Update(float seconds);
    /// For the first phase: seconds until the next beast, also as a share of the whole interval.
    float GetTimerV1() const { return cooldownTimerV1 ? cooldownTimerV1->TimeLeft() : 0; }
    float GetTimerV1Value() const { return cooldownTimerV1 ? cooldownTimerV1->PercentLeft() : 0; }
    /// For the second phase: the charges, and the time until the next one.
    const TimerData& GetTimerV2() const { return *timerData; }
    /// False if there is no charge.
    bool SpawnEnemy2();

    void ToPhaseV2();
    void ResetPhase();
    /// Restarts the current phase. If no time is given, keeps the current one.
    void ResetTime(int secondsV1 = 0, int secondsV2 = 0);

private:
    void SpawnEnemy(const std::string& prefabName) const;
    Vector2 SpawnPlace() const;
    void TakeServiceTimer();

    Config config;
    std::string timerId;
    int m_phase = 0;
    std::optional<Timer> cooldownTimerV1;
    Shared<TimerData> timerData;
};
