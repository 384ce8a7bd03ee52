#include "board/grid/TilesetManager.h"

#include "board/fog/DeadLevel.h"
#include "board/grid/MapFile.h"
#include "core/app/Faults.h"
#include "data/RowReader.h"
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

constexpr const char* k_table = "_Data_Tiles_";  // followed by the tileset's name

struct Row {
    std::optional<int> id;
    TemplateName prefab;
    WorkName work;
    int deadLevel = 0, deadHP = 0, revivalScore = 0;
    float saturation = 0, brightness = 0;

    static void Describe(Fields<Row>& fields) {
        fields.Add("Tile ID", &Row::id).Add("Prefab", &Row::prefab).Add("WorkID", &Row::work);
        fields.Add("Dead Level", &Row::deadLevel).Add("Dead HP", &Row::deadHP);
        fields.Add("Dead Saturation", &Row::saturation).Add("Dead Brightness", &Row::brightness);
        fields.Add("Revival Score", &Row::revivalScore);
    }
};

/// Completes the tiles from the designers' sheet: what they kill and what works on them.
void CheckForAdditionalDataInSpreadsheets(TiledTileset& tileset) {
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(std::vector{k_table + tileset.ID})) {
        auto row = ReadRow<Row>(cells);
        if (!row.id) continue;
        TiledTile* tile = tileset.Tiles.TryGetValue(*row.id);
        if (!tile) tile = &tileset.Tiles.Set(*row.id, TiledTile());
        if (tile->ID == TiledTile::k_TILE_ID_NOT_SET) tile->ID = *row.id;
        if (cells.HasColumn("Prefab") && !tile->PrefabName().empty())
            ReportFault(
                "Prefab data set in both tileset XML and Spreadsheet data. It should only be set in one. "
                "Prefab: " +
                tile->PrefabName());
        if (!row.prefab.empty()) tile->_prefabRef = PrefabRef(row.prefab);
        tile->DeadLevelValue = row.deadLevel;
        if (row.deadLevel > 0)
            DeadLevel::Add({.Level = row.deadLevel,
                            .HP = row.deadHP,
                            .DeadSaturation = row.saturation,
                            .DeadBrightness = row.brightness,
                            .RevivalScore = row.revivalScore});
        tile->WorkID = row.work;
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

void TilesetManager::Register() {
    RegisterTable<Row>(std::string(k_table) + "*");
}

Ptr<TiledTile> TiledTileset::operator[](int localId) {
    if (TiledTile* tile = Tiles.TryGetValue(localId)) return tile;
    ReportFault("Trying to access tile ID [" + std::to_string(localId) +
                "] that doesn't exist in the tileset: " + ID +
                "\nIs there a multi-tile object that doesn't have its additional cells set to IsFiller? They "
                "need an IsFiller property (mark 'x' in value).\nOr maybe you deleted a tile from a tileset "
                "that this map is still trying to use.");
    return nullptr;
}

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
