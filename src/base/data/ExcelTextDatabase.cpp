#include "data/ExcelTextDatabase.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/app/Faults.h"
#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "engine/platform/Device.h"

// The kinds of runs in a row.
enum Run : uint8_t { k_emptyCells = 0, k_text = 1, k_multiLine = 2 };

const Map<std::string, std::vector<std::string>>& ExcelTextDatabase::Tables() {
    static const Map<std::string, std::vector<std::string>> tables = {
        {Globals, {"_Data_Globals"}},
        {Dialogs, {"_Data_Dialogs"}},
        {DialogsRERAR, {"_Data_Dialogs Rerar"}},
        {kLootTable, {"_Data_Loot Tables", "_Data_Loot Tables - Event"}},
        {kCombos, {"_Data_Combos"}},
        {kObjectDefine, {"_Data_Object Definitions"}},
        {kProjectiles, {"_Data_Projectiles"}},
        {kMonsterDefine, {"_Data_Monster Definitions"}},
        {kEnemyDefine, {"_Data_Enemy Definitions"}},
        {kEnemyScenarios, {"_Data_Enemy Scenarios"}},
        {kLevels, {"_Data_Levels"}},
        {kCatalogBuild, {"_Data_Catalog - Build"}},
        {kCatalogShop, {"_Data_Catalog - Shop"}},
        {kGoals, {"_Data_Goals"}},
        {kShout, {"_Data_Shouts"}},
        {kEggNestMap, {"_Data_EggNestChestMap"}},
        {kDailyChests, {"_Data_DailyChests"}},
        {kTimedShop, {"_Data_TimedShop"}},
        {kSleepTime, {"_Data_SleepingTime"}},
        {kCinematics, {"_Data_Cinematics"}},
        {kEggBankDropRates, {"_Data_EggBankDropRates"}},
        {kEggBankContent, {"_Data_EggBankEggContent"}},
        {kEggBankMystery, {"_Data_EggBankMysteryItems"}},
        {kDailyQuests, {"_Data_DailyQuests"}},
        {kBilling, {"_Data_Billing"}},
        {kLootLists, {"_Data_Loot Lists", "_Data_Loot Lists - Event"}},
        {kLoot, {"_Data_Loot"}},
        {kBreeds, {"_Data_Breeds"}},
        {kSteamPoint, {"_Data_SteamPoint"}},
        {kCatalogGems, {"_Data_Catalog - Dragon Gems"}},
        {kWorkData, {"_Data_Work"}},
        {kOrder, {"_Data_Order"}},
        {kGold, {"_Data_Gold"}},
        {kGift, {"_Data_Gift"}},
        {kGoldShop, {"_Data_Gold_Shop"}},
        {KEventShop, {"_Data_Event_Shop"}},
        {kMagicPool, {"_Data_MagicPool"}},
        {kMagicAction, {"_Data_MagicAction"}},
        {kESCell, {"_Data_ESCellDefinitions"}},
        {HomeMusic, {"_Data_HomeMusic"}},
    };
    return tables;
}

const std::vector<std::string>& ExcelTextDatabase::ResourcesOf(std::string_view table) {
    return Tables().At(table);
}

std::string ExcelTextDatabase::GetGameConf(const std::string& resource) {
    if (SROptions::IsReadConfFilesFromPersistentDataPath()) {
        const std::string wanted = Files::Join(Files::Join(Places::Data(), "gameConf"), resource),
                          folder = Files::FolderOf(wanted), name = Files::NameOf(wanted);
        for (const std::string& file : Files::List(folder)) {
            if (file.substr(0, file.rfind('.')) != name) continue;
            std::string path = Files::Join(folder, file);
            LogInfo("读取配置文件: " + path);
            return Files::Read(path);
        }
        LogInfo("文件未找到，将使用游戏内置的配置文件。\n未找到的文件路径：" + wanted);
    }
    auto bytes = Resources::Load(resource, Resources::k_bytes);
    if (!bytes) throw Error("the packaged table " + resource + " is missing");
    return std::move(*bytes);
}

ExcelTextDatabase::ExcelTextDatabase(const std::vector<std::string>& resources) {
    // A catalogue lists the resources that replace one. Once one resource has a catalogue, only those
    // in catalogues are read.
    for (const std::string& name : resources) {
        auto catalog = Resources::Load(name + "_catalog", Resources::k_bytes);
        if (!catalog || catalog->empty()) continue;
        ByteReader reader(*catalog);
        for (int count = reader.Int32(); count > 0; --count) m_files.emplace_back(reader.SevenBitText());
    }
    if (m_files.empty()) m_files = resources;
}

bool ExcelTextDatabase::LoadNextFile() {
    while (m_fileId < m_files.size()) {
        m_row.m_cells.clear();  // they point into the old bytes
        m_bytes = GetGameConf(m_files[m_fileId++]);
        m_reader = ByteReader(m_bytes);
        bool isFirst = m_captions.IsEmpty();
        int count = m_reader.Count(uint32_t(m_reader.Int32()));
        for (int i = 0; i < count; ++i) {
            std::string_view caption = m_reader.SevenBitText();
            if (isFirst) m_captions.Add(std::string(caption), i);
        }
        m_rowsLeft = m_reader.Count(uint32_t(m_reader.Int32()));
        if (m_rowsLeft > 0) return true;
    }
    return false;
}

