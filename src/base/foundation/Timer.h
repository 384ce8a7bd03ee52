#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Ranges.h"

struct SaveData_Timer;

/// A countdown that its owner advances each frame. In real-time mode it is tied to a wall-clock time, so it
/// continues while the game is closed.
class Timer {
public:
    static constexpr float k_defaultTimerTime = 1;

    Timer() = default;
    explicit Timer(float seconds, bool isRealTime = false)
        : IsRealTime(isRealTime), m_timeLeft(seconds), m_originalTime(seconds) {}
    /// Draws the full time from the range, again at each `Reset`.
    explicit Timer(RangeF range) : Timer(range.Random()) { m_timeRange = range; }
    Timer(float min, float max) : Timer(RangeF{min, max}) {}
    Timer(float hours, float minutes, float seconds) : Timer(GetSeconds(hours, minutes, seconds)) {}
    explicit Timer(const SaveData_Timer& record) { InitFromSaveData(record); }

    float TimeLeft() const { return m_timeLeft; }
    float OriginalTime() const { return m_originalTime; }
    float Elapsed() const { return m_originalTime - m_timeLeft; }
    float PercentElapsed() const { return Elapsed() / m_originalTime; }
    float PercentLeft() const { return m_timeLeft / m_originalTime; }
    bool Going() const { return m_timeLeft > 0; }
    /// In real-time mode the wall clock decides: a countdown that ended too early continues.
    bool Done();

    void Set(float seconds) { m_timeLeft = m_originalTime = seconds; }
    /// Draws once; `Reset` keeps its own range.
    void Set(RangeF range) { Set(range.Random()); }
    void SetOriginalTime(float seconds);
    void Reset();
    void Update(float delta);
    /// Keeps the time left between 0 and the full time.
    void UpdateClamped(float delta);
    void AddTime(float delta) { m_timeLeft += delta; }
    void Invert() { m_timeLeft = m_originalTime - m_timeLeft; }

    void CalculateEndTime();
    void SyncTimeFromEndTime();
    void ResetToPercent(float percent) { TimeTravelTo(m_originalTime * percent); }
    void TimeTravelTo(float seconds);
    void SetEndTime(uint64_t unixSeconds);
    uint64_t EndTime() const { return m_endTime; }

    SaveData_Timer GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_Timer& record);
    std::string ToString() const;

    static float GetSeconds(float hours, float minutes, float seconds) {
        return hours * 3600 + minutes * 60 + seconds;
    }
    /// "1h 2m 5s" with up to three units. If smaller units are dropped, the last one shown is rounded up:
    /// with one unit, 61 s is "2m". With leading zeros, each number has at least two digits.
    static std::string GetDisplayString(float seconds, int numberOfSignificantSections = 3,
                                        bool addLeadingZeros = false);
    std::string GetDisplayString(int numberOfSignificantSections = 3) const {
        return GetDisplayString(m_timeLeft, numberOfSignificantSections);
    }

    bool IsRealTime = false;

private:
    float m_timeLeft = k_defaultTimerTime, m_originalTime = k_defaultTimerTime;
    std::optional<RangeF> m_timeRange;
    uint64_t m_endTime = 0;  // unix seconds of the wall clock; 0 until the first update of a run
};
