#include "engine/platform/PageView.h"

namespace {
constexpr Rect k_sheet{-450, -290, 900, 540};  // leaves room for a title and a button to close it
constexpr float k_margin = 30;
constexpr Rect k_inside{k_sheet.x + k_margin, k_sheet.y + k_margin, k_sheet.width - 2 * k_margin,
                        k_sheet.height - 2 * k_margin};

TextStyle PageStyle() {
    TextStyle style;
    style.size = 22;
    style.bold = false;
    style.markup = false;
    style.align = TextAlign::Left;
    style.lineSpacing = 4;
    style.maxWidth = k_inside.width;
    style.color = HexColor(0x0d4450);
    return style;
}
}  // namespace

PageView::PageView(const std::string& text) : m_text(text, PageStyle()) {}

bool PageView::Update() {
    m_scroll.Update(m_text.Size().y - k_inside.height);
    return true;
}

bool PageView::Covers(Vector2 point) const {
    return k_sheet.Contains(point);
}

void PageView::Draw(DeviceCanvas& canvas) {
    canvas.Box({k_sheet.x, k_sheet.y - 6, k_sheet.width, k_sheet.height}, 18, HexColor(0xdcc596));
    canvas.Box(k_sheet, 18, HexColor(0xfffdf6));
    canvas.Clip(k_inside);
    float left = k_inside.x + m_text.Size().x / 2, top = k_inside.y + k_inside.height;
    canvas.Text(m_text, {left, top - m_text.Size().y / 2 + m_scroll.Position()});
    canvas.Clip({});
    float length = m_text.Size().y;
    if (length <= k_inside.height) return;
    float bar = k_inside.height * k_inside.height / length;
    canvas.Box(
        {k_sheet.x + k_sheet.width - 18, top - bar - m_scroll.Position() * k_inside.height / length, 8, bar},
        4, HexColor(0x1fa2a0));
}