ExcelRow* ExcelTextDatabase::NextRow() {
    try {
        if (m_rowsLeft == 0 && !LoadNextFile()) return nullptr;
        --m_rowsLeft;
        ParseNextRow();
        return &m_row;
    } catch (const Error&) {
        std::string text = "加载Excel-Text Data 文件失败: \n" + m_files[m_fileId - 1];
        if (Build::IsDevelopment() && !m_row.m_cells.empty())
            text += "\n最近的一行数据是: " + m_row.ToString();
        LogError(text);
        throw;
    }
}

void ExcelTextDatabase::ParseNextRow() {
    m_row.m_captions = &m_captions;
    m_row.m_cells.resize(size_t(m_captions.Count()));
    for (ExcelCell& each : m_row.m_cells) each.PointTo({});
    m_row.m_sourceLine = m_reader.Int32();
    ExcelCell *cell = m_row.m_cells.data(), *end = cell + m_row.m_cells.size();
    auto check = [&](ptrdiff_t count) {
        if (count > end - cell) [[unlikely]]
            throw UnderflowError(fmt::format("row {} has more cells than columns", m_row.m_sourceLine));
    };
    for (int runs = m_reader.Int32(); runs > 0; --runs) {
        switch (uint8_t kind = m_reader.Byte()) {
            case k_emptyCells: {
                ptrdiff_t count = m_reader.Int32();
                check(count);
                cell += std::max<ptrdiff_t>(count, 0);
                break;
            }
            case k_text:
                check(1);
                (cell++)->PointTo(m_reader.SevenBitText());
                ++CreateStringCnt;
                break;
            case k_multiLine:
                throw FormatError(
                    fmt::format("转换excel表错误 当前行的数据[{}]不应该出现m类型的数据", m_row.m_sourceLine));
            default:
                throw FormatError(fmt::format("转换excel表错误 当前行的数据[{}]有未定义的格式{}",
                                              m_row.m_sourceLine, kind));
        }
    }
}

const ExcelCell& ExcelRow::operator[](std::string_view caption) const {
    const int* column = m_captions->Find(caption);
    if (!column) {
        std::string text = "Trying to access cell data for a column [" + std::string(caption) +
                           "] that wasn't in the sheet: ";
        ReportFault(text);
        throw RangeError(text);
    }
    return m_cells[size_t(*column)];
}

ExcelCell& ExcelRow::operator[](std::string_view caption) {
    return const_cast<ExcelCell&>(std::as_const(*this)[caption]);
}

std::string ExcelRow::ToString() const {
    int filled = 0;
    std::string text;
    for (const auto& [caption, column] : *m_captions) {
        const ExcelCell& cell = m_cells[size_t(column)];
        filled += cell.HasValue();
        std::string upper = caption;
        for (char& c : upper) c = c >= 'a' && c <= 'z' ? char(c - 32) : c;
        text += "[" + upper + ": " + cell.String() + "]";
    }
    return fmt::format("({} of {} filled){}", filled, m_captions->Count(), text);
}

UberDictionary<std::string, ExcelCell> ExcelTextDatabase::GetTwoColumnDictionary(
    std::string_view nameCaption, std::string_view valueCaption, std::string_view table) {
    UberDictionary<std::string, ExcelCell> values("columnDictionary",
                                                  "ExcelTextDatabase::GetTwoColumnDictionary()");
    for (const ExcelRow& row : ExcelTextDatabaseLoader(table)) {
        const ExcelCell &name = row[nameCaption], &value = row[valueCaption];
        if (name.HasValue() && value.HasValue())
            values.Add(name.String(), value);
        else if (name.HasValue())
            ReportFault("Herpaderp loading Global Variable [" + name.String() +
                        "]. The value cell in the data sheet is empty!");
        else if (value.HasValue())
            ReportFault("Herpaderp loading Global Variable. Variable name is empty, but value is set to [" +
                        value.String() + "]!");
    }
    return values;
}

Task<ExcelTable> ExcelTextDatabase::LoadExcel(std::string table) {
    ExcelTextDatabase database(ResourcesOf(table));
    ExcelTable all;
    while (const ExcelRow* row = database.NextRow()) {
        std::vector<std::string> cells;
        for (const ExcelCell& cell : row->GetData()) cells.push_back(cell.String());
        all.rows.push_back({row->SourceLine(), std::move(cells)});
        if (all.rows.size() % 1000 == 0) co_await NextFrame();
    }
    for (const auto& caption : database.m_captions) all.captions.push_back(caption.key);
    co_return all;
}

std::string ExcelTable::ToBytes() const {
    ByteWriter bytes;
    bytes.Value(int32_t(captions.size()));
    for (const std::string& caption : captions) bytes.SevenBitText(caption);
    bytes.Value(int32_t(rows.size()));
    for (const Row& row : rows) {
        ByteWriter runs;
        int count = 0;
        for (size_t i = 0; i < captions.size(); ++count) {
            size_t end = i;
            while (end < captions.size() && (end >= row.cells.size() || row.cells[end].empty())) ++end;
            if (end > i) {
                runs.Value(k_emptyCells);
                runs.Value(int32_t(end - i));
                i = end;
            } else {
                runs.Value(k_text);
                runs.SevenBitText(row.cells[i++]);
            }
        }
        bytes.Value(int32_t(row.sourceLine));
        bytes.Value(int32_t(count));
        bytes.Raw(runs.Bytes());
    }
    return bytes.Bytes();
}
