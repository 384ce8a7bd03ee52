#pragma once
#include <cstdint>

/// The engine's own random numbers: for looks and sounds, and wherever it doesn't matter that effects use
/// them too. Main thread only.
struct EngineRandom {
    static int Int(int from, int below);
    static float Float(float from = 0, float to = 1);  // both ends included
    /// The same seed gives the same numbers; without one every run differs.
    static void Seed(uint64_t seed);
};
