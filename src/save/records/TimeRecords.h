#pragma once
#include <cstdint>

// How ranges, countdowns and moments are saved.

struct SaveData_RangeF {
    float m_min = 0, m_max = 0;
};

struct SaveData_Timer {
    float m_timeLeft = 0, m_originalTime = 0;
    bool m_exists_timeRange = false;
    SaveData_RangeF m_timeRange;
    bool m_isRealTime = false;
    uint64_t m_endTime = 0;
};

struct SaveData_TimeStamp {
    uint64_t m_timestamp = 0;  // seconds since 1970
};
