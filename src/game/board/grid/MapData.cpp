#include "board/grid/MapData.h"

#include <fmt/format.h>

#include "board/grid/MapFile.h"
#include "core/app/Faults.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Log.h"
#include "foundation/GlobalHelpers.h"

namespace {
constexpr int k_largestSide = 1000;  // far beyond any real map; a damaged one could ask for all the memory

/// The tilesets of one map, each with the first id that the map reserves for it.
class Tiles {
public:
    explicit Tiles(const std::vector<MapFile::TilesetReference>& references) {
        for (const MapFile::TilesetReference& reference : references) {
            std::string name = GlobalHelpers::StripPathAndFileExtension(reference.source);
            Ptr<TiledTileset> tileset = TilesetManager::Instance().GetTileset(name);
            if (!tileset) throw FormatError("the tileset " + name + " can't be read");
            m_firstGids.Add(tileset, reference.firstGid);
        }
    }
    Ptr<TiledTile> Find(int gid) const {
        for (auto& [tileset, firstGid] : m_firstGids)
            if (firstGid <= gid && int64_t(gid) < int64_t(firstGid) + tileset->NumTileSlots &&
                tileset->HasTile(gid - firstGid))
                return (*tileset)[gid - firstGid];
        return nullptr;
    }

private:
    Map<Ptr<TiledTileset>, int> m_firstGids;
};
}  // namespace

MapData::MapData(std::string_view bytes, const List<std::string>& additiveResources) {
    if (bytes.starts_with('<')) {
        LogError("不应该再使用 xml 版本的 地图加载功能");
        return;
    }
    Read(bytes);
    for (const std::string& resource : additiveResources.Items())
        if (!resource.empty()) AdditiveMergeFrom(MapData(ExcelTextDatabase::GetGameConf(resource)), resource);
}

void MapData::Read(std::string_view bytes) {
    MapFile file = MapFile::Read(bytes);
    Tiles tiles(file.tilesets);
    for (const MapFile::Layer& layer : file.layers) {
        if (layer.width < 1 || layer.height < 1) throw FormatError("the map has an empty layer");
        if (Width() == 0) {
            if (std::max(layer.width, layer.height) > k_largestSide)
                throw FormatError("the map is too large");
            m_layers.fill(Grid<Ptr<TiledTile>>(layer.width, layer.height));
        } else if (layer.width != Width() || layer.height != Height()) {
            ReportFault(fmt::format(
                "检测到地图层尺寸不符 .期望地图的所有层都有一致的尺寸,不符合的尺寸: ({}, {}) != ({}, {})",
                layer.width, layer.height, Width(), Height()));
        }
        auto id = GlobalHelpers::GetEnumValue<MapTileLayerID>(layer.name);
        int x = 0, y = layer.height - 1;
        for (int gid : layer.gids) {
            Ptr<TiledTile> tile = gid == 0 ? nullptr : tiles.Find(gid);
            if (tile && !tile->IsFiller) {
                if (m_layers[0].Contains(x, y))
                    Place(id, x, y, tile);
                else
                    LogError(fmt::format("加载地图{}层[{},{}]错误 gid={}", EnumText(id), y, x, gid));
            }
            if (++x == layer.width) {
                x = 0;
                --y;
            }
        }
    }
    if (Width() == 0) throw FormatError("the map has no layers");
}

void MapData::Place(MapTileLayerID layer, int x, int y, Ptr<TiledTile> tile) {
    m_layers[size_t(layer)].Set(x, y, tile);
    if (layer == MapTileLayerID::Fog) m_fogDict.GetOrAdd(tile->FogGroup).Add({x, y});
}

void MapData::AdditiveMergeFrom(const MapData& part, const std::string& name) {
    if (part.Width() != Width() || part.Height() != Height())
        return ReportFault(fmt::format("加载附加地图失败:{}. 尺寸 + ({}, {}) 和原始地图不符合 + ({}, {})",
                                       name, part.Width(), part.Height(), Width(), Height()));
    List<FogGroupID>& groups = m_additiveMapFogGroupData.Set(name, {});
    for (const auto& [layerName, value] : EnumInfoOf(MapTileLayerID()).Values())
        for (int x = 0; x < Width(); ++x)
            for (int y = 0; y < Height(); ++y) {
                auto layer = MapTileLayerID(value);
                Ptr<TiledTile> tile = part.Tile(layer, x, y);
                if (!tile) continue;
                if (Tile(layer, x, y)) {
                    ReportFault("附加地图 " + name + " 和目标地图冲突, layer:" + layerName + " 坐标 (" +
                                GetPositionInMap(x, y) + ")");
                    continue;
                }
                m_layers[size_t(layer)].Set(x, y, tile);
                if (layer == MapTileLayerID::Fog && tile->FogGroup != FogGroupID::NONE &&
                    !groups.Contains(tile->FogGroup))
                    groups.Add(tile->FogGroup);
            }
}

const List<FogGroupID>* MapData::QueryFogGroupsByMapName(const std::string& mapName) const {
    return m_additiveMapFogGroupData.Find("Levels/" + mapName);
}

std::string MapData::GetPositionInMap(int x, int y) const {
    return fmt::format("{},{}", x, Height() - 1 - y);
}
