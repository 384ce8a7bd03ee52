#pragma once
#include <functional>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Texture.h"

/// Records drawing, to repeat it when those who drew are gone.
class Recording final : public Painter {
public:
    /// Differences from the original: another place in the world, and paler.
    struct Change {
        Matrix turn;  // what was cut off stays so at any angle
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
