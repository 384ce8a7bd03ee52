#pragma once
#include <functional>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Texture.h"

/// Keeps what was drawn, to draw it again when those who drew it are gone.
class Recording final : public Painter {
public:
    /// How it differs from what was drawn: it lies elsewhere in the world, and is paler.
    struct Change {
        Matrix turn;  // what is cut off stays so, whatever the angle
        Vector2 way;
        float alpha = 1;
    };
    void Replay(Painter& painter, const Change& change) const;

    void Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                 const Tint& tint) override;
    void Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) override;
    void Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) override;
    void Clip(const std::optional<Rect>& world) override;
    const Texture& White() override;

private:
    std::vector<std::function<void(Painter&, const Change&)>> m_calls;
    Shared<const Texture> m_white;
};
