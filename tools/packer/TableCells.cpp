// Checks each cell of a table by itself: the game must read its column, its text must fit the column's type,
// and everything that it refers to must exist.
#include "Tables.h"
#include "core/game/TableValues.h"
#include "data/RowReader.h"
#include "data/SpriteConfigs.h"
#include "engine/core/Text.h"
#include "engine/text/Numbers.h"
#include "level/GoalData.h"
#include "level/LevelData.h"
#include "objects/behaviours/CustomCalls.h"
#include "worldmap/MapLocationFile.h"

namespace {
/// Tables whose rows may begin alike; all others have a key in their first column.
const std::set<std::string> k_keyless = {"_Data_EggBankDropRates", "_Data_EggBankEggContent", "_Data_Shouts",
                                         "lb/goals"};
constexpr const char* k_globals = "_Data_Globals";

struct Column {
    std::vector<const TypeInfo*> types;  // a column may serve several types
    bool isRequired = false;
};
using Columns = std::map<std::string, Column>;

Columns ColumnsOf(const std::string& table) {
    Columns columns;
    auto add = [&](const FieldList& fields) {
        for (const FieldInfo& field : fields.All()) {
            columns[field.name].types.push_back(field.type);
            columns[field.name].isRequired |= field.required;
        }
    };
    for (const TableForm& form : TableForms()) {
        const auto* resources = ExcelTextDatabase::Tables().Find(form.table);
        bool isForAll = form.table.ends_with('*') &&
                        table.starts_with(std::string_view(form.table).substr(0, form.table.size() - 1));
        if (isForAll || (resources && std::ranges::count(*resources, table))) add(*form.fields);
    }
    if (table == "lb/levels") add(FieldsOf<LevelData>());
    if (table == "lb/goals") add(FieldsOf<GoalData>());
    if (table == "lb/drawnobjectspriteconfigs") add(FieldsOf<DrawnSpriteConfig>());
    if (table == "lb/matchobjectspritedefs") add(FieldsOf<MatchObjectSpriteDefinition>());
    if (table.ends_with("/MapLocation")) add(FieldsOf<MapLocationFile::Location>());
    return columns;
}

template <class T>
std::string RangeProblem(const std::string& text) {
    std::vector<std::string_view> ends = Split(text, ',');
    std::optional<T> first = TryParse<T>(ends.front()), last = TryParse<T>(ends.back());
    if (ends.size() > 2 || !first || !last) return text + " is no range";
    // English spreadsheets change "60,150" to 60150, German ones to 60,15.
    if (ends.size() == 1 && *first >= 1000)
        return text + " is one number" + k_ifChanged + ", otherwise write " + text + "," + text;
    return *first <= *last ? "" : text + " ends before it begins" + k_ifChanged;
}

std::string ProblemOf(const std::string& text, const TypeInfo& type) {
    if (text.empty()) return {};
    if (type.kind == TypeKind::Optional) return ProblemOf(text, type.element());
    if (type.kind == TypeKind::List) {
        for (std::string_view part : Split(text, ','))
            if (std::string problem = ProblemOf(std::string(Trimmed(part)), type.element()); !problem.empty())
                return problem;
        return {};
    }
    std::string problem = FormProblem(text, type);
    return problem.empty() ? MissingName(type, text) : problem;
}

std::string ChanceProblem(const std::string& text, const TypeInfo& type) {
    if (text.empty()) return {};
    if (type.kind == TypeKind::Optional) return ChanceProblem(text, type.element());
    float chance = TryParse<float>(text).value_or(0);
    bool isShare = type.kind != TypeKind::Float || (chance >= 0 && chance <= 1);
    return isShare ? "" : text + " is no chance: expected 0 to 1";
}

void CheckCell(Packer& packer, const SheetRow& row, size_t column,
               const std::vector<const TypeInfo*>& types) {
    const std::string& text = row.row.cells[column];
    std::string problem;
    for (const TypeInfo* type : types)
        if (problem.empty()) problem = ProblemOf(text, *type);
    for (std::string_view part : Split(text, ','))
        if (problem.empty()) problem = MissingByForm(std::string(Trimmed(part)));
    if (problem.empty() && row.sheet.table.captions[column].find("Chance") != std::string::npos)
        problem = ChanceProblem(text, *types[0]);
    if (!problem.empty()) packer.Problem(row.sheet.file, row.row.sourceLine, int(column) + 1, problem);
}

/// Checks a table of names and values against the record that reads it.
void CheckGlobals(Packer& packer, const Sheet& sheet) {
    std::set<std::string> names;
    for (const ExcelTable::Row& row : sheet.table.rows) {
        const std::string& name = row.cells[0];
        const FieldInfo* field = FieldsOf<TableValues>().Find(name);
        names.insert(name);
        if (row.cells.size() < 2 || row.cells[1].empty())
            packer.Problem(sheet.file, row.sourceLine, 2, "the value is missing");
        else if (field)
            CheckCell(packer, {sheet, row}, 1, {field->type});
        else if (!packer.Mentions().contains(name))
            packer.Problem(sheet.file, row.sourceLine, 1, "nothing reads the value " + name);
    }
    for (const FieldInfo& field : FieldsOf<TableValues>().All())
        if (field.required && !names.contains(field.name))
            packer.Problem(sheet.file, 1, 1, "the value " + field.name + " is missing");
}

void CheckTable(Packer& packer, const std::string& name, const Table& table) {
    Columns columns = ColumnsOf(name);
    std::map<std::string, Packer::Path> keys;
    bool hasRows = false;
    for (const Sheet& sheet : table.sheets) {
        const std::vector<std::string>& captions = sheet.table.captions;
        for (const ExcelTable::Row& row : sheet.table.rows) {
            hasRows = true;
            SheetRow cells{sheet, row};
            const std::string key = table.captions.empty() ? "" : cells[table.captions[0]];
            auto [owner, isNew] = keys.emplace(key, sheet.file);
            if (!isNew && !key.empty() && !k_keyless.contains(name))
                cells.Problem(
                    packer, table.captions[0],
                    key + (owner->second == sheet.file ? " is there twice"
                                                       : " is also in " + owner->second.filename().string()));
        }
        for (size_t i = 0; i < captions.size() && !columns.empty(); ++i) {
            auto column = columns.find(captions[i]);
            if (column == columns.end())
                packer.Problem(sheet.file, 1, int(i) + 1, "nothing reads the column " + captions[i]);
            else if (!std::ranges::count(table.captions, captions[i]))
                packer.Problem(sheet.file, 1, int(i) + 1,
                               "there is no caption " + captions[i] + " in Captions.csv");
            for (const ExcelTable::Row& row : sheet.table.rows)
                if (column != columns.end() && i < row.cells.size())
                    CheckCell(packer, {sheet, row}, i, column->second.types);
        }
    }
    if (table.sheets.empty()) return;
    const Packer::Path& file = table.sheets[0].file;
    for (size_t i = 0; i < table.captions.size() && !table.captionsFile.empty(); ++i)
        if (!columns.contains(table.captions[i]))
            packer.Problem(table.captionsFile, int(i) + 1, 1,
                           "nothing reads the column " + table.captions[i]);
    if (columns.empty() && hasRows) packer.Problem(file, 1, 1, "nothing reads the table " + name);
    for (const auto& [caption, column] : columns)
        if (column.isRequired && !std::ranges::count(table.captions, caption))
            packer.Problem(file, 1, 1, "the caption " + caption + " is missing");
}
}  // namespace

