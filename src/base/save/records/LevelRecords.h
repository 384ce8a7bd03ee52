#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/FogGroupID.h"
#include "engine/core/Log.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/Grid.h"
#include "save/records/ObjectRecords.h"
#include "save/records/TimeRecords.h"

// How a level is saved, from its cells up.

struct SaveData_DeathComponent {
    static constexpr int Format = 1;
    int m_deadLevel = 0, m_HP_Target = 0, m_maxHP = 0, m_revivalPoints = 0;
    float m_revivalPointsMultiplier = 1;

    void Describe(auto& a) {
        a(m_deadLevel, {0});
        a(m_HP_Target, {1});
        a(m_maxHP, {2});
        a(m_revivalPoints, {3});
        a(m_revivalPointsMultiplier, {.key = 4, .orZero = true});
    }
};

struct SaveData_Cell {
    static constexpr int Format = 4;
    int m_xIndex = 0, m_yIndex = 0;
    std::optional<SaveData_DeathComponent> m_deathSaveData;  // only while it is dead
    bool m_isKeyhole = false, m_isUnlocked = false;
    std::string m_keyedFogGroupIdName;  // the fog that the keyhole opens
    std::string m_keyObjectPrefabName;  // and its key
    bool m_isWorkKey = false;
    std::string m_keyedFogGroupIdForWork;

    /// Its key in the list of cells.
    std::string LocalId() const { return std::to_string(m_xIndex) + "_" + std::to_string(m_yIndex); }
    void Describe(auto& a) {
        a(m_xIndex, {0});
        a(m_yIndex, {1});
        a(m_deathSaveData, {.key = 2, .always = true});
        a(m_isKeyhole, {.key = 3, .since = 2});
        if (a.isTree || m_isKeyhole) {
            a(m_isUnlocked, {.key = 4, .since = 2});
            a(m_keyedFogGroupIdName, {.key = 5, .since = 2});
            a(m_keyObjectPrefabName, {.key = 6, .since = 2});
        }
        a(m_isWorkKey, {.key = 7, .since = 4});
        if (a.isTree || m_isWorkKey) a(m_keyedFogGroupIdForWork, {.key = 8, .since = 4});
    }
};

struct SaveData_FogMap {
    static constexpr int Format = 3;
    Grid<FogGroupID> m_fogGroupIDMap;
    std::vector<std::string> m_unlockedFogArea, m_unlockedFogAreaGroups;

    void Describe(auto& a) {
        Names columns;
        if (!a.isReader) columns = GetNames();
        if (a.isTree) {
            a(columns, {0});
        } else {
            int width = int(columns.size()), height = width > 0 ? int(columns[0].size()) : 0;
            std::vector<std::string> names = Joined(columns);
            a(width, {0});
            a(height, {0});
            a(names, {.key = 0, .marked = true});
            if (a.isReader) columns = Split(names, width, height);
        }
        if (a.isReader) SetNames(columns);
        a(m_unlockedFogArea, {.key = 1, .since = 2});
        a(m_unlockedFogAreaGroups, {.key = 2, .since = 3});
    }

private:
    using Names = std::vector<std::vector<std::string>>;  // by column and row
    Names GetNames() const;
    /// An unknown name (reported) counts as no fog.
    void SetNames(const Names& columns);
    static std::vector<std::string> Joined(const Names& columns);
    static Names Split(const std::vector<std::string>& names, int width, int height);
};

struct SaveData_Board {
    static constexpr int Format = 1;
    std::vector<SaveData_Cell> m_cellsData;
    SaveData_FogMap m_fogMapData;

    void Describe(auto& a) {
        a(m_cellsData, {.key = 0, .byId = true});
        a(m_fogMapData, {1});
    }
};

struct SaveData_Camera {
    static constexpr int Format = 1;
    Vector3 m_position;
    float m_orthographicSize = 0;

    void Describe(auto& a) {
        a(m_position, {0});
        a(m_orthographicSize, {1});
    }
};

struct SaveData_Goal {
    static constexpr int Format = 4;
    std::string m_localID;
    int m_timesDoneSoFar = 0;
    bool m_completed = false, m_everViewed = false, m_PlusCompleted = false;
    int m_skipCost = -1, m_Resource = -1, m_Score = -1;  // -1 while unknown

    std::string LocalId() const { return m_localID; }
    void Describe(auto& a) {
        a(m_localID, {0});
        a(m_timesDoneSoFar, {1});
        a(m_completed, {2});
        a(m_everViewed, {.key = 3, .since = 2});
        a(m_skipCost, {.key = 4, .since = 3, .orZero = true});
        a(m_Resource, {.key = 5, .since = 3, .orZero = true});
        a(m_Score, {.key = 6, .since = 3, .orZero = true});
        a(m_PlusCompleted, {.key = 7, .since = 3});
        bool hasPresentPrices = !a.isReader;  // older ones are forgotten
        a(hasPresentPrices, {.key = 8, .since = 4});
        if (a.isReader && !hasPresentPrices) m_skipCost = m_Resource = m_Score = -1;
    }
};

ENUM(EnemyDirectorSpawnStateID, LeadInToSpawnZone, InSpawnZone, FinishedNormalSpawns)
ENUM(OnslaughtStateID, NoOnslaughts, BetweenWaves, Wave)

