#include "engine/drawing/Recording.h"

#include <array>

#include "engine/drawing/TextLayout.h"

using Change = Recording::Change;

namespace {
Matrix Changed(const Matrix& matrix, const Change& change) {
    Matrix changed = change.turn * matrix;
    changed.origin += Vector3(change.way);
    return changed;
}
Tint Changed(Tint tint, const Change& change) {
    tint.color.a *= change.alpha;
    return tint;
}
}  // namespace

void Recording::Replay(Painter& painter, const Change& change) const {
    for (const auto& call : m_calls) call(painter, change);
}

void Recording::Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                        const Tint& tint) {
    m_calls.push_back([=, kept = Shared(&texture)](Painter& painter, const Change& change) {
        painter.Picture(*kept, area, place, Changed(matrix, change), Changed(tint, change));
    });
}

void Recording::Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) {
    auto all = std::to_array(corners);
    m_calls.push_back([=, kept = Shared(&texture)](Painter& painter, const Change& change) {
        Corner changed[4];
        for (size_t i = 0; i < all.size(); ++i) {
            changed[i] = all[i];
            changed[i].world = Vector2(change.turn.Point(all[i].world)) + change.way;
        }
        painter.Corners(*kept, changed, Changed(tint, change));
    });
}

void Recording::Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) {
    m_calls.push_back([=](Painter& painter, const Change& change) {
        painter.Text(text, Changed(matrix, change), Changed(tint, change));
    });
}

void Recording::Clip(const std::optional<Rect>& world) {
    m_calls.push_back([=](Painter& painter, const Change& change) {
        std::optional<Rect> moved = world;
        if (moved)
            moved = Rect{world->x + change.way.x, world->y + change.way.y, world->width, world->height};
        painter.Clip(moved);
    });
}

const Texture& Recording::White() {
    if (!m_white) m_white = Texture::MakeWhite();
    return *m_white;
}
