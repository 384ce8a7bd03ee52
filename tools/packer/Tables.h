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

/// A table of the game, from one sheet or from several that each have the captions that they need.
struct Table {
    std::vector<std::string> captions;
    Packer::Path captionsFile;  // empty for one sheet alone
    std::vector<Sheet> sheets;
};
/// By their names below content/tables/: "_Data_Combos", "lb/levels", "World/MapLocation".
using Tables = std::map<std::string, Table>;

/// A row that a rule looks at.
struct SheetRow {
    const Sheet& sheet;
    const ExcelTable::Row& row;

    /// Empty for a column that the sheet lacks.
    std::string operator[](std::string_view caption) const;
    /// The parts of a list.
    std::vector<std::string> List(std::string_view caption) const;
    void Problem(Packer& packer, std::string_view caption, std::string_view what) const;
};
/// Of a table by its logical name, or by that in `Tables`.
std::vector<SheetRow> RowsOf(const Tables& tables, std::string_view name);

/// A cell's text as a value of a type: what is wrong with its form, if anything.
std::string FormProblem(const std::string& text, const TypeInfo& type);
/// What each cell says for itself: captions, values, names.
void CheckCells(Packer& packer, const Tables& tables);
/// Columns that no row fills, and behaviours that no row names.
std::vector<std::string> Unused(const Tables& tables);
/// What only several rows or tables tell together.
void CheckRules(Packer& packer, const Tables& tables);
