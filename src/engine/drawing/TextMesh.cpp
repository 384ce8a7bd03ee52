#include "engine/drawing/TextMesh.h"

#include "engine/core/Json.h"
#include "engine/drawing/Painter.h"

TextStyle TextMesh::WorldStyle() {
    TextStyle style;
    style.size = 0.4f;
    style.effectDistance = {0.02f, 0.02f};
    return style;
}

const TextLayout& TextMesh::Layout() const {
    if (m_laidOutText != m_text || m_layout.Style() != m_style || !m_layout.HasCurrentGlyphs()) {
        m_layout = TextLayout(m_text, m_style);
        m_laidOutText = m_text;
    }
    return m_layout;
}

void TextMesh::Draw(Painter& painter) {
    painter.Text(Layout(), GetNode()->WorldMatrix(), TintOf({}));
}

Bounds TextMesh::LocalBounds() const {
    Vector2 size = Layout().Size();
    return FlatBox({-size.x / 2, -size.y / 2, size.x, size.y});
}

void TextMesh::Describe(Fields<TextMesh>& fields) {
    fields.Add("text", &TextMesh::m_text).Add("style", &TextMesh::m_style).Inherit<Renderer>();
}
