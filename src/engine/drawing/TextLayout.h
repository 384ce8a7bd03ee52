#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/MathTypes.h"

template <class T>
class Fields;

ENUM(TextAlign, Left, Center, Right)
ENUM(TextEffect, None, Shadow, Outline, Outline8)

/// How a text looks. Lengths are in the units of whatever draws it.
struct TextStyle {
    float size = 30;  // height of a line's letters, in the sense of font sizes
    bool bold = true;
    bool markup = true;  // "[ffc234]gold[-]", "[s]struck out[/s]", "[link=name]to tap[/link]"
    TextAlign align = TextAlign::Center;
    float lineSpacing = 0;  // added between lines
    float maxWidth = 0;     // wraps at this width; 0 never wraps
    int maxLines = 0;       // 0 for no limit
    Color color;
    std::optional<Color> gradient;  // the colour at the bottom of the letters
    TextEffect effect = TextEffect::None;
    Color effectColor{0, 0, 0, 1};
    Vector2 effectDistance{1, 1};  // to the right and downwards

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
    static void Describe(Fields<TextStyle>& fields);  // by the names above
};

/// A laid-out text: any mix of scripts, shaped and wrapped. The origin is in the middle of the
/// text's box; y grows upwards.
class TextLayout {
public:
    struct Glyph {
        uint32_t font = 0, index = 0;  // in the glyph atlas
        Vector2 position;              // of its origin on the baseline
        float advance = 0;             // from there to the next glyph's origin
        Color color;
        bool struckOut = false;
        int character = 0;  // the byte of the text that it is from
        int link = -1;      // its number among the text's links
    };

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style);

    Vector2 Size() const { return m_size; }
    int LineCount() const { return m_lineCount; }
    /// Whether the whole text fits within the style's limits without breaking a word.
    bool IsWhole() const { return m_isWhole; }
    /// Line by line, each from left to right. In Hebrew and Arabic, that isn't the order of the text.
    const std::vector<Glyph>& Glyphs() const { return m_glyphs; }
    const TextStyle& Style() const { return m_style; }
    /// Whether the current language draws the same glyphs. Some languages draw the same characters
    /// differently.
    bool HasCurrentGlyphs() const;
    /// The caret's position before the given byte of the text: the middle of its line.
    Vector2 CaretAt(int byte) const;
    /// The byte before which a point lies.
    int ByteAt(Vector2 point) const;
    /// The name of the link at that point; empty if there is none.
    std::string LinkAt(Vector2 point) const;

private:
    friend class BatchPainter;
    struct Caret {
        int byte;
        Vector2 position;
    };

    TextStyle m_style;
    std::vector<Glyph> m_glyphs;
    std::vector<Caret> m_carets;
    std::vector<std::string> m_links;
    Vector2 m_size;
    int m_lineCount = 0;
    bool m_isWhole = true;
    int m_han = -1;                 // the `Fonts::Han` of the language it was laid out in
    mutable float m_drawnSize = 0;  // in pixels, when last painted
};

/// The text without its markup.
std::string WithoutMarkup(std::string_view text);

/// The language that decides the look of shared characters if the text itself doesn't: "ja", "ko", "zh-TW";
/// simplified Chinese for all others. Labels and text meshes lay out their texts again.
void SetTextLanguage(std::string_view code);
