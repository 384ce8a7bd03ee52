#pragma once
#include <unordered_map>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/drawing/Texture.h"

/// Glyphs drawn at their visible size, on a few textures shared by all texts.
class GlyphAtlas {
public:
    static constexpr int k_phases = 4;  // positions within a pixel that get their own glyph

    struct Glyph {
        const Texture* texture = nullptr;  // none for glyphs without ink, such as a space
        Rect area;                         // of the texture
        int left = 0, bottom = 0;          // of its lower left corner, in pixels from the glyph's origin
        int width = 0, height = 0;
    };
    /// The size is the height of an em in pixels.
    const Glyph& Find(int font, uint32_t index, float size, int phase);
    /// Starts over if there are too many. Only between two frames; visible texts are then drawn again.
    void Tidy();

    static GlyphAtlas& Get();
    /// The nearest size at which glyphs are drawn.
    static float NearestSize(float size);

private:
    struct Page {
        Shared<Texture> texture;
        int x = 0, y = 0, row = 0;  // glyphs are arranged in rows
    };
    Glyph Draw(int font, uint32_t index, float size, int phase);
    Page& PageFor(int width, int height);

    unsigned m_card = 0;  // the one that the pages were made for
    std::vector<Page> m_pages;
    std::unordered_map<uint64_t, Glyph> m_glyphs;
};
