#include "engine/drawing/TextLayout.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/core/Fields.h"
#include "engine/core/Json.h"
#include "engine/core/Static.h"
#include "engine/drawing/Fonts.h"
#include "engine/text/Utf8.h"

namespace {
// Relative to the letters' size. Capitals are centred in their line, whatever the script's own metrics say.
constexpr float k_lineHeight = 1.25f, k_baseLine = 0.268f;
constexpr std::string_view k_linkTag = "[link=";

/// The text as read, and what its markup says.
struct PlainText {
    struct Look {
        int from;  // first byte in the plain text
        Color color;
        bool struckOut;
        int link;
    };
    std::string text;
    std::vector<std::string> links;
    std::vector<int> sources;  // for each byte, and the end, its position in the original text
    std::vector<Look> looks;
};

/// The colour in a tag such as "[ffc234]" at the start of a text.
std::optional<Color> ColorTag(std::string_view text) {
    if (text.size() < 8 || text[7] != ']') return {};
    unsigned bits = 0;
    for (char digit : text.substr(1, 6)) {
        const char* digits = "0123456789abcdef";
        const char* found = std::find(digits, digits + 16, digit | 0x20);
        if (!std::isxdigit(static_cast<unsigned char>(digit))) return {};
        bits = bits << 4 | unsigned(found - digits);
    }
    return Color::FromBytes(uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits));
}

PlainText ReadMarkup(std::string_view source, bool markup, Color color) {
    PlainText plain;
    std::vector<Color> colors{color};
    bool struckOut = false;
    int link = -1;
    plain.looks.push_back({0, color, false, link});
    for (size_t at = 0; at < source.size();) {
        std::string_view rest = source.substr(at);
        size_t tag = 0;
        if (markup && rest[0] == '[') {
            if (rest.starts_with("[-]")) {
                tag = 3;
                if (colors.size() > 1) colors.pop_back();
            } else if (rest.starts_with("[s]") || rest.starts_with("[/s]")) {
                struckOut = rest[1] == 's';
                tag = struckOut ? 3 : 4;
            } else if (rest.starts_with(k_linkTag) && rest.find(']') != rest.npos) {
                tag = rest.find(']') + 1;
                link = int(plain.links.size());
                plain.links.emplace_back(rest.substr(k_linkTag.size(), tag - 1 - k_linkTag.size()));
            } else if (rest.starts_with("[/link]")) {
                tag = 7;
                link = -1;
            } else if (auto next = ColorTag(rest)) {
                tag = 8;
                colors.push_back(next->WithAlpha(color.a));
            }
        }
        if (tag) plain.looks.push_back({int(plain.text.size()), colors.back(), struckOut, link});
        if (!tag && rest[0] != '\r') {
            plain.text += rest[0] == '\t' ? ' ' : rest[0];
            plain.sources.push_back(int(at));
        }
        at += std::max<size_t>(tag, 1);
    }
    plain.sources.push_back(int(source.size()));
    return plain;
}

struct TextLanguage {
    Fonts::Han han = Fonts::Han::Simplified;
};

/// Kana and Hangul show which language the shared characters are in.
Fonts::Han HanOf(std::string_view text) {
    for (int at = 0, length = int(text.size()); at < length;) {
        UChar32 c;
        U8_NEXT(text.data(), at, length, c);
        if (c >= 0x3041 && c <= 0x30ff) return Fonts::Han::Japanese;
        if (c >= 0xac00 && c <= 0xd7a3) return Fonts::Han::Korean;
    }
    return Static<TextLanguage>().han;
}

/// A glyph with its metrics but no position yet, in units of the letters' size.
struct Shaped {
    int font;
    uint32_t index;
    int byte;
    float advance;
    Vector2 offset;
    bool isSpace;
    UBiDiLevel level;  // odd if it is read from right to left
};
bool IsLeftwards(UBiDiLevel level) {
    return level & 1;
}

/// Turns a paragraph into glyphs, in the order of its text: one run per change of font, script or direction.
class Shaper {
public:
    ~Shaper() {
        hb_buffer_destroy(m_buffer);
        ubidi_close(m_directions);
    }

