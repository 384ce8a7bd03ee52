#include <gtest/gtest.h>
#include <sys/stat.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "board/grid/MapFile.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "tests/Programs.h"

namespace {
struct Packing : testing::Test {
    std::string content = Files::Join(Places::Data(), "content"),
                package = Files::Join(Places::Data(), "package");

    void Put(const std::string& file, std::string_view text) {
        std::string path = Files::Join(content, file);
        Files::MakeFolder(Files::FolderOf(path));
        Files::Write(path, text);
    }
    /// Runs the packer, and returns its messages without the content's folder.
    std::string Pack(const std::string& option = "") {
        std::string command = "\"" + ProgramPath("packer") + "\" " + option + " '" + content + "' '" +
                              package + "' 2>&1",
                    text;
        FILE* pipe = popen(command.c_str(), "r");
        char buffer[4096];
        while (size_t got = fread(buffer, 1, sizeof buffer, pipe)) text.append(buffer, got);
        status = pclose(pipe);
        for (size_t at; (at = text.find(content + "/")) != text.npos;) text.erase(at, content.size() + 1);
        return text;
    }
    int status = 0;
};
constexpr const char* k_square =
    R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 -30 20 40" width="20" height="40" data-stretch="1 2 3 4">)"
    R"(<path d="M-10-30h20v40h-20z" fill="#f00"/></svg>)";
}  // namespace

TEST_F(Packing, DrawsFoldersIntoAtlases) {
    Put("pictures/board/a.svg", k_square);
    Put("pictures/board/b.svg", std::string("<?xml version=\"1.0\"?>\n<!-- from Inkscape -->\n") + k_square);
    EXPECT_EQ(Pack(), "");
    Json atlas = Json::Parse(Files::Read(package + "/streaming/bindAB/pack_high/board.json"));
    const Json& sprite = atlas["sprites"]["a"];
    EXPECT_EQ(sprite["pivot"].Text(), "[0.5,0.25]");
    EXPECT_EQ(sprite["borders"].Text(), "[1.0,2.0,3.0,4.0]");
    EXPECT_TRUE(Files::Read(package + "/streaming/bindAB/pack_low/board.png").starts_with("\x89PNG"));
    Json sheet = Json::Parse(Files::Read(package + "/board_sprites.node"));
    EXPECT_EQ(sheet["children"][1]["SpriteRenderer"]["sprite"].AsText(), "board/b");
    Files::Delete(content + "/pictures/board/a.svg");
    EXPECT_EQ(Pack(), "");
    atlas = Json::Parse(Files::Read(package + "/streaming/bindAB/pack_high/board.json"));
    EXPECT_FALSE(atlas["sprites"].Has("a"));
    EXPECT_TRUE(atlas["sprites"].Has("b"));
}

/// As in ReportsTyposWithTheirPositions. Otherwise, the other package's pictures would look up to date.
TEST_F(Packing, LeavesPicturesBehindLinksAlone) {
    namespace fs = std::filesystem;
    Put("pictures/board/a.svg", k_square);
    EXPECT_EQ(Pack(), "");
    fs::path link = package + "/streaming/bindAB/pack_high/board.png", other = Places::Data() + "/other.png";
    fs::rename(link, other);
    fs::create_symlink(other, link);
    fs::file_time_type time = fs::last_write_time(other);
    Put("pictures/board/a.svg", std::string(k_square) + "<!-- looks the same -->");
    EXPECT_EQ(Pack(), "");
    EXPECT_EQ(fs::last_write_time(other), time);
    EXPECT_GT(fs::last_write_time(link), time);
}

TEST_F(Packing, KeepsPicturesForTheServerAndTheDesktopSeparate) {
    Put("pictures/announcements/a.svg", k_square);
    Put("pictures/desktop/b.svg", k_square);
    EXPECT_EQ(Pack(), "");
    for (const char* file : {"/events/a.png", "/desktop/b.png"}) {
        std::optional<Image> picture = Image::Decode(Files::TryRead(package + file).value_or(""));
        ASSERT_TRUE(picture) << file;
        EXPECT_EQ(picture->Height(), 40) << file;
    }
}

