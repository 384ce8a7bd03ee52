#include "engine/ui/UiLabel.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/drawing/Painter.h"
#include "engine/ui/UiEvents.h"

namespace {
constexpr float k_smallest = 28;  // half as many pixels if the screen is 720 high

/// Finds the largest letters with which a text fits. Below the smallest size, cuts it instead.
class Shrinking {
public:
    Shrinking(const std::string& text, const TextStyle& style, Vector2 room)
        : m_text(text), m_style(style), m_room(room), m_smallest(std::min(k_smallest, style.size)) {
        m_style.maxWidth = room.x;
    }

    bool LayOut(float size, std::string_view text) {
        m_style.size = size;
        layout = TextLayout(text, m_style);
        // Even in a very low space, one line of the smallest letters is allowed.
        bool isLowEnough =
            layout.Size().y <= m_room.y + 0.5f || (layout.LineCount() == 1 && size <= m_smallest);
        return layout.IsWhole() && layout.Size().x <= m_room.x + 0.5f && isLowEnough;
    }
    /// False if even the smallest letters don't fit.
    bool Shrink() {
        float low = m_smallest, high = m_style.size;
        if (LayOut(high, m_text)) return true;
        if (!LayOut(low, m_text)) return false;
        for (int i = 0; i < 6; ++i) {
            float middle = (low + high) / 2;
            (LayOut(middle, m_text) ? low : high) = middle;
        }
        return LayOut(low, m_text);
    }
    /// Cuts between visible characters, and keeps markup whole.
    void Cut() {
        std::vector<size_t> ends{0};
        for (const TextLayout::Glyph& glyph : layout.Glyphs())
            if (size_t at = size_t(glyph.character); m_text[at] != ' ') ends.push_back(NextCharacter(at));
        std::ranges::sort(ends);  // Hebrew and Arabic letters are listed from left to right
        auto fits = [&](size_t end) { return LayOut(m_smallest, m_text.substr(0, end) + "…"); };
        auto tooLong = std::partition_point(ends.begin() + 1, ends.end(), fits);
        fits(*std::prev(tooLong));
    }

    TextLayout layout;

private:
    size_t NextCharacter(size_t at) const {
        do ++at;
        while (at < m_text.size() && (m_text[at] & 0xc0) == 0x80);
        return at;
    }

    const std::string& m_text;
    TextStyle m_style;
    Vector2 m_room;
    float m_smallest;
};
}  // namespace

const TextLayout& UiLabel::Layout() const {
    Vector2 room = UiWidget::Size();
    if (m_isLaidOut && m_laidOutText == m_text && m_laidOutStyle == m_style && m_laidOutSize == room &&
        m_layout.HasCurrentGlyphs())
        return m_layout;
    m_isLaidOut = true;
    m_laidOutText = m_text;
    m_laidOutStyle = m_style;
    m_laidOutSize = room;

    if (m_overflow == TextOverflow::Shrink) {
        Shrinking shrinking(m_text, m_style, room);
        if (!shrinking.Shrink()) {
            shrinking.Cut();
            LogRepeatedError("there is no room in " + GetNode()->Path() + " for \"" + m_text + "\"");
        }
        return m_layout = std::move(shrinking.layout);
    }
    TextStyle style = m_style;
    if (m_overflow == TextOverflow::Wrap) style.maxWidth = room.x;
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
    UiWidget::SetColor(Color().WithAlpha(color.a));  // can fade without a new layout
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
