#pragma once
#include <cstdint>

/// For headless runs that test what can happen between a request and its answer: each result from the server,
/// the disk and the device arrives up to 40 frames late, and so out of order, alike for the same seed.
namespace background {
void SetLate(uint64_t seed);
bool IsLate();
/// How many frames the next answer takes; 0 when answers aren't delayed.
int DrawLateness();
}  // namespace background
