#include "engine/core/Time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <optional>
#include <random>

#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

namespace {
constexpr double k_longestDelta = 0.1;                        // animations would overshoot their target
constexpr int64_t k_headlessStartTicks = 638396640000000000;  // the start of 2024

/// A frame's length as players have it.
double DrawStep(std::mt19937_64& numbers) {
    constexpr double k_shortest = 1 / 144.0, k_slow = 1 / 20.0, k_hang = 0.5, k_longest = 1;
    constexpr int k_framesAHang = 100;
    auto between = [&](double from, double to) {
        return from + (to - from) * double(numbers()) / double(std::mt19937_64::max());
    };
    return numbers() % k_framesAHang ? between(k_shortest, k_slow) : between(k_hang, k_longest);
}

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct ClockState {
    int frame = 0;
    double last = Now(), start = last;
    double delta = 0, unscaledDelta = 0, gameTime = 0, seenClock = 0, seenDelta = 0;
    // The game's server also asks for the time of headless runs, on its own threads.
    std::atomic<double> frameClock = 0, fixedStep = 0;  // the step of the next frame
    std::atomic<int64_t> utcStart = k_headlessStartTicks;
    std::optional<std::mt19937_64> uneven;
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
double Time::SeenClock() {
    return Clock().seenClock;
}
float Time::SeenDelta() {
    return float(Clock().seenDelta);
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
    clock.seenDelta = std::min(clock.unscaledDelta, k_longestDelta);
    clock.seenClock += clock.seenDelta;
    clock.delta = clock.seenDelta * clock.scale;
    clock.gameTime += clock.delta;
    if (clock.uneven) clock.fixedStep = DrawStep(*clock.uneven);
}

void frameclock::SetFixedStep(double step, int64_t utcStartTicks) {
    Clock().fixedStep = step;
    Clock().uneven.reset();
    if (utcStartTicks) SetUtcStart(utcStartTicks);
}
void frameclock::SetUneven(uint64_t seed) {
    Clock().fixedStep = DrawStep(Clock().uneven.emplace(seed));
}
bool frameclock::IsUneven() {
    return Clock().uneven.has_value();
}
double frameclock::Next() {
    return Clock().frameClock + Clock().fixedStep;
}
void frameclock::SetUtcStart(int64_t utcStartTicks) {
    Clock().utcStart = utcStartTicks;
}

void frameclock::Hold(bool held) {
    Clock().isHeld = held;
    Clock().last = Now();
}
