// Building the board of a level. Cells come from the map; dead land, keyholes and objects from the save where
// it has a place, otherwise from the map. Under fog nothing is built until it clears.
#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/Component_KeyIndicator.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/quadtree/QuadTree2D.h"
#include "core/app/DEBUG.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "devtools/DebugPrint.h"
#include "engine/core/Log.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/GuiManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"

namespace {
constexpr int k_largestSideWithTrees = 256;  // their points hold a cell's column and row in one byte each

std::unique_ptr<QuadTree2D> MakeTree(int width, int height) {
    float w = float(width) + 1, h = float(height) + 1;
    float left = Board::MapGridToWorld(0.1f, h).x, right = Board::MapGridToWorld(w, 0.1f).x;
    float bottom = Board::MapGridToWorld(0.1f, 0.1f).y, top = Board::MapGridToWorld(w, h).y;
    Rectangle area{(left + right) / 2, (bottom + top) / 2, (right - left) / 2, (top - bottom) / 2};
    return std::make_unique<QuadTree2D>(area, std::clamp(width * height / 200, 20, 40));
}

const SaveData_Board* SavedBoard() {
    const auto& level = SaveData_Level::S().CurrentLoadedData;
    return level && level->m_boardData ? &*level->m_boardData : nullptr;
}
}  // namespace

bool Board::LoadedFromSave() {
    return bool(SaveData_Level::S().CurrentLoadedData);
}

void Board::LoadNewBoard(Ref<Level> level, MapData map) {
    m_ownerLevel = level;
    m_mapData = std::move(map);
    int width = m_mapData.Width(), height = m_mapData.Height();
    m_totalCellCount = width * height;
    m_cells = Grid<Ref<Cell>>(width, height);
    if (UseQuadTree && std::max(width, height) <= k_largestSideWithTrees) {
        m_quadTree2DCellWorld = MakeTree(width, height);
        m_quadTree2DDeadWorld = MakeTree(width, height);
    }
    SurveySavedCells();
    GameSettings& settings = GameSettings::S();
    if (level->Data.IsAHomeArea && settings.CampVer == 0) FixCampVer1();
    if (settings.CampVer == 1) Game::S().NeedShowChangeCampMusic = true;
    settings.CampVer = GameSettings::CampVerLatest;

    m_fogMap = FogMap(*this, SavedBoard() ? &SavedBoard()->m_fogMapData : nullptr);
    m_fogMap.FinishInitialization(this);
    LoadBoardLayerFromData(MapTileLayerID::Ground, false);
    LockInBounds();
    if (CameraManager::Instance()) CameraManager::Instance()->bounds = m_bounds;
    LoadFromSave_DeathLayer();
    for (const Ref<Cell>& cell : AllCells)
        if (cell->IsLockedKeyhole()) {
            EmptyCells.Remove(cell);
            EmptyLivingCells.Remove(cell);
        }
    LoadBoardLayerFromData(MapTileLayerID::Death, true);
    GatherEggDataFromMapEntitiesLayer();
    LoadFromSave_EntitiesLayer();
    LoadOwnedDragons();
    LoadBoardLayerFromData(MapTileLayerID::Entities, true);
    m_fogMap.SetVisibilityOfFogUI();
    FinishBoardCreation();
    _initialHealedCellCount = GetHealedCellCount();
    EliminateOverlap();
    Cell::CheckWorkArea();
}

/// Moves fog markers off the keyholes and their signs.
void Board::EliminateOverlap() {
    for (const Ref<Cell>& cell : AllCells) {
        auto shape = cell->IsLockedKeyhole() ? cell->KeyObjectSilhoutte : nullptr;
        auto area = shape ? m_fogMap.FogAreas[cell->KeyedFogGroupId] : nullptr;
        if (!area) continue;
        Bounds taken = Globals::GetTotalBounds(shape->GetNode(), true);
        if (shape->KeyIndicator())
            taken.Include(Globals::GetTotalBounds(shape->KeyIndicator()->GetNode(), true));
        area->GetComponent<DrawnObject>()->SetOffsetToCancelOverlap(
            {taken.min.x, taken.min.y, taken.Size().x, taken.Size().y});
    }
}

void Board::SurveySavedCells() {
    CellsThatHadSaveDataWithLastLoad = Grid<char>(Width(), Height());
    if (!SavedBoard()) return;
    for (const SaveData_Cell& cell : SavedBoard()->m_cellsData)
        if (InBounds(cell.m_xIndex, cell.m_yIndex))
            CellsThatHadSaveDataWithLastLoad.Set(cell.m_xIndex, cell.m_yIndex, true);
}

/// Camps of the first version get the map's newer dead land and objects for these fog groups.
void Board::FixCampVer1() {
    auto first = ParseEnum<FogGroupID>("AA1"), last = ParseEnum<FogGroupID>("AA98");
    for (int group = int(first.value()); group <= int(last.value()); ++group)
        if (const List<IntCoordinate2D>* places = m_mapData.PlacesOfFog(FogGroupID(group)))
            for (IntCoordinate2D place : *places)
                CellsThatHadSaveDataWithLastLoad.Set(place.X, place.Y, false);
}

