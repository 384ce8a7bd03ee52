#pragma once
#include <gtest/gtest.h>

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/grid/MapFile.h"
#include "core/game/Game.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Frame.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/LevelRecords.h"
#include "ui/GUI_InWorld.h"

/// Opens boards from maps that tests draw: "#" is ground, "1" to "3" dead ground, "A" and "B" ground under
/// fog, "C" under a camp's, "K" under fog that a key opens, "k" its keyhole, "H" a house, "h" one under the
/// fog "A", "W" one with the work "Dig", "w" one under that fog; the farthest row first. The package contains
/// only a cell template and a tileset.
struct SmallBoard : testing::Test {
    static constexpr int k_ground = 1, k_fog = 2, k_house = 3, k_fogB = 4, k_keyFog = 5, k_campFog = 6,
                         k_work = 7,
                         k_dead = 20;  // ids of tiles

    void SetUp() override {
        package = Places::Package();
        Places::SetPackage(Places::Data());
        Put("Root.node", R"({"name": "Root"})");
        Put("Cell_T.node", R"({"name": "Cell_T", "Cell": {}})");
        Put("Levels/T.bytes", TilesetFile{"T",
                                          30,
                                          {{k_ground, k_ground, {{"prefab", "Cell_T"}}},
                                           {k_fog, k_fog, {{"Fog", "A"}}},
                                           {k_house, k_house, {{"prefab", "House"}}},
                                           {k_fogB, k_fogB, {{"Fog", "B"}}},
                                           {k_keyFog, k_keyFog, {{"Fog", "Key_A"}}},
                                           {k_campFog, k_campFog, {{"Fog", "AA1"}}},
                                           {k_work, k_work, {}},
                                           {k_dead + 1, k_dead + 1, {}},
                                           {k_dead + 2, k_dead + 2, {}},
                                           {k_dead + 3, k_dead + 3, {}}}}
                                  .ToBytes());
        Put("_Data_Tiles_T.bytes", ExcelTable{{"Tile ID", "Dead Level", "Dead HP", "Dead Saturation",
                                               "Dead Brightness", "Revival Score", "WorkID"},
                                              {{2, {"21", "1", "10", "0.4", "0.8", "5", ""}},
                                               {3, {"22", "2", "30", "0.3", "0.7", "9", ""}},
                                               {4, {"23", "3", "90", "0.2", "0.6", "20", ""}},
                                               {5, {"7", "", "", "", "", "", "Dig"}}}}
                                       .ToBytes());
    }
    void TearDown() override {
        Places::SetPackage(package);
        Game::S().IsChangingScenes = true;  // objects outlive the kinds that a test creates
    }

    static void Put(const std::string& name, std::string_view bytes) {
        std::string path = Files::Join(Places::Data(), name);
        Files::MakeFolder(Files::FolderOf(path));
        Files::Write(path, bytes);
    }

    static std::string MapOf(const std::vector<std::string>& rows) {
        auto layer = [&](const char* name, auto gidOf) {
            MapFile::Layer layer{name, int(rows[0].size()), int(rows.size()), {}};
            for (const std::string& row : rows)
                for (char sign : row) layer.gids.push_back(gidOf(sign));
            return layer;
        };
        return MapFile{
            {{1, "folder/T.tsx"}},
            {layer("Ground", [](char sign) { return sign == ' ' ? 0 : 1 + k_ground; }),
             layer("Death",
                   [](char sign) { return sign >= '1' && sign <= '3' ? 1 + k_dead + sign - '0' : 0; }),
             layer("Fog",
                   [](char sign) {
                       return sign == 'A' || sign == 'h' || sign == 'w' ? 1 + k_fog
                              : sign == 'B'                             ? 1 + k_fogB
                              : sign == 'C'                             ? 1 + k_campFog
                              : sign == 'K'                             ? 1 + k_keyFog
                                                                        : 0;
                   }),
             layer("Keys", [](char sign) { return sign == 'k' ? 1 + k_keyFog : 0; }),
             layer("WorkLand", [](char sign) { return sign == 'W' || sign == 'w' ? 1 + k_work : 0; }),
             layer("Entities",
                   [](char sign) {
                       return std::string_view("HhkWw").find(sign) != std::string_view::npos ? 1 + k_house
                                                                                             : 0;
                   })}}
            .ToBytes();
    }

    Ref<Board> Open(const std::vector<std::string>& rows, bool useQuadTree = true) {
        board = Node::Create("Board")->AddComponent<Board>();
        board->UseQuadTree = useQuadTree;
        level = Make<Level>();
        level->ID = "Level_T";
        board->LoadNewBoard(level, MapData(MapOf(rows)));
        return board;
    }

    /// The place for signs over a board.
    static Ref<Node> AddSigns(Ref<Board> board) {
        Ref<Node> signs = Node::Create("Signs", board->GetNode());
        signs->AddComponent<GUI_InWorld>()->OverWorldUI = signs;
        return signs;
    }

    /// Creates an object that is not on the board yet.
    template <class T = DrawnObject>
    Ref<T> NewObject(MatchObjectDefinition& definition) {
        auto object = Node::Create("Object")->AddComponent<T>();
        object->Definition = object->OriginalDefinition = &definition;
        return object;
    }
    /// Puts it on the footprint that begins at this cell.
    static void Stand(Ref<DrawnObject> object, int x, int y) {
        const MatchObjectDefinition& kind = *object->Definition;
        object->OccupyMetaCell(MetaCell(x, y, kind.WidthInTiles, kind.HeightInTiles));
    }

    /// "(2,3) (3,3)".
    template <class Cells>
    static std::string Places_(const Cells& cells) {
        std::string text;
        for (const Ref<Cell>& cell : cells)
            text += (text.empty() ? "(" : " (") + std::to_string(cell->m_xIndex) + "," +
                    std::to_string(cell->m_yIndex) + ")";
        return text;
    }

    std::string package;
    Ref<Board> board;
    Shared<Level> level;
    MatchObjectDefinition flower, house;
};
