#pragma once
#include <utility>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/drawing/Painter.h"

/// Paints on the canvas. All that it is told goes into one list of corners, which the graphics card draws at
/// once: a batch ends only when it has too many textures or corners.
class BatchPainter final : public Painter {
public:
    BatchPainter();
    ~BatchPainter() override;
    BatchPainter(const BatchPainter&) = delete;
    BatchPainter& operator=(const BatchPainter&) = delete;

    /// From now on this part of the world fills the canvas.
    void Show(Rect world, Vector2 canvas);
    /// Draws what is still waiting.
    void Flush();
    /// Since it was last asked.
    int TakeDrawCalls() { return std::exchange(m_drawCalls, 0); }

    void Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                 const Tint& tint) override;
    void Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) override;
    void Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) override;
    void Clip(const std::optional<Rect>& world) override;
    const Texture& White() override;

private:
    struct Vertex {
        Vector2 pixel, texture;
        uint8_t color[4];
        int16_t hue, saturation, value, unit;
    };

    Vector2 ToPixels(Vector2 world) const { return (world - m_view) * m_scale; }
    /// Corners in pixels of the canvas.
    void Add(const Texture& texture, const Corner (&corners)[4], const Tint& tint);
    void AddClipped(const Corner (&triangle)[3], const Vertex& common, const Color& color);
    void AddVertex(const Corner& corner, const Vertex& common, const Color& color);
    int UnitOf(const Texture& texture);

    std::vector<Vertex> m_vertices;
    std::vector<unsigned> m_textures;  // of this batch, by unit
    unsigned m_program = 0, m_array = 0, m_corners = 0, m_indices = 0;
    int m_canvasSize = -1;  // where the program takes it
    Vector2 m_view, m_canvas;
    float m_scale = 1;  // pixels of a world unit
    Rect m_clip;
    bool m_isClipping = false;
    int m_drawCalls = 0;
    Shared<Texture> m_white;
    unsigned m_screen;  // the one it paints on
};
