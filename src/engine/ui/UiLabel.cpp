#include "engine/ui/UiLabel.h"

#include "engine/drawing/Painter.h"
#include "engine/ui/UiEvents.h"

const TextLayout& UiLabel::Layout() const {
    Vector2 room = UiWidget::Size();
    if (m_isLaidOut && m_laidOutText == m_text && m_laidOutStyle == m_style && m_laidOutSize == room)
        return m_layout;
    m_isLaidOut = true;
    m_laidOutText = m_text;
    m_laidOutStyle = m_style;
    m_laidOutSize = room;

    TextStyle style = m_style;
    if (m_overflow != TextOverflow::Resize) style.maxWidth = room.x;
    m_layout = TextLayout(m_text, style);
    if (m_overflow != TextOverflow::Shrink) return m_layout;
    // The largest size at which all of it fits, to a sixty-fourth of the wanted one.
    auto fits = [&] {
        return m_layout.IsWhole() && m_layout.Size().x <= room.x + 0.5f && m_layout.Size().y <= room.y + 0.5f;
    };
    if (fits()) return m_layout;
    float low = 0, high = 1;
    for (int i = 0; i < 6; ++i) {
        float share = (low + high) / 2;
        style.size = m_style.size * share;
        m_layout = TextLayout(m_text, style);
        (fits() ? low : high) = share;
    }
    style.size = m_style.size * std::max(low, 1 / 64.f);
    return m_layout = TextLayout(m_text, style);
}

Vector2 UiLabel::Size() const {
    Vector2 size = UiWidget::Size();
    if (m_overflow == TextOverflow::Resize) return Layout().Size();
    if (m_overflow == TextOverflow::Wrap) return {size.x, Layout().Size().y};
    return size;
}

Rect UiLabel::TextRect() const {
    Rect rect = LocalRect();
    Vector2 text = Layout().Size();
    float free = rect.width - text.x;
    float left = m_style.align == TextAlign::Left ? 0 : m_style.align == TextAlign::Center ? free / 2 : free;
    return {rect.x + left, rect.y + (rect.height - text.y) * Pivot().y, text.x, text.y};
}

std::string UiLabel::LinkUnderFinger() const {
    return Layout().LinkAt(UiEvents::FingerIn(*GetNode()) - TextRect().Center());
}

Color UiLabel::GetColor() const {
    return m_style.color * UiWidget::GetColor();
}

void UiLabel::SetColor(Color color) {
    m_style.color = color.WithAlpha(1);
    UiWidget::SetColor(Color().WithAlpha(color.a));  // fades without a new layout
}

void UiLabel::Draw(Painter& painter) {
    const TextLayout& layout = Layout();
    Matrix matrix = GetNode()->WorldMatrix();
    matrix.origin = matrix.Point(TextRect().Center());
    painter.Text(layout, matrix, FinalTint());
}

void UiLabel::Describe(Fields<UiLabel>& fields) {
    fields.Add("text", &UiLabel::m_text)
        .Add("style", &UiLabel::m_style)
        .Add("overflow", &UiLabel::m_overflow);
    fields.Inherit<UiWidget>();
}
