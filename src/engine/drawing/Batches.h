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
        int16_t unit;                    // which of the batch's textures
    };
    static constexpr float k_hueSteps = 100, k_factorSteps = 1000;  // steps per degree, and per 1
    static constexpr int16_t k_flat = -32768;  // used as saturation: everything in the corners' colour

    /// Shapes that are drawn together.
    struct Batch {
        size_t end = 0;  // the corner after its last one
        std::vector<unsigned> textures;
    };

    Vector2 canvas;
    std::vector<Corner> corners;
    std::vector<Batch> batches;
};
