#include "engine/drawing/GlyphAtlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Static.h"
#include "engine/drawing/Fonts.h"
#include "engine/drawing/Screen.h"

namespace {
constexpr int k_pageSide = 512;  // cards take long to find room for a large one
constexpr size_t k_mostPages = 32;
constexpr int k_gap = 1;              // on all sides, as a stretched glyph also shows what is next to it
constexpr float k_largestSize = 256;  // such glyphs still fit on a page; larger texts are stretched
}  // namespace

GlyphAtlas& GlyphAtlas::Get() {
    return Static<GlyphAtlas>();
}

float GlyphAtlas::NearestSize(float size) {
    // Steps of about one percent: invisible, and only a few sizes are drawn while a text grows.
    float step = size < 32 ? 0.25f : size < 64 ? 0.5f : size < 128 ? 1 : 2;
    return Clamp(std::round(size / step) * step, 1.f, k_largestSize);
}

const GlyphAtlas::Glyph& GlyphAtlas::Find(int font, uint32_t index, float size, int phase) {
    uint64_t key = uint64_t(index) << 32 | uint64_t(size * 4) << 16 | uint64_t(phase) << 8 | uint64_t(font);
    auto [place, isNew] = m_glyphs.try_emplace(key);
    if (isNew) place->second = Draw(font, index, size, phase);
    return place->second;
}

GlyphAtlas::Glyph GlyphAtlas::Draw(int font, uint32_t index, float size, int phase) {
    FT_Face face = Fonts::Get().Face(font);
    if (!face || FT_Set_Char_Size(face, 0, FT_F26Dot6(size * 64), 0, 0) != 0 ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
        return {};
    if (phase && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE)
        FT_Outline_Translate(&face->glyph->outline, phase * 64 / k_phases, 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    int width = int(bitmap.width), height = int(bitmap.rows);
    if (width == 0 || height == 0 || std::max(width, height) + 2 * k_gap > k_pageSide) return {};

    Page& page = PageFor(width, height);
    std::vector<uint8_t> rows(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y)
        std::copy_n(bitmap.buffer + y * bitmap.pitch, width, rows.data() + y * width);
    page.texture->Write(page.x, page.y, width, height, rows.data());
    constexpr float side = k_pageSide;
    Glyph glyph{page.texture.Get(),
                {float(page.x) / side, float(page.y) / side, float(width) / side, float(height) / side},
                face->glyph->bitmap_left,
                face->glyph->bitmap_top - height,
                width,
                height};
    page.x += width + k_gap;
    page.row = std::max(page.row, height);
    return glyph;
}

GlyphAtlas::Page& GlyphAtlas::PageFor(int width, int height) {
    if (!m_pages.empty()) {
        Page& last = m_pages.back();
        if (last.x + width + k_gap > k_pageSide) {
            last.y += last.row + k_gap;
            last.x = k_gap;
            last.row = 0;
        }
        if (last.y + height + k_gap <= k_pageSide) return last;
    }
    return m_pages.emplace_back(Page{Texture::MakeCoverage(k_pageSide, k_pageSide), k_gap, k_gap});
}

void GlyphAtlas::Tidy() {
    if (m_pages.size() <= k_mostPages && m_card == Screen::CardNumber()) return;
    m_card = Screen::CardNumber();
    m_pages.clear();
    m_glyphs.clear();
}
