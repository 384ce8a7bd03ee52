#pragma once
#include "save/records/LevelRecords.h"

// Small records that accompany those of levels, and of the cloud.

/// Reads only the map's version from a level's file.
struct SaveData_LevelVersion {
    static constexpr int Format = SaveData_Level::Format;
    int version = 0;

    void Describe(auto& a) { a(version, {.key = 8, .since = 5}); }
};

/// What has changed since the cloud last got the save.
struct SaveData_Cloud {
    static constexpr int Format = 1;
    bool IsActive = false;
    std::vector<std::string> PendingFiles;

    void Describe(auto& a) {
        a(IsActive, {0});
        a(PendingFiles, {.key = 1, .marked = true});
    }
};

/// How a level's Chinese dragon rests. Its file is "LEVEL_ChineseLong".
struct SaveData_LevelChineseLong {
    static constexpr int Format = 2;
    std::optional<SaveData_Timer> m_coolDownTimer;
    int phase = 0;

    void Describe(auto& a) {
        a(m_coolDownTimer, {.key = 1, .flag = 0});
        a(phase, {.key = 2, .since = 2});
    }
};
