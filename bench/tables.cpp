// The cost of reading a designers' table of 5,000 rows and 150 columns, compared with splitting the same
// cells from comma-separated text with std::getline.
#include <benchmark/benchmark.h>

#include <sstream>

#include "data/ExcelTextDatabase.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
constexpr int k_rows = 5000, k_columns = 150;

/// Packs the table, and returns it as text.
std::string MakeTable() {
    ExcelTable table;
    std::ostringstream csv;
    for (int column = 0; column < k_columns; ++column)
        table.captions.push_back("Column " + std::to_string(column));
    for (int row = 0; row < k_rows; ++row) {
        ExcelTable::Row& cells = table.rows.emplace_back();
        cells.sourceLine = row + 2;
        for (int column = 0; column < k_columns;
             ++column) {  // two of three cells are empty, as in real tables
            cells.cells.push_back(column % 3 ? "" : "cell " + std::to_string(row * column % 1000));
            csv << cells.cells.back() << (column + 1 < k_columns ? ',' : '\n');
        }
    }
    std::string package = "/tmp/hallowfen-bench-tables";
    Files::MakeFolder(package);
    Files::Write(package + "/Bench.bytes", table.ToBytes());
    Places::SetPackage(package);
    Places::SetData(package + "/data");
    return csv.str();
}

const std::string& Csv() {
    static const std::string csv = MakeTable();
    return csv;
}

void ReadTable(benchmark::State& state) {
    Csv();
    size_t characters = 0;
    for (auto _ : state)
        for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{"Bench"}))
            for (const ExcelCell& cell : row.GetData()) characters += cell.View().size();
    benchmark::DoNotOptimize(characters);
}
void SplitText(benchmark::State& state) {
    size_t characters = 0;
    for (auto _ : state) {
        std::istringstream text(Csv());
        std::string line, cell;
        while (std::getline(text, line)) {
            std::istringstream cells(line);
            while (std::getline(cells, cell, ',')) characters += cell.size();
        }
    }
    benchmark::DoNotOptimize(characters);
}
BENCHMARK(ReadTable)->Unit(benchmark::kMillisecond);
BENCHMARK(SplitText)->Unit(benchmark::kMillisecond);
}  // namespace
