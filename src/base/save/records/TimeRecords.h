#pragma once
#include <cstdint>

#include "save/records/Saved.h"

// How ranges, countdowns and moments are saved.

struct SaveData_RangeF {
    static constexpr int Format = 1;
    float m_min = 0, m_max = 0;

    void Describe(auto& a) {
        a(m_min, {0});
        a(m_max, {1});
    }
};

struct SaveData_Timer {
    static constexpr int Format = 2;
    float m_timeLeft = 0, m_originalTime = 0;
    bool m_exists_timeRange = false;
    SaveData_RangeF m_timeRange;
    bool m_isRealTime = false;
    uint64_t m_endTime = 0;

    void Describe(auto& a) {
        a(m_timeLeft, {0});
        a(m_originalTime, {1});
        a.When(m_exists_timeRange, {2}, [&] { a(m_timeRange, {2}); });
        a(m_isRealTime, {.key = 3, .since = 2});
        if (a.isTree || m_isRealTime) a(m_endTime, {.key = 4, .since = 2});
    }
};

struct SaveData_TimeStamp {
    static constexpr int Format = 1;
    uint64_t m_timestamp = 0;  // seconds since 1970

    void Describe(auto& a) { a(m_timestamp, {.key = 0, .asText = true}); }
};