std::string SheetRow::operator[](std::string_view caption) const {
    size_t column = size_t(std::ranges::find(sheet.table.captions, caption) - sheet.table.captions.begin());
    return column < row.cells.size() ? row.cells[column] : "";
}
std::vector<std::string> SheetRow::List(std::string_view caption) const {
    return ExcelCell((*this)[caption]).StringArray().value_or(std::vector<std::string>());
}
void SheetRow::Problem(Packer& packer, std::string_view caption, std::string_view what) const {
    auto column = std::ranges::find(sheet.table.captions, caption) - sheet.table.captions.begin();
    packer.Problem(sheet.file, row.sourceLine, int(column) + 1, what);
}

std::vector<SheetRow> RowsOf(const Tables& tables, std::string_view name) {
    const auto* resources = ExcelTextDatabase::Tables().Find(name);
    std::vector<SheetRow> rows;
    for (const std::string& resource : resources ? *resources : std::vector{std::string(name)})
        if (auto table = tables.find(resource); table != tables.end())
            for (const Sheet& sheet : table->second.sheets)
                for (const ExcelTable::Row& row : sheet.table.rows) rows.push_back({sheet, row});
    return rows;
}

std::string FormProblem(const std::string& text, const TypeInfo& type) {
    if (text.empty()) return {};
    auto unless = [&](bool isSound, std::string_view what) {
        return isSound ? "" : text + std::string(what);
    };
    if (&type == &TypeOf<RangeI>()) return RangeProblem<int>(text);
    if (&type == &TypeOf<RangeF>()) return RangeProblem<float>(text);
    switch (type.kind) {
        case TypeKind::Optional: return FormProblem(text, type.element());
        case TypeKind::Bool: {
            static const std::set<std::string> words = {"x", "X", "true", "false", "t", "f", "1", "0"};
            return unless(words.contains(LowerCase(text)), " is neither x nor empty");
        }
        case TypeKind::Int:
            return unless(TryParse<int64_t>(text).has_value(),
                          TryParse<float>(text) ? " is no whole number" : " is no number");
        case TypeKind::Float: return unless(TryParse<float>(text).has_value(), " is no number");
        case TypeKind::Enum: {
            auto value = type.enumInfo->Parse(text);
            bool isKnown =
                value && std::ranges::count(type.enumInfo->Values(), *value, &EnumInfo::Value::value);
            return isKnown ? "" : "there is no " + text + " in " + type.enumInfo->Name();
        }
        default: return {};
    }
}

