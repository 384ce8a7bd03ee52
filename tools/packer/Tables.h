#pragma once
#include <map>

#include "Packer.h"
#include "data/ExcelTextDatabase.h"

class FieldList;

/// A CSV file with the captions in its first line.
struct Sheet {
    Packer::Path file;
    ExcelTable table;
};

/// A table of the game, from one sheet or from several that each have only the captions that they need.
struct Table {
    std::vector<std::string> captions;
    Packer::Path captionsFile;  // empty if there is only one sheet
    std::vector<Sheet> sheets;
};
/// By their path below content/tables/: "_Data_Combos", "lb/levels", "World/MapLocation".
using Tables = std::map<std::string, Table>;

/// A row for a rule to check.
struct SheetRow {
    const Sheet& sheet;
    const ExcelTable::Row& row;

    /// Empty if the sheet lacks the column.
    std::string operator[](std::string_view caption) const;
    /// The entries of a list.
    std::vector<std::string> List(std::string_view caption) const;
    void Problem(Packer& packer, std::string_view caption, std::string_view what) const;
};
/// The rows of a table, by its logical name or its name in `Tables`.
std::vector<SheetRow> RowsOf(const Tables& tables, std::string_view name);

/// Returns what is wrong with the form of a cell's text for its type, if anything.
std::string FormProblem(const std::string& text, const TypeInfo& type);
/// Checks each cell by itself: captions, values, names.
void CheckCells(Packer& packer, const Tables& tables);
/// Columns that no row fills, and behaviours that no row uses.
std::vector<std::string> Unused(const Tables& tables);
/// Checks that need several rows or tables.
void CheckRules(Packer& packer, const Tables& tables);
