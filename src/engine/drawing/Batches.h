#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/core/MathTypes.h"

/// All shapes of a frame as the graphics card takes them: four corners each, in the order of their drawing.
struct Batches {
    struct Corner {
        Vector2 pixel, texture;
        uint8_t color[4];
        int16_t hue, saturation, value;  // in steps
        int16_t unit;                    // which of the batch's textures
    };
    static constexpr float k_hueSteps = 100, k_factorSteps = 1000;  // of a degree, of 1
    static constexpr int16_t k_flat = -32768;  // as saturation: all in the corners' colour

    /// What is drawn at once.
    struct Batch {
        size_t end = 0;  // the corner after its last one
        std::vector<unsigned> textures;
    };

    Vector2 canvas;
    std::vector<Corner> corners;
    std::vector<Batch> batches;
};
