#pragma once
#include "engine/drawing/Batches.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Texture.h"

/// Collects a frame's shapes in batches.
class BatchPainter final : public Painter {
public:
    void Begin(Vector2 canvas);
    /// Makes this part of the world fill the canvas from now on.
    void Show(Rect world);
    const Batches& Frame() const { return m_frame; }

    void Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                 const Tint& tint) override;
    void Cover(const Sprite& sprite, Rect place, const Matrix& matrix, const Tint& tint) override;
    void Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) override;
    void Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) override;
    void Clip(const std::optional<Rect>& world) override;
    const Texture& White() override;

private:
    Vector2 ToPixels(Vector2 world) const { return (world - m_view) * m_scale; }
    /// A rectangle that may be turned: its lower left corner, and the ways along its sides.
    struct Box {
        Vector2 origin, right, up;
    };
    Box ToPixels(Rect place, const Matrix& matrix) const;
    int NumberOfCovers() const {
        return m_frame.coverCorners.empty() ? 0 : int(m_frame.coverCorners.back().number);
    }
    /// Corners in pixels of the canvas.
    void Add(const Texture& texture, const Corner (&corners)[4], const Tint& tint);
    void AddClipped(const Corner (&triangle)[3], const Batches::Corner& common, const Color& color);
    void AddCorner(const Corner& corner, const Batches::Corner& common, const Color& color);
    /// Begins a new batch if the last one has another texture.
    void Use(const Texture& texture);

    Batches m_frame;
    Vector2 m_view;
    float m_scale = 1;  // pixels per world unit
    Rect m_clip;
    bool m_isClipping = false;
    Shared<Texture> m_white = Texture::MakeWhite();
    // Otherwise an atlas replaced before the frame is painted would leave its pictures black.
    std::vector<Shared<const Texture>> m_used;
};
