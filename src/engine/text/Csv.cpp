#include "engine/text/Csv.h"

#include <algorithm>

std::vector<CsvRow> ParseCsv(std::string_view text) {
    if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);
    std::vector<CsvRow> rows;
    int line = 1;
    for (size_t i = 0; i < text.size();) {
        CsvRow row{line, {}};
        bool isQuoted = false;
        row.cells.emplace_back();
        for (; i < text.size(); ++i) {
            char c = text[i];
            if (c == '\n') ++line;
            if (isQuoted) {
                if (c != '"')
                    row.cells.back() += c;
                else if (i + 1 < text.size() && text[i + 1] == '"')
                    row.cells.back() += text[++i];
                else
                    isQuoted = false;
            } else if (c == '"') {
                isQuoted = true;
            } else if (c == ',') {
                row.cells.emplace_back();
            } else if (c == '\n') {
                ++i;
                break;
            } else if (c != '\r') {
                row.cells.back() += c;
            }
        }
        if (!std::ranges::all_of(row.cells, &std::string::empty)) rows.push_back(std::move(row));
    }
    return rows;
}