void CheckCells(Packer& packer, const Tables& tables) {
    for (const auto& [name, table] : tables)
        if (name != k_globals)
            CheckTable(packer, name, table);
        else if (!table.sheets.empty())
            CheckGlobals(packer, table.sheets[0]);
}

std::vector<std::string> Unused(const Tables& tables) {
    std::map<std::string, std::map<std::string, bool>> filled;  // columns by table
    std::set<std::string> texts;
    for (const auto& [name, table] : tables) {
        // Dragons and zomblins use the columns of all objects.
        bool isOfObjects = !table.captions.empty() && table.captions[0] == "Prefab";
        std::map<std::string, bool>& columns = filled[isOfObjects ? "_Data_Object Definitions" : name];
        for (const std::string& caption : table.captions) columns[caption];
        for (const Sheet& sheet : table.sheets)
            for (const ExcelTable::Row& row : sheet.table.rows)
                for (size_t i = 0; i < row.cells.size(); ++i) {
                    columns[sheet.table.captions[i]] |= !row.cells[i].empty();
                    for (std::string_view part : Split(row.cells[i], ',')) texts.emplace(Trimmed(part));
                }
    }
    std::vector<std::string> unused;
    for (const auto& [table, columns] : filled)
        if (std::ranges::none_of(columns, [](const auto& column) { return column.second; }))
            unused.push_back(table + " has no rows");
        else
            for (const auto& [caption, isFilled] : columns)
                if (!isFilled) unused.push_back(table + ": no row fills \"" + caption + "\"");
    for (const std::string& call : CustomCalls::All())
        if (!texts.contains(call)) unused.push_back("no row names the behaviour " + call);
    return unused;
}
