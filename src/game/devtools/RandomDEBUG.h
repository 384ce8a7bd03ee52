#pragma once

/// `GlobalHelpers::Random`, for who looks for a fault in a draw: told to developers, and reported when it
/// leads out of the whole numbers that were asked for.
float RandomDEBUG(float min, float max, int originalMin, int originalMax);
