#include "localserver/Pages.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "engine/text/Csv.h"
#include "localserver/Call.h"

namespace localserver {
namespace {
constexpr const char* k_pages[][2] = {
    {"/yszc.html", "Privacy"}, {"/yhxy.html", "Agreement"}, {"/slts.html", "Ages"}, {"/tips.html", "Hints"}};

/// The column for a browser's language, from "de-AT,de;q=0.9"; otherwise English.
size_t ColumnOf(const std::vector<std::string>& captions, std::string language) {
    language.resize(std::min(language.find_first_of(",;"), language.size()));
    if (language == "zh") language = "zh-CN";
    if (language.starts_with("zh-Hant") || language == "zh-HK" || language == "zh-MO") language = "zh-TW";
    for (const std::string& code : {language, language.substr(0, language.find('-')), std::string("en")})
        if (auto found = std::ranges::find(captions, code); found != captions.end())
            return size_t(found - captions.begin());
    return 1;
}
}  // namespace

std::string PageOf(const std::string& package, const std::string& path, const std::string& language) {
    auto page = std::ranges::find_if(k_pages, [&](auto& known) { return path == known[0]; });
    std::ifstream file(package + "/terms/Pages.csv");
    std::vector<CsvRow> rows = ParseCsv(std::string{std::istreambuf_iterator<char>(file), {}});
    if (page == std::end(k_pages) || rows.empty()) throw Refusal{404, "E_NOROUTE"};
    std::string html = "<!DOCTYPE html><meta charset=\"utf-8\"><title>Hallowfen</title>";
    size_t column = ColumnOf(rows[0].cells, language);
    for (const CsvRow& row : rows)
        if (row.cells[0].starts_with((*page)[1]) && column < row.cells.size())
            html += "\n<p>" + row.cells[column] + "</p>";
    return html;
}

}  // namespace localserver
