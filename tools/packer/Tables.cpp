// The designers' tables: CSV files with the captions in the first line. Those of content/tables/ become text
// tables, those of content/tables/lb/ the binary tables of levels, goals and sprites. A folder of files can
// replace one file: content/tables/README.md.
#include <iostream>

#include "Tables.h"
#include "data/ContentForms.h"
#include "data/FogGroupID.h"
#include "data/RowReader.h"
#include "data/TableNames.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/text/Csv.h"
#include "foundation/ByteReader.h"
#include "level/ConfigMgr.h"
#include "level/GameActionHandler.h"
#include "level/NecessaryLevelData.h"
#include "worldmap/MapLocationFile.h"

namespace fs = std::filesystem;

namespace {
/// Marks a cell as empty on purpose, in a column that is otherwise filled.
constexpr const char* k_nothing = "-";

/// In a longer file, a cell that is empty in only one row was probably forgotten.
void CheckGaps(Packer& packer, const Sheet& sheet) {
    constexpr size_t longer = 5;
    const auto& rows = sheet.table.rows;
    for (size_t i = 0; i < sheet.table.captions.size() && rows.size() >= longer; ++i) {
        auto isEmpty = [=](const ExcelTable::Row& row) {
            return i >= row.cells.size() || row.cells[i].empty();
        };
        if (std::ranges::count_if(rows, isEmpty) == 1)
            packer.Problem(sheet.file, std::ranges::find_if(rows, isEmpty)->sourceLine, int(i) + 1,
                           "only here \"" + sheet.table.captions[i] + "\" is empty: use - for nothing");
    }
}

Sheet ReadSheet(Packer& packer, const fs::path& file) {
    Sheet sheet{file, {}};
    for (CsvRow& row : packer.ReadCsv(file)) {
        if (sheet.table.captions.empty())
            sheet.table.captions = std::move(row.cells);
        else if (row.cells.size() > sheet.table.captions.size())
            packer.Problem(file, row.line, int(sheet.table.captions.size()) + 1, "more cells than captions");
        else
            sheet.table.rows.push_back({row.line, std::move(row.cells)});
    }
    if (sheet.table.captions.empty()) packer.Problem(file, 1, 1, "the captions are missing");
    CheckGaps(packer, sheet);
    for (ExcelTable::Row& row : sheet.table.rows) std::ranges::replace(row.cells, k_nothing, "");
    return sheet;
}

/// In a folder of sheets: all captions in order, one per line.
constexpr const char* k_captions = "Captions.csv";

/// All tables of the content. A folder of sheets is one table, except for the binary ones.
Tables ReadTables(Packer& packer) {
    fs::path top = (packer.Content() / "tables").lexically_normal();
    Tables tables;
    for (const fs::path& file : packer.Files("tables", {".csv"})) {
        fs::path folder = file.parent_path().lexically_relative(top);
        bool isPart = folder.string().starts_with("_Data_");
        Table& table = tables[isPart ? folder : (folder / file.stem()).lexically_normal()];
        if (file.filename() == k_captions) {
            for (CsvRow& row : packer.ReadCsv(file)) table.captions.push_back(row.cells[0]);
            table.captionsFile = file;
            continue;
        }
        table.sheets.push_back(ReadSheet(packer, file));
        if (!isPart) table.captions = table.sheets[0].table.captions;
    }
    return tables;
}

/// The rows of all sheets under the captions of the whole table.
ExcelTable Joined(const Table& table) {
    ExcelTable whole{table.captions, {}};
    for (const Sheet& sheet : table.sheets) {
        std::vector<size_t> places;
        for (const std::string& caption : sheet.table.captions)
            places.push_back(size_t(std::ranges::find(table.captions, caption) - table.captions.begin()));
        for (const ExcelTable::Row& row : sheet.table.rows) {
            std::vector<std::string> cells(table.captions.size());
            for (size_t i = 0; i < row.cells.size(); ++i)
                if (places[i] < cells.size()) cells[places[i]] = row.cells[i];
            whole.rows.push_back({row.sourceLine, std::move(cells)});
        }
    }
    return whole;
}

std::string BytesFile(const std::string& name) {
    return name + std::string(Resources::k_bytes);
}

// ---- Binary tables ----

/// The rows of a sheet as records. Unreadable cells are reported by the check of the cells.
template <class Record>
std::vector<Record> AllRecords(const Sheet& sheet) {
    std::vector<Record> records;
    const FieldList& fields = FieldsOf<Record>();
    for (const ExcelTable::Row& row : sheet.table.rows) {
        Record& record = records.emplace_back();
        for (size_t i = 0; i < row.cells.size(); ++i)
            if (const FieldInfo* field = fields.Find(sheet.table.captions[i]))
                if (FormProblem(row.cells[i], *field->type).empty())
                    ReadCell(ExcelCell(row.cells[i]), *field->type, field->In(&record));
    }
    return records;
}

template <class T>
std::string Packed(const T& value) {
    ByteWriter bytes;
    WritePacked(bytes, TypeOf<T>(), &value);
    return bytes.Bytes();
}

/// Rows with the same key form one record.
template <class Record, class Key, class F>
std::string Grouped(const Sheet& sheet, F keyOf) {
    std::vector<std::pair<Key, std::vector<Record>>> groups;
    for (Record& record : AllRecords<Record>(sheet)) {
        Key key = keyOf(record);
        auto group = std::ranges::find(groups, key, &std::pair<Key, std::vector<Record>>::first);
        if (group == groups.end()) group = groups.insert(groups.end(), {key, {}});
        group->second.push_back(std::move(record));
    }
    std::vector<std::pair<Key, std::string>> records;
    for (auto& [key, group] : groups) records.emplace_back(key, Packed(group));
    return TableFile::ToBytes(records);
}

/// What the world map needs to know about all levels at once. Fog and unlocking goals give no stars. Live
/// events and tests don't count for players.
void PackSummaries(Packer& packer, const std::vector<LevelData>& levels, const std::vector<GoalData>& goals) {
    NecessaryLevelData::File file;
    for (const LevelData& level : levels) {
        auto stars = std::ranges::count_if(goals, [&](const GoalData& goal) {
            return goal.LevelID == level.LevelID && goal.FogGroup == FogGroupID::NONE &&
                   goal.ObjectiveType != GameActionTypeID::UnlockLevel;
        });
        if (!level.IsEventLevel() && !level.IsTest) {
            (level.IsAHomeArea ? file.TotalHomeStarsPossible : file.TotalLevelStarsPossible) += int(stars);
            file.TotalChallengePossible += level.IsChallenge ? 3 : 0;
        }
        file.Levels.push_back({level.LevelID,
                               std::atoi(level.LevelChainNumber.c_str()),
                               level.IsChallenge,
                               level.IsSecret,
                               level.StartsVisible,
                               int(stars),
                               level.M_LocKey_OnMap(),
                               {level.Parent.begin(), level.Parent.end()}});
    }
    packer.Write(NecessaryLevelData::BinPath, Packed(file));
}

/// The places of a world map, and the list of its levels, which are read together.
void PackWorld(Packer& packer, const std::string& map, const Sheet& sheet) {
    MapLocationFile places;
    std::vector<std::string> levels;
    for (const MapLocationFile::Location& place : AllRecords<MapLocationFile::Location>(sheet)) {
        places.Add(place);
        levels.push_back(place.LevelId);
        if (!place.LevelIdChallenge.empty()) levels.push_back(place.LevelIdChallenge);
    }
    packer.Write(MapLocationFile::PathOf(map), places.ToBytes());
    packer.Write((map == "World" ? "Legacy" : map) + ".json", ToJson(levels).Text());
}

void PackBinary(Packer& packer, const fs::path& name, const Tables& tables) {
    const Sheet& sheet = tables.at(name).sheets[0];
    auto defaultGroup = [](auto&) { return 0; };
    std::string bytes;
    if (name == "lb/levels") {
        std::vector<std::pair<std::string, std::string>> records;
        for (const LevelData& level : AllRecords<LevelData>(sheet))
            records.emplace_back(level.LevelID, Packed(level));
        bytes = TableFile::ToBytes(records);
        std::vector<GoalData> goals;
        if (auto found = tables.find("lb/goals"); found != tables.end())
            goals = AllRecords<GoalData>(found->second.sheets[0]);
        PackSummaries(packer, AllRecords<LevelData>(sheet), goals);
    } else if (name == "lb/goals") {
        bytes = Grouped<GoalData, std::string>(sheet, [](const GoalData& goal) { return goal.LevelID; });
        // Lets developers compare how long the text takes to read.
        packer.Write(BytesFile("_Data_Goals"), sheet.table.ToBytes());
    } else if (name == "lb/drawnobjectspriteconfigs") {
        bytes = Grouped<DrawnSpriteConfig, int>(sheet, defaultGroup);
    } else if (name == "lb/matchobjectspritedefs") {
        bytes = Grouped<MatchObjectSpriteDefinition, int>(sheet, defaultGroup);
    } else {
        return;  // the check of the cells reports that nothing reads it
    }
    packer.Write(name.string() + ".bytes", bytes);
}

// ---- Text tables ----

/// An overlay's rows are added to the tables of the package below: the game reads both.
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
    packer.Write(BytesFile(name + "_added"), Joined(table).ToBytes());
}

