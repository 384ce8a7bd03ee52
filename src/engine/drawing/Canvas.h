#pragma once
#include "engine/core/MathTypes.h"

class Image;

/// The target for painting a frame. The window shows a copy, so that the last frame can be read at any time.
struct Canvas {
    /// Sets its size and clears it.
    static void Begin(Vector2 size);
    static void Show();
    static Image Read();
    /// Whether the processor does the drawing, not a graphics card.
    static bool IsSoftware();
};
