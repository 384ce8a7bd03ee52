#pragma once
#include "save/records/LevelRecords.h"

/// Where the world map was left. Its file is "_WorldMap", with an event's name before it for the event's map.
struct SaveData_Map_World {
    static constexpr int Format = 1;
    std::optional<SaveData_Camera> m_cameraData;
    std::string m_mostRecentLevelID;

    /// Over the first island; no level was chosen yet.
    static SaveData_Map_World GetNewData() {
        return {.m_cameraData = SaveData_Camera{{2.56f, 21.41f, -10}, 3}, .m_mostRecentLevelID = ""};
    }
    void Describe(auto& a) {
        a(m_cameraData, {0});
        a(m_mostRecentLevelID, {1});
    }
};
