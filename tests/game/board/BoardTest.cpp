#include <cmath>
#include <random>

#include "SmallBoard.h"
#include "board/Register.h"
#include "board/fog/CloudDungeon.h"
#include "board/friendcamp/ZoWanderer.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/templates/Template.h"

namespace {
using Boards = SmallBoard;

struct Claimable : DrawnObject {
    bool TryClaimForMatch(Ref<DrawnObject> requester) override {
        if (State() != MatchStateID::Idle || requester == this) return false;
        SetMatchState(MatchStateID::ReservedForMatch);
        return true;
    }
};

/// Every list must contain exactly the cells that belong there.
void ExpectListsAgree(Board& board) {
    int living = 0, empty = 0, emptyLiving = 0;
    for (const Ref<Cell>& cell : board.AllCells) {
        living += !cell->Dead();
        empty += !cell->Occupied();
        emptyLiving += cell->EmptyAndAlive() && !cell->IsLockedKeyhole();
        std::string place = cell->ToString();
        EXPECT_EQ(board.DeadCells.Contains(cell), cell->Dead()) << place;
        EXPECT_EQ(board.LivingCells.Contains(cell), !cell->Dead()) << place;
        EXPECT_EQ(board.EmptyCells.Contains(cell), !cell->Occupied()) << place;
        EXPECT_EQ(board.EmptyLivingCells.Contains(cell), cell->EmptyAndAlive() && !cell->IsLockedKeyhole())
            << place;
        EXPECT_EQ(board.OutterRingDeadCells.Contains(cell), cell->Dead() && cell->IsOutterRingCell) << place;
    }
    EXPECT_EQ(board.LivingCells.Count(), living);
    EXPECT_EQ(board.EmptyCells.Count(), empty);
    EXPECT_EQ(board.EmptyLivingCells.Count(), emptyLiving);
}
}  // namespace

TEST(Board, ALineOfPositionsContinuesInTheRowBelow) {
    auto rows = Board::GetPositionLine(4, 7, 3, 5);
    ASSERT_EQ(rows.size(), 5u);
    EXPECT_EQ(Vector2(rows[4]), Board::MapGridToWorld(5, 6) + (Vector2{0.15f, 0}));
    EXPECT_EQ(Vector2(Board::GetPositionLine(4, 7, 0, 5)[4]),
              Board::MapGridToWorld(8, 7) + (Vector2{0.15f, 0}));
}

TEST_F(Boards, TheGridIsSkewed) {
    EXPECT_EQ(Board::MapGridToWorld(1, 0), Vector2(1.202107f, 0.261094f));
    EXPECT_EQ(Board::MapGridToWorld(0, 1), Vector2(-0.49975f, 0.60745f));
    Vector2 back = Board::MapWorldToGrid(Board::MapGridToWorld(12.25f, 7.5f));
    EXPECT_NEAR(back.x, 12.25f, 1e-4f);
    EXPECT_NEAR(back.y, 7.5f, 1e-4f);
    Open({"####", "####", "####"});
    EXPECT_EQ(board->GetCell(board->GetCell(2, 1)->Center()), board->GetCell(2, 1));
    EXPECT_FALSE(board->InBounds_WorldSpace(Board::MapGridToWorld(-0.5f, 1)));
    EXPECT_TRUE(board->InWideBounds_WorldSpace(Board::MapGridToWorld(-2, -2)));
    EXPECT_FALSE(board->InWideBounds_WorldSpace(Board::MapGridToWorld(30, 1)));
}

