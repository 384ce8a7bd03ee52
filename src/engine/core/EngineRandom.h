#pragma once
#include <cstdint>

/// Chance for looks, sounds and other things that no rule of the game depends on. The game's rules draw from a source
/// of their own, so neither disturbs the other. Main thread only.
struct EngineRandom {
    static int Int(int from, int below);
    static float Float(float from = 0, float to = 1);  // both included
    /// The same seed gives the same numbers; without one every run differs.
    static void Seed(uint64_t seed);
};
