// The designers' tables: CSV files with the captions in the first line. Those of content/tables/ become text
// tables, those of content/tables/lb/ the binary tables of levels, goals and sprites. A folder of files can
// stand for one file: content/tables/README.md.
#include <map>

#include "Packer.h"
#include "board/fog/FogGroupID.h"
#include "core/game/TableValues.h"
#include "data/ConfigMgr.h"
#include "data/RowReader.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/text/Csv.h"
#include "foundation/ByteReader.h"
#include "level/GameActionHandler.h"
#include "level/NecessaryLevelData.h"
#include "worldmap/MapLocationFile.h"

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

/// A table of the game, from one sheet or from several that each have the captions that they need.
struct Table {
    std::vector<std::string> captions;
    std::vector<Sheet> sheets;
};

/// In a folder of sheets: all captions in their order, a line each.
constexpr const char* k_captions = "Captions.csv";

Table ReadTable(Packer& packer, const std::vector<fs::path>& files) {
    Table table;
    for (const fs::path& file : files)
        if (file.filename() == k_captions)
            for (CsvRow& row : ParseCsv(Files::Read(file))) table.captions.push_back(std::move(row.cells[0]));
        else
            table.sheets.push_back(ReadSheet(packer, file));
    if (files.size() == 1 && table.sheets.size() == 1) table.captions = table.sheets[0].table.captions;
    return table;
}

/// The rows of all sheets below the captions of the whole table.
ExcelTable Joined(Packer& packer, const Table& table) {
    ExcelTable whole{table.captions, {}};
    std::map<std::string, fs::path> owners;
    for (const Sheet& sheet : table.sheets) {
        std::vector<size_t> places;
        for (const std::string& caption : sheet.table.captions) {
            places.push_back(size_t(std::ranges::find(table.captions, caption) - table.captions.begin()));
            if (places.back() == table.captions.size())
                packer.Problem(sheet.file, 1, int(places.size()),
                               "there is no caption " + caption + " in " + k_captions);
        }
        for (const ExcelTable::Row& row : sheet.table.rows) {
            std::vector<std::string> cells(table.captions.size());
            for (size_t i = 0; i < row.cells.size(); ++i)
                if (places[i] < cells.size()) cells[places[i]] = row.cells[i];
            auto [owner, isNew] = owners.emplace(cells[0], sheet.file);
            if (!isNew && owner->second != sheet.file)
                packer.Problem(sheet.file, row.sourceLine, 1,
                               cells[0] + " is also in " + owner->second.filename().string());
            whole.rows.push_back({row.sourceLine, std::move(cells)});
        }
    }
    return whole;
}

/// Whether a text converts to the type, and what it names exists. Answers what is wrong.
std::string ProblemOf(const std::string& text, const TypeInfo& type) {
    ExcelCell cell(text);
    auto isNumber = [&] {
        char* end;
        std::strtod(text.c_str(), &end);
        return *end == '\0';
    };
    if (text.empty()) return {};
    if (type.kind == TypeKind::Optional) return ProblemOf(text, type.element());
    if (type.kind == TypeKind::List) {
        std::string problem;
        for (const std::string& part : cell.StringArray().value_or(std::vector<std::string>()))
            if (problem.empty()) problem = ProblemOf(part, type.element());
        return problem;
    }
    if ((type.kind == TypeKind::Int || type.kind == TypeKind::Float) && !isNumber())
        return text + " is no number";
    if (type.kind == TypeKind::Enum && !type.enumInfo->Parse(text))
        return "there is no " + text + " in " + type.enumInfo->Name();
    if ((&type == &TypeOf<RangeI>() && !cell.RangeI()) || (&type == &TypeOf<RangeF>() && !cell.RangeF()))
        return text + " is no range";
    return MissingName(type, text);
}

/// The column counts cells.
void CheckCell(Packer& packer, const Sheet& sheet, const ExcelTable::Row& row, size_t column,
               const TypeInfo& type) {
    if (std::string problem = ProblemOf(row.cells[column], type); !problem.empty())
        packer.Problem(sheet.file, row.sourceLine, int(column) + 1, problem);
}

