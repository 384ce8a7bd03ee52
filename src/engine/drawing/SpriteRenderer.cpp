#include "engine/drawing/SpriteRenderer.h"

#include "engine/core/Json.h"
#include "engine/drawing/Painter.h"

namespace {
Rect PlaceOf(const Sprite& sprite) {
    Vector2 size = sprite.Size(), pivot = sprite.Pivot();
    return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}
}  // namespace

void SpriteRenderer::Draw(Painter& painter) {
    if (!m_sprite || !m_sprite->IsBound()) return;
    painter.Whole(*m_sprite, PlaceOf(*m_sprite), GetNode()->WorldMatrix(), TintOf(m_color));
}

Bounds SpriteRenderer::LocalBounds() const {
    return m_sprite && m_sprite->Size().x > 0 ? FlatBox(PlaceOf(*m_sprite)) : Bounds();
}

void SpriteRenderer::Describe(Fields<SpriteRenderer>& fields) {
    fields.Add("sprite", &SpriteRenderer::m_sprite)
        .Add("color", &SpriteRenderer::m_color)
        .Inherit<Renderer>();
}