TEST_F(Packing, DrawsAnOlderPictureThatReplacesAnother) {
    Put("older.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 7"/>)");
    Put("pictures/desktop/a.svg", k_square);
    EXPECT_EQ(Pack(), "");
    std::filesystem::rename(content + "/older.svg", content + "/pictures/desktop/a.svg");
    EXPECT_EQ(Pack(), "");
    EXPECT_EQ(Image::Decode(Files::Read(package + "/desktop/a.png"))->Height(), 7);
}

TEST_F(Packing, DrawsAPictureAgainIfItWasSavedMeanwhile) {
    std::string file = content + "/pictures/desktop/a.svg";
    Files::MakeFolder(Files::FolderOf(file));
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    std::thread artist([&] {
        constexpr std::chrono::milliseconds k_pause(30);  // the system's clock for files has coarse steps
        std::ofstream early(file);                        // waits until the packer reads the picture
        std::this_thread::sleep_for(k_pause);
        Files::Delete(file);
        Put("pictures/desktop/a.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 7"/>)");
        std::this_thread::sleep_for(k_pause);
        early << k_square;
    });
    EXPECT_EQ(Pack(), "");
    std::fstream reader(file);  // if the packer failed before it read the picture, the artist still waits
    artist.join();
    EXPECT_EQ(Image::Decode(Files::Read(package + "/desktop/a.png"))->Height(), 40);
    EXPECT_EQ(Pack(), "");
    EXPECT_EQ(Image::Decode(Files::Read(package + "/desktop/a.png"))->Height(), 7);
}