TEST_F(Boards, LoadTheMapAndTheSavedChanges) {
    Open({"#A3", "# #", "21#"});
    EXPECT_EQ(board->AllCells.Count(), 7);
    EXPECT_EQ(board->m_totalCellCount, 8) << "cells under fog are counted, holes aren't";
    EXPECT_EQ(Places_(board->DeadCells), "(0,0) (1,0) (2,2)");
    EXPECT_EQ(board->GetCell(2, 2)->DeathComponent()->Level(), 3);
    EXPECT_EQ(board->SetLandHealthStats().unhealed, 4);
    EXPECT_TRUE(board->GetCell(0, 1)->m_down);
    EXPECT_FALSE(board->GetCell(0, 1)->m_right);
    ExpectListsAgree(*board);

    // A healed cell stays healed, a dead one dead; cleared fog doesn't come back.
    board->GetCell(0, 0)->TryInstantHeal();
    board->GetCell(0, 2)->MakeDead(2);
    board->m_fogMap.Set(1, 2, FogGroupID::NONE);
    board->LoadCellDuringGameplay_Unfogged(1, 2);
    EXPECT_EQ(board->GetCell(0, 2)->m_right, board->GetCell(1, 2));
    RunFrame();
    auto saved = std::make_shared<SaveData_Level>();
    saved->m_boardData = board->GetSaveDataObject();
    DestroyNow(board->GetNode());
    SaveData_Level::S().CurrentLoadedData = saved;
    Open({"#A3", "# #", "21#"});
    EXPECT_EQ(board->AllCells.Count(), 8);
    EXPECT_EQ(Places_(board->DeadCells), "(0,2) (1,0) (2,2)");
    ExpectListsAgree(*board);
}

TEST_F(Boards, KnowTheEggsAndLargeObjectsOfTheMap) {
    house.PrefabName = "House";
    house.WidthInTiles = house.HeightInTiles = 2;
    house.IsEgg = true;
    house.Categories.Add(CategoryID::Eggs);
    MatchObjectDefinition::S().Definitions.Set("House", &house);
    Open({"###H", "H#H#", "####"});
    EXPECT_EQ(board->LevelEggPrefabNames, List<std::string>{"House"});
    EXPECT_EQ(board->Fog_PreLoadCellEntity_GetDependentCellCoords(0, 1),
              (List<IntCoordinate2D>{{0, 2}, {1, 1}, {1, 2}}));
    EXPECT_TRUE(board->Fog_PreLoadCellEntity_GetDependentCellCoords(3, 2).IsEmpty())
        << "it would reach beyond the board";
    EXPECT_TRUE(board->Fog_PreLoadCellEntity_GetDependentCellCoords(1, 1).IsEmpty());
}

TEST_F(Boards, TheListsOfCellsAgreeWhateverHappens) {
    Open({"######", "##1#2#", "#3## #", "###A##", "######"});
    Ref<Cell> keyhole = board->GetCell(5, 0);
    keyhole->IsKeyhole = true;
    board->EmptyLivingCells.Remove(keyhole);
    std::mt19937 random(7);
    for (int step = 0; step < 600; ++step) {
        Ref<Cell> cell = board->AllCells[int(random() % unsigned(board->AllCells.Count()))];
        switch (random() % 5) {
            case 0:
                if (!cell->Occupied() && cell->CanBeOccupiedBy(NewObject(flower)))
                    cell->SetOccupant(NewObject(flower));
                break;
            case 1: cell->ClearOccupant(); break;
            case 2:
                if (!cell->Dead()) cell->MakeDead(1 + int(random() % 3));
                break;
            case 3: cell->TryInstantHeal(); break;
            case 4: RunFrame(); break;
        }
    }
    ExpectListsAgree(*board);
}

TEST_F(Boards, DeadeningKillsCellsAndHealingRevivesThem) {
    Open({"##", "##"});
    Ref<Cell> cell = board->GetCell(0, 0);
    for (float share : {0.4f, 0.4f, 0.3f}) {
        EXPECT_FALSE(cell->Dead());
        cell->AddDeadeningProgress(share, 3);
        RunFrame();
    }
    EXPECT_TRUE(cell->Dead());
    EXPECT_FALSE(cell->CanBeOccupiedBy(NewObject(flower)));
    EXPECT_TRUE(board->GetCell(1, 0)->TryInfiniteHealNeighbors());
    for (int frame = 0; frame < 30; ++frame) RunFrame();
    EXPECT_TRUE(cell->Dead()) << "healing takes 0.75 s";
    for (int frame = 0; frame < 20; ++frame) RunFrame();
    EXPECT_FALSE(cell->Dead());
    cell->AddDeadeningProgress(0.01f, 3);
    EXPECT_TRUE(cell->Dead()) << "progress is never lost";
    for (const Ref<Cell>& each : {board->GetCell(0, 1), board->GetCell(1, 0)}) each->MakeDead(1);
    Game::S().CurrentLevel = level;
    board->GetCell(1, 1)->MakeDead(1);
    EXPECT_EQ(level->m_state, LevelStateID::Defeat) << "there is no living land left";
}

