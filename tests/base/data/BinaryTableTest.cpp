#include <gtest/gtest.h>
#include <sys/stat.h>

#include "data/ExcelTextDatabase.h"
#include "data/FileUtils.h"
#include "data/RowReader.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "level/ConfigMgr.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "worldmap/DragonBreedLoader.h"

namespace {
template <class T>
std::string Packed(const T& value) {
    ByteWriter bytes;
    WritePacked(bytes, TypeOf<T>(), &value);
    return bytes.Bytes();
}

/// A package whose tables are copied to the player's folder.
struct BinaryTables : testing::Test {
    void SetUp() override {
        package = Places::Package();
        Places::SetPackage(Places::Data() + "/package");
        Files::MakeFolder(Places::Package() + "/lb");
        FileUtils::Instance()->SetVersion(7, 100);
        std::vector<std::pair<std::string, std::string>> levels;
        for (int i = 0; i < 13; ++i) {
            LevelData level;
            level.LevelID = "Level_" + std::to_string(i);
            level.MapVersion = -i;
            level.StartX = 1.5f;
            level.FreeCoinCountRange = RangeI{2, i};
            level.Parent = {"a", "b"};
            levels.emplace_back(level.LevelID, Packed(level));
        }
        Put("levels", TableFile::ToBytes(levels));
        Put("goals", TableFile::ToBytes(std::vector<std::pair<std::string, std::string>>{
                         {"Level_1", Packed(std::vector<GoalData>{{"Level_1", GoalChainID::NONE},
                                                                  {"Level_1", GoalChainID::C}})}}));
        Put("matchobjectspritedefs",
            TableFile::ToBytes(std::vector<std::pair<int, std::string>>{
                {0, Packed(std::vector<MatchObjectSpriteDefinition>{{"Flower_1", 3}})}}));
        Put("drawnobjectspriteconfigs", TableFile::ToBytes(std::vector<std::pair<int, std::string>>{}));
    }
    void TearDown() override { Places::SetPackage(package); }
    static void Put(const std::string& name, std::string_view bytes) {
        Files::Write(Places::Package() + "/lb/" + name + ".bytes", bytes);
        FileUtils::Instance()->RegisterPath("lb/" + name + ".bytes");
    }
    static void Copy() {
        Task<> copy = FileUtils::Instance()->TrySave2DataPath();
        for (int i = 0; i < 100 && !copy.IsDone(); ++i) RunFrame();
        copy.Result();
    }
    std::string package;
};
}  // namespace

TEST_F(BinaryTables, RecordsAreReadOnDemandOrInAdvance) {
    Copy();
    auto config = ConfigMgr::Instance();
    EXPECT_THROW(config->GetLevels(), InvalidOperation);
    config->Init();
    const LevelData* level = config->GetLevels().Get("Level_5");
    ASSERT_TRUE(level);
    EXPECT_EQ(level->MapVersion, -5);
    EXPECT_EQ(level->StartX, 1.5f);
    EXPECT_FALSE(level->StartY);
    EXPECT_EQ(level->FreeCoinCountRange, (RangeI{2, 5}));
    EXPECT_EQ(level->Parent, (std::vector<LevelName>{"a", "b"}));
    EXPECT_EQ(config->GetLevels().Get("Nowhere"), nullptr);

    std::vector<std::string> all{"Nowhere"};
    for (const auto& entry : config->GetLevels().Entries()) all.push_back(entry.key);
    Task<> read = config->LoadWorldMapLevel(all);
    for (int i = 0; i < 10; ++i) RunFrame();
    read.Result();
    Files::Delete(FileUtils::DataPath());
    EXPECT_EQ(config->GetLevels().Get("Level_5"), level);
    EXPECT_EQ(config->GetLevels().Get("Level_12")->MapVersion, -12);
}

TEST_F(BinaryTables, GoalsAndSpritesAreReadInGroups) {
    Copy();
    auto config = ConfigMgr::Instance();
    config->Init();
    ASSERT_EQ(config->GetGoalsByLevelID("Level_1")->size(), 2u);
    EXPECT_EQ(config->GetGoalsByLevelID("Level_1")->at(0).Chain, GoalChainID::NONE);
    EXPECT_EQ(config->GetGoalsByLevelID("Level_2"), nullptr);
    auto& sprites = config->GetMatchObjectSpriteDefs();
    EXPECT_THROW(sprites.GetById("Flower_1"), RangeError);
    sprites.GetDefaultArray();
    EXPECT_EQ(sprites.GetById("Flower_1").ToString(), "{ PrefabId:Flower_1,SpriteIndex:3,}");
    SpriteTable<MatchObjectSpriteDefinition> all("matchobjectspritedefs");
    all.LoadAll([](int, const auto&) {});
    EXPECT_TRUE(all.ContainsKey("Flower_1")) << "however its group was read";
}

TEST_F(BinaryTables, StarsOfOrdinaryLevelsAreGoalsOutsideChains) {
    Copy();
    ConfigMgr::Instance()->Init();
    EXPECT_EQ(ConfigMgr::Instance()->GetTotalStarsPossible(), 1);
}

