#pragma once
#include <unordered_map>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/drawing/Texture.h"

/// Glyphs drawn at the size at which they are seen, on a few textures that all texts share.
class GlyphAtlas {
public:
    static constexpr int k_phases = 4;  // places within a pixel for which a small glyph is drawn anew

    struct Glyph {
        const Texture* texture = nullptr;  // none for a glyph without a mark, such as a space
        Rect area;                         // of the texture
        int left = 0, bottom = 0;          // of its lower left corner, in pixels from the glyph's origin
        int width = 0, height = 0;
    };
    /// The size is the height of an em in pixels.
    const Glyph& Find(int font, uint32_t index, float size, int phase);
    /// Starts afresh once there is too much. Between two frames only; texts that are still seen are drawn
    /// again.
    void Tidy();

    static GlyphAtlas& Get();
    /// The nearest size that glyphs are drawn at.
    static float NearestSize(float size);

private:
    struct Page {
        Shared<Texture> texture;
        int x = 0, y = 0, row = 0;  // glyphs stand in rows
    };
    Glyph Draw(int font, uint32_t index, float size, int phase);
    Page& PageFor(int width, int height);

    unsigned m_card = 0;  // that the pages were made for
    std::vector<Page> m_pages;
    std::unordered_map<uint64_t, Glyph> m_glyphs;
};
