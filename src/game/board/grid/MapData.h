#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "board/grid/TilesetManager.h"
#include "engine/core/List.h"
#include "foundation/Grid.h"

ENUM(MapTileLayerID, Ground, Death, Entities, Fog, Keys, WorkLand)

/// A place of the board by column and row.
struct IntCoordinate2D {
    int X = 0, Y = 0;
    friend bool operator==(IntCoordinate2D, IntCoordinate2D) = default;
};

/// The map of a level: six layers of tiles that say what is where before anything was played. Its files count
/// rows from the top, the board from the bottom.
class MapData {
public:
    MapData() = default;
    /// Also adds further parts of the same size, by their resource names. Throws for damaged data. The map
    /// editor's own files give an empty map.
    explicit MapData(std::string_view bytes, const List<std::string>& additiveResources = {});

    int Width() const { return m_layers[0].Width(); }
    int Height() const { return m_layers[0].Height(); }
    /// None outside the map, too.
    Ptr<TiledTile> Tile(MapTileLayerID layer, int x, int y) const {
        return m_layers[size_t(layer)].Get(x, y);
    }
    /// The places of a group's fog on the map itself, without added parts.
    const List<IntCoordinate2D>* PlacesOfFog(FogGroupID group) const { return m_fogDict.Find(group); }
    /// The fog groups of an added part; none if the part wasn't added.
    const List<FogGroupID>* QueryFogGroupsByMapName(const std::string& mapName) const;
    /// In the map designers' coordinates.
    std::string GetPositionInMap(int x, int y) const;

private:
    void Read(std::string_view bytes);
    void Place(MapTileLayerID layer, int x, int y, Ptr<TiledTile> tile);
    void AdditiveMergeFrom(const MapData& part, const std::string& name);

    std::array<Grid<Ptr<TiledTile>>, 6> m_layers;
    Map<FogGroupID, List<IntCoordinate2D>> m_fogDict;
    Map<std::string, List<FogGroupID>> m_additiveMapFogGroupData;
};
