#pragma once
#include "engine/core/MathTypes.h"

class Image;

/// What a frame is painted on. The window shows a copy, so that the last frame can be read at any time.
struct Canvas {
    /// Gives it that size and empties it.
    static void Begin(Vector2 size);
    static void Show();
    static Image Read();
    /// Whether the processor stands in for a graphics card.
    static bool IsSoftware();
};
