#pragma once
#include <string>
#include <string_view>
#include <vector>

/// One row of comma-separated text: cells may be quoted; then "" is a quote, and line breaks are allowed.
struct CsvRow {
    int line = 0;  // where it starts, from 1
    std::vector<std::string> cells;
};

/// All rows except empty ones, which spreadsheets save as commas. An unclosed quote ends with the text.
std::vector<CsvRow> ParseCsv(std::string_view text);