TEST_F(Boards, RingsOfCellsRunClockwiseFromTheUpperLeft) {
    Open({"#####", "#####", "#####", "#####", "## ##"});
    EXPECT_EQ(Places_(board->GetCellRing(board->GetCell(2, 2), 1)),
              "(1,3) (2,3) (3,3) (3,2) (3,1) (2,1) (1,1) (1,2)");
    EXPECT_EQ(board->GetCellRing(board->GetCell(2, 2), 2).Count(), 15) << "one of them is a hole";
    EXPECT_EQ(Places_(board->GetCellRing(board->GetCell(0, 0), 1)), "(0,1) (1,1) (1,0)");
    EXPECT_EQ(board->OutterRingCells.Count(), 16);
    EXPECT_TRUE(board->GetCell(2, 1)->IsOutterRingCell) << "next to the hole";

    // A 2 x 2 footprint that must not cover the middle touches it from outside.
    MetaCellSearch search{.width = 2, .height = 2, .allowOverlapOfCenter = false};
    for (const MetaCell& footprint : board->GetMetaCellRing(search, board->GetCell(2, 2), 1))
        for (const Ref<Cell>& cell : footprint.Cells()) EXPECT_NE(cell, board->GetCell(2, 2));
    EXPECT_EQ(board->GetMetaCellRing(search, board->GetCell(2, 2), 1).Count(), 10)
        << "two of them would cover the hole";
}

TEST_F(Boards, SearchesForNearbyCellsStopAtTheirLimit) {
    using Type = CellProximitySearchTypeID;
    Open({"#####", "#####", "##1##", "#####", "#####"});
    Vector2 middle = board->GetCell(2, 2)->Center();
    struct Near {
        Type type;
        bool allowDead;
        int radius, most, found;
    };
    for (Near each : {Near{Type::PreferCloser, true, -1, 3, 1},
                      {Type::PreferCloser, false, -1, 3, 8},
                      {Type::RandomFromAll, true, -1, 3, 3},
                      {Type::RandomFromAll, false, 1, 10, 8},
                      {Type::RandomFromAll, false, -1, 99, 24}})
        EXPECT_EQ(board->GetCellListNear(middle, each.radius, each.type, each.allowDead, each.most).Count(),
                  each.found)
            << EnumText(each.type) << each.most;

    // Room for a group: two of its things are near, and a stranger.
    Stand(NewObject(house), 1, 1);
    List<Ref<DrawnObject>> near{NewObject(flower), NewObject(flower)};
    Stand(near[0], 1, 2);
    Stand(near[1], 3, 2);
    for (auto [type, homeless, found] : {std::tuple(Type::PreferCloser, 9, 5),
                                         {Type::Max, 5, 5},
                                         {Type::Max, 6, 21},
                                         {Type::RandomFromAll, 1, 21},
                                         {Type::RandomFromAll, 0, 0}}) {
        List<Ref<DrawnObject>> group = near;
        for (int i = 0; i < homeless; ++i) group.Add(NewObject(flower));
        EXPECT_EQ(board->GetEmptyCellListNear(middle, -1, type, false, &flower, group).Count(), found)
            << EnumText(type) << homeless;
        EXPECT_EQ(group.Count(), homeless);
    }
}

