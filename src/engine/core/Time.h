#pragma once
#include <cstdint>

/// The frame's clock: all values but `Reading` and `UtcTicks` stay the same until the next frame.
struct Time {
    static int FrameNumber();  // the first frame is 1
    static float Delta();      // at most 0.1 s, then scaled
    static float UnscaledDelta();
    static double GameTime();    // scaled seconds since the start
    static double FrameClock();  // unscaled seconds since the start
    static double SeenClock();   // the same, at most 0.1 s per frame: longer frames show nothing new
    static float SeenDelta();    // how far SeenClock moved in this frame
    static double Reading();     // also advances within a frame, for measuring durations

    static float Scale();  // 0 to 5; at 0 updates still run, with delta 0
    static void SetScale(float scale);

    /// The device's clock in steps of 100 ns since the year 1, UTC.
    static int64_t UtcTicks();
    static constexpr int64_t k_unixEpochTicks = 621355968000000000;  // the start of 1970
};

/// How the frame clock is driven.
namespace frameclock {
void Advance();  // begins a frame: measures its delta
/// Headless: every frame lasts `step` seconds, and UTC is a fixed start plus the time played. 0
/// returns to the real clock.
void SetFixedStep(double step, int64_t utcStartTicks = 0);
/// Headless: frames get uneven lengths, as players have them, drawn from this seed, until a step is set.
void SetUneven(uint64_t seed);
bool IsUneven();
/// What the frame clock will show in the next frame; known in headless runs.
double Next();
/// Sets another date for a headless run.
void SetUtcStart(int64_t utcStartTicks);
/// While held, frames go on but no time passes in them; the time until the release is never counted.
void Hold(bool held);
}  // namespace frameclock