void Board::LoadBoardLayerFromData(MapTileLayerID layer, bool skipPositionsWithSaveData) {
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y) {
            if (skipPositionsWithSaveData && CellsThatHadSaveDataWithLastLoad.Get(x, y)) continue;
            if (m_fogMap.IsClearAt(x, y)) LoadCellFromMapData(m_mapData.Tile(layer, x, y), x, y, layer);
        }
}

void Board::AdditivelyAddBoardLayerFromData(MapTileLayerID layer, const MapData& map) {
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y)
            if (Ptr<TiledTile> tile = map.Tile(layer, x, y); tile && m_fogMap.IsClearAt(x, y))
                LoadCellFromMapData(tile, x, y, layer);
}

void Board::LoadCellFromMapData(Ptr<TiledTile> tile, int x, int y, MapTileLayerID layer) {
    if (layer == MapTileLayerID::Ground) {
        if (tile)
            CreateCell(tile, x, y);
        else
            --m_totalCellCount;  // a hole
        return;
    }
    if (!tile) return;
    if (layer == MapTileLayerID::Death)
        LoadCellFromMapData_Death(tile, x, y);
    else if (layer == MapTileLayerID::Entities)
        LoadCellFromMapData_Entities(tile, x, y);
    else
        ReportFault("尝试加载不合法的地图层级ID(board.cs): " + EnumText(layer));
    if (OverNullCell(x, y) && !tile->IsStartingCameraLocation && layer != MapTileLayerID::Fog)
        ReportFault(fmt::format("尝试在 {} 层加载数据,但是该位置没有地块信息: ({}, {})", EnumText(layer), x,
                                Height() - 1 - y));
}

void Board::LoadCellFromMapData_Death(Ptr<TiledTile> tile, int x, int y) {
    if (tile->IsStartingCameraLocation) {
        Vector2 corner = MapGridToWorld(float(x), float(y));
        if (CameraManager::Instance()) CameraManager::Instance()->CenterAt(corner.x, corner.y);
        m_cameraLocationFoundInMapFile = true;
        return;
    }
    Ref<Cell> cell = GetCell(x, y);
    if (!cell)
        return LogError(fmt::format("[{}]找不到 cell [{},{} ] ", m_ownerLevel ? m_ownerLevel->ID : "", x,
                                    Height() - 1 - y));
    if (tile->DeadLevelValue == 0) tile->DeadLevelValue = 1;
    AddDeathComponentToCell(cell)->InitDeadLevel(tile->DeadLevelValue, cell->GetNode(), true);
}

void Board::LoadFromSave_DeathLayer() {
    if (!SavedBoard()) return;
    DebugPrint(&DEBUG::PrintSaveLoadMessages, "Death Cell Data Loaded from: {0}",
               ZoSaveLoad::GetLevelFileName(m_ownerLevel->ID));
    for (const SaveData_Cell& record : SavedBoard()->m_cellsData) {
        int x = record.m_xIndex, y = record.m_yIndex;
        Ref<Cell> cell = GetCell(x, y);
        if (!cell) {
            if (!m_ownerLevel->IsHomeLevel())
                ReportFault(fmt::format(
                    "存档的地图超过了当前地图的边界. 改变了地图的大小? 或者新加了云层信息? 如果是的话, "
                    "可以忽略这条错误. 坐标: [{}, {}]",
                    x, y));
            continue;
        }
        cell->InitFromLoadedData(record);
        Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Death, x, y);
        if (tile && cell->Dead()) cell->DeathComponent()->m_startingDeadLevel = tile->DeadLevelValue;
    }
}

void Board::FinishBoardCreation() {
    SetAllCellDirectionalLinks();
    for (const Ref<Cell>& cell : GetOutterCellRing()) {
        cell->IsOutterRingCell = true;
        OutterRingCells.Add(cell);
        if (cell->Dead()) OutterRingDeadCells.Add(cell);
    }
    SetCameraPositionIfNecessary();
}

void Board::SetCameraPositionIfNecessary() {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (LoadedFromSave() || !camera) return;
    if (auto start = m_ownerLevel->Data.StartCameraVars()) {
        camera->CenterAt(start->center.x, start->center.y);
        float narrowZoom = start->zoom4x3.value_or(0) > 0 ? *start->zoom4x3 : start->zoom * 1.267f;
        camera->SetZoom(GuiManager::Aspect4x3() ? narrowZoom : start->zoom);
    } else if (!m_cameraLocationFoundInMapFile) {
        camera->CenterAt(CenterX(), CenterY());
    }
}

void Board::LoadCellDuringGameplay_Unfogged(int x, int y) {
    for (MapTileLayerID layer : {MapTileLayerID::Ground, MapTileLayerID::Death, MapTileLayerID::Entities})
        LoadCellFromMapData(m_mapData.Tile(layer, x, y), x, y, layer);
    SetCellDirectionalLinks(x, y);
    SetCellDirectionalLinks(x + 1, y);
    SetCellDirectionalLinks(x - 1, y);
    SetCellDirectionalLinks(x, y + 1);
    SetCellDirectionalLinks(x, y - 1);
    ObjectAnim::PlayCellAppears(x, y);
}