/// The state of a level's zomblins: those that keep coming, and those that come in waves.
struct SaveData_EnemyDirector {
    static constexpr int Format = 1;
    EnemyDirectorSpawnStateID m_spawnState = EnemyDirectorSpawnStateID::LeadInToSpawnZone;
    OnslaughtStateID m_onslaughtState = OnslaughtStateID::NoOnslaughts;
    float m_normalSpawnIntervalSeconds = 0;
    int m_numToSpawnThisInterval = 0, m_totalSpawned_Normal = 0, m_numSpawned_thisOnslaught = 0,
        m_numSpawnedThisInterval = 0;
    int m_onslaughtWave = 0, m_numToSpawnThisOnslaught = 0;
    SaveData_RangeF m_onslaughtTimeRange;  // between two waves
    SaveData_Timer m_spawnTimer, m_onslaughtTimer, m_onslaughtRapidSpawnTimer;
    int m_initialSpawnPointItemLevelTotal = 0;  // of the caves, when the level began

    void Describe(auto& a) {
        DescribeState(a, m_spawnState, {0});
        DescribeState(a, m_onslaughtState, {1});
        a(m_normalSpawnIntervalSeconds, {2});
        a(m_numToSpawnThisInterval, {3});
        a(m_totalSpawned_Normal, {4});
        a(m_numSpawned_thisOnslaught, {5});
        a(m_numSpawnedThisInterval, {6});
        a(m_onslaughtWave, {7});
        a(m_numToSpawnThisOnslaught, {8});
        a(m_onslaughtTimeRange, {9});
        a(m_spawnTimer, {10});
        a(m_onslaughtTimer, {11});
        a(m_onslaughtRapidSpawnTimer, {12});
        a(m_initialSpawnPointItemLevelTotal, {13});
    }

private:
    /// The binary form contains its name.
    template <class State>
    static void DescribeState(auto& a, State& state, Saved at) {
        if (a.isTree) return a(state, at);
        std::string name = EnumText(state);
        a(name, at);
        if (a.isReader) state = GlobalHelpers::GetEnumValue<State>(name);
    }
};

struct SaveData_Level {
    static constexpr int Format = 11;
    struct Statics {
        /// The save of the level being loaded; none if the level starts over.
        std::shared_ptr<const SaveData_Level> CurrentLoadedData;
    };
    static Statics& S() { return Static<Statics>(); }

    int m_mapVersion = -1;  // version of the map that it was played on
    std::string m_assetMapVersion;
    int m_currentPoints = 0;
    uint64_t m_totalPoints = 0;
    std::optional<SaveData_Board> m_boardData;
    std::vector<SaveData_DrawnObject> m_drawnObjectsData;
    std::optional<SaveData_Camera> m_cameraData;
    std::vector<SaveData_Goal> m_goals;
    std::optional<SaveData_Timer> m_playTimeData;
    std::optional<SaveData_EnemyDirector> m_enemyDirector;
    bool m_rewardsSavedToFile = false, m_levelComplete = false;
    int m_levelStatus = 0;
    float m_timeRemaining = -1;  // seconds, for a challenge
    int m_numTimePurchases = 0;
    uint64_t MOriginItemID = 0;

    void Describe(auto& a) {
        a(m_mapVersion, {.key = 8, .since = 5, .orZero = true});
        a(m_currentPoints, {0});
        a(m_boardData, {1});
        bool hasObjects = true, hasGoals = true;
        a.When(hasObjects, {2}, [&] { a(m_drawnObjectsData, {.key = 2, .byId = true}); });
        if (a.isTree && !hasObjects) LogWarning("Drawn objects not found in level data import!!");
        a(m_cameraData, {.key = 3, .since = 2});
        if (a.isReader && !a.isTree) m_playTimeData = SaveData_Timer{1, 1};
        if (a.isReader) m_totalPoints = uint64_t(m_currentPoints);  // before they were separate

        a.Try([&] { a.When(hasGoals, {4}, [&] { a(m_goals, {.key = 4, .since = 3, .byId = true}); }); },
              [&](const std::exception& error, int expected) { ReportLostGoals(error, expected); });
        a.Try(
            [&] {
                a(m_playTimeData, {.key = 5, .since = 4});
                a(m_enemyDirector, {.key = 6, .since = 4});
                a(m_rewardsSavedToFile, {.key = 7, .since = 4});
            },
            records::Report{"Failed to load Format 4 data for current level. Using default values."});
        a.Try(
            [&] {
                a(m_levelComplete, {.key = 9, .since = 6});
                a(m_timeRemaining, {.key = 10, .since = 7, .orZero = true});
                a(m_numTimePurchases, {.key = 11, .since = 7});
                a(m_assetMapVersion, {.key = 12, .since = 8});
                a(m_levelStatus, {.key = 13, .since = 9});
                a(MOriginItemID, {.key = 14, .since = 10});
                a(m_totalPoints, {.key = 15, .since = 11});
            },
            records::Report{"Failed to load Format 6 data for current level. Using default values."});
    }

private:
    void ReportLostGoals(const std::exception& error, int expected) const;
};