TEST_F(Boards, CellsKnowTheirNeighbours) {
    Open({"#1112#"});
    struct Case {
        int x;
        bool living, empty;  // whether there is such a neighbour
    };
    Stand(NewObject(flower), 0, 0);
    for (Case each : {Case{0, false, false}, {1, true, false}, {2, false, false}, {4, true, true}}) {
        EXPECT_EQ(board->GetCell(each.x, 0)->HasAnyLivingNeighbors(), each.living) << each.x;
        EXPECT_EQ(board->GetCell(each.x, 0)->HasAnyEmptyAdjacentLivingCells(), each.empty) << each.x;
    }
    EXPECT_EQ(board->GetRandomEmptyLivingCell(), board->GetCell(5, 0));
    EXPECT_EQ(board->GetCell(5, 0)->GetDistance(*board->GetCell(1, 0)), 4);
    MetaCell end(4, 0, 2, 1);
    EXPECT_EQ(end.OppositeAnchor(), board->GetCell(5, 0));
    EXPECT_FALSE(end.Alive()) << "half of it is dead";
    EXPECT_TRUE(MetaCell(5, 0, 1, 1).Alive());
    EXPECT_EQ(end.GetHashCode(), MetaCell(4, 0, 2, 1).GetHashCode());
    end.Center = {1.5f, -2.25f};
    EXPECT_EQ(end.GetHashCode(), -1352275314);
    board->m_fogMap.Set(5, 0, ParseEnum<FogGroupID>("A").value());
    EXPECT_TRUE(board->GetCell(5, 0)->Fogged());
    EXPECT_FALSE(board->GetCell(4, 0)->Fogged());
    Stand(NewObject(flower), 5, 0);
    EXPECT_FALSE(board->GetRandomEmptyLivingCell());
}

TEST_F(Boards, DevelopersCanShowTheQuadTreeAndTheDeadLand) {
    AddBoardOptions();
    Open({"#1#", "#3#"});
    LogCapture log;
    DeveloperPanel::Use("LogTotalDeadTilePoints");
    EXPECT_TRUE(log.Has("Death Count: 100")) << log.Text();
    DeveloperPanel::Use("ShowQuadTree");
    EXPECT_TRUE(log.Has("QuadTree.png\n深度:0")) << log.Text();
    EXPECT_TRUE(Image::Decode(Files::Read(Files::Join(Places::Data(), "QuadTree.png"))));
}

TEST_F(Boards, SearchesFindTheSameCellsAsAFullScan) {
    std::vector<std::string> rows(30, std::string(40, '#'));
    std::mt19937 random(3);
    for (int i = 0; i < 500; ++i) rows[random() % 30][random() % 40] = " 123"[random() % 4];
    Open(rows);
    Ref<Board> withTrees = board, without = Open(rows, false);
    auto place = [&] { return Vector2{float(random() % 600) / 10 - 15, float(random() % 350) / 10 - 5}; };
    for (int i = 0; i < 200; ++i) {
        Vector2 world = place();
        Ref<Cell> fast = withTrees->GetCellNear(world), slow = without->GetCellNear(world);
        EXPECT_NEAR((fast->Center() - world).Length(), (slow->Center() - world).Length(), 1e-3f);
        auto distances = [&](Ref<Board> each) {
            std::string text;
            for (const Ref<Cell>& cell :
                 each->GetDeadCellsClosestTo(world, 3, DeadCellSearchID::NeedsHealing))
                text += std::to_string(int((cell->Center() - world).Length() * 1000)) + " ";
            return text;
        };
        EXPECT_EQ(distances(withTrees), distances(without));
    }
}

TEST_F(Boards, FootprintsAreCentredOnPlaces) {
    Open({"######", "######", "####  ", "######", "######", "######"});
    struct Case {
        float x, y;
        int size, left, bottom;
    };
    for (Case each :
         {Case{4.2f, 1.3f, 1, 4, 1}, {2.7f, 2.2f, 2, 2, 1}, {2.7f, 1.2f, 3, 1, 0}, {0.1f, 5.9f, 2, 0, 4}}) {
        MetaCell footprint =
            board->GetMetaCell_CenteredOn(Board::MapGridToWorld(each.x, each.y), each.size, each.size);
        EXPECT_EQ(footprint, MetaCell(each.left, each.bottom, each.size, each.size)) << footprint.ToString();
    }
    Vector2 hole = Board::MapGridToWorld(5.5f, 3.5f);
    EXPECT_TRUE(board->GetMetaCell_CenteredOn(hole, 2, 2)) << "the nearest one without a hole";
    EXPECT_THROW(board->GetMetaCell_CenteredOn(hole, 2, 2, false, true), NoneMetaCellException);
    EXPECT_FALSE(board->GetMetaCell_CenteredOn(hole, 7, 1)) << "larger than the board";
    EXPECT_FALSE(MetaCell(5, 5, 2, 1));
}

