// The objects that a level begins with.
#include <fmt/format.h>

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/GuiManager.h"

void Board::LoadCellFromMapData_Entities(Ptr<TiledTile> tile, int x, int y) {
    const std::string& name = tile->PrefabName();
    const std::string& level = m_ownerLevel->ID;
    if (name.empty())
        return GuiManager::ErrorMessage(
            fmt::format("Level {} has entity with null prefab. Tile GID: {}", level, tile->ID));
    try {
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
        if (!kind) throw InvalidOperation("找不到物品" + name + "的定义,检查Excel表");
        if (m_ownerLevel->Data.EverCompleted && !kind->WinProxyName.empty())
            kind = MatchObjectDefinition::Find(kind->WinProxyName);
        MetaCell footprint(x, y, kind->WidthInTiles, kind->HeightInTiles);
        if (Ref<DrawnObject> object = kind->CreateInMetaCell(footprint, true, true))
            object->MakeImmuneToDeathOnCreation = false;
    } catch (const std::exception& error) {
        GuiManager::ErrorMessage(
            error,
            fmt::format("Error loading cell Entity (tile GID: {}) from XML in level: {}", tile->ID, level));
    }
}

void Board::LoadFromSave_EntitiesLayer() {
    // The records of objects are to come.
}

void Board::GatherEggDataFromMapEntitiesLayer() {
    for (int x = 0; x < Width(); ++x)
        for (int y = 0; y < Height(); ++y) {
            Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Entities, x, y);
            if (!tile) continue;
            const std::string& name = tile->PrefabName();
            Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::S().Definitions[name];
            if (tile->IsStartingCameraLocation && name.empty())
                GuiManager::ErrorMessage("在entity层发现了 摄像机的位置,应该设置在 death 层");
            else if (name.empty())
                GuiManager::ErrorMessage(fmt::format(
                    "在 GatherEggDataFromMapEntitiesLayer() 发现 没有设置 prefab的entity砖块: {}坐标[{},{}]",
                    tile->ID, x, Height() - 1 - y));
            else if (!kind)
                GuiManager::ErrorMessage("没有找到该预制体对应的excel配置信息MatchObjectDefinition:" + name);
            else if (kind->IsEgg && kind->Categories.IsEmpty())
                GuiManager::ErrorMessage("发现了标记为 蛋 的预制体,但是没有设置该物体的类别 Categories:" +
                                         name);
            else if (kind->IsEgg && kind->Categories.Contains(CategoryID::Eggs) &&
                     !LevelEggPrefabNames.Contains(name))
                LevelEggPrefabNames.Add(name);
        }
}

List<IntCoordinate2D> Board::Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const {
    Ptr<TiledTile> tile = m_mapData.Tile(MapTileLayerID::Entities, x, y);
    Ptr<MatchObjectDefinition> kind =
        tile ? MatchObjectDefinition::S().Definitions[tile->PrefabName()] : nullptr;
    if (!kind || !kind->RequiresCellPlacement) return {};
    if (!InBounds(x + kind->WidthInTiles - 1, y + kind->HeightInTiles - 1)) {
        GuiManager::ErrorMessage(fmt::format(
            "It appears that a multitile object is extending beyond the board. Obj: {}, at ({}, {})",
            kind->PrefabName, x, y));
        return {};
    }
    List<IntCoordinate2D> places;
    for (int column = x; column < x + kind->WidthInTiles; ++column)
        for (int row = y; row < y + kind->HeightInTiles; ++row)
            if (column != x || row != y) places.Add({column, row});
    return places;
}
