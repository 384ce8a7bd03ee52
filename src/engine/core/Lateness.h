#pragma once
#include <cstdint>

/// For headless runs that look for what may happen between a question and its answer: each result of the
/// server, the disk and the device comes up to 40 frames late, and so in another order, but the same with the
/// same seed.
namespace background {
void SetLate(uint64_t seed);
bool IsLate();
/// How many frames the next answer takes; 0 where none is late.
int DrawLateness();
}  // namespace background
