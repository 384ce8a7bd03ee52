#include "engine/core/EngineRandom.h"

#include <random>

#include "engine/core/Errors.h"
#include "engine/core/Static.h"

namespace {
struct Source {
    std::mt19937_64 numbers{std::random_device()()};
};
std::mt19937_64& Numbers() {
    return Static<Source>().numbers;
}
}  // namespace

int EngineRandom::Int(int from, int below) {
    if (from >= below) throw RangeError("an empty range to choose from");
    // The remainder of 64 bits has no bias that anybody could notice, and is the same with every library.
    return int(from + int64_t(Numbers()() % uint64_t(int64_t(below) - from)));
}

float EngineRandom::Float(float from, float to) {
    return from + (to - from) * (float(Numbers()() >> 40) / float((1 << 24) - 1));
}

void EngineRandom::Seed(uint64_t seed) {
    Numbers().seed(seed);
}
