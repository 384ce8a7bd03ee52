#pragma once
#include <cstdint>
#include <memory>
#include <vector>

struct hb_font_t;
struct FT_FaceRec_;
struct FT_LibraryRec_;

/// The installed fonts that texts are written in. Each has a number that stays the same while the game runs.
class Fonts {
public:
    static Fonts& Get();
    ~Fonts();

    /// The style of characters that Chinese, Japanese and Korean share.
    enum class Han : uint8_t { Simplified, Traditional, Japanese, Korean };
    /// The font for a character; for signs that scripts share, such as dashes, if possible that of the
    /// previous one (-1 for none). If no font has the character, one that shows an empty box.
    int Choose(uint32_t character, bool bold, Han han, int before);
    /// Whether any font has the character.
    bool CanShow(uint32_t character);

    /// Its metrics, in units of which an em has `UnitsPerEm`.
    hb_font_t* Measures(int font);
    float UnitsPerEm(int font);
    /// For drawing; none if the file can't be read.
    FT_FaceRec_* Face(int font);

    Fonts();

private:
    struct Font;
    Font& At(int number);
    bool Has(int font, uint32_t character);

    std::vector<std::unique_ptr<Font>> m_fonts;
    FT_LibraryRec_* m_library = nullptr;
};
