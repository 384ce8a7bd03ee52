#pragma once
#include <cstdint>

/// The clock of the frame: all values but `Reading` stand still until the next one.
struct Time {
    static int FrameNumber();  // the first frame is 1
    static float Delta();      // scaled, cut to 0.1 s
    static float UnscaledDelta();
    static double GameTime();    // scaled seconds since the start
    static double FrameClock();  // unscaled seconds since the start
    static double SeenClock();   // the same, at most 0.1 s a frame: nobody sees anything new in a longer one
    static float SeenDelta();    // how far that went on with this frame
    static double Reading();     // moves within the frame, for measured durations

    static float Scale();  // 0 to 5; at 0 updates go on with delta 0
    static void SetScale(float scale);

    /// The device's clock in steps of 100 ns since the year 1, UTC.
    static int64_t UtcTicks();
    static constexpr int64_t k_unixEpochTicks = 621355968000000000;  // the beginning of 1970
};

/// How the frame's clock is driven.
namespace frameclock {
void Advance();  // begins a frame: measures its delta
/// Headless: every frame lasts `step` seconds, and UTC is a fixed start plus the time played. 0: the real
/// clock.
void SetFixedStep(double step, int64_t utcStartTicks = 0);
/// Headless: from now on frames last as unevenly as players have them, by this seed, until a step is set.
void SetUneven(uint64_t seed);
bool IsUneven();
/// Where the frame clock will stand in the next frame; headless that is known.
double Next();
/// Another day for a headless run.
void SetUtcStart(int64_t utcStartTicks);
/// While held, frames go on but no time passes in them; what went by until the release counts nowhere.
void Hold(bool held);
}  // namespace frameclock