TEST_F(Boards, KnowWhenTheyAreTooFull) {
    house.WidthInTiles = house.HeightInTiles = 2;
    Open({"####", "#1##", "####"});
    EXPECT_FALSE(board->BoardTooFullFor(&house));
    for (int x : {0, 2}) Stand(NewObject(flower), x, 0);
    Stand(NewObject(flower), 2, 2);
    EXPECT_FALSE(board->BoardTooFullFor(&flower));
    EXPECT_TRUE(board->BoardTooFullFor(&house)) << "8 cells are free, but no block of 4";
    EXPECT_FALSE(board->BoardTooFullForCount(7));
    EXPECT_TRUE(board->BoardTooFullForCount(8));
    flower.RequiresCellPlacement = false;
    for (const Ref<Cell>& cell : List<Ref<Cell>>{board->GetCell(1, 0), board->GetCell(3, 0)})
        cell->MakeDead(1);
    EXPECT_FALSE(board->BoardTooFullFor(&flower)) << "it needs no cell";
}

TEST_F(Boards, MatchingObjectsAreFoundOnceEach) {
    house.PrefabName = "House";
    house.WidthInTiles = 2;
    Open({"#####", "#####", "#####"});
    MatchObjectDefinition wide;
    wide.PrefabName = "House";
    wide.WidthInTiles = 2;
    Ref<Claimable> requester = NewObject<Claimable>(wide);
    List<Ref<DrawnObject>> group;
    for (auto [x, y] : {std::pair(2, 0), {3, 1}, {0, 2}}) {
        group.Add(NewObject<Claimable>(wide));
        Stand(group.Last(), x, y);
    }
    Stand(NewObject<Claimable>(house), 2, 2);  // of a different kind
    List<Ref<DrawnObject>> partners;
    MetaCell(0, 0, 2, 1).FindAvailableMatchesFor_Recursive(&wide, partners, requester);
    EXPECT_EQ(partners.Count(), 2) << "the third one isn't adjacent";
    for (const Ref<DrawnObject>& object : group) object->SetMatchState(MatchStateID::Idle);
    group[0]->SetMatchState(MatchStateID::BeingCarried);
    partners.Clear();
    MetaCell(0, 0, 2, 1).FindAvailableMatchesFor_Recursive(&wide, partners, requester);
    EXPECT_TRUE(partners.IsEmpty()) << "the search ends at objects that refuse";
}

TEST_F(Boards, AKeyholeWaitsForItsKey) {
    flower.PrefabName = "Key";
    house.PrefabName = "House";
    Open({"###"});
    Ref<Cell> cell = board->GetCell(1, 0);
    cell->IsKeyhole = true;
    cell->KeyObjectDefinition = &flower;
    Ref<DrawnObject> key = NewObject(flower);
    EXPECT_FALSE(cell->CanBeOccupiedBy(NewObject(house)));
    EXPECT_TRUE(cell->CanBeOccupiedBy(key));
    Stand(key, 1, 0);
    key->Footprint().Vacate(key);
    EXPECT_FALSE(board->EmptyLivingCells.Contains(cell));
    for (int x : {0, 2}) Stand(NewObject(house), x, 0);
    List<Ref<DrawnObject>> homeless{NewObject(flower)};
    auto findRoom = [&] {
        return board->GetEmptyCellListNear(cell->Center(), -1, CellProximitySearchTypeID::PreferCloser, false,
                                           &flower, homeless);
    };
    EXPECT_FALSE(board->GetRandomEmptyCell());
    EXPECT_TRUE(findRoom().IsEmpty());
    cell->IsUnlocked = true;
    EXPECT_EQ(board->GetRandomEmptyCell(), cell);
    EXPECT_EQ(findRoom().Count(), 1);
    Stand(key, 1, 0);
    key->Footprint().Vacate(key);
    EXPECT_TRUE(board->EmptyLivingCells.Contains(cell));
}

