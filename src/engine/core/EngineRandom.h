#pragma once
#include <cstdint>

/// The engine's own source of chance: for looks and sounds, and wherever it doesn't matter that effects draw
/// from it too. Main thread only.
struct EngineRandom {
    static int Int(int from, int below);
    static float Float(float from = 0, float to = 1);  // both included
    /// The same seed gives the same numbers; without one every run differs.
    static void Seed(uint64_t seed);
};