    std::vector<Shaped> Shape(std::string_view text, int from, int to, bool bold, Fonts::Han han) {
        std::vector<Shaped> glyphs;
        Fonts& fonts = Fonts::Get();
        ReadDirections(text.substr(size_t(from), size_t(to - from)));
        int font = -1, begin = from, unit = 0;
        UBiDiLevel level = 0;
        hb_script_t script = HB_SCRIPT_COMMON;
        for (int at = from; at < to;) {
            int start = at;
            UChar32 c;
            U8_NEXT(text.data(), at, to, c);
            if (c < 0) c = 0xfffd;
            UBiDiLevel nextLevel = ubidi_getLevelAt(m_directions, unit);
            unit += U16_LENGTH(c);
            hb_script_t own = hb_unicode_script(hb_unicode_funcs_get_default(), hb_codepoint_t(c));
            bool joins = own == HB_SCRIPT_INHERITED;  // an accent
            int next = joins && font >= 0 ? font : fonts.Choose(uint32_t(c), bold, han, font);
            if (own == HB_SCRIPT_COMMON || joins) own = script;
            if (next != font || nextLevel != level || (own != script && script != HB_SCRIPT_COMMON)) {
                AddRun(text, begin, start, font, script, level, glyphs);
                begin = start;
                font = next;
                level = nextLevel;
            }
            script = own;
        }
        AddRun(text, begin, to, font, script, level, glyphs);
        return glyphs;
    }

private:
    void ReadDirections(std::string_view text) {
        m_units = icu::UnicodeString::fromUTF8({text.data(), int(text.size())});
        UErrorCode error = U_ZERO_ERROR;
        ubidi_setPara(m_directions, m_units.getBuffer(), m_units.length(), IsReadLeftwards(text), nullptr,
                      &error);
    }