TEST_F(BinaryTables, ObjectsShowTheirIconOrTheHeadOfTheirBreed) {
    auto put = [](const char* name, std::string_view bytes) {
        Files::MakeFolder(Files::FolderOf(Places::Package() + "/" + name));
        Files::Write(Places::Package() + "/" + name, bytes);
    };
    ExcelTable breeds{{"Breed Chain ID", "Image", "Sort", "Rarity", "Hidden"},
                      {{2, {"Chain/Moor", "Moor", "1", "Rare", "1"}},
                       {3, {"Chain/Bog", "", "", "", ""}},
                       {4, {"Chain/Grass", "Grass", "9", "", ""}},
                       {5, {"Chain/Mist", "Mist", "-1", "", ""}}}};
    put("_Data_Breeds.bytes", breeds.ToBytes());
    put("config/MatchObjectSpriteConfig.json", R"({"sprites": ["i/0", "i/1", "i/2", "i/flower"]})");
    put("Dragon_1.node", R"({"SpriteRenderer": {"sprite": "i/dragon"}})");
    put("Icon/Moor.node", R"({"children": [{"name": "Head", "SpriteRenderer": {"sprite": "i/head"}}]})");
    Copy();
    ConfigMgr::Instance()->Init();
    DragonBreedLoader::Load();
    EXPECT_EQ(DragonBreedLoader::S().breeds.Count(), 4);
    EXPECT_EQ(DragonBreedLoader::S().HeadList.Count(), 2);
    EXPECT_EQ(DragonBreedLoader::S().HeadList[0].id, "Chain/Grass") << "visible breeds come first";
    EXPECT_FALSE(DragonBreedLoader::S().HeadList[0].isHidden);
    EXPECT_TRUE(DragonBreedLoader::S().HeadList[1].isHidden);
    EXPECT_EQ(DragonBreedLoader::GetChainIDByImg("Moor"), "Chain/Moor");

    MatchObjectDefinition dragon, flower;
    dragon.m_locKey_Chain = "Chain/Moor";
    MatchObjectDefinition::S().Definitions.Add("Dragon_1", &dragon);
    MatchObjectDefinition::S().Definitions.Add("Flower_1", &flower);
    bool isFromList = true;
    EXPECT_EQ(PrefabDB::GetSpriteFromSpriteReference("Dragon_1", false, &isFromList)->Name(), "i/dragon");
    EXPECT_FALSE(isFromList);
    EXPECT_EQ(PrefabDB::GetSpriteFromSpriteReference("Dragon_1", true)->Name(), "i/head");
    EXPECT_EQ(PrefabDB::GetSpriteFromSpriteReference("Flower_1", false, &isFromList)->Name(), "i/flower");
    EXPECT_TRUE(isFromList);
    dragon.IsEgg = true;
    EXPECT_EQ(PrefabDB::GetSpriteFromSpriteReference("Dragon_1", true)->Name(), "i/dragon");
}

TEST_F(BinaryTables, AreCopiedOncePerBuild) {
    Copy();
    std::string copied = FileUtils::Instance()->GetFilePath("lb/goals.bytes");
    ASSERT_NE(copied, "");
    Files::Write(copied, "mine");
    Copy();
    EXPECT_EQ(Files::Read(copied), "mine");
    FileUtils::Instance()->SetVersion(7, 101);
    Copy();
    EXPECT_NE(Files::Read(copied), "mine");
    FileUtils::Instance()->SetVersion(8, 101);
    Copy();
    EXPECT_FALSE(Files::Exists(copied));

    // A failed copy leaves no mark, so the next start tries again.
    LogCapture log;
    Files::Delete(Places::Package() + "/lb/levels.bytes");
    FileUtils::Instance()->SetVersion(9, 101);
    Copy();
    EXPECT_TRUE(log.Has("加载文件失败:"));
    EXPECT_TRUE(log.Has("urlPath:" + Places::Package() + "/lb/levels.bytes"));
    EXPECT_FALSE(Files::Exists(FileUtils::DataPath() + "/Ver9/BuildTime"));
}

TEST_F(BinaryTables, MissingFilesAreReportedWhenARecordIsRequested) {
    Copy();
    ConfigMgr::Instance()->Init();
    std::string path = FileUtils::Instance()->GetFilePath("lb/levels.bytes");
    LogCapture log;
    Files::Delete(path);
    ASSERT_EQ(mknod(path.c_str(), S_IFSOCK | 0600, 0), 0);  // it exists, but can't be opened
    EXPECT_FALSE(ConfigMgr::Instance()->GetLevels().Get("Level_3"));
    EXPECT_TRUE(log.Has("LoadData 文件不存在:" + path));
    Files::Delete(path);
    Files::Delete(Places::Package() + "/lb/levels.bytes");
    EXPECT_FALSE(ConfigMgr::Instance()->GetLevels().Get("Level_3"));
    EXPECT_TRUE(log.Has("LoadData 未找到文件路径:levels"));
}

TEST(TableNumbers, MustHaveFourBytes) {
    int64_t whole = 5;
    double fraction = 0.5;
    EXPECT_THROW(Packed(whole), InvalidOperation);
    int16_t small = 5;
    EXPECT_THROW(ReadCell(ExcelCell("5"), TypeOf<int16_t>(), &small), InvalidOperation);
    EXPECT_THROW(Packed(fraction), InvalidOperation);
    EXPECT_THROW(ReadCell(ExcelCell("5"), TypeOf<double>(), &fraction), InvalidOperation);
}

TEST_F(BinaryTables, DamagedFilesCauseAnError) {
    Copy();
    std::string file = FileUtils::Instance()->GetFilePath("lb/levels.bytes"), levels = Files::Read(file);
    for (size_t size = 0; size < levels.size(); ++size) {
        Files::Write(file, levels.substr(0, size));
        auto config = Make<ConfigMgr>();
        try {
            config->Init();
            config->GetLevels().Get("Level_12");
            ADD_FAILURE() << size;
        } catch (const Error&) {
        }
    }
}
