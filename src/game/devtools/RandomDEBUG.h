#pragma once

/// `GlobalHelpers::Random`, for finding faults in a draw: shown to developers, and reported if the result
/// leaves the requested range.
float RandomDEBUG(float min, float max, int originalMin, int originalMax);
