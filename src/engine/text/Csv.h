#pragma once
#include <string>
#include <string_view>
#include <vector>

/// One row of comma-separated text: cells may stand in quotes, where "" is a quote and line breaks are
/// allowed.
struct CsvRow {
    int line = 0;  // where it begins, from 1
    std::vector<std::string> cells;
};

/// All rows but the empty ones. A quote that is never closed ends with the text.
std::vector<CsvRow> ParseCsv(std::string_view text);