void CheckTable(Packer& packer, const Table& table, const FieldList& fields) {
    for (const FieldInfo& field : fields.All()) {
        if (!std::ranges::count(table.captions, field.name))
            packer.Problem(table.sheets[0].file, 1, 1, "the caption " + field.name + " is missing");
        for (const Sheet& sheet : table.sheets) {
            const std::vector<std::string>& captions = sheet.table.captions;
            size_t column = size_t(std::ranges::find(captions, field.name) - captions.begin());
            for (const ExcelTable::Row& row : sheet.table.rows)
                if (column < row.cells.size()) CheckCell(packer, sheet, row, column, *field.type);
        }
    }
}
void CheckSheet(Packer& packer, const Sheet& sheet, const FieldList& fields) {
    CheckTable(packer, {sheet.table.captions, {sheet}}, fields);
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

/// The places of a world map, and the list of its levels, which are read together.
void PackWorld(Packer& packer, const fs::path& file) {
    std::string map = file.parent_path().filename(), world = map == "World" ? "Legacy" : map;
    Sheet sheet = ReadSheet(packer, file);
    CheckSheet(packer, sheet, FieldsOf<MapLocationFile::Location>());
    MapLocationFile places;
    std::vector<std::string> levels;
    for (const MapLocationFile::Location& place : AllRecords<MapLocationFile::Location>(sheet)) {
        places.Add(place);
        levels.push_back(place.LevelId);
        if (!place.LevelIdChallenge.empty()) levels.push_back(place.LevelIdChallenge);
    }
    packer.Write(MapLocationFile::PathOf(map), places.ToBytes());
    packer.Write(world + ".json", ToJson(levels).Text());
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
std::string BytesFile(const std::string& name) {
    return name + std::string(Resources::k_bytes);
}

/// What is packed over another package adds its rows to the tables of that one: the game reads both.
void WriteAddition(Packer& packer, const std::string& name, Table& table) {
    std::string below = Files::Read(Files::Join(Places::Package(), BytesFile(name)));
    ByteReader reader(below);
    table.captions.clear();
    for (int count = reader.Int32(); count > 0; --count) table.captions.emplace_back(reader.SevenBitText());
    ByteWriter both;
    both.Value(int32_t(2));
    both.SevenBitText(name);
    both.SevenBitText(name + "_added");
    packer.Write(BytesFile(name + "_catalog"), both.Bytes());
    packer.Write(BytesFile(name + "_added"), Joined(packer, table).ToBytes());
}
}  // namespace

void PackTables(Packer& packer) {
    fs::path top = (packer.Content() / "tables").lexically_normal();
    std::map<std::string, std::vector<fs::path>> files;  // by table, or in "lb"
    for (const fs::path& file : packer.Files("tables", {".csv"})) {
        fs::path folder = file.parent_path().lexically_relative(top);
        files[folder == "." ? file.stem() : folder].push_back(file);
    }
    std::vector<fs::path> binary = std::move(files["lb"]);
    files.erase("lb");
    for (const char* map : {"World", "XMas"})
        for (const fs::path& file : std::exchange(files[map], {})) PackWorld(packer, file);
    std::erase_if(files, [](const auto& table) { return table.second.empty(); });

    std::map<std::string, Table> tables;
    for (const auto& [name, sheets] : files) {
        Table& table = tables[name] = ReadTable(packer, sheets);
        if (Places::Overlays().empty())
            packer.Write(BytesFile(name), Joined(packer, table).ToBytes());
        else
            WriteAddition(packer, name, table);
    }
    // Now that all are there, what they name can be checked.
    if (auto globals = tables.find("_Data_Globals"); globals != tables.end())
        CheckValues(packer, globals->second.sheets[0], FieldsOf<TableValues>());
    for (const TableForm& form : TableForms())
        for (const std::string& resource : ExcelTextDatabase::ResourcesOf(form.table))
            if (auto table = tables.find(resource); table != tables.end())
                CheckTable(packer, table->second, *form.fields);

    LevelTables levelTables;
    for (const fs::path& file : binary) PackBinary(packer, file, levelTables);
    if (!binary.empty()) PackSummaries(packer, levelTables.levels, levelTables.goals);
}
