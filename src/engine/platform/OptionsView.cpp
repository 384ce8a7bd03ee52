#include "engine/platform/OptionsView.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/drawing/Screen.h"
#include "engine/platform/Device.h"

namespace {
constexpr float k_width = 620, k_row = 42, k_margin = 16, k_star = 44, k_still = 10;
constexpr Color k_ink = HexColor(0x0d4450), k_faint = HexColor(0x5b7072), k_warning = HexColor(0xb3261e);

/// Categories stay open until the game ends.
struct OpenCategories : std::set<std::string> {};

Rect Sheet() {
    float top = DeviceLayer::HalfHeight();
    return {top * Screen::Aspect() - k_width, -top, k_width, 2 * top};
}

TextLayout Laid(const std::string& text, Color color, bool isHeading, float maxWidth, int size = 19) {
    TextStyle style;
    style.size = isHeading ? 22 : size;
    style.bold = isHeading;
    style.markup = false;
    style.color = color;
    style.maxWidth = maxWidth;
    style.maxLines = 1;
    return TextLayout(text, style);
}
}  // namespace

bool OptionsView::Update() {
    const std::vector<DeveloperOption>& options = DeveloperPanel::Options();
    const std::set<std::string>& open = Static<OpenCategories>();
    m_rows.clear();
    for (const DeveloperOption& option : options)
        if (option.isPinned) AddRow(option);
    for (const DeveloperOption& option : options) {
        if (&option == &options.front() || option.category != (&option - 1)->category)
            m_rows.push_back({.text = option.category, .value = open.contains(option.category) ? "-" : "+"});
        if (open.contains(option.category)) AddRow(option);
    }
    m_scroll.Update(float(m_rows.size()) * k_row + 2 * k_margin - Sheet().height);
    if (!m_typedName.empty()) Type();
    return true;
}
void OptionsView::AddRow(const DeveloperOption& option) {
    std::string value = option.kind == OptionKind::Action ? "" : option.get();
    if (option.kind == OptionKind::Text && value.empty()) value = "...";
    if (option.name == m_typedName) value = m_typed + "_";
    m_rows.push_back({option.label, std::move(value), &option});
}

void OptionsView::Type() {
    for (const Input::Typed& typed : std::vector(Input::Keyboard())) {
        m_typed += typed.text;
        if (typed.key == "V" && typed.withCtrl) m_typed += Device::CopiedLine();
        if (typed.key == "Backspace")
            while (!m_typed.empty() && (uint8_t(m_typed.back()) & 0xc0) == 0x80) m_typed.pop_back();
        if (typed.key == "Backspace" && !m_typed.empty()) m_typed.pop_back();
        if (typed.key == "Up" || typed.key == "Down") Step(typed.key == "Up");
        if (typed.key == "Enter" || typed.key == "Escape") return EndTyping(typed.key == "Enter");
    }
}
void OptionsView::Step(bool isUp) {
    const auto& options = DeveloperPanel::Options();
    auto option = std::ranges::find(options, m_typedName, &DeveloperOption::name);
    if (option == options.end() || option->kind != OptionKind::Number) return;
    double value = TryParse<double>(m_typed).value_or(0) + (isUp ? option->increment : -option->increment);
    m_typed = option->WithinBounds(ToText(std::round(value * 1000) / 1000));
}
void OptionsView::EndTyping(bool isAccepted) {
    if (m_typedName.empty()) return;
    Input::SetTyping(false);
    std::string name = std::exchange(m_typedName, {});
    if (isAccepted) DeveloperPanel::Use(name, m_typed);
}

void OptionsView::Follow(Vector2 start, Vector2 now, bool isOver) {
    m_scroll.Follow(start, now, isOver);
    if (!isOver || (now - start).Length() > k_still) return;
    EndTyping(true);
    if (!Sheet().Contains(now)) return DeveloperPanel::Show(false);
    int at = int((DeviceLayer::HalfHeight() - k_margin - now.y + m_scroll.Position()) / k_row);
    if (at < 0 || at >= int(m_rows.size())) return;
    const Row row = m_rows[size_t(at)];
    if (!row.option) {
        auto& open = Static<OpenCategories>();
        if (!open.erase(row.text)) open.insert(row.text);
    } else if (now.x < Sheet().x + k_star) {
        DeveloperPanel::Pin(row.option->name, !row.option->isPinned);
        DeveloperPanel::SavePins();
    } else {
        Tap(*row.option);
    }
}

void OptionsView::Tap(const DeveloperOption& option) {
    if (option.kind != OptionKind::Action && !option.set) return;
    switch (option.kind) {
        case OptionKind::Action: return DeveloperPanel::Use(option.name);
        case OptionKind::Toggle:
            return DeveloperPanel::Use(option.name, option.get() == "True" ? "False" : "True");
        case OptionKind::Choice: {
            auto present = std::ranges::find(option.choices, option.get());
            bool isLast = present == option.choices.end() || present + 1 == option.choices.end();
            return DeveloperPanel::Use(option.name, isLast ? option.choices.front() : *(present + 1));
        }
        case OptionKind::Number:
        case OptionKind::Text:
            m_typedName = option.name;
            m_typed = option.get();
            Input::SetTyping(true);
    }
}

void OptionsView::Draw(DeviceCanvas& canvas) {
    Rect sheet = Sheet();
    canvas.Box(sheet, 0, HexColor(0xfff3d9, 0.96f));
    float top = sheet.y + sheet.height - k_margin + m_scroll.Position();
    for (size_t i = 0; i < m_rows.size(); ++i) {
        float middle = top - (float(i) + 0.5f) * k_row;
        if (std::abs(middle) > DeviceLayer::HalfHeight() + k_row) continue;
        const Row& row = m_rows[i];
        bool isHeading = !row.option;
        if (isHeading) canvas.Box({sheet.x, middle - k_row / 2, k_width, k_row - 2}, 0, HexColor(0x1fa2a0));
        TextLayout value = Laid(row.value, isHeading ? Color() : k_faint, isHeading, k_width * 0.6f);
        canvas.Text(value, {sheet.x + k_width - k_margin - value.Size().x / 2, middle});
        float indent = isHeading ? k_margin : k_star;
        Color color = isHeading ? Color() : row.option->endsPlay ? k_warning : k_ink;
        TextLayout text = Laid(row.text, color, isHeading, k_width - indent - 2 * k_margin - value.Size().x);
        canvas.Text(text, {sheet.x + indent + text.Size().x / 2, middle});
        if (isHeading) continue;
        if (const std::string& name = row.option->name; name != row.text) {  // the console's name for it
            constexpr float k_gap = 10, k_least = 40;
            float from = sheet.x + indent + text.Size().x + k_gap;
            float room = sheet.x + k_width - 2 * k_margin - value.Size().x - from;
            TextLayout known = Laid(name, k_faint, false, room, 15);
            if (room > k_least) canvas.Text(known, {from + known.Size().x / 2, middle});
        }
        canvas.Text(Laid(row.option->isPinned ? "★" : "☆", k_faint, false, k_star),
                    {sheet.x + k_star / 2, middle});
    }
}
