#include "board/grid/TilesetManager.h"

#include "board/fog/DeadLevel.h"
#include "board/grid/MapFile.h"
#include "core/app/Faults.h"
#include "data/ExcelTextDatabase.h"
#include "foundation/GlobalHelpers.h"

namespace {
void Apply(TiledTile& tile, const TilesetFile::Property& property) {
    const std::string& name = property.name;
    if (name == "prefab")
        tile._prefabRef = PrefabRef(property.value);
    else if (name == "IsFiller")
        tile.IsFiller = true;
    else if (name == "cameraStart")
        tile.IsStartingCameraLocation = true;
    else if (name == "Fog" || name == "KeyObject")
        tile.FogGroup = GlobalHelpers::GetEnumValue<FogGroupID>(property.value);
    else if (name != "event" && name != "x")
        ReportFault(" TMX 砖块地图中,未处理的属性: [" + name + "]" + std::to_string(tile.ID));
}

/// The designers' sheet completes the tiles: what they kill and what works on them.
void CheckForAdditionalDataInSpreadsheets(TiledTileset& tileset) {
    for (const ExcelRow& row :
         ExcelTextDatabaseLoader(std::vector<std::string>{"_Data_Tiles_" + tileset.ID})) {
        const ExcelCell& id = row["Tile ID"];
        if (!id.HasValue()) continue;
        TiledTile* tile = tileset.Tiles.TryGetValue(id.Int32());
        if (!tile) tile = &tileset.Tiles.Set(id.Int32(), TiledTile());
        if (tile->ID == TiledTile::k_TILE_ID_NOT_SET) tile->ID = id.Int32();
        if (row.HasColumn("Prefab")) {
            if (!tile->PrefabName().empty())
                ReportFault(
                    "Prefab data set in both tileset XML and Spreadsheet data. It should only be set in one. "
                    "Prefab: " +
                    tile->PrefabName());
            if (row["Prefab"].HasValue()) tile->_prefabRef = PrefabRef(row["Prefab"].View());
        }
        if (row.HasColumn("Dead Level")) {
            tile->DeadLevelValue = row["Dead Level"].Int32();
            if (tile->DeadLevelValue > 0)
                DeadLevel::Add({.Level = tile->DeadLevelValue,
                                .HP = row["Dead HP"].Int32(),
                                .DeadSaturation = row["Dead Saturation"].Float(),
                                .DeadBrightness = row["Dead Brightness"].Float(),
                                .RevivalScore = row["Revival Score"].Int32()});
        }
        if (row.HasColumn("WorkID")) tile->WorkID = row["WorkID"].String();
    }
}

TiledTileset Read(const std::string& resource) {
    TilesetFile file = TilesetFile::Read(ExcelTextDatabase::GetGameConf(resource));
    TiledTileset tileset;
    tileset.ID = file.id;
    tileset.NumTileSlots = file.slotCount;
    for (const TilesetFile::Tile& each : file.tiles) {
        TiledTile tile;
        tile.ID = each.id;
        for (const TilesetFile::Property& property : each.properties) Apply(tile, property);
        tileset.Tiles.Add(each.localId, std::move(tile));
    }
    CheckForAdditionalDataInSpreadsheets(tileset);
    return tileset;
}
}  // namespace

Ptr<TiledTileset> TilesetManager::GetTileset(const std::string& name) {
    if (TiledTileset* known = Tilesets.TryGetValue(name)) return known;
    std::string resource = "Levels/" + name;
    try {
        return &Tilesets.Set(name, Read(resource));
    } catch (const std::exception& error) {
        ReportFault(error, "Error trying to load TiledTileset file: \n" + resource);
        return nullptr;
    }
}
