#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/core/MathTypes.h"

/// A frame's shapes as the graphics card takes them: four corners each, in draw order.
struct Batches {
    struct Corner {
        Vector2 pixel, texture;
        uint8_t color[4];
        int16_t hue, saturation, value;  // in steps
    };
    static constexpr float k_hueSteps = 100, k_factorSteps = 1000;  // steps per degree, and per 1
    static constexpr int16_t k_flat = -32768;  // used as saturation: everything in the corners' colour

    /// Consecutive shapes with the same texture. If a batch had several, the card would choose among them for
    /// each pixel, which costs weak ones far more than the saved calls cost the processor.
    struct Batch {
        size_t end;  // the corner after its last one
        unsigned texture;
    };

    Vector2 canvas;
    std::vector<Corner> corners;
    std::vector<Batch> batches;
};
