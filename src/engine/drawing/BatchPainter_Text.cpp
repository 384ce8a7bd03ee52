#include <algorithm>
#include <cmath>

#include "engine/drawing/BatchPainter.h"
#include "engine/drawing/GlyphAtlas.h"
#include "engine/drawing/TextLayout.h"

namespace {
constexpr float k_capitals = 0.714f;  // their height, relative to the letters' size
constexpr float k_strikeBottom = 0.25f, k_strikeHeight = 0.08f;
constexpr float k_smallText = 32;  // pixels; smaller letters need positions between whole pixels
constexpr float k_growingStep = 1.25f;

/// A growing or shrinking text would need new glyphs in every frame, so it uses those of
/// a few sizes, stretched.
float SizeWhileGrowing(float size) {
    float step = 8;
    while (step < size) step *= k_growingStep;
    return GlyphAtlas::NearestSize(step);
}

struct Copy {
    Vector2 offset;  // in units of the effect's distance; y upwards
    bool isFace = false;
};
std::vector<Copy> CopiesFor(TextEffect effect) {
    std::vector<Copy> copies;
    constexpr float slanted = 0.7071f;
    if (effect == TextEffect::Shadow) copies = {{{1, -1}}};
    if (effect == TextEffect::Outline) copies = {{{-1, -1}}, {{1, -1}}, {{1, 1}}, {{-1, 1}}};
    if (effect == TextEffect::Outline8)
        copies = {{{-1, 0}},
                  {{1, 0}},
                  {{0, -1}},
                  {{0, 1}},
                  {{-slanted, -slanted}},
                  {{slanted, -slanted}},
                  {{slanted, slanted}},
                  {{-slanted, slanted}}};
    copies.push_back({{}, true});
    return copies;
}
}  // namespace

void BatchPainter::Text(const TextLayout& text, const Matrix& matrix, const Tint& tint) {
    const TextStyle& style = text.Style();
    Vector2 origin = ToPixels(matrix.origin), right = Vector2(matrix.x) * m_scale,
            up = Vector2(matrix.y) * m_scale;
    float pixels = style.size * up.Length();
    if (!(pixels > 0.5f) || text.Glyphs().empty()) return;

    float size = GlyphAtlas::NearestSize(pixels);
    bool isSteady = text.m_drawnSize == 0 || text.m_drawnSize == size;
    text.m_drawnSize = size;
    if (!isSteady) size = SizeWhileGrowing(pixels);
    // Upright text at rest uses its glyphs pixel by pixel, which keeps them crisp.
    bool isUpright = right.x > 0 && up.y > 0 && std::abs(right.y) + std::abs(up.x) < right.x * 1e-3f &&
                     std::abs(right.x / up.y - 1) < 0.01f;
    bool isCrisp = isSteady && isUpright && std::abs(size / pixels - 1) < 0.05f;
    Vector2 rightPixel = right * (style.size / size), upPixel = up * (style.size / size);  // of a glyph

    GlyphAtlas& atlas = GlyphAtlas::Get();
    for (const Copy& copy : CopiesFor(style.effect)) {
        Vector2 offset{copy.offset.x * style.effectDistance.x, copy.offset.y * style.effectDistance.y};
        Vector2 start = origin + right * offset.x + up * offset.y;
        if (isCrisp && !copy.isFace) {
            // Rounds to whole pixels, at least one.
            auto whole = [](float distance) {
                return distance == 0 ? 0
                                     : std::copysign(std::max(std::round(std::abs(distance)), 1.f), distance);
            };
            start = origin + Vector2{whole(offset.x * right.x), whole(offset.y * up.y)};
        }
        for (const TextLayout::Glyph& glyph : text.Glyphs()) {
            Color top =
                copy.isFace ? glyph.color : style.effectColor.WithAlpha(style.effectColor.a * glyph.color.a);
            // An effect in the letters' own colour would only smear them.
            if (!copy.isFace && top == glyph.color) continue;
            Color feet = copy.isFace && style.gradient
                             ? style.gradient->WithAlpha(style.gradient->a * glyph.color.a)
                             : top;
            Vector2 pen = start + right * glyph.position.x + up * glyph.position.y;
            int phase = 0;
            if (isCrisp) {
                float steps = size < k_smallText ? float(GlyphAtlas::k_phases) : 1;
                float x = std::round(pen.x * steps) / steps;
                phase = int((x - std::floor(x)) * GlyphAtlas::k_phases);
                pen = {std::floor(x), std::round(pen.y)};
            }
            // A rectangle in the glyph's pixels, from its origin.
            auto add = [&](const Texture& texture, Rect area, float left, float bottom, float width,
                           float height) {
                auto corner = [&](float x, float y, float u, float v) {
                    Vector2 place = isCrisp ? Vector2{x, y} : rightPixel * x + upPixel * y;
                    return Corner{pen + place, {u, v}, Lerp(feet, top, Clamp01(y / (size * k_capitals)))};
                };
                float far = area.x + area.width, low = area.y + area.height;
                Add(texture,
                    {corner(left, bottom, area.x, low), corner(left + width, bottom, far, low),
                     corner(left + width, bottom + height, far, area.y),
                     corner(left, bottom + height, area.x, area.y)},
                    tint);
            };
            const GlyphAtlas::Glyph& drawn = atlas.Find(int(glyph.font), glyph.index, size, phase);
            if (drawn.texture)
                add(*drawn.texture, drawn.area, float(drawn.left), float(drawn.bottom), float(drawn.width),
                    float(drawn.height));
            if (glyph.struckOut)
                add(White(), {0, 0, 1, 1}, 0, std::round(size * k_strikeBottom),
                    std::ceil(glyph.advance / style.size * size),
                    std::max(std::round(size * k_strikeHeight), 1.f));
        }
    }
}
