#pragma once
#include "save/records/LevelRecords.h"

/// The last state of the world map. Its file is "_WorldMap", with an event's name before that for the event's
/// map.
struct SaveData_Map_World {
    static constexpr int Format = 1;
    std::optional<SaveData_Camera> m_cameraData;
    std::string m_mostRecentLevelID;

    /// Above the first island, with no level chosen yet.
    static SaveData_Map_World GetNewData() {
        return {.m_cameraData = SaveData_Camera{{2.56f, 21.41f, -10}, 3}, .m_mostRecentLevelID = ""};
    }
    void Describe(auto& a) {
        using Form = std::decay_t<decltype(a)>;
        if constexpr (Form::isTree)
            a(m_cameraData, {0});
        else if constexpr (Form::isReader)
            ReadCamera(a);
        else  // the binary form always has one
            a(m_cameraData.value_or(*GetNewData().m_cameraData), {0});
        a(m_mostRecentLevelID, {1});
    }

private:
    /// It begins with its format, 1 in four bytes. Older versions wrote another byte before that:
    /// whether there is a camera.
    void ReadCamera(auto& a) {
        uint8_t first = 0, next = 0;
        a(first, {0});
        m_cameraData.reset();
        if (first == 0) return;
        if (first > SaveData_Camera::Format) throw InvalidSaveDataFormat("SaveData_Camera");
        a(next, {0});
        for (int left = next ? 3 : 2; left > 0; --left) a(next, {0});
        m_cameraData.emplace().Describe(a);
    }
};
