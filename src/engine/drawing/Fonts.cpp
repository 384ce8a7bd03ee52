#include "engine/drawing/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <filesystem>
#include <map>
#include <string>

#include "engine/core/Log.h"
#include "engine/core/Static.h"

namespace fs = std::filesystem;

namespace {
struct FontFile {
    const char *bold, *regular;
    int face = 0;  // within the file
};
// Letters first, so that mixed text always has the same Latin letters.
enum { k_letters, k_thai, k_han, k_pictures = k_han + 4 };
constexpr FontFile k_files[] = {
    {"NotoSans-Bold.ttf", "NotoSans-Regular.ttf"},
    {"NotoSansThai-Bold.ttf", "NotoSansThai-Regular.ttf"},
    {"NotoSansCJK-Bold.ttc", "NotoSansCJK-Regular.ttc", 2},  // in the order of Fonts::Han
    {"NotoSansCJK-Bold.ttc", "NotoSansCJK-Regular.ttc", 3},
    {"NotoSansCJK-Bold.ttc", "NotoSansCJK-Regular.ttc", 0},
    {"NotoSansCJK-Bold.ttc", "NotoSansCJK-Regular.ttc", 1},
    {"NotoSansSymbols2-Regular.ttf", "NotoSansSymbols2-Regular.ttf"},
    {"NotoSansSymbols-Bold.ttf", "NotoSansSymbols-Regular.ttf"},
    // Scripts that none of the game's languages has, but names may.
    {"NotoSansArabic-Bold.ttf", "NotoSansArabic-Regular.ttf"},
    {"NotoSansArmenian-Bold.ttf", "NotoSansArmenian-Regular.ttf"},
    {"NotoSansBengali-Bold.ttf", "NotoSansBengali-Regular.ttf"},
    {"NotoSansDevanagari-Bold.ttf", "NotoSansDevanagari-Regular.ttf"},
    {"NotoSansEthiopic-Bold.ttf", "NotoSansEthiopic-Regular.ttf"},
    {"NotoSansGeorgian-Bold.ttf", "NotoSansGeorgian-Regular.ttf"},
    {"NotoSansGujarati-Bold.ttf", "NotoSansGujarati-Regular.ttf"},
    {"NotoSansGurmukhi-Bold.ttf", "NotoSansGurmukhi-Regular.ttf"},
    {"NotoSansHebrew-Bold.ttf", "NotoSansHebrew-Regular.ttf"},
    {"NotoSansKannada-Bold.ttf", "NotoSansKannada-Regular.ttf"},
    {"NotoSansKhmer-Bold.ttf", "NotoSansKhmer-Regular.ttf"},
    {"NotoSansLao-Bold.ttf", "NotoSansLao-Regular.ttf"},
    {"NotoSansMalayalam-Bold.ttf", "NotoSansMalayalam-Regular.ttf"},
    {"NotoSansMyanmar-Bold.ttf", "NotoSansMyanmar-Regular.ttf"},
    {"NotoSansOriya-Bold.ttf", "NotoSansOriya-Regular.ttf"},
    {"NotoSansSinhala-Bold.ttf", "NotoSansSinhala-Regular.ttf"},
    {"NotoSansTamil-Bold.ttf", "NotoSansTamil-Regular.ttf"},
    {"NotoSansTelugu-Bold.ttf", "NotoSansTelugu-Regular.ttf"},
};
constexpr int k_count = std::size(k_files);

/// The path of an installed font file; empty if it isn't installed.
std::string FindFile(const std::string& name) {
    static const std::map<std::string, std::string> installed = [] {
        std::map<std::string, std::string> paths;
        for (const char* folder : {"/usr/local/share/fonts", "/usr/share/fonts"}) {
            std::error_code error;
            auto options = fs::directory_options::skip_permission_denied;
            for (fs::recursive_directory_iterator file(folder, options, error), end; !error && file != end;
                 file.increment(error))
                paths.emplace(file->path().filename(), file->path());
        }
        return paths;
    }();
    auto found = installed.find(name);
    if (found != installed.end()) return found->second;
    LogError("the font " + name + " is not installed (packages fonts-noto-core and fonts-noto-cjk)");
    return {};
}
}  // namespace

struct Fonts::Font {
    std::string path;
    int face;
    hb_font_t* measures = nullptr;
    FT_Face drawing = nullptr;
    bool drawingFailed = false;

    Font(const char* name, int face) : path(FindFile(name)), face(face) {
        hb_blob_t* file = path.empty() ? hb_blob_get_empty() : hb_blob_create_from_file(path.c_str());
        hb_face_t* read = hb_face_create(file, unsigned(face));
        measures = hb_font_create(read);
        hb_face_destroy(read);
        hb_blob_destroy(file);
    }
    ~Font() {
        hb_font_destroy(measures);
        if (drawing) FT_Done_Face(drawing);
    }
};

Fonts& Fonts::Get() {
    return Static<Fonts>();
}

Fonts::Fonts() : m_fonts(2 * k_count) {
    if (FT_Init_FreeType(&m_library) != 0) m_library = nullptr;
}
Fonts::~Fonts() {
    m_fonts.clear();
    if (m_library) FT_Done_FreeType(m_library);
}

Fonts::Font& Fonts::At(int number) {
    auto& font = m_fonts.at(size_t(number));
    const FontFile& file = k_files[number % k_count];
    if (!font) font = std::make_unique<Font>(number < k_count ? file.bold : file.regular, file.face);
    return *font;
}

bool Fonts::Has(int font, uint32_t character) {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(At(font).measures, character, &glyph);
}

int Fonts::Choose(uint32_t character, bool bold, Han han, int before) {
    int first = bold ? 0 : k_count;
    // Characters without a script, such as dashes, follow their neighbours; plain letters and digits don't.
    bool isShared =
        character >= 0x80 && hb_unicode_script(hb_unicode_funcs_get_default(), character) == HB_SCRIPT_COMMON;
    if (before >= 0 && isShared && Has(before, character)) return before;
    for (int font = 0; font < k_count; ++font) {
        bool isOtherHan = font >= k_han && font < k_pictures && font != k_han + int(han);
        if (!isOtherHan && Has(first + font, character)) return first + font;
    }
    return first;
}
bool Fonts::CanShow(uint32_t character) {
    return Has(Choose(character, false, Han::Simplified, -1), character);
}

hb_font_t* Fonts::Measures(int font) {
    return At(font).measures;
}
float Fonts::UnitsPerEm(int font) {
    return float(hb_face_get_upem(hb_font_get_face(At(font).measures)));
}

FT_Face Fonts::Face(int number) {
    Font& font = At(number);
    if (!font.drawing && !font.drawingFailed && !font.path.empty() && m_library)
        font.drawingFailed = FT_New_Face(m_library, font.path.c_str(), font.face, &font.drawing) != 0;
    return font.drawing;
}
