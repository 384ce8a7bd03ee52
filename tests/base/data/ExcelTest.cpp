#include <gtest/gtest.h>

#include "core/app/SROptions.h"
#include "core/game/TableValues.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "foundation/GlobalHelpers.h"

namespace {
ENUM(Color_, NONE, RED)

struct Excel : testing::Test {
    void SetUp() override {
        package = Places::Package();
        Places::SetPackage(Places::Data());
    }
    void TearDown() override { Places::SetPackage(package); }
    static void Put(const std::string& name, std::string_view bytes) {
        Files::Write(Places::Package() + "/" + name + ".bytes", bytes);
    }
    static std::string Read(const std::vector<std::string>& names) {
        std::string text;
        for (const ExcelRow& row : ExcelTextDatabaseLoader(names)) text += row["Id"].String() + ";";
        return text;
    }
    std::string package;
};
const ExcelTable k_first{{"Id", "Name", "Kind"}, {{2, {"a", "", "b"}}, {3, {"c", "x", ""}}}};
const ExcelTable k_second{{"Id", "Name", "Kind"}, {{2, {"d"}}}};
}  // namespace

TEST_F(Excel, SeveralResourcesAreReadAsOneTable) {
    Put("one", k_first.ToBytes());
    Put("none", ExcelTable{{"Id"}, {}}.ToBytes());
    Put("two", k_second.ToBytes());
    EXPECT_EQ(Read({"one", "none", "two"}), "a;c;d;");
    EXPECT_EQ(Read({"none"}), "");
    ExcelTextDatabaseLoader counted(std::vector<std::string>{"one", "two"});
    for (const ExcelRow& row : counted)
        if (row["Id"].View() == "a") counted.ResetCreateStringCnt();
    EXPECT_EQ(counted.CreateStringCnt(), 3) << "for c, x and d";
    EXPECT_THROW(Read({"missing"}), Error);
    for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{"one"})) {
        EXPECT_EQ(row.ToString(), "(2 of 3 filled)[ID: a][NAME: ][KIND: b]");
        EXPECT_TRUE(row.HasColumn("Kind"));
        EXPECT_THROW(row["Size"], RangeError);
        break;
    }
    ByteWriter catalog;
    catalog.Value(int32_t(1));
    catalog.SevenBitText("two");
    Put("one_catalog", catalog.Bytes());
    EXPECT_EQ(Read({"one", "none"}), "d;");
}

TEST_F(Excel, ALongTableIsReadOverSeveralFrames) {
    ExcelTable table{{"Id", "Name"}, {}};
    for (int i = 0; i < 1500; ++i) table.rows.push_back({i, {"row", std::to_string(i)}});
    Put("_Data_Combos", table.ToBytes());
    Task<ExcelTable> all = ExcelTextDatabase::LoadExcel(ExcelTextDatabase::kCombos);
    EXPECT_FALSE(all.IsDone());
    RunFrame();
    RunFrame();
    ASSERT_TRUE(all.IsDone());
    EXPECT_EQ(all.Result().ToBytes(), table.ToBytes());
}

TEST_F(Excel, DevelopersCanReplaceAPackagedTable) {
    Put("one", k_first.ToBytes());
    Files::MakeFolder(Places::Data() + "/gameConf");
    Files::Write(Places::Data() + "/gameConf/one.txt", k_second.ToBytes());
    EXPECT_EQ(Read({"one"}), "a;c;");
    SROptions::SetReadConfFilesFromPersistentDataPath(true);
    EXPECT_EQ(Read({"one"}), "d;");
    Files::MakeFolder(Places::Data() + "/gameConf/Levels");
    Files::Write(Places::Data() + "/gameConf/Levels/Level_Home.bytes", "a map");
    EXPECT_EQ(ExcelTextDatabase::GetGameConf("Levels/Level_Home"), "a map");
}

TEST_F(Excel, AnUnreadableTableReportsTheLastRowThatWasRead) {
    std::string bytes = k_first.ToBytes();
    Put("one", bytes.substr(0, bytes.size() - 3));
    LogCapture log;
    EXPECT_THROW(Read({"one"}), Error);
    EXPECT_TRUE(log.Has(
        "加载Excel-Text Data 文件失败: \none\n最近的一行数据是: (2 of 3 filled)[ID: c][NAME: x][KIND: ]"))
        << log.Text();
}

