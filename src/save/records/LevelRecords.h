#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "board/fog/FogGroupID.h"
#include "board/grid/Grid.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"
#include "save/records/ObjectRecords.h"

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
        a(m_revivalPointsMultiplier, {4});
    }
};

struct SaveData_Cell {
    int m_xIndex = 0, m_yIndex = 0;
    std::optional<SaveData_DeathComponent> m_deathSaveData;  // while it is dead
    bool m_isKeyhole = false, m_isUnlocked = false;
    std::string m_keyedFogGroupIdName;  // what the keyhole opens
    std::string m_keyObjectPrefabName;  // and with what
    bool m_isWorkKey = false;
    std::string m_keyedFogGroupIdForWork;
};

struct SaveData_FogMap {
    Grid<FogGroupID> m_fogGroupIDMap;
    std::vector<std::string> m_unlockedFogArea, m_unlockedFogAreaGroups;
};

struct SaveData_Board {
    std::vector<SaveData_Cell> m_cellsData;
    SaveData_FogMap m_fogMapData;
};

struct SaveData_Camera {
    Vector3 m_position;
    float m_orthographicSize = 0;
};

struct SaveData_Level {
    struct Statics {
        /// The save of the level that is being loaded; none for a level that begins anew.
        std::shared_ptr<const SaveData_Level> CurrentLoadedData;
    };
    static Statics& S() { return Static<Statics>(); }

    std::optional<SaveData_Board> m_boardData;
    std::optional<SaveData_Camera> m_cameraData;
    std::vector<SaveData_DrawnObject> m_drawnObjectsData;
};
