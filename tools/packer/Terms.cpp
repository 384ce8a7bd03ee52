// What players read: content/terms/CATEGORY.csv, one term per line and one language per column. The game
// reads the files directly.
#include <algorithm>
#include <map>
#include <set>

#include "Packer.h"
#include "engine/core/Text.h"
#include "engine/drawing/TextLayout.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/Csv.h"

namespace {
// How much longer a text may be than in English and German: a factor, and a few letters.
constexpr float k_longer = 1.25f, k_letters = 90;

/// "{0}", "{NAME}", "[link=place]" and the like.
std::set<std::string> Marks(const std::string& text) {
    std::set<std::string> found;
    for (size_t at = 0, end; (at = text.find_first_of("{[", at)) != text.npos; at = end) {
        end = text.find(text[at] == '{' ? '}' : ']', at);
        if (end == text.npos) break;
        found.insert(text.substr(at, ++end - at));
    }
    return found;
}

std::string Digits(std::string text) {
    std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
    return text;
}

/// A text as the game draws it, without its own line breaks.
struct Drawn {
    float width = 0;
    std::string missing;  // from the first letter that no font has

    Drawn(const std::string& text) {
        TextLayout layout(text, {});
        width = layout.Size().x;
        for (const TextLayout::Glyph& glyph : layout.Glyphs())
            if (!glyph.index && missing.empty()) missing = text.substr(size_t(glyph.character));
    }
};

void Check(Packer& packer, const Packer::Path& file, const std::vector<CsvRow>& rows) {
    if (rows.empty()) return packer.Problem(file, 1, 1, "the captions are missing");
    const std::vector<std::string>& captions = rows[0].cells;
    size_t english = size_t(std::ranges::find(captions, "en") - captions.begin());
    size_t german = size_t(std::ranges::find(captions, "de") - captions.begin());
    if (english == captions.size()) return packer.Problem(file, 1, 1, "the column en is missing");
    std::set<std::string> names;
    std::set<std::pair<size_t, std::string>> chains;
    for (size_t row = 1; row < rows.size(); ++row) {
        const auto& [line, cells] = rows[row];
        if (!names.insert(cells[0]).second)
            packer.Problem(file, line, 1, "the term " + cells[0] + " is there twice");
        if (cells.size() > captions.size())
            packer.Problem(file, line, int(captions.size()) + 1, "more cells than captions");
        if (cells.size() <= english || cells[english].empty()) {
            packer.Problem(file, line, int(english) + 1, "the English text is missing");
            continue;
        }
        // Probably copied from the other chain, and not changed yet.
        for (size_t i = english; i < cells.size() && cells[0].starts_with("Chain/"); ++i)
            if (!cells[i].empty() && !chains.emplace(i, cells[i]).second)
                packer.Problem(file, line, int(i) + 1, "another chain has the name " + cells[i]);
        // Screens are designed for the longer of these two.
        float room = Drawn(cells[english]).width;
        if (german < cells.size()) room = std::max(room, Drawn(cells[german]).width);
        std::set<std::string> marks = Marks(cells[english]);
        bool isNumber = cells[english].find_first_not_of("+,.0123456789") == std::string::npos;
        for (size_t i = english; i < cells.size(); ++i) {
            if (cells[i].empty()) continue;
            if (Marks(cells[i]) != marks)
                packer.Problem(file, line, int(i) + 1, "other placeholders or marks than in English");
            if (isNumber && Digits(cells[i]) != Digits(cells[english]))
                packer.Problem(file, line, int(i) + 1,
                               std::string("another number than in English") + k_ifChanged);
            Drawn drawn(cells[i]);
            if (!drawn.missing.empty())
                packer.Problem(file, line, int(i) + 1, "no font can write " + drawn.missing);
            if (drawn.width > k_longer * room + k_letters)
                packer.Problem(file, line, int(i) + 1, "much longer than in English and German");
        }
    }
}

/// If one file has a language, all must: only names may stay as they are in languages with Latin letters.
void CheckLanguages(Packer& packer, const std::map<Packer::Path, std::vector<CsvRow>>& files) {
    static const std::set<std::string> namesOnly{"DragonName.csv", "Music.csv"};
    static const std::set<std::string> otherLetters{"ru", "zh-CN", "zh-TW", "ja", "ko", "th"};
    std::set<std::string> languages;
    for (const auto& [file, rows] : files)
        if (!rows.empty()) languages.insert(rows[0].cells.begin() + 1, rows[0].cells.end());
    for (const auto& [file, rows] : files)
        for (const std::string& language : languages) {
            if (rows.empty() || (namesOnly.contains(file.filename()) && !otherLetters.contains(language)))
                continue;
            size_t column = size_t(std::ranges::find(rows[0].cells, language) - rows[0].cells.begin());
            for (const auto& [line, cells] : rows)
                packer.untranslated += column >= cells.size() || cells[column].empty();
        }
}

/// Words that names must not contain: one per line, with remarks after "#".
void PackBadWords(Packer& packer) {
    std::string words;
    for (const Packer::Path& file : packer.Files("terms", {".txt"})) {
        std::string text = Files::Read(file);
        for (std::string_view word : Split(text, '\n'))
            if (!word.empty() && word[0] != '#') words += std::string(word) + "\r\n";
        packer.Write(file.filename(), words);
    }
}
}  // namespace

const std::set<std::string>& PackedTerms() {
    static const std::set<std::string> terms = [] {
        std::set<std::string> all;
        std::string folder = Files::Join(Places::Package(), "terms");
        for (const std::string& file : Files::List(folder))
            for (const CsvRow& row : ParseCsv(Files::Read(Files::Join(folder, file))))
                all.insert(file.substr(0, file.find('.')) + "/" + row.cells[0]);
        return all;
    }();
    return terms;
}

void PackTerms(Packer& packer) {
    std::map<Packer::Path, std::vector<CsvRow>> files;
    for (const Packer::Path& file : packer.Files("terms", {".csv"})) {
        Check(packer, file, files[file] = packer.ReadCsv(file, 1));
        packer.Write("terms" / file.filename(), Files::Read(file));
    }
    CheckLanguages(packer, files);
    PackBadWords(packer);
    packer.DeleteOthers(".csv");
}
