#pragma once
#include <optional>

#include "engine/core/MathTypes.h"

class Sprite;
class Texture;
class TextLayout;

/// A colour change that needs no extra batch: hue in degrees; saturation and value are factors. A value of 10
/// is white, -1 is black. A flat one only shows the shape, in its own colour.
struct Tint {
    Color color;
    float hue = 0, saturation = 1, value = 1;
    bool isFlat = false;
};

/// What renderers draw on, in draw order. A batch ends when the texture changes; clipping cuts the shapes
/// themselves, and doesn't split batches.
class Painter {
public:
    virtual ~Painter() = default;
    /// Draws a part of a texture (0..1 from its upper left corner) on a rectangle placed in
    /// the world by the matrix.
    virtual void Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                         const Tint& tint) = 0;
    /// Draws a whole sprite. What its solid part hides isn't painted.
    void Whole(const Sprite& sprite, Rect place, const Matrix& matrix, const Tint& tint);
    /// Announces that this sprite will be drawn there next, in several parts.
    virtual void Cover(const Sprite&, Rect /*place*/, const Matrix&, const Tint&) {}
    /// Any four corners, in the order lower left, lower right, upper right, upper left, each with its
    /// texture position and colour.
    struct Corner {
        Vector2 world, texture;
        Color color;
    };
    virtual void Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) = 0;
    /// Draws a text's glyphs, with the layout's origin placed by the matrix.
    virtual void Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) = 0;
    /// Until the next call, only this rectangle of the world is visible; none shows everything.
    virtual void Clip(const std::optional<Rect>& world) = 0;
    /// One white pixel, for plain rectangles.
    virtual const Texture& White() = 0;
};