/// Only read by the local server.
struct WelcomeBack {
    int Reward = 0, DaysAway = 0, Amount = 0;
    ObjectName ObjectId;
    TermName Message;
    static void Describe(Fields<WelcomeBack>& fields) {
        fields.Require<&WelcomeBack::Reward>().Require("Days Away", &WelcomeBack::DaysAway);
        fields.Require("Object ID", &WelcomeBack::ObjectId).Require<&WelcomeBack::Amount>();
        fields.Require<&WelcomeBack::Message>();
    }
};
}  // namespace

void PackTables(Packer& packer) {
    RegisterTable<WelcomeBack>("_Data_WelcomeBack*");
    Tables tables = ReadTables(packer);
    for (auto& [name, table] : tables) {
        fs::path path = name;
        if (table.sheets.empty()) continue;
        if (path.filename() == "MapLocation")
            PackWorld(packer, path.parent_path(), table.sheets[0]);
        else if (path.has_parent_path())
            PackBinary(packer, path, tables);
        else if (Places::Overlays().empty())
            packer.Write(BytesFile(name), Joined(table).ToBytes());
        else
            WriteAddition(packer, name, table);
    }
    // The tables are complete now, so everything that they refer to can be checked.
    packer.DeleteOthers(Resources::k_bytes);
    CheckCells(packer, tables);
    CheckRules(packer, tables);
    if (packer.listsUnused)
        for (const std::string& each : Unused(tables)) std::cout << each << "\n";
}