TEST_F(Packing, ReportsThePositionOfEachMistake) {
    Put("pictures/board/a.svg", "<svg>");
    Put("templates/x.json",
        "{\n  // a comment\n  \"A\": {},\n  \"B\": {\"children\": [\n    {\"name\": \"Kid\",\n     "
        "\"Buton\": {}}]}\n}");
    Put("templates/y.json", "{\"A\": {}, /* another */ \"C\": {\"extends\": \"D\"}}");
    std::string text = Pack();
    EXPECT_NE(status, 0);
    for (const char* line :
         {"pictures/board/a.svg:1:1: the picture has no viewBox",
          "templates/x.json:6:6: Buton: no such component", "templates/y.json:1:2: the template is also in",
          "templates/y.json:1:42: there is no template D"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
    EXPECT_EQ(Pack(), text) << "until they are corrected";
}

TEST_F(Packing, DrawsADamagedPictureOnceItIsCorrected) {
    namespace fs = std::filesystem;
    Put("pictures/board/a.svg", "<svg>");
    fs::last_write_time(content + "/pictures/board/a.svg",
                        fs::file_time_type::clock::now() + std::chrono::hours(1));
    EXPECT_NE(Pack(), "");
    Put("pictures/board/a.svg", k_square);  // with an earlier time than before, like a restored backup
    EXPECT_EQ(Pack(), "");
    Json atlas = Json::Parse(Files::Read(package + "/streaming/bindAB/pack_high/board.json"));
    EXPECT_TRUE(atlas["sprites"].Has("a"));
}

TEST_F(Packing, ThePartsOfASceneMayReferToEachOther) {
    Put("scenes/Yard.json", R"([{"name": "Word", "UiLabel": {}},
                                {"name": "Wait", "LoadingPanel": {"Label_Loading": "/Word"}}])");
    EXPECT_EQ(Pack(), "");
    Put("scenes/Yard.json", R"([{"name": "Wait", "LoadingPanel": {}}])");
    EXPECT_NE(Pack().find("LoadingPanel.Label_Loading: the reference is not set"), std::string::npos);
}

TEST_F(Packing, ChecksTablesByTheirFieldLists) {
    Put("tables/_Data_Chores.csv", "Id,Name\n1,\"a, b\"\n,\n2,c\n");
    Put("tables/lb/matchobjectspritedefs.csv", "PrefabId,SpriteIndex\nFlower_1,3\nFlower_2,x\n");
    Put("tables/lb/drawnobjectspriteconfigs.csv", "SpriteId\nFlower_1\n");
    std::string text = Pack();
    EXPECT_NE(text.find("tables/lb/matchobjectspritedefs.csv:3:2: x is no number"), text.npos) << text;
    EXPECT_NE(text.find("drawnobjectspriteconfigs.csv:1:1: the caption SpriteIndex is missing"), text.npos)
        << text;
    EXPECT_NE(Files::Read(package + "/_Data_Chores.bytes").find("a, b"), std::string::npos);
}

TEST_F(Packing, SaysFirstThatASpreadsheetSavedATableInAnotherWay) {
    Put("tables/_Data_Shouts.csv", "Category;Loc Key\r\nHi;Script/A\r\n");
    std::string end = "\n1 problem in " + content + "\nthe rest was not checked\n";
    EXPECT_EQ(Pack(), "tables/_Data_Shouts.csv:1:1: save the table with commas between its cells" + end);
    Put("terms/Script.csv", "Term,en,de\r\nA,Nice,Sch\xf6n\r\n");
    EXPECT_EQ(Pack(), "terms/Script.csv:2:3: save the table in UTF-8" + end);
}

TEST_F(Packing, JoinsTheSheetsOfATable) {
    Put("tables/_Data_Loot Tables/Captions.csv", "Loot Table Name\nChance 1\nChance 2\n");
    Put("tables/_Data_Loot Tables/Farm.csv", "Chance 1,Loot Table Name\n0.5,Weeds\n0.2,Seeds\n");
    Put("tables/_Data_Loot Tables/Harbour.csv", "Loot Table Name,Chance 2\nNets,1\n");
    Put("tables/_Data_Loot Tables - Event.csv",
        "Loot Table Name,Chance 1,Chance 2\nWeeds,0.5\nSeeds,0.2\nNets,,1\n");
    EXPECT_EQ(Pack(), "");
    auto rows = [&](const char* table) {  // without their line numbers
        std::string text;
        Places::SetPackage(package);
        for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{table}))
            text += row.ToString();
        return text;
    };
    EXPECT_EQ(rows("_Data_Loot Tables"), rows("_Data_Loot Tables - Event"));

    Put("tables/_Data_Loot Tables/Harbour.csv", "Loot Table Name,Chance 3\nSeeds,1\n");
    std::string text = Pack();
    for (const char* line : {"Harbour.csv:1:2: there is no caption Chance 3 in Captions.csv",
                             "Harbour.csv:2:1: Seeds is also in Farm.csv"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
}

TEST_F(Packing, FindsUnknownNamesInTables) {
    std::string captions;
    for (const FieldInfo& field : FieldsOf<MatchObjectDefinition>().All()) captions += field.name + "\n";
    Put("tables/_Data_Object Definitions/Captions.csv", captions);
    Put("tables/_Data_Object Definitions/Things.csv",
        "Prefab,Harvest Loot,On Tap: InterceptTap,On Created: Custom Function\n"
        "Seed,Seed,NeighborHealerActivate,\n"
        "Tree,Sead,CustomCall_Nobody,\"NeighborHealerActivate, Nobody\"\n");
    Put("tables/_Data_Globals.csv", "Variable,Value\nInactivationMatchObjectDefinition,Sead\n");
    std::string text = Pack();
    for (const char* line :
         {"Things.csv:3:2: there is no loot table or object Sead",
          "Things.csv:3:3: there is no behaviour CustomCall_Nobody",
          "Things.csv:3:4: there is no behaviour Nobody", "_Data_Globals.csv:2:2: there is no object Sead"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
    EXPECT_EQ(text.find("Things.csv:2:2"), text.npos) << text;
    EXPECT_EQ(text.find("Things.csv:2:3"), text.npos) << text;
}

TEST_F(Packing, ListsWhatTheContentDoesNotUse) {
    Put("tables/_Data_Shouts.csv", "Category,Loc Key\nHi,\n");
    Put("tables/_Data_Gold.csv", "Cindle ID,ConditionFunction\nPurse,NeighborHealerActivate\n");
    std::string text = Pack("--unused");
    EXPECT_NE(text.find("_Data_Shouts: no row fills \"Loc Key\"\n"), text.npos) << text;
    EXPECT_NE(text.find("no row names the behaviour CustomCall_TapMonument\n"), text.npos) << text;
    for (const char* used : {"\"Category\"", "behaviour NeighborHealerActivate"})
        EXPECT_EQ(text.find(used), text.npos) << text;
}

TEST_F(Packing, ChecksTermsAgainstTheEnglishText) {
    Put("terms/Script.csv",
        "Term,en,de,fr\nA,{0} eggs,{0} Eier von {1},Des œufs\nB,,Nest\nA,x,\n"
        "C,[b02e36]No[-],[b02e36]Nein[-],[b02e36]Certainement pas[-]\nD,Lamp,Lampe,Lampe \U00012000\n"
        "E,1000,1,1000\n,,,\nF ,Oak,Eiche,Chêne\n");
    std::string text = Pack();
    for (const char* cell : {"2:3", "2:4"})
        EXPECT_NE(text.find(std::string(cell) + ": other placeholders or marks than in English"), text.npos)
            << text;
    EXPECT_NE(text.find("terms/Script.csv:5:4: much longer than in English and German"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:6:4: no font can write \U00012000"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:7:3: another number than in English"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:9:1: \"F \" has an invisible blank"), text.npos) << text;
    EXPECT_EQ(text.find("terms/Script.csv:8:"), text.npos) << "a spreadsheet's empty row\n" << text;
    EXPECT_NE(text.find("missing translations: 4"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:3:2: the English text is missing"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:4:1: the term A is there twice"), text.npos) << text;

    // Otherwise, all texts of the language would count as missing, without a cause.
    Put("terms/Script.csv", "Term,en,de ,\nA,Lamp,Lampe,\n");
    text = Pack();
    for (const char* line : {"1:3: \"de \" has an invisible blank", "1:4: a caption must occur exactly once"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
}

TEST_F(Packing, AcceptsOnlyLevelsWhoseTilesExist) {
    Put("templates/x.json", R"({"Cell_A": {"Cell": {}}, "Flower": {}})");
    Put("levels/tilesets/Land.json",
        R"({"a": {"id": 3, "prefab": "Cell_A"}, "f": {"id": 0, "prefab": "Flower"},
                                         "fog": {"id": 5, "Fog": "A"}})");
    Put("levels/Good.json",
        R"({"tilesets": ["Land"], "signs": {"a": "a", "F": "fog"}, "Ground": ["a ", "aa"], "Fog": [" F", ""]})");
    Put("levels/Again.json", R"({"sameAs": "Good"})");
    EXPECT_EQ(Pack(), "");
    MapFile map = MapFile::Read(Files::Read(package + "/Levels/Again.bytes"));
    ASSERT_EQ(map.layers.size(), 2u);
    EXPECT_EQ(map.layers[0].gids, (std::vector<int32_t>{4, 0, 4, 4}));
    EXPECT_EQ(map.layers[1].gids, (std::vector<int32_t>{0, 6, 0, 0}));

    Put("levels/tilesets/Worse.json",
        R"({"a": {"id": 1, "prefab": "Nothing"}, "b": {"id": 1, "Fog": "Z9"}})");
    Put("levels/Bad.json", R"({"tilesets": ["Land", "Sea"], "signs": {"a": "a", "f": "f", "x": "y"},
                               "Ground": ["af", "a?"], "Death": [" a"], "Sky": []})");
    Put("levels/Lost.json", R"({"sameAs": "Nowhere"})");
    std::string text = Pack();
    for (const char* line :
         {"Worse.json:1:17: there is no template Nothing", "the tile needs an id of its own",
          "there is no fog group Z9", "there is no tileset Sea", "there is no tile y",
          "levels/Bad.json:2:43: place 2: the tile's template is no cell",
          "levels/Bad.json:2:49: place 2: there is no sign ?", "the layer needs 2 rows",
          "there is no layer Sky", "there is no map Nowhere"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
}

TEST_F(Packing, FindsMissingTextsSoundsAndEffects) {
    Put("effects/all.json", R"({"ParticleRoot_Puff": {"ParticleSystem": {}}})");
    Put("terms/Script.csv", "Term,en\nName_0,Fern\nOkay,Okay\n");
    Put("terms/BadWords.txt", "# unkind\nbad\n\nworse\n");
    for (const char* sound : {"tick", "drop_1", "drop_2", "drop_heavy"})
        Put(std::string("sounds/short/") + sound + ".ogg", "OggS");
    Put("sounds/music/Song.ogg", "OggS");
    Put("sounds/sounds.csv",
        "Name,Sounds\nSFX_Tap,tick\nSFX_Bundle_Taps,tick tick\nSFX_Tap,tock\nSFX_Two,tick tick\n"
        "SFX_Climb,tick>\nSFX_Turn,drop+,x\n");
    Put("../src/Game.cpp",
        "Get(\"Script/Okay\"); Get(\"Script/Okey\");\nGet(\"Script/Name_\" + n); Get(\"Scripts/Other\");\n"
        "Play(\"SFX_Tap\"); Play(\"SFX_Bundle_Taps\"); Play(\"SFX_Tip\");\n"
        "Show(\"ParticleRoot_Puff\", \"ParticleRoot_Paff\");\n");
    Put("scenes/One.json", "[{\"name\": \"Script/Nobody\"}]");
    std::string text = Pack();
    for (const char* line :
         {"Game.cpp:1:25: there is no term Script/Okey\n", "Game.cpp:3:48: there is no sound SFX_Tip\n",
          "Game.cpp:4:27: there is no effect ParticleRoot_Paff\n",
          "scenes/One.json:1:11: there is no term Script/Nobody\n",
          "sounds/sounds.csv:4:1: SFX_Tap is there twice\n",
          "sounds/sounds.csv:4:2: there is no sound tock\n",
          "sounds/sounds.csv:5:2: a bundle has sounds, anything else has one\n",
          "sounds/sounds.csv:6:2: there is no sound tick>\n"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
    EXPECT_NE(text.find("8 problems"), text.npos) << text;
    EXPECT_EQ(Files::Read(package + "/BadWords.txt"), "bad\r\nworse\r\n");
    Json clips = Json::Parse(Files::Read(package + "/sounds.json"))["clips"];
    EXPECT_EQ(clips["Song"].Text(), R"({"files":["sounds/Song.ogg"],"climbs":false,"sinksMusic":false})");
    EXPECT_EQ(clips["SFX_Turn"].Text(),
              R"({"files":["sounds/drop_1.ogg","sounds/drop_2.ogg"],"climbs":false,"sinksMusic":true})");
}

namespace {
struct Typo {
    const char *file, *text, *typo, *problem;
    const char* reportedIn = nullptr;  // if null, the problem is reported at the typo
};
const Typo k_typos[] = {
    {"tables/_Data_Combos.csv", "Flower_1,Flower_2", "Flower_1,Flower_22",
     "no loot table or object Flower_22"},
    {"tables/_Data_Loot Tables.csv", "Loot_Firsts,Flower_1", "Loot_Firsts,Flowr_1", "object Flowr_1"},
    {"tables/_Data_Loot.csv", "Life_Orb_3", "Life_Orb_33", "there is no object Life_Orb_33"},
    {"tables/_Data_Gold.csv", "Product_Purse", "Product_Prse", "there is no template Product_Prse"},
    {"tables/_Data_Catalog - Dragon Gems.csv", "Subscription,", "Subscripton,", "Subscripton says nothing"},
    {"tables/_Data_Shouts.csv", "UserDirect,", "UserDirct,", "there is no UserDirct in ShoutCategoryID"},
    {"tables/_Data_MagicAction.csv", "IsESUnlocked", "IsESUnlockd", "not IsESUnlockd"},
    {"tables/_Data_MagicPool.csv", "21600", "216oo", "216oo is no number"},
    {"tables/_Data_Event_Shop.csv", "Level_Event_Toys", "Level_Event_Tos",
     "there is no level Level_Event_Tos"},
    {"tables/_Data_Monster Definitions/Dragons.csv", "Lvl1Dragons", "Lvl1Dragon", "category Lvl1Dragon"},
    {"tables/lb/levels.csv", "\"Level_Home,Level_G", "\"Level_Hom,Level_G", "there is no level Level_Hom"},
    {"tables/World/MapLocation.csv", "Level_Start_2", "Level_Strt_2", "there is no level Level_Strt_2"},
    {"templates/objects/flowers.json", "flowers/flower_2", "flowers/flwer_2", "no sprite flowers/flwer_2"},
    {"templates/objects/flowers.json", "flowers/flower_3", "flwers/flower_3", "no sprite flwers/flower_3"},
    {"templates/settings.json", "\"option\": \"Music\"", "\"option\": \"Musik\"", "there is no option Musik"},
    {"settings/events/Calendar.json", "RewardObjectID", "RewardObjectId", "RewardObjectId: no such field"},
    {"settings/events/Calendar.json", "\"EventShop\"", "\"EventShp\"", "there is no event feature EventShp"},
    {"settings/events/Calendar.json", "\"Match5Groups\"", "\"Match5Group\"",
     "no such value: \"Match5Group\""},
    {"settings/events/Calendar.json", "\"Toy_2\"", "\"Toy_22\"", "there is no object Toy_22"},
    {"settings/events/Calendar.json", "MaxChargerCnt", "MaxChargrCnt", "MaxChargrCnt: no such field"},
    {"settings/events/Calendar.json", "\"medium\"", "\"medum\"", "medum: there is no such vault"},
    {"settings/events/Calendar.json", "\"eventResourceIcon",
     "\"eventAtlasName\": \"shells\", \"eventResourceIcon", "there is no sprite shells/tools/icon_ticket"},
    {"settings/GlobalDefine.json", "LandInfo", "LandInf", "LandInf: no such field"},
    // Numbers that mean nothing, or belong to something else.
    {"tables/_Data_DailyQuests.csv", "\"8,12\"", "\"12,8\"", "12,8 ends before it begins"},
    {"tables/_Data_Object Definitions/Wind.csv", "\"220,260\"", "220260", "otherwise write 220260,220260"},
    {"tables/lb/levels.csv", ",camp_1,", ",camp_1 ,", "has an invisible blank: type \"camp_1\""},
    {"tables/_Data_Loot Tables.csv", "Mushroom_2,0.1,", "Mushroom_2,20,", "20 is no chance"},
    {"tables/World/MapLocation.csv", "740,-120,1", "740,-120,11", "has no such look"},
    {"tables/lb/levels.csv", "Level_Outskirts_3,2,12,", "Level_Outskirts_3,2,11,", "has this number"},
    {"tables/_Data_Breeds.csv", "Obj/Chain/Dragon_Star,5", "Obj/Chain/Dragon_Star,4", "has this place"},
    {"tables/_Data_Object Definitions/Merge Chains.csv", "Obj/Chain/Shells,2,", "Obj/Chain/Shells,1,",
     "another thing has this place in Obj/Chain/Shells"},
    {"tables/lb/goals.csv", "Fog_C,C", "Fog_C,B", "another goal lifts the fog B"},
    {"tables/_Data_Combos.csv", "Tree_2,Tree_3", "Tree_2,Tree_2", "Tree_2 merges into itself"},
    {"terms/Obj.csv", "Reed Dragons,Schilfdrachen", "Reed Dragons,Honigdrachen", "has the name Honigdrachen"},
    // Things that are easily forgotten.
    {"tables/_Data_Catalog - Shop.csv", "Dragon_Rock_0,Emblems,30", "Dragon_Rock_0,Emblems,",
     "only here \"Cost\" is empty"},
    {"tables/_Data_Catalog - Shop.csv", "Egg_Rain,Dragon_Rain_0", "Egg_Rain,",
     "only here \"Prefab\" is empty"},
    {"tables/_Data_Object Definitions/Chests.csv", "Loot_Chest_2", "",
     "only here \"On Tap: Create\" is empty"},
    {"tables/_Data_Monster Definitions/Dragons.csv", "Dragon_Grass_1_Root,1,x,x,0,x",
     "Dragon_Grass_1_Root,1,x,x,0,", "only here \"Saves\" is empty"},
    {"settings/events/Calendar.json", "\"fr\": \"Pleine lune\", ", "", "no title in fr"},
    // A breed without its egg, a merge, its portrait or its place in the book.
    {"tables/_Data_Object Definitions/Dragons.csv", "Desc/Dragon_Reed_0,Obj/Chain/Dragon_Reed",
     "Desc/Dragon_Reed_0,Obj/Chain/Dragon_Rock", "the breed has no egg", "tables/_Data_Breeds.csv:7:"},
    {"tables/_Data_Combos.csv", "Dragon_Honey_1_Root,", "Dragon_Hony_1_Root,",
     "Dragon_Honey_1_Root merges into nothing", "tables/_Data_Monster Definitions/Dragons.csv:"},
    {"templates/dragonbook.json", "Icon/Star", "Icon/Sta", "the breed has no portrait",
     "tables/_Data_Breeds.csv:6:"},
    {"tables/_Data_Breeds.csv", "Obj/Chain/Dragon_Rain,W", "Obj/Chain/Dragon_Kite,W",
     "the breed isn't in the book", "tables/_Data_Monster Definitions/Dragons.csv:"},
};
}  // namespace

/// All at once, in a copy of the game's own content.
TEST_F(Packing, ReportsTyposWithTheirPositions) {
    namespace fs = std::filesystem;
    fs::create_directories(content);
    for (const auto& entry : fs::directory_iterator("content"))
        if (entry.path().filename() == "pictures")
            fs::create_directory_symlink(fs::absolute(entry.path()),
                                         fs::path(content) / entry.path().filename());
        else
            fs::copy(entry.path(), fs::path(content) / entry.path().filename(), fs::copy_options::recursive);
    // Pictures that are already drawn, and code that refers to names.
    const fs::path packed = fs::absolute("build/package");
    fs::create_directory(package);
    for (const auto& entry : fs::recursive_directory_iterator(packed))
        if (fs::path copy = package / entry.path().lexically_relative(packed); entry.is_directory())
            fs::create_directories(copy);
        else
            fs::create_symlink(entry.path(), copy);
    for (const char* folder : {"src", "localserver"})
        fs::create_directory_symlink(fs::absolute(folder), fs::path(content).parent_path() / folder);

    std::vector<std::string> places;
    for (const Typo& typo : k_typos) {
        std::string path = Files::Join(content, typo.file), text = Files::Read(path);
        size_t at = text.find(typo.text);
        ASSERT_NE(at, text.npos) << typo.text;
        auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n');
        places.push_back(typo.reportedIn ? typo.reportedIn : typo.file + (":" + std::to_string(line) + ":"));
        Files::Write(path, text.replace(at, std::string(typo.text).size(), typo.typo));
    }
    std::string all = Pack();
    EXPECT_NE(status, 0);
    for (size_t i = 0; i < places.size(); ++i) {
        bool isFound = false;
        for (std::string_view line : Split(all, '\n'))
            isFound |= line.starts_with(places[i]) && line.find(k_typos[i].problem) != line.npos;
        EXPECT_TRUE(isFound) << places[i] << " " << k_typos[i].problem;
    }
    if (HasFailure()) std::cerr << all;
}