TEST_F(Excel, DamagedDataCausesAnError) {
    std::string bytes = k_first.ToBytes();
    for (size_t size = 0; size < bytes.size(); ++size) {
        Put("one", bytes.substr(0, size));
        EXPECT_THROW(Read({"one"}), Error) << size;
    }
    // Any bytes must end quickly, with an error or a table.
    for (int seed = 0; seed < 500; ++seed) {
        GlobalHelpers::SeedRandom(uint32_t(seed));
        std::string random = bytes;
        for (int i = 0; i < 4; ++i)
            random[size_t(GlobalHelpers::RandomInt(0, int(random.size()) - 1))] =
                char(GlobalHelpers::RandomInt(0, 255));
        Put("one", random);
        try {
            Read({"one"});
        } catch (const Error&) {
        }
    }
    size_t run = bytes.find(
        "\x01\x01"
        "a");
    for (auto [kind, text] :
         {std::pair('\x02', "[2]不应该出现m类型"), std::pair('\x07', "[2]有未定义的格式7")}) {
        bytes[run] = kind;
        Put("one", bytes);
        try {
            Read({"one"});
            FAIL();
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(text), std::string::npos);
        }
    }
}

TEST_F(Excel, CellsConvertToEachType) {
    for (const char* text : {"X", "x", "True", "T", "1"}) EXPECT_TRUE(ExcelCell(text).Bool()) << text;
    for (const char* text : {"yes", "0", "false", ""}) EXPECT_FALSE(ExcelCell(text).Bool()) << text;
    EXPECT_EQ(ExcelCell("3").RangeI(), (RangeI{3, 3}));
    EXPECT_EQ(ExcelCell("5,2").RangeI(), (RangeI{5, 2}));
    EXPECT_EQ(ExcelCell("0.5, 2").RangeF(), (RangeF{0.5, 2}));
    for (const char* text : {"", "1,2,3", "5,"}) EXPECT_FALSE(ExcelCell(text).RangeI()) << text;
    EXPECT_EQ(ExcelCell("a, b,,c ").StringArray(), (std::vector<std::string>{"a", "b", "", "c"}));
    EXPECT_EQ(ExcelCell(" a b, c ").StringNoSpaces(), "ab,c");
    EXPECT_EQ(ExcelCell(" -12 ").Int32(), -12);
    EXPECT_EQ(ExcelCell("1.5").Float(), 1.5f);
    EXPECT_EQ(ExcelCell("RED").Enum<Color_>(), Color_::RED);
    LogCapture log;
    EXPECT_EQ(ExcelCell("12a").Int32(), 0);
    EXPECT_TRUE(log.Has("尝试转换Int32:\n[12a\n 表头:(unknown)\n]."));
}

TEST_F(Excel, NamesAndValuesBecomeADictionary) {
    Put("_Data_Globals",
        ExcelTable{{"Variable", "Value"}, {{2, {"a", "1"}}, {3, {"", ""}}, {4, {"b", ""}}}}.ToBytes());
    auto values = ExcelTextDatabase::GetTwoColumnDictionary("Variable", "Value", "Globals");
    EXPECT_EQ(values.Count(), 1);
    EXPECT_EQ(values["a"].Int32(), 1);
    EXPECT_THROW(ExcelTextDatabaseLoader("Nothing"), RangeError);
}

TEST_F(Excel, OnlyGlobalsWithADefaultMayBeMissing) {
    ExcelTable table{{"Variable", "Value"}, {}};
    for (const FieldInfo& field : FieldsOf<TableValues>().All())
        if (field.required) table.rows.push_back({2, {field.name, "1"}});
    ExcelTable shorter = table;
    shorter.rows.pop_back();
    Put("_Data_Globals", shorter.ToBytes());
    EXPECT_THROW(TableValues::Load(), RangeError);
    Put("_Data_Globals", table.ToBytes());
    LogCapture log;
    TableValues::Load();
    EXPECT_EQ(TableValues::Get().ForbiddenHarvestVezPower, 1);
    EXPECT_EQ(TableValues::Get().EggStorage_MaxRow, 100);
    EXPECT_TRUE(log.Has("Globals表没有配置属性EggStorage_MaxRow使用默认值:100"));
}
