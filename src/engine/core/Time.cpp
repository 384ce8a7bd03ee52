#include "engine/core/Time.h"

#include <algorithm>
#include <atomic>
#include <chrono>

#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

namespace {
constexpr double k_longestDelta = 0.1;                        // glides would swing past their target
constexpr int64_t k_headlessStartTicks = 638396640000000000;  // a morning in January 2024

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct ClockState {
    int frame = 0;
    double last = Now(), start = last;
    double delta = 0, unscaledDelta = 0, gameTime = 0;
    // The game's server asks for the time of headless runs, too, on threads of its own.
    std::atomic<double> frameClock = 0, fixedStep = 0;
    std::atomic<int64_t> utcStart = k_headlessStartTicks;
    float scale = 1;
    bool isHeld = false;
};
ClockState& Clock() {
    return Static<ClockState>();
}
}  // namespace

int Time::FrameNumber() {
    return Clock().frame;
}
float Time::Delta() {
    return float(Clock().delta);
}
float Time::UnscaledDelta() {
    return float(Clock().unscaledDelta);
}
double Time::GameTime() {
    return Clock().gameTime;
}
double Time::FrameClock() {
    return Clock().frameClock;
}
double Time::Reading() {
    return Now() - Clock().start;
}
float Time::Scale() {
    return Clock().scale;
}
void Time::SetScale(float scale) {
    Clock().scale = Clamp(scale, 0.f, 5.f);
}

int64_t Time::UtcTicks() {
    ClockState& clock = Clock();
    if (clock.fixedStep > 0) return clock.utcStart + int64_t(clock.frameClock * 1e7);
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    return k_unixEpochTicks +
           std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void frameclock::Advance() {
    ClockState& clock = Clock();
    double now = Now();
    ++clock.frame;
    clock.unscaledDelta = clock.isHeld ? 0 : clock.fixedStep > 0 ? clock.fixedStep.load() : now - clock.last;
    clock.last = now;
    clock.frameClock += clock.unscaledDelta;
    clock.delta = std::min(clock.unscaledDelta, k_longestDelta) * clock.scale;
    clock.gameTime += clock.delta;
}

void frameclock::SetFixedStep(double step, int64_t utcStartTicks) {
    Clock().fixedStep = step;
    if (utcStartTicks) SetUtcStart(utcStartTicks);
}
void frameclock::SetUtcStart(int64_t utcStartTicks) {
    Clock().utcStart = utcStartTicks;
}

void frameclock::Hold(bool held) {
    Clock().isHeld = held;
    Clock().last = Now();
}