    void AddRun(std::string_view text, int from, int to, int font, hb_script_t script, UBiDiLevel level,
                std::vector<Shaped>& glyphs) {
        if (from == to) return;
        hb_buffer_clear_contents(m_buffer);
        hb_buffer_add_utf8(m_buffer, text.data(), int(text.size()), unsigned(from), to - from);
        hb_buffer_set_direction(m_buffer, IsLeftwards(level) ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(m_buffer, script);
        hb_shape(Fonts::Get().Measures(font), m_buffer, nullptr, 0);
        if (IsLeftwards(level)) hb_buffer_reverse(m_buffer);
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(m_buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(m_buffer, &count);
        float em = Fonts::Get().UnitsPerEm(font);
        for (unsigned i = 0; i < count; ++i) {
            int byte = int(infos[i].cluster);
            glyphs.push_back({font, infos[i].codepoint, byte, float(places[i].x_advance) / em,
                              Vector2{float(places[i].x_offset), float(places[i].y_offset)} / em,
                              text[size_t(byte)] == ' ', level});
        }
    }

    hb_buffer_t* m_buffer = hb_buffer_create();
    UBiDi* m_directions = ubidi_open();
    icu::UnicodeString m_units;  // the text in UTF-16, to which the directions refer
};

/// Where a line may end, in any language; in Japanese and Korean, only between phrases.
class LineBreaker {
public:
    LineBreaker() {
        UErrorCode error = U_ZERO_ERROR;
        m_anywhere = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
        m_phrases = ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &error);
    }
    ~LineBreaker() {
        for (UBreakIterator* breaks : {m_anywhere, m_phrases})
            if (breaks) ubrk_close(breaks);
    }
    void Read(std::string_view text) {
        Fonts::Han han = HanOf(text);
        m_breaks = han == Fonts::Han::Japanese || han == Fonts::Han::Korean ? m_phrases : m_anywhere;
        UErrorCode error = U_ZERO_ERROR;
        UText* opened = utext_openUTF8(nullptr, text.data(), int64_t(text.size()), &error);
        if (m_breaks) ubrk_setUText(m_breaks, opened, &error);
        utext_close(opened);
    }
    bool CanBreakBefore(int byte) { return m_breaks && ubrk_isBoundary(m_breaks, byte); }

private:
    UBreakIterator *m_anywhere, *m_phrases, *m_breaks = nullptr;
};

struct Line {
    std::vector<Shaped> glyphs;
    int end;      // byte after its last one
    float width;  // without trailing spaces
};

float WidthOf(const std::vector<Shaped>& glyphs, size_t from, size_t to, bool withSpaces) {
    while (!withSpaces && to > from && glyphs[to - 1].isSpace) --to;
    float width = 0;
    for (size_t i = from; i < to; ++i) width += glyphs[i].advance;
    return width;
}

/// Finds the first glyph of each line in a paragraph. False if a word had to be broken.
bool BreakLines(std::string_view text, const std::vector<Shaped>& glyphs, float maxWidth,
                std::vector<size_t>& starts) {
    auto& breaker = Static<LineBreaker>();
    breaker.Read(text);
    auto startsCharacter = [&](size_t i) { return glyphs[i].byte != glyphs[i - 1].byte; };
    bool isWhole = true;
    size_t lastBreak = 0;
    float width = 0;
    for (size_t i = 0; i < glyphs.size(); ++i) {
        bool mayEnd = i > starts.back() && startsCharacter(i);
        if (mayEnd && breaker.CanBreakBefore(glyphs[i].byte)) lastBreak = i;
        // Repeats if the word itself is too long for a line.
        while (mayEnd && starts.back() < i && !glyphs[i].isSpace && width + glyphs[i].advance > maxWidth) {
            bool breaksWord = lastBreak <= starts.back();
            if (breaksWord) isWhole = false;
            starts.push_back(breaksWord ? i : lastBreak);
            width = WidthOf(glyphs, starts.back(), i, true);
        }
        width += glyphs[i].advance;
    }
    if (starts.size() < 2) return isWhole;

    // A single sign or short word never ends up alone on the last line: the line before gives it
    // company, but stays longer.
    constexpr float k_alone = 2.5f;  // in units of the letters' size
    size_t from = starts[starts.size() - 2], end = glyphs.size();
    for (size_t i = starts.back(); --i > from && WidthOf(glyphs, starts.back(), end, false) < k_alone;) {
        if (!startsCharacter(i) || !breaker.CanBreakBefore(glyphs[i].byte)) continue;
        if (WidthOf(glyphs, i, end, false) > WidthOf(glyphs, from, i, false)) break;
        starts.back() = i;
    }
    return isWhole;
}

/// The indexes of a line's glyphs, in the order in which they are drawn.
std::vector<int> FromLeftToRight(const std::vector<Shaped>& glyphs) {
    std::vector<UBiDiLevel> levels;
    for (const Shaped& glyph : glyphs) levels.push_back(glyph.level);
    std::vector<int> order(glyphs.size());
    ubidi_reorderVisual(levels.data(), int(levels.size()), order.data());
    return order;
}

/// Wraps a paragraph at the width. False if a word had to be broken.
bool Wrap(std::string_view text, const std::vector<Shaped>& glyphs, int end, float maxWidth,
          std::vector<Line>& lines) {
    std::vector<size_t> starts{0};
    bool isWhole = maxWidth <= 0 || WidthOf(glyphs, 0, glyphs.size(), false) <= maxWidth ||
                   BreakLines(text, glyphs, maxWidth, starts);
    for (size_t i = 0; i < starts.size(); ++i) {
        bool isLast = i + 1 == starts.size();
        size_t from = starts[i], to = isLast ? glyphs.size() : starts[i + 1];
        lines.push_back({{glyphs.begin() + long(from), glyphs.begin() + long(to)},
                         isLast ? end : glyphs[to].byte,
                         WidthOf(glyphs, from, to, isLast)});
        // The spaces at a break aren't part of the width, so they stay on the right, even after Hebrew.
        auto& line = lines.back().glyphs;
        for (size_t at = line.size(); !isLast && at > 0 && line[at - 1].isSpace; --at) line[at - 1].level = 0;
    }
    return isWhole;
}
}  // namespace

void TextStyle::Describe(Fields<TextStyle>& fields) {
    fields.Add<&TextStyle::size>()
        .Add<&TextStyle::bold>()
        .Add<&TextStyle::markup>()
        .Add<&TextStyle::align>()
        .Add<&TextStyle::lineSpacing>()
        .Add<&TextStyle::maxWidth>()
        .Add<&TextStyle::maxLines>()
        .Add<&TextStyle::color>()
        .Add<&TextStyle::gradient>()
        .Add<&TextStyle::effect>()
        .Add<&TextStyle::effectColor>()
        .Add<&TextStyle::effectDistance>();
}

