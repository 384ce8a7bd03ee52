#pragma once
#include "engine/text/DateTime.h"

/// A span on the device's clock. Started seconds count as full ones.
/// Given; nothing in the game uses it.
class ZoClock {
public:
    explicit ZoClock(int seconds) { Reset(seconds); }

    void Reset(int seconds) {
        m_length = seconds * DateTime::k_ticksPerSecond;
        Reset();
    }
    void Reset() { m_start = DateTime::UtcNow().Ticks(); }

    int RemainingSeconds() const { return Seconds(m_length - Passed()); }
    int ElapsedSeconds() const { return Seconds(Passed()); }
    /// How often its own length has passed.
    int ElapsedCycles() const { return m_length > 0 ? int(Passed() / m_length) : 1; }
    bool IsDue() const { return Passed() >= m_length; }

private:
    int64_t Passed() const { return DateTime::UtcNow().Ticks() - m_start; }
    static int Seconds(int64_t ticks) {
        return int((ticks + DateTime::k_ticksPerSecond - 1) / DateTime::k_ticksPerSecond);
    }

    int64_t m_start = 0, m_length = 0;
};
