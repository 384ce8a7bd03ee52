#pragma once
#include "engine/core/MathTypes.h"

class Image;

/// The targets for painting a frame: the window, or a hidden picture that can be read at any time.
struct Canvas {
    /// Clears the hidden picture, which gets that size, for what is painted next.
    static void Begin(Vector2 size);
    static Image Read();
    /// Clears the window for what is painted next.
    static void BeginInWindow(Vector2 size);
    static void Show();
    /// Whether the processor does the drawing, not a graphics card.
    static bool IsSoftware();
};
