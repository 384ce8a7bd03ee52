#pragma once

/// `GlobalHelpers::Random`, for finding faults in a draw: shown to developers, and reported if the result
/// is above the requested range.
float RandomDEBUG(float min, float max, int originalMin, int originalMax);
