#include "SmallBoard.h"
#include "core/game/GameData.h"
#include "engine/core/Log.h"
#include "foundation/ByteReader.h"
#include "save/engine/ZoBinaryReader.h"

using Maps = SmallBoard;

namespace {
std::string Layer(const std::string& name, int width, int height, std::vector<int32_t> gids,
                  std::vector<MapFile::TilesetReference> tilesets = {{1, "T"}}) {
    return MapFile{std::move(tilesets), {{name, width, height, std::move(gids)}}}.ToBytes();
}
/// The columns of a layer, each from the bottom up: the ids of its tiles.
std::string Ids(const MapData& map, MapTileLayerID layer) {
    std::string text;
    for (int x = 0; x < map.Width(); ++x) {
        for (int y = 0; y < map.Height(); ++y) {
            Ptr<TiledTile> tile = map.Tile(layer, x, y);
            text += tile ? std::to_string(tile->ID) + " " : "- ";
        }
        text += "| ";
    }
    return text;
}
}  // namespace

TEST_F(Maps, RowsCountFromTheTop) {
    EXPECT_EQ(Ids(MapData(Layer("Ground", 2, 2, {2, 0, 3, 22})), MapTileLayerID::Ground), "2 1 | 21 - | ");
    // Too few leave the lower rows empty, too many end up below the map; ids without a tile place nothing.
    EXPECT_EQ(Ids(MapData(Layer("Ground", 2, 2, {2, 3})), MapTileLayerID::Ground), "- 1 | - 2 | ");
    LogCapture log;
    EXPECT_EQ(Ids(MapData(Layer("Fog", 1, 2, {2, 99, 3, 0})), MapTileLayerID::Fog), "- 1 | ");
    EXPECT_TRUE(log.Has("加载地图Fog层[-1,0]错误 gid=3"));
}

TEST_F(Maps, TheEditorsXmlFilesAreRefused) {
    LogCapture log;
    EXPECT_EQ(MapData("<?xml version=\"1.0\"?><map/>").Width(), 0);
    EXPECT_TRUE(log.Has("不应该再使用 xml 版本的 地图加载功能"));
}

TEST_F(Maps, TilesAreCompletedFromTheTable) {
    Ptr<TiledTileset> tiles = TilesetManager::Instance().GetTileset("T");
    ASSERT_TRUE(tiles);
    EXPECT_EQ((*tiles)[k_dead + 2]->DeadLevelValue, 2);
    EXPECT_EQ(DeadLevel::S().s_MaxDeadLevel, 3);
    EXPECT_EQ(DeadLevel::Find(3)->HP, 90);
    EXPECT_EQ(tiles, TilesetManager::Instance().GetTileset("T")) << "it is read only once";
    EXPECT_FALSE(TilesetManager::Instance().GetTileset("no such"));
    LogCapture log;
    EXPECT_FALSE((*tiles)[99]);
    EXPECT_TRUE(log.Has("Trying to access tile ID [99] that doesn't exist in the tileset: T\nIs there"));
}

TEST_F(Maps, AddedPartsFillOnlyFreePlaces) {
    Put("Levels/Base - Part.bytes",
        MapFile{{{1, "T"}}, {{"Ground", 2, 1, {3, 3}}, {"Fog", 2, 1, {3, 3}}}}.ToBytes());
    Put("Levels/Base - Large.bytes", Layer("Ground", 9, 1, std::vector<int32_t>(9, 2)));
    MapData map(Layer("Ground", 2, 1, {2, 0}), {"Levels/Base - Part", "", "Levels/Base - Large"});
    EXPECT_EQ(Ids(map, MapTileLayerID::Ground), "1 | 2 | ") << "the map's own tile is kept";
    const List<FogGroupID>* groups = map.QueryFogGroupsByMapName("Base - Part");
    ASSERT_TRUE(groups);
    EXPECT_EQ(*groups, List<FogGroupID>{ParseEnum<FogGroupID>("A").value()});
    EXPECT_FALSE(map.PlacesOfFog(groups->First())) << "only fog of the map itself counts";
    EXPECT_FALSE(map.QueryFogGroupsByMapName("Base - Large"));
}

TEST_F(Maps, DamagedOnesAreRefused) {
    std::string map = MapOf({"##", "1A"}), tileset = Files::Read(Places::Data() + "/Levels/T.bytes");
    for (size_t size = 0; size < map.size(); ++size)
        EXPECT_THROW(MapFile::Read(std::string_view(map).substr(0, size)), UnderflowError) << size;
    for (size_t size = 0; size < tileset.size(); ++size)
        EXPECT_THROW(TilesetFile::Read(std::string_view(tileset).substr(0, size)), UnderflowError) << size;
    // Any byte may be wrong: then the map is refused, or read as another one.
    for (size_t at = 0; at < map.size(); ++at)
        for (char wrong : {'\xff', '\x7f', '\0'}) {
            std::string damaged = map;
            damaged[at] = wrong;
            try {
                MapData data(damaged);
                EXPECT_GE(data.Width(), 1);
            } catch (const Error&) {
            }
        }
    std::string newer = map;
    newer[0] = 2;
    EXPECT_THROW(MapData{newer}, InvalidSaveDataFormat);
    for (auto [width, height] : {std::pair(0, 1), {1, -1}, {1 << 30, 1 << 30}})
        EXPECT_THROW(MapData{Layer("Ground", width, height, {2})}, FormatError) << width << "x" << height;
    EXPECT_THROW(MapData{Layer("Ground", 1, 1, {2}, {{1, "T"}, {50, "T"}})}, Error)
        << "the same tileset twice";
    EXPECT_THROW(MapData{Layer("Ground", 1, 1, {2}, {{1, "no such"}})}, Error);
}

/// The maps that the game ships with.
TEST(PackedLevels, OpenWithoutWarnings) {
    Places::SetPackage("build/package");
    for (const char* name : {"Level_Home", "Level_1"}) {
        LogCapture log;
        GameData::Load().Forget();
        for (int frame = 0; frame < 100000 && !Game::S().IsDataLoaded; ++frame) RunFrame();
        ASSERT_TRUE(Game::S().IsDataLoaded) << log.Text();
        SmallBoard::AddSigns(Node::Create("Board")->AddComponent<Board>());
        Shared<Level> level = Level::Load(name);
        ASSERT_TRUE(level) << log.Text();
        EXPECT_GT(Board::Instance()->LivingCells.Count(), 50);
        EXPECT_GT(Board::Instance()->DeadCells.Count(), 20);
        EXPECT_GT(Board::Instance()->SetLandHealthStats().fogged, 5);
        std::string text = log.Text();
        size_t newcomer = text.find("Warning: [OwnedMonsters] Initialized");  // expected for every new player
        if (newcomer != std::string::npos) text.erase(newcomer, 8);
        EXPECT_EQ(text.find("Warning: "), std::string::npos) << text;
        EXPECT_FALSE(log.Has("Error: ")) << text;
        ResetEngine();
    }
}