TEST_F(Boards, AWandererGoesOneWayAtATimeUntilItIsStopped) {
    auto stroller = Node::Create("Dragon")->AddComponent<ZoWanderer>();
    for (int start = 0; start < 2; ++start)
        stroller->StartWandering(60, {0, 0}, [] { return Vector2(100, 0); });  // one unit per frame
    for (int frame = 0; frame < 10; ++frame) RunFrame();
    float way = stroller->GetNode()->Position().x;
    EXPECT_GT(way, 0);
    EXPECT_LE(way, 10.1f);
    stroller->StopWandering();
    RunFrame();
    EXPECT_EQ(stroller->GetNode()->Position().x, way);
}

TEST_F(Boards, PlantsGrowInTheWaterAroundThem) {
    Put("Pad.node", R"({"name": "Pad"})");
    Put("Reeds.node", R"({"name": "Reeds"})");
    Put("Garden.node", R"({"name": "Garden", "WaterGarden": {"flat": ["Pad"], "tall": ["Reeds"]}})");
    Open({"######", "#AA###", "#AA###", "######"});
    auto isUnderFog = [&](Vector2 place) {
        Vector2 cell = Board::MapWorldToGrid(place);
        return bool(board->m_mapData.Tile(MapTileLayerID::Ground, ToInt(std::floor(cell.x)),
                                          ToInt(std::floor(cell.y))));
    };
    Ref<Node> gardens[] = {FindTemplate("Garden")->Create(), FindTemplate("Garden")->Create()};
    RunFrame();
    List<Ref<Node>> plants = gardens[0]->Children();
    ASSERT_GT(plants.Count(), 2);
    int tall = 0;
    for (int i = 0; i < plants.Count(); ++i) {
        Vector2 place = plants[i]->Position();
        EXPECT_EQ(place, Vector2(gardens[1]->Children()[i]->Position()));
        bool isTall = plants[i]->Name().starts_with("Reeds");
        tall += isTall;
        EXPECT_FALSE(board->InBounds_WorldSpace(place, true));
        for (float up = 0; isTall && up <= 3; up += 0.5f) EXPECT_FALSE(isUnderFog(place + Vector2{0, up}));
    }
    EXPECT_GT(tall, 0);
}

TEST_F(Boards, SnowMakesTheWaterAroundThemWintry) {
    Put("Water.node",
        R"({"name": "Water", "SnowyWater": {"snow": "Cell_T", "summer": ["Reeds"], "winter": ["Ice"]},
                          "children": [{"name": "Reeds"}, {"name": "Ice", "active": false}]})");
    Put("Other.node",
        R"({"name": "Other", "SnowyWater": {"snow": "Cell_Snow", "summer": ["Reeds"], "winter": ["Ice"]},
                          "children": [{"name": "Reeds"}, {"name": "Ice", "active": false}]})");
    Open({"##", "##"});
    Ref<Node> cold = FindTemplate("Water")->Create(), usual = FindTemplate("Other")->Create();
    RunFrame();
    EXPECT_TRUE(cold->Find("Ice")->IsActiveSelf());
    EXPECT_FALSE(cold->Find("Reeds")->IsActiveSelf());
    EXPECT_FALSE(usual->Find("Ice")->IsActiveSelf());
    EXPECT_TRUE(usual->Find("Reeds")->IsActiveSelf());
}

TEST_F(Boards, RegionsHaveTheirOwnWater) {
    Put("Water.node", R"({"name": "Water", "SnowyWater": {"snow": "Cell_Snow", "sheets": ["."],
                              "levels": {"Level_Far_": "#ff0000", "Level_T": "#00ff00"}},
                          "SpriteRenderer": {"color": "#808080"}})");
    Open({"##"});
    Ref<Node> water = FindTemplate("Water")->Create();
    RunFrame();
    Color color = water->GetComponent<SpriteRenderer>()->GetColor();
    EXPECT_EQ(color.r, 0);
    EXPECT_NEAR(color.g, 0.5f, 0.01f);
}
