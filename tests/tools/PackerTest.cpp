#include <gtest/gtest.h>

#include "board/grid/MapFile.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Json.h"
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
    /// Runs the packer; its messages, without the content's folder.
    std::string Pack() {
        std::string command = ProgramPath("packer") + " '" + content + "' '" + package + "' 2>&1", text;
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
    Put("pictures/board/b.svg", k_square);
    EXPECT_EQ(Pack(), "");
    Json atlas = Json::Parse(Files::Read(package + "/streaming/bindAB/pack_high/board.json"));
    const Json& sprite = atlas["sprites"]["a"];
    EXPECT_EQ(sprite["pivot"].Text(), "[0.5,0.25]");
    EXPECT_EQ(sprite["borders"].Text(), "[1.0,2.0,3.0,4.0]");
    EXPECT_TRUE(Files::Read(package + "/streaming/bindAB/pack_low/board.png").starts_with("\x89PNG"));
    Files::Delete(content + "/pictures/board/a.svg");
    EXPECT_EQ(Pack(), "");
    atlas = Json::Parse(Files::Read(package + "/streaming/bindAB/pack_high/board.json"));
    EXPECT_FALSE(atlas["sprites"].Has("a"));
    EXPECT_TRUE(atlas["sprites"].Has("b"));
}

TEST_F(Packing, NamesThePlaceOfEachMistake) {
    Put("pictures/board/a.svg", "<svg>");
    Put("templates/x.json",
        "{\n  // a comment\n  \"A\": {},\n  \"B\": {\"children\": [\n    {\"name\": \"Kid\",\n     "
        "\"Buton\": {}}]}\n}");
    Put("templates/y.json", "{\"A\": {}, \"C\": {\"extends\": \"D\"}}");
    std::string text = Pack();
    EXPECT_NE(status, 0);
    for (const char* line : {"pictures/board/a.svg:1:1: the picture has no viewBox",
                             "templates/x.json:6:6: template B, B/Kid.Buton: no such component",
                             "templates/y.json:1:2: the template is also in",
                             "templates/y.json:1:11: template C: there is no template D"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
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

TEST_F(Packing, JoinsTheSheetsOfATable) {
    Put("tables/_Data_Chores/Captions.csv", "Id\nName\nHours\n");
    Put("tables/_Data_Chores/Farm.csv", "Name,Id\nWeeding,1\nSowing,2\n");
    Put("tables/_Data_Chores/Harbour.csv", "Id,Hours\n3,8\n");
    Put("tables/_Data_Errands.csv", "Id,Name,Hours\n1,Weeding\n2,Sowing\n3,,8\n");
    EXPECT_EQ(Pack(), "");
    auto rows = [&](const char* table) {  // without the lines that they come from
        std::string text;
        Places::SetPackage(package);
        for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{table}))
            text += row.ToString();
        return text;
    };
    EXPECT_EQ(rows("_Data_Chores"), rows("_Data_Errands"));

    Put("tables/_Data_Chores/Harbour.csv", "Id,Ours\n2,8\n");
    std::string text = Pack();
    for (const char* line : {"Harbour.csv:1:2: there is no caption Ours in Captions.csv",
                             "Harbour.csv:2:1: 2 is also in Farm.csv"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
}

TEST_F(Packing, FindsWhatTablesNameInVain) {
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

TEST_F(Packing, ChecksTermsAgainstTheEnglishText) {
    Put("terms/Script.csv", "Term,en,de\nA,{0} eggs,{0} Eier von {1}\nB,,Nest\nA,x,\n");
    std::string text = Pack();
    EXPECT_NE(text.find("terms/Script.csv:2:3: a placeholder that the English text hasn't"), text.npos)
        << text;
    EXPECT_NE(text.find("terms/Script.csv:3:2: the English text is missing"), text.npos) << text;
    EXPECT_NE(text.find("terms/Script.csv:4:1: the term A is there twice"), text.npos) << text;
}

TEST_F(Packing, DrawsLevelsWithTilesThatExist) {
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

TEST_F(Packing, FindsTextsSoundsAndEffectsThatTheGameLacks) {
    Put("effects/all.json", R"({"ParticleRoot_Puff": {"ParticleSystem": {}}})");
    Put("terms/Script.csv", "Term,en\nName_0,Fern\nOkay,Okay\n");
    Put("terms/BadWords.txt", "# unkind\nbad\n\nworse\n");
    Put("sounds/short/tick.ogg", "OggS");
    Put("sounds/music/Song.ogg", "OggS");
    Put("sounds/sounds.csv",
        "Name,Sounds\nSFX_Tap,tick\nSFX_Bundle_Taps,tick tick\nSFX_Tap,tock\nSFX_Two,tick tick\n");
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
          "sounds/sounds.csv:5:2: a bundle has sounds, anything else has one\n"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
    EXPECT_NE(text.find("7 problems"), text.npos) << text;
    EXPECT_EQ(Files::Read(package + "/BadWords.txt"), "bad\r\nworse\r\n");
    EXPECT_EQ(Json::Parse(Files::Read(package + "/sounds.json"))["clips"]["Song"].AsText(),
              "sounds/Song.ogg");
}
