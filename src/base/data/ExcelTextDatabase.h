#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "data/ExcelCell.h"
#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "foundation/ByteReader.h"
#include "foundation/UberDictionary.h"

struct ExcelTable;

/// A row that is being read. It and its cells are valid until the next row is read.
class ExcelRow {
public:
    /// If the table lacks the caption, reports it to the developers and throws.
    const ExcelCell& operator[](std::string_view caption) const;
    ExcelCell& operator[](std::string_view caption);
    bool HasColumn(std::string_view caption) const { return m_captions->Contains(caption); }
    const std::vector<ExcelCell>& GetData() const { return m_cells; }
    int SourceLine() const { return m_sourceLine; }
    std::string ToString() const;  // "(2 of 3 filled)[ID: a][NAME: ][KIND: b]"

private:
    friend class ExcelTextDatabase;
    const Map<std::string, int>* m_captions = nullptr;
    std::vector<ExcelCell> m_cells;
    int m_sourceLine = 0;
};

/// Reads the rows of one designers' table, resource after resource. All use the captions of the first.
class ExcelTextDatabase {
public:
    // The tables of the game.
    static constexpr const char* Globals = "Globals";
    static constexpr const char* Dialogs = "DataDialogs";
    static constexpr const char* DialogsRERAR = "DataDialogsRerar";
    static constexpr const char* kLootTable = "LootTable";
    static constexpr const char* kCombos = "DataCombos";
    static constexpr const char* kObjectDefine = "Data_ObjectDef";
    static constexpr const char* kProjectiles = "Data_Projectiles";
    static constexpr const char* kMonsterDefine = "Data_MonsterDefine";
    static constexpr const char* kEnemyDefine = "Data_EnemyDefinitions";
    static constexpr const char* kEnemyScenarios = "Data_EnemyScenarios";
    static constexpr const char* kLevels = "DataLevels";
    static constexpr const char* kCatalogBuild = "DataCatalogBuild";
    static constexpr const char* kCatalogShop = "DataCatalogShop";
    static constexpr const char* kGoals = "DataGoals";
    static constexpr const char* kShout = "DataShouts";
    static constexpr const char* kEggNestMap = "EggNestChestMap";
    static constexpr const char* kDailyChests = "DailyChests";
    static constexpr const char* kTimedShop = "DataTimedShop";
    static constexpr const char* kSleepTime = "DataSleepingTime";
    static constexpr const char* kCinematics = "DataCinematics";
    static constexpr const char* kEggBankDropRates = "DataEggBankDropRates";
    static constexpr const char* kEggBankContent = "DataEggBankEggContent";
    static constexpr const char* kEggBankMystery = "DataEggBankMysteryItems";
    static constexpr const char* kDailyQuests = "DataDailyQuests";
    static constexpr const char* kBilling = "DataBilling";
    static constexpr const char* kLootLists = "DataLootLists";
    static constexpr const char* kLoot = "DataLoot";
    static constexpr const char* kBreeds = "DataBreeds";
    static constexpr const char* kSteamPoint = "DataSteamPoint";
    static constexpr const char* kCatalogGems = "DataCatalogDragonGems";
    static constexpr const char* kWorkData = "DataWork";
    static constexpr const char* kOrder = "DataOrder";
    static constexpr const char* kGold = "DataGold";
    static constexpr const char* kGift = "DataGift";
    static constexpr const char* kGoldShop = "DataGoldShop";
    static constexpr const char* KEventShop = "DataEventShop";
    static constexpr const char* kMagicPool = "DataMagicPool";
    static constexpr const char* kMagicAction = "DataMagicAction";
    static constexpr const char* kESCell = "ESCellDefinitions";
    static constexpr const char* HomeMusic = "HomeMusic";

    explicit ExcelTextDatabase(const std::vector<std::string>& resources);
    ExcelTextDatabase(const ExcelTextDatabase&) = delete;

    /// Returns the next row, or null at the end. Throws if data is damaged or a resource is missing.
    ExcelRow* NextRow();

    /// The resources that make up a table of the game; throws for an unknown name.
    static const std::vector<std::string>& ResourcesOf(std::string_view table);
    static const Map<std::string, std::vector<std::string>>& Tables();
    /// Reads a table of names and values.
    static UberDictionary<std::string, ExcelCell> GetTwoColumnDictionary(std::string_view nameCaption,
                                                                         std::string_view valueCaption,
                                                                         std::string_view table);
    /// The bytes of a packaged table.
    static std::string GetGameConf(const std::string& resource);
    /// Reads all rows of a table, a thousand per frame.
    static Task<ExcelTable> LoadExcel(std::string table);

    int CreateStringCnt = 0;  // number of cells with text read so far

private:
    bool LoadNextFile();
    void ParseNextRow();

    std::vector<std::string> m_files;
    size_t m_fileId = 0;
    std::string m_bytes;  // the resource being read; cells point into it
    ByteReader m_reader;
    int m_rowsLeft = 0;
    Map<std::string, int> m_captions;
    ExcelRow m_row;
};

/// The rows of a table: `for (const ExcelRow& row : ExcelTextDatabaseLoader("DataCombos"))`. Works only once.
class ExcelTextDatabaseLoader {
public:
    explicit ExcelTextDatabaseLoader(std::string_view table)
        : m_database(ExcelTextDatabase::ResourcesOf(table)) {}
    /// For resources that aren't part of a listed table.
    explicit ExcelTextDatabaseLoader(const std::vector<std::string>& resources) : m_database(resources) {}

    class Walk {
    public:
        explicit Walk(ExcelTextDatabase* database)
            : m_database(database), m_row(database ? database->NextRow() : nullptr) {}
        ExcelRow& operator*() const { return *m_row; }
        void operator++() { m_row = m_database->NextRow(); }
        bool operator!=(const Walk& end) const { return m_row != end.m_row; }

    private:
        ExcelTextDatabase* m_database;
        ExcelRow* m_row;
    };
    Walk begin() { return Walk(&m_database); }
    Walk end() { return Walk(nullptr); }
    int CreateStringCnt() const { return m_database.CreateStringCnt; }
    void ResetCreateStringCnt() { m_database.CreateStringCnt = 0; }

private:
    ExcelTextDatabase m_database;
};

/// The packaged form of a table, written by the packer.
struct ExcelTable {
    struct Row {
        int sourceLine;
        std::vector<std::string> cells;  // one for each caption
    };
    std::vector<std::string> captions;
    std::vector<Row> rows;

    std::string ToBytes() const;
};
