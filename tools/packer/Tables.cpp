// The designers' tables: CSV files with the captions in the first line. Those of content/tables/ become text
// tables, those of content/tables/lb/ the binary tables of levels, goals and sprites.
#include <map>

#include "Packer.h"
#include "board/fog/FogGroupID.h"
#include "core/game/TableValues.h"
#include "data/ConfigMgr.h"
#include "data/RowReader.h"
#include "engine/audio/SoundClip.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/text/Csv.h"
#include "level/GameActionHandler.h"
#include "level/NecessaryLevelData.h"

namespace fs = std::filesystem;

namespace {
struct Sheet {
    fs::path file;
    ExcelTable table;
};

Sheet ReadSheet(Packer& packer, const fs::path& file) {
    Sheet sheet{file, {}};
    for (CsvRow& row : ParseCsv(Files::Read(file))) {
        if (sheet.table.captions.empty()) {
            for (size_t i = 0; i < row.cells.size(); ++i)
                if (std::ranges::count(row.cells, row.cells[i]) > 1 || row.cells[i].empty())
                    packer.Problem(file, row.line, int(i) + 1,
                                   "a caption must be there once: \"" + row.cells[i] + "\"");
            sheet.table.captions = std::move(row.cells);
        } else if (row.cells.size() > sheet.table.captions.size()) {
            packer.Problem(file, row.line, int(sheet.table.captions.size()) + 1, "more cells than captions");
        } else {
            sheet.table.rows.push_back({row.line, std::move(row.cells)});
        }
    }
    if (sheet.table.captions.empty()) packer.Problem(file, 1, 1, "the captions are missing");
    return sheet;
}

/// Whether a cell's text converts to the column's type, and what it names exists. The column counts cells.
void CheckCell(Packer& packer, const Sheet& sheet, const ExcelTable::Row& row, size_t column,
               const TypeInfo& type) {
    const std::string& text = row.cells[column];
    const TypeInfo* plain = type.kind == TypeKind::Optional ? &type.element() : &type;
    ExcelCell cell(text);
    std::string problem;
    auto number = [&] {
        char* end;
        std::strtod(text.c_str(), &end);
        return *end == '\0';
    };
    if (text.empty()) return;
    if (plain == &TypeOf<TemplateName>()) {
        if (!Resources::Exists(text, Resources::k_template)) problem = "there is no template " + text;
    } else if (plain == &TypeOf<TermName>()) {
        if (!PackedTerms().contains(text)) problem = "there is no term " + text;
    } else if (plain == &TypeOf<Ptr<SoundClip>>() || plain == &TypeOf<Ptr<ClipBundle>>()) {
        if (!AudioLibrary::Has(text)) problem = "there is no sound " + text;
    } else if ((plain->kind == TypeKind::Int || plain->kind == TypeKind::Float) && !number()) {
        problem = text + " is no number";
    } else if (plain->kind == TypeKind::Enum && plain->enumInfo && !plain->enumInfo->Parse(text)) {
        problem = "there is no " + text + " in " + plain->enumInfo->Name();
    } else if ((plain == &TypeOf<RangeI>() && !cell.RangeI()) ||
               (plain == &TypeOf<RangeF>() && !cell.RangeF())) {
        problem = text + " is no range";
    }
    if (!problem.empty()) packer.Problem(sheet.file, row.sourceLine, int(column) + 1, problem);
}

void CheckSheet(Packer& packer, const Sheet& sheet, const FieldList& fields) {
    for (const FieldInfo& field : fields.All()) {
        auto caption = std::ranges::find(sheet.table.captions, field.name);
        if (caption == sheet.table.captions.end()) {
            packer.Problem(sheet.file, 1, 1, "the caption " + field.name + " is missing");
            continue;
        }
        size_t column = size_t(caption - sheet.table.captions.begin());
        for (const ExcelTable::Row& row : sheet.table.rows)
            if (column < row.cells.size()) CheckCell(packer, sheet, row, column, *field.type);
    }
}

/// A table of names and values against the record that takes them.
void CheckValues(Packer& packer, const Sheet& sheet, const FieldList& fields) {
    for (const FieldInfo& field : fields.All()) {
        auto row = std::ranges::find_if(sheet.table.rows, [&](const ExcelTable::Row& each) {
            return each.cells.size() > 1 && each.cells[0] == field.name && !each.cells[1].empty();
        });
        if (row != sheet.table.rows.end())
            CheckCell(packer, sheet, *row, 1, *field.type);
        else if (field.required)
            packer.Problem(sheet.file, 1, 1, "the value " + field.name + " is missing");
    }
}

template <class Record>
Record ToRecord(const Sheet& sheet, const ExcelTable::Row& row) {
    Record record{};
    const FieldList& fields = FieldsOf<Record>();
    for (size_t i = 0; i < row.cells.size(); ++i)
        if (const FieldInfo* field = fields.Find(sheet.table.captions[i]))
            ReadCell(ExcelCell(row.cells[i]), *field->type, field->In(&record));
    return record;
}

template <class T>
std::string Packed(const T& value) {
    ByteWriter bytes;
    WritePacked(bytes, TypeOf<T>(), &value);
    return bytes.Bytes();
}

/// Rows with the same key make one record.
template <class Record, class Key, class F>
std::string Grouped(const Sheet& sheet, F keyOf) {
    std::vector<std::pair<Key, std::vector<Record>>> groups;
    for (const ExcelTable::Row& row : sheet.table.rows) {
        Record record = ToRecord<Record>(sheet, row);
        Key key = keyOf(record, row);
        auto group = std::ranges::find(groups, key, &std::pair<Key, std::vector<Record>>::first);
        if (group == groups.end()) group = groups.insert(groups.end(), {key, {}});
        group->second.push_back(std::move(record));
    }
    std::vector<std::pair<Key, std::string>> records;
    for (auto& [key, group] : groups) records.emplace_back(key, Packed(group));
    return TableFile::ToBytes(records);
}

/// What the world map needs of all levels at once. Goals of fog and of unlocking give no stars.
void PackSummaries(Packer& packer, const std::vector<LevelData>& levels, const std::vector<GoalData>& goals) {
    NecessaryLevelData::File file;
    for (const LevelData& level : levels) {
        auto stars = std::ranges::count_if(goals, [&](const GoalData& goal) {
            return goal.LevelID == level.LevelID && goal.FogGroup == FogGroupID::NONE &&
                   goal.ObjectiveType != GameActionTypeID::UnlockLevel;
        });
        bool isHome = level.IsAHomeArea || level.IsEventLevel();
        (isHome ? file.TotalHomeStarsPossible : file.TotalLevelStarsPossible) += int(stars);
        file.TotalChallengePossible += level.IsChallenge ? 3 : 0;
        file.Levels.push_back({level.LevelID, std::atoi(level.LevelChainNumber.c_str()), level.IsChallenge,
                               level.IsSecret, level.StartsVisible, int(stars), level.M_LocKey_OnMap(),
                               level.Parent});
    }
    packer.Write(NecessaryLevelData::BinPath, Packed(file));
}

template <class Record>
std::vector<Record> AllRecords(const Sheet& sheet) {
    std::vector<Record> records;
    for (const ExcelTable::Row& row : sheet.table.rows) records.push_back(ToRecord<Record>(sheet, row));
    return records;
}

struct LevelTables {
    std::vector<LevelData> levels;
    std::vector<GoalData> goals;
};

void PackBinary(Packer& packer, const fs::path& file, LevelTables& tables) {
    Sheet sheet = ReadSheet(packer, file);
    std::string name = file.stem(), bytes;
    auto defaultGroup = [](auto&, auto&) { return 0; };
    if (name == "levels") {
        CheckSheet(packer, sheet, FieldsOf<LevelData>());
        std::vector<std::pair<std::string, std::string>> records;
        tables.levels = AllRecords<LevelData>(sheet);
        for (const LevelData& level : tables.levels) records.emplace_back(level.LevelID, Packed(level));
        bytes = TableFile::ToBytes(records);
    } else if (name == "goals") {
        CheckSheet(packer, sheet, FieldsOf<GoalData>());
        tables.goals = AllRecords<GoalData>(sheet);
        bytes =
            Grouped<GoalData, std::string>(sheet, [](const GoalData& goal, auto&) { return goal.LevelID; });
    } else if (name == "drawnobjectspriteconfigs") {
        CheckSheet(packer, sheet, FieldsOf<DrawnSpriteConfig>());
        bytes = Grouped<DrawnSpriteConfig, int>(sheet, defaultGroup);
    } else if (name == "matchobjectspritedefs") {
        CheckSheet(packer, sheet, FieldsOf<MatchObjectSpriteDefinition>());
        bytes = Grouped<MatchObjectSpriteDefinition, int>(sheet, defaultGroup);
    } else {
        return packer.Problem(file, 1, 1, "no such binary table");
    }
    packer.Write(fs::path("lb") / (name + ".bytes"), bytes);
}
}  // namespace

void PackTables(Packer& packer) {
    std::map<std::string, Sheet> sheets;
    LevelTables levelTables;
    for (const fs::path& file : packer.Files("tables", {".csv"})) {
        if (file.parent_path().filename() == "lb") {
            PackBinary(packer, file, levelTables);
            continue;
        }
        Sheet sheet = ReadSheet(packer, file);
        packer.Write(file.stem().string() + std::string(Resources::k_bytes), sheet.table.ToBytes());
        sheets.emplace(file.stem(), std::move(sheet));
    }
    PackSummaries(packer, levelTables.levels, levelTables.goals);
    if (auto globals = sheets.find("_Data_Globals"); globals != sheets.end())
        CheckValues(packer, globals->second, FieldsOf<TableValues>());
    for (const TableForm& form : TableForms())
        for (const std::string& resource : ExcelTextDatabase::ResourcesOf(form.table))
            if (auto sheet = sheets.find(resource); sheet != sheets.end())
                CheckSheet(packer, sheet->second, *form.fields);
}
