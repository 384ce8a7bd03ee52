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
        int16_t covers;                  // how many of them come before it
    };
    /// A corner of a triangle that hides all shapes before it. These triangles are drawn first and have no
    /// colour: they only mark where the card must not paint the shapes that they hide.
    struct CoverCorner {
        Vector2 pixel;
        float number;  // from 1
    };
    static constexpr int16_t k_mostCovers = 32000;  // so that 16 bits can tell their depths apart
    /// Pictures are drawn smaller than they are; cut paper needs sharper edges than the card's default. So it
    /// is told to use copies that are this many levels larger; each level doubles the size.
    static constexpr float k_sharpness = 0.6f;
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
    std::vector<CoverCorner> coverCorners;
    std::vector<Batch> batches;
};
