#include "board/friendcamp/ZoFriendCamp.h"

#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "data/ExcelTextDatabase.h"
#include "level/Level.h"
#include "objects/merge/MatchObjectDefinition.h"

ZoFriendCamp::ZoFriendCamp(const SaveData_Level& camp, const SaveData_OwnedMonsters& dragons)
    : level(camp), monsters(dragons), map(ReadMap()), m_cells(map.Width(), map.Height()) {
    for (const SaveData_Cell& cell : level.m_boardData->m_cellsData)
        if (m_cells.Contains(cell.m_xIndex, cell.m_yIndex)) m_cells.Set(cell.m_xIndex, cell.m_yIndex, &cell);
}

/// Only the save tells which plots the owner has bought.
MapData ZoFriendCamp::ReadMap() const {
    if (!level.m_boardData) throw FormatError("the save of the camp has no board");
    const std::string name = Globals::k_homeLevelID;
    List<int> plots;
    for (int plot : Level::k_plotsForSale)
        if (HasItemOver(Level::GetPlotResourceName(name, "PL" + std::to_string(plot)))) plots.Add(plot);
    return MapData(ExcelTextDatabase::GetGameConf(Level::GetLevelResourceName(name)),
                   Level::GetAdditiveMapResourceNames(name, plots));
}

bool ZoFriendCamp::HasItemOver(const std::string& plotResource) const {
    try {
        MapData plot(ExcelTextDatabase::GetGameConf(plotResource));
        return std::ranges::any_of(level.m_boardData->m_cellsData, [&](const SaveData_Cell& cell) {
            Ptr<TiledTile> tile = plot.Tile(MapTileLayerID::Fog, cell.m_xIndex, cell.m_yIndex);
            return tile && tile->FogGroup != FogGroupID::NONE;
        });
    } catch (const std::exception& error) {
        ReportFault(error, plotResource);
        return false;
    }
}

FogGroupID ZoFriendCamp::FogAt(int x, int y) const {
    return map.Tile(MapTileLayerID::Fog, x, y) ? level.m_boardData->m_fogMapData.m_fogGroupIDMap.Get(x, y)
                                               : FogGroupID::NONE;
}

bool ZoFriendCamp::IsShapeOfKey(const SaveData_DrawnObject& record) const {
    Vector2 lowerLeft = Board::MapWorldToGrid(record.m_position) -
                        Vector2(float(record.m_widthInTiles - 1), float(record.m_heightInTiles - 1)) * 0.5f;
    const SaveData_Cell* cell = SavedCell(ToInt(lowerLeft.x), ToInt(lowerLeft.y));
    return cell && cell->m_isKeyhole && !cell->m_isUnlocked &&
           cell->m_keyObjectPrefabName == record.m_prefabName;
}

int ZoFriendCamp::DragonPower() const {
    int power = 0;
    auto count = [&](const SaveData_DrawnObject& object) {
        if (Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(object.m_prefabName))
            power += kind->DragonPower;
    };
    for (const SaveData_DrawnObject& object : level.m_drawnObjectsData) count(object);
    for (const auto& [guid, dragon] : monsters.OwnedMonsters) count(dragon);
    return power;
}