TextLayout::TextLayout(std::string_view source, const TextStyle& style)
    : m_style(style), m_han(int(Static<TextLanguage>().han)) {
    PlainText plain = ReadMarkup(source, style.markup, style.color);
    std::string_view text = plain.text;
    m_links = plain.links;
    if (text.empty()) {
        m_carets.push_back({0, {}});
        return;
    }
    Fonts::Han han = HanOf(text);
    float maxWidth =
        style.maxWidth / style.size + (style.maxWidth > 0 ? 0.001f : 0);  // so that a text fits its own width
    std::vector<Line> lines;
    for (size_t from = 0; from <= text.size();) {
        size_t to = std::min(text.find('\n', from), text.size());
        std::vector<Shaped> glyphs = Static<Shaper>().Shape(text, int(from), int(to), style.bold, han);
        m_isWhole &= Wrap(text, glyphs, int(to), maxWidth, lines);
        from = to + 1;
    }
    if (style.maxLines > 0 && int(lines.size()) > style.maxLines) {
        lines.resize(size_t(style.maxLines));
        m_isWhole = false;
    }

    m_lineCount = int(lines.size());
    float height = k_lineHeight * style.size, step = height + style.lineSpacing;
    for (const Line& line : lines) m_size.x = std::max(m_size.x, line.width * style.size);
    m_size.y = height + step * float(m_lineCount - 1);

    size_t look = 0;
    float bottom = m_size.y / 2 - height;
    for (const Line& line : lines) {
        float free = m_size.x - line.width * style.size;
        float x = -m_size.x / 2 + free * (style.align == TextAlign::Left     ? 0
                                          : style.align == TextAlign::Center ? 0.5f
                                                                             : 1);
        float end = x;  // the caret's place after the last character
        for (int index : FromLeftToRight(line.glyphs)) {
            const Shaped& glyph = line.glyphs[size_t(index)];
            while (look + 1 < plain.looks.size() && plain.looks[look + 1].from <= glyph.byte) ++look;
            while (plain.looks[look].from > glyph.byte) --look;
            int byte = plain.sources[size_t(glyph.byte)];
            float next = x + glyph.advance * style.size;
            if (m_carets.empty() || m_carets.back().byte != byte)
                m_carets.push_back({byte, {x, bottom + height / 2}});
            if (IsLeftwards(glyph.level)) m_carets.back().position.x = next;
            if (&glyph == &line.glyphs.back()) end = IsLeftwards(glyph.level) ? x : next;
            Vector2 origin = Vector2{x, bottom + k_baseLine * style.size} + glyph.offset * style.size;
            m_glyphs.push_back({uint32_t(glyph.font), glyph.index, origin, glyph.advance * style.size,
                                plain.looks[look].color, plain.looks[look].struckOut, byte,
                                plain.looks[look].link});
            x = next;
        }
        bool isWrapped = &line != &lines.back() && text[size_t(line.end)] != '\n';
        if (!isWrapped) m_carets.push_back({plain.sources[size_t(line.end)], {end, bottom + height / 2}});
        bottom -= step;
    }
    std::ranges::sort(m_carets, {}, &Caret::byte);
}

bool TextLayout::HasCurrentGlyphs() const {
    return m_han == int(Static<TextLanguage>().han);
}

Vector2 TextLayout::CaretAt(int byte) const {
    auto after = std::upper_bound(m_carets.begin(), m_carets.end(), byte,
                                  [](int wanted, const Caret& caret) { return wanted < caret.byte; });
    if (m_carets.empty()) return {};
    return after == m_carets.begin() ? m_carets.front().position : std::prev(after)->position;
}

int TextLayout::ByteAt(Vector2 point) const {
    const Caret* nearest = nullptr;
    auto distance = [&](const Caret& caret) {
        // First the nearest line, then the position in it.
        return std::pair(std::abs(caret.position.y - point.y), std::abs(caret.position.x - point.x));
    };
    for (const Caret& caret : m_carets)
        if (!nearest || distance(caret) < distance(*nearest)) nearest = &caret;
    return nearest ? nearest->byte : 0;
}

std::string TextLayout::LinkAt(Vector2 point) const {
    for (const Glyph& glyph : m_glyphs) {
        Vector2 from = glyph.position - Vector2{0, k_baseLine * m_style.size};
        if (glyph.link >= 0 &&
            Rect{from.x, from.y, glyph.advance, k_lineHeight * m_style.size}.Contains(point))
            return m_links[size_t(glyph.link)];
    }
    return {};
}

std::string WithoutMarkup(std::string_view text) {
    return ReadMarkup(text, true, {}).text;
}

void SetTextLanguage(std::string_view code) {
    Static<TextLanguage>().han = code == "ja"      ? Fonts::Han::Japanese
                                 : code == "ko"    ? Fonts::Han::Korean
                                 : code == "zh-TW" ? Fonts::Han::Traditional
                                                   : Fonts::Han::Simplified;
}
